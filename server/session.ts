/*
 * Handles the login and the calls about staff entries. staffsLogin compares the digest sent with
 * the stored one, then maps a new random token to the staffId in state.sessions. The two update
 * operations write straight to the staff object they are handed, so nothing else has to be saved.
 */
import { randomBytes } from 'node:crypto'
import { refuse, type Fields, type Operations } from './operation.ts'
import { signatureFile } from './pictures.ts'
import { agencyOf } from './seed/agencies.ts'
import type { Staff, State } from './state.ts'

/** The operations that a person without a session may call. */
export const open: Record<string, (fields: Fields, state: State) => unknown> = {
  '/hqlx/login/Logins/staffsLogin'({ loginame, passwd }, state) {
    // Staff with an empty account are passed over, so an empty login name matches nobody.
    const staff = state.staff.find(({ account, digest }) => account && account === loginame && digest === passwd)
    if (!staff) refuse('账号或者密码错误！')
    const token = randomBytes(16).toString('hex')
    state.sessions.set(token, staff.staffId)
    const { regionCode, regionName, unitId, unitName, unitAddr, unitZip, unitTel } = agencyOf(staff.unitId)
    const { staffId, staffName } = staff
    return { staffId, staffName, regionCode, regionName, unitId, unitName, unitAddr, unitZip, unitTel, token }
  },

  '/hqlx/mob/QlxMobUpdateEdition/queryQlxMobUpdateEdition': () => refuse('当前版本为最新版本!'),
}

/**
 * Someone of another agency is refused just like someone unknown.
 */
const colleague = (state: State, unitId: string, staffId?: string): Staff =>
  state.staff.find((staff) => staff.staffId === staffId && staff.unitId === unitId) ?? refuse('没有这名人员')

export const session: Operations = {
  '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffInfo'({ staffId }, staff, state) {
    // Account, digest and duty are taken out so that the reply does not carry them.
    const { account, digest, duty, ...person } = colleague(state, staff.unitId, staffId)
    const { unitName, unitAddr, unitZip, unitTel } = agencyOf(staff.unitId)
    return { ...person, unitName, unitAddr, unitZip, unitTel, fileUrl: `/${signatureFile(person.staffId)}` }
  },

  '/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffBySysId'({ newPasswd, oldPasswd }, staff) {
    if (staff.digest !== oldPasswd) refuse('原密码不正确！')
    // Takes 40 lower-case hex digits, the length of a SHA-1 digest; a missing value counts as
    // empty text and is refused.
    if (!/^[0-9a-f]{40}$/.test(newPasswd ?? '')) refuse('新密码格式不正确')
    staff.digest = newPasswd
  },

  '/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffDeteilBySysId'({ staffMob }, staff) {
    staff.staffMob = staffMob ?? ''
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryCmaAndCheckCode': (_, staff) => ({
    checkCode: agencyOf(staff.unitId).checkCode,
  }),
}
