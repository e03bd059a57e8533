/*
 * Lists the notices of the staff member's own unit, searched and paged, and gives a single one in
 * full.
 */
import { matches, paged, refuse, type Operations } from './operation.ts'

export const notices: Operations = {
  '/hqlx/jcbm/JcbmQlxUnit/getReleaseList'(fields, staff, state) {
    const own = state.notices.filter(({ unitId }) => unitId === staff.unitId)
    const found = own.filter((notice) => matches(fields.search, notice.releaseTitle, notice.staffName))
    // Rows go without the notice's text, which `getReleaseInfo` returns; `total` counts what the
    // search found.
    return paged(found.map(({ releaseCont, unitId, ...row }) => row), fields)
  },

  '/hqlx/jcbm/JcbmQlxUnit/getReleaseInfo': ({ receiverId }, staff, state) =>
    state.notices.find((notice) => notice.receiverId === receiverId && notice.unitId === staff.unitId) ?? refuse('没有这条通知'),
}
