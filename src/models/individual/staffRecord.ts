import { postAjax } from '@/common/postAjax'
import { session } from '@/common/session'

/** What the server knows of the user. */
export type StaffRecord = Partial<
  Record<'staffName' | 'orgName' | 'postName' | 'staffMob' | 'fileUrl' | 'unitName' | 'unitAddr' | 'unitZip' | 'unitTel', string | null>
>

export const staffRecord = () =>
  postAjax<StaffRecord | null>('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffInfo', { staffId: session('staffIdVq') })
