import { loginKeys } from '@/common/session'
import { pageStorage } from '@/host/storage'
import { findWindow, frames } from '@/host/windows'

/** What a person leaves behind for the pages besides the session: the agency's certificate, a copied record. */
const leftBehind = ['checkCode', 'copyType', 'copyRecord', 'copyUnitId']

/** Goes back to the login window, and closes whatever the person had open, so that the next one finds nothing of it. */
export function endSession() {
  for (const key of [...loginKeys, ...leftBehind]) pageStorage.remove(key)
  const launch = findWindow('login')
  launch?.show()
  for (const { window } of [...frames]) if (window !== launch) window.close()
}
