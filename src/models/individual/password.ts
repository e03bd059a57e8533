import { postAjax } from '@/common/postAjax'
import { session } from '@/common/session'
import { sha1 } from '@/common/sha1'
import { credentials } from '@/host/credentials'

/** Who has asked for which new password without an answer: it may hold all the same. */
let unanswered = ''

/** Changes the user's password, also the one that the device logs in with. */
export async function changePassword(original: string, fresh: string) {
  const staffId = session('staffIdVq')
  const newPasswd = await sha1(fresh)
  const ask = (oldPasswd: string) => postAjax('/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffBySysId', { staffId, newPasswd, oldPasswd })
  let answer = await ask(await sha1(original))
  // The new password takes its own place only where it holds.
  if (!answer.ok && answer.why === 'refused' && unanswered === staffId + newPasswd) answer = await ask(newPasswd)
  if (!answer.ok && answer.why === 'failed') unanswered = staffId + newPasswd
  const stored = answer.ok && (await credentials.read())
  if (stored) await credentials.save({ ...stored, digest: newPasswd })
  return answer
}
