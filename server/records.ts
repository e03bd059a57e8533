/*
 * Answers the calls that add, correct, read, compare and list the papers of periodic inspections
 * and supervisions. A submission finds its row in the tasks, and the row's kind of inspection
 * decides which report types it may carry. The stages and codes are then left to addRecord,
 * saveRecord and addReport in road.ts, while the queries read state.documents directly. Several of
 * them take the last match there, so that array has to stay in the order of storing.
 */
import { paged, matches, refuse, type Fields, type Operations } from './operation.ts'
import { checkSignatures, withConditions } from './conditions.ts'
import { addRecord, addReport, documentOf, ownDocument, rowOf, saveRecord } from './road.ts'
import { registerData } from './seed/register.ts'
import type { StoredDocument } from './state.ts'

/** The report types of a periodic inspection and of a supervision. */
const periodic = { selfCheck: '1', record: '3', report: '2' }
const supervision = { selfCheck: '10', record: '5', report: '4' }

/** What another source says about the fields of a self-check report, where it says something else. */
function differences(selfCheck: StoredDocument, other: Fields) {
  // Only a filled value of the other source counts, and only for a field that the self-check has
  // too. With P2_8_4 '1' in the self-check, another source's '2' is a difference, but '' is none.
  const differing = Object.entries(other).filter(([code, value]) => value && code in selfCheck.fields && selfCheck.fields[code] !== value)
  // The map carries the other source's values, not those of the self-check. Null stands for no
  // difference.
  return differing.length ? { contrasts: differing.map(([code]) => code), reportMap: Object.fromEntries(differing) } : null
}

export const records: Operations = {
  '/hqlx/vrmo/VqTestReportTemplate/addVqTestReportTemplate'(fields, staff, state) {
    const row = rowOf(state, staff, fields.sinfoId)
    // Reinspections, testProp 3, have no types here and are refused like an unknown kind. A
    // periodic row takes '3' as its record and '2' as its report, so '5' ends in the refusal
    // below.
    const types = { 1: periodic, 2: supervision, 3: undefined }[row.task.testProp] ?? refuse('该电梯应提交复检记录')
    checkSignatures(state, fields)
    if (fields.REPORTTYPE === types.record) addRecord(state, row, fields)
    else if (fields.REPORTTYPE === types.report) addReport(state, row, fields, staff)
    else refuse('报告类型不正确')
  },

  '/hqlx/vrmo/VqTestReportTemplate/updateVqTestReportTemplate'(fields, staff, state) {
    const record = ownDocument(state, staff, fields.REPORTCODE, fields.REPORTTYPE) ?? refuse('没有这份原始记录')
    checkSignatures(state, fields)
    // The row comes from the stored record's own sinfoId, so one in the body can't lead the
    // changes to another lift's row.
    saveRecord(state, rowOf(state, staff, record.sinfoId), record, fields, staff)
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'({ REPORTCODE, REPORTTYPE }, staff, state) {
    // Without a type the document's own is used, which leaves the agency as the only test in
    // ownDocument.
    const stored = ownDocument(state, staff, REPORTCODE, REPORTTYPE || documentOf(state, REPORTCODE)?.type)
    if (!stored) return null
    const { code, type, lift, sinfoId, id, page, fields } = stored
    const isRecord = type === periodic.record || type === supervision.record
    // The named values come after the stored fields so that they win over fields of the same name.
    return { ...(isRecord ? withConditions(fields) : fields), REPORTCODE: code, REPORTTYPE: type, LIFTID: lift.liftId, sinfoId, TRTID: id, MODEURL: page }
  },

  /** The instruments of the inspector's last record. */
  '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateYQSB'({ REPORTTYPE }, staff, state) {
    // JYRY lists ids with commas, and only its beginning is compared: '12,15' counts for 12, not
    // for 15.
    const last = state.documents.findLast(({ type, fields }) => type === REPORTTYPE && fields.JYRY?.startsWith(staff.staffId))
    return last && Object.fromEntries(Object.entries(last.fields).filter(([code]) => code.startsWith('YQSB')))
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByLiftId'({ liftId }, staff, state) {
    const lift = state.lifts.find((one) => one.liftId === liftId && one.unitId === staff.unitId)
    return lift && registerData(lift)
  },

  /** Compares with the inspection's record, or with the register as long as there is none. */
  '/hqlx/vrmo/VqTestReportTemplate/queryvqReportCompare'({ testCode }, staff, state) {
    // The call names no type, so the code is tried as a periodic self-check first and then as one
    // of a supervision.
    const selfCheck = ownDocument(state, staff, testCode, periodic.selfCheck) ?? ownDocument(state, staff, testCode, supervision.selfCheck)
    if (!selfCheck) return null
    const { record: recordType } = selfCheck.type === periodic.selfCheck ? periodic : supervision
    // Lifts are compared as objects, so documents must keep sharing the lift of the state; a copy
    // would never match.
    const record = state.documents.findLast(({ type, lift }) => type === recordType && lift === selfCheck.lift)
    // The pattern keeps judged items such as P2_8_4 and names all in capitals such as SYDWMC; Z2_1
    // and F3_1_1 drop out. JYRY would pass it, which is why personal is asked as well.
    if (record) return differences(selfCheck, Object.fromEntries(Object.entries(record.fields).filter(([code]) => /^(P\d|[A-Z]+$)/.test(code) && !personal.has(code))))
    const { LIFTID, GZRQ, GZDWMC, SBPZ, KZFS, KMFX, TDFS, ...register } = registerData(selfCheck.lift)
    return differences(selfCheck, register)
  },

  '/hqlx/vrmo/VqTestReportTemplate/selfCheckReport'({ reportCode, sinfoId }, staff, state) {
    const row = rowOf(state, staff, sinfoId)
    // An empty code is refused by itself, as it would equal the testCode of a row whose self-check
    // has been returned.
    if (!reportCode || row.testCode !== reportCode) refuse('没有这份自检报告')
    if (row.reportCode) refuse('该电梯已生成检验报告，自检报告不能退回')
    Object.assign(row, { isCheck: '4', testCode: '' })
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryReportList'(fields, staff, state) {
    const { reportType, liftId, search, bdate, edate } = fields
    // Both ends of the period are included, and dates compare as text. The filter makes a new
    // array, so sorting it leaves the order of state.documents alone.
    const rows = state.documents
      .filter(({ type, lift, date, code, fields: { WBDWMC, SYDWMC } }) =>
        type === reportType && lift.unitId === staff.unitId && (!liftId || lift.liftId === liftId)
        && (!bdate || date >= bdate) && (!edate || date <= edate) && matches(search, code, WBDWMC, SYDWMC, lift.liftCode))
      .sort((one, other) => other.date.localeCompare(one.date))
      .map(({ code, type, page, date, lift, fields: { WBDWMC, SYDWMC } }) => ({
        reportCode: code, reportType: type, modeurl: page, editdate: date, wbdwmc: WBDWMC, sydwmc: SYDWMC, liftCode: lift.liftCode,
      }))
    return paged(rows, fields)
  },
}

/** Fields in which a record and a self-check report differ by nature. */
const personal = new Set(['JYRY', 'JHRY', 'JHRQ', 'JYRQ', 'REMARK', 'GJX', 'SBDM'])
