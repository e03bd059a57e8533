/*
 * Answers the queries about people and units: signatures, contact lists and the upload of a drawn
 * signature. Most lists are narrowed to the staff member's own unit or its region and then paged.
 * An upload goes into the state's files under the address that the reply names.
 */
import { randomUUID } from 'node:crypto'
import { paged, refuse, type Operations } from './operation.ts'
import { signatureFile } from './pictures.ts'
import { agencyOf } from './seed/agencies.ts'

/** A signature's address, and the path whose end is the file's own name. */
const signatureOf = (staffId: string) => ({ staffId, fileUrl: `/${signatureFile(staffId)}`, filePath: signatureFile(staffId) })

export const people: Operations = {
  '/hqlx/vrmo/QlxVrmoMaintnStaff/queryFileUrlByStaffId'({ staffId }, staff, state) {
    const signer = state.staff.find((one) => one.staffId === staffId && one.unitId === staff.unitId) ?? refuse('没有这名人员的签名')
    return signatureOf(signer.staffId)
  },

  '/hqlx/vrmo/QlxVrmoMaintnStaff/queryZjFileUrlByStaffId'({ staffId }, _, state) {
    // Searches the staff of all firms, with no check of the unit, unlike the query above.
    const signer = state.firms.flatMap((firm) => firm.staff).find((one) => one.staffId === staffId) ?? refuse('没有这名人员的签名')
    return signatureOf(signer.staffId)
  },

  /** A signature drawn on the screen. */
  '/hqlx/file/uploadBusiFile'(_fields, _staff, state, upload) {
    // A PNG file has these three letters in its bytes 1 to 3, after a first byte that is no
    // letter. A missing upload is refused here too.
    if (!upload?.subarray(1, 4).equals(Buffer.from('PNG'))) refuse('只能上传PNG图片')
    // A fresh name for each upload, so none replaces an earlier one.
    const fileUuid = `${randomUUID()}.png`
    const fileUrl = `/files/${fileUuid}`
    // The key has the form that `addressOf` in conditions.ts builds from a record's field:
    // "/files/" and the file's name.
    state.files.set(fileUrl, upload)
    return { fileUrl, fileUuid }
  },

  '/hqlx/mobvrmo/VqMobQlxUnit/queryMobVqStaffInfo': (fields, staff, state) =>
    paged(state.staff.filter(({ unitId }) => unitId === staff.unitId).map(({ staffName, staffMob }) => ({ staffName, staffMob })), fields),

  '/hqlx/mobvrmo/VqMobQlxUnit/queryMobVqWbUnitInfo': (fields, staff, state) =>
    paged(state.firms.filter(({ unitId }) => unitId.startsWith(staff.unitId.slice(0, 6))).map(({ unitName, unitTel }) => ({ unitName, unitTel })), fields),

  '/hqlx/mobvrmo/VqMobQlxUnit/queryMobVqSyUnitInfo': (fields, staff, state) =>
    paged(state.sites.filter(({ unitId }) => unitId === staff.unitId).map(({ userName, userMob }) => ({ userName, userMob })), fields),

  '/hqlx/mobvrmo/VqMobQlxUnit/queryMobJcStaffInfo'(fields, staff, state) {
    const { city, districts, unitTel } = agencyOf(staff.unitId)
    const areaCode = unitTel.split('-')[0]
    // The city comes first and gets the number ending in 000, the first district 001.
    const bodies = [city, ...districts].map((place, index) => ({ unitName: `${place}特种设备安全监察科`, unitTel: `${areaCode}-12315${String(index).padStart(3, '0')}` }))
    return paged(bodies, fields)
  },

  '/hqlx/mob/QlxMobLiftMaintcMessage/qlxMobLiftMaintcConfirmMessage'({ sendId }) {
    // Nothing is stored; on success the reply's data is null.
    if (!sendId) refuse('没有这条消息')
  },
}
