import { paged, matches, refuse, type Fields, type Operations } from './operation.ts'
import { registerData } from './seed/lifts.ts'
import { addRecord, addReport, ownDocument, rowOf, saveRecord } from './road.ts'
import type { StoredDocument } from './state.ts'

const reportTypes = { selfCheck: '1', report: '2', record: '3', supervisionReport: '4', supervisionRecord: '5' }

/** What another source says about the fields of a self-check report, where it says something else. */
function differences(selfCheck: StoredDocument, other: Fields) {
  const differing = Object.entries(other).filter(([code, value]) => value && code in selfCheck.fields && selfCheck.fields[code] !== value)
  return differing.length ? { contrasts: differing.map(([code]) => code), reportMap: Object.fromEntries(differing) } : null
}

export const records: Operations = {
  '/hqlx/vrmo/VqTestReportTemplate/addVqTestReportTemplate'(fields, staff, state) {
    const row = rowOf(state, staff, fields.sinfoId)
    const isRecord = fields.REPORTTYPE === reportTypes.record || fields.REPORTTYPE === reportTypes.supervisionRecord
    const isReport = fields.REPORTTYPE === reportTypes.report || fields.REPORTTYPE === reportTypes.supervisionReport
    if (isRecord) addRecord(state, row, fields)
    else if (isReport) addReport(state, row, fields, staff)
    else refuse('报告类型不正确')
  },

  '/hqlx/vrmo/VqTestReportTemplate/updateVqTestReportTemplate'(fields, staff, state) {
    const record = ownDocument(state, staff, fields.REPORTCODE, fields.REPORTTYPE) ?? refuse('没有这份原始记录')
    saveRecord(state, rowOf(state, staff, record.sinfoId), record, fields, staff)
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'({ REPORTCODE, REPORTTYPE }, staff, state) {
    const stored = ownDocument(state, staff, REPORTCODE, REPORTTYPE)
    return stored && { ...stored.fields, REPORTCODE: stored.code, REPORTTYPE: stored.type, LIFTID: stored.lift.liftId, sinfoId: stored.sinfoId, TRTID: stored.id, MODEURL: stored.page }
  },

  /** The instruments of the inspector's last record. */
  '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateYQSB'({ REPORTTYPE }, staff, state) {
    const last = state.documents.findLast(({ type, fields }) => type === REPORTTYPE && fields.JYRY === staff.staffId)
    return last && Object.fromEntries(Object.entries(last.fields).filter(([code]) => code.startsWith('YQSB')))
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByLiftId'({ liftId }, staff, state) {
    const lift = state.lifts.find((one) => one.liftId === liftId && one.unitId === staff.unitId)
    return lift?.registered ? registerData(lift) : null
  },

  /** Compares with the inspection's record, or with the register as long as there is none. */
  '/hqlx/vrmo/VqTestReportTemplate/queryvqReportCompare'({ testCode }, staff, state) {
    const selfCheck = ownDocument(state, staff, testCode, reportTypes.selfCheck)
    if (!selfCheck) return null
    const record = state.documents.findLast(({ type, lift }) => type === reportTypes.record && lift === selfCheck.lift)
    if (record) return differences(selfCheck, Object.fromEntries(Object.entries(record.fields).filter(([code]) => /^(P\d|[A-Z]+$)/.test(code) && !personal.has(code))))
    const { LIFTID, GZRQ, GZDWMC, KZFS, KMFX, TDFS, ...register } = registerData(selfCheck.lift)
    return differences(selfCheck, register)
  },

  '/hqlx/vrmo/VqTestReportTemplate/selfCheckReport'({ reportCode, sinfoId }, staff, state) {
    const row = rowOf(state, staff, sinfoId)
    if (!reportCode || row.testCode !== reportCode) refuse('没有这份自检报告')
    if (row.reportCode) refuse('该电梯已生成检验报告，自检报告不能退回')
    Object.assign(row, { isCheck: '4', testCode: '' })
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryReportList'(fields, staff, state) {
    const { reportType, liftId, search, bdate, edate } = fields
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
