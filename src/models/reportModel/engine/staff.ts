import { postAjax, type Fields } from '@/common/postAjax'
import { serverFile, session } from '@/common/session'

export interface Person {
  staffId: string
  staffName: string
}

export type Role = 'verifier' | 'auditor' | 'approver'

/** The people who may take the next step of a task. A failed request leaves the list empty. */
export async function staffFor(role: Role, tinfoId: string): Promise<Person[]> {
  const fields: Record<Role, Fields> = {
    verifier: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq') },
    auditor: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq'), checkPermission: 1 },
    approver: { tinfoId, unitId: session('unitIdVq'), approvePermission: 1 },
  }
  const answer = await postAjax<{ staffId: string | number; staffName: string }[]>('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission', fields[role])
  return answer.ok ? (answer.data ?? []).map((person) => ({ ...person, staffId: String(person.staffId) })) : []
}

const signaturePaths = {
  agency: '/hqlx/vrmo/QlxVrmoMaintnStaff/queryFileUrlByStaffId',
  firm: '/hqlx/vrmo/QlxVrmoMaintnStaff/queryZjFileUrlByStaffId',
}

/** The address of a person's signature image, or '' when there is none. */
export async function signatureOf(staffId: string, employer: keyof typeof signaturePaths = 'agency'): Promise<string> {
  const answer = await postAjax<{ fileUrl?: string }>(signaturePaths[employer], { staffId })
  return answer.ok && answer.data?.fileUrl ? serverFile(answer.data.fileUrl) : ''
}
