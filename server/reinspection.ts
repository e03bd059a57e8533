/*
 * Handles the records and reports of reinspections, whose forms name their fields differently from
 * the stored documents. Fields are turned into capital codes on the way in, pass through the same
 * steps in road.ts as other inspections, and are turned back in answers. Only a row with an
 * original can receive them. The list is built from the rows, not from the documents.
 */
import { matches, paged, refuse, type Fields, type Operations } from './operation.ts'
import { addRecord, addReport, documentOf, ownDocument, rowOf, saveRecord } from './road.ts'
import type { State, StoredDocument } from './state.ts'

/** These forms write their fields in small letters; the few names with inner capitals are listed. */
const inner = ['sinfoId', 'liftId', 'staffId', 'unitId', 'regionCode', 'reportType', 'reportCode', 'fjId', 'secondCode', 'vqFailProjectModeList']
const innerNames = Object.fromEntries(inner.map((name) => [name.toUpperCase(), name]))

/**
 * Names that differ only in their capitals become one code here, and the last value stays.
 */
const toCodes = (fields: Fields): Fields => Object.fromEntries(Object.entries(fields).map(([name, value]) => [name.toUpperCase(), value]))
/**
 * SINFOID comes back as sinfoId through the list and JYRY as jyry; a name with inner capitals that
 * the list lacks would come back all small.
 */
const toNames = (fields: Fields) => Object.fromEntries(Object.entries(fields).map(([code, value]) => [innerNames[code] ?? code.toLowerCase(), value]))

const record = '7'
const report = '6'

/** Region 360000 tells a record from a report by a `type` of its own. */
const typeOf = ({ reportType, type }: Fields) => reportType || { 1: report, 2: record }[type ?? '']

function answer(state: State, stored: StoredDocument) {
  // The list is kept as JSON text, the form readFields gives a nested value, so it is taken out
  // here and parsed below; an empty one becomes [].
  const { VQFAILPROJECTMODELIST, ...fields } = stored.fields
  const row = state.rows.find(({ sinfoId }) => sinfoId === stored.sinfoId)
  return {
    ...toNames(fields),
    fjId: stored.id,
    liftId: stored.lift.liftId,
    reportCode: stored.code,
    secondCode: row?.reportCode ?? '',
    vqFailProjectModeList: JSON.parse(VQFAILPROJECTMODELIST || '[]') as unknown,
  }
}

export const reinspection: Operations = {
  '/hqlx/vrmo/VqReviewReportMode/addVqReviewReportMode'(fields, staff, state) {
    const row = rowOf(state, staff, fields.sinfoId)
    if (!row.original) refuse('复检任务中没有这台电梯')
    // The code in the body is the record's, never a year.
    const { REPORTCODE, ...codes } = toCodes(fields)
    // A body without reportType may say type '1' for '6', the report, or '2' for '7', the record.
    // Anything else ends in the refusal below.
    const REPORTTYPE = typeOf(fields)
    if (REPORTTYPE === record) {
      // REPORTTYPE is written over the codes because a body with only `type` brings none. Without
      // named inspectors the sender is the inspector.
      addRecord(state, row, { ...codes, REPORTTYPE, JYRY: fields.jyry || staff.staffId })
    } else if (REPORTTYPE === report) {
      // The report takes its inspectors from the stored record, whatever the body says.
      const inspector = documentOf(state, row.recordCode)?.fields.JYRY
      addReport(state, row, { ...codes, REPORTTYPE, JYRY: inspector, EDITOR: inspector, JHRY: staff.staffId }, staff)
      // This must follow addReport, which sets testResult from JYJL itself. Only '1' lets
      // renewLift move the lift's date once the report is approved.
      row.testResult = fields.jyjl === '复检合格' ? '1' : '2'
    } else {
      refuse('报告类型不正确')
    }
  },

  '/hqlx/vrmo/VqReviewReportMode/updateVqReviewReportMode'(fields, staff, state) {
    // The type is fixed, so a report's code finds nothing here.
    const stored = ownDocument(state, staff, fields.reportCode, record) ?? refuse('没有这份复检记录')
    // saveRecord looks for JYRY and JHRY in capitals and would miss a change of verifier in the
    // form's own names.
    saveRecord(state, rowOf(state, staff, stored.sinfoId), stored, toCodes(fields), staff)
  },

  /** Region 360000 asks by the code alone. */
  '/hqlx/vrmo/VqReviewReportMode/queryVqReviewReportModeById'({ reportCode, reportType }, staff, state) {
    const stored = ownDocument(state, staff, reportCode, reportType || documentOf(state, reportCode)?.type)
    return stored && answer(state, stored)
  },

  /** A lift's own lists ask with 1 for reports and 2 for records, the queries with the report type. */
  '/hqlx/vrmo/VqReviewReportMode/queryVqReviewReportModeList'(fields, staff, state) {
    const { reportType, liftId, search, bdate, edate } = fields
    const reports = reportType === '1' || reportType === report
    // One row gives both codes, so a line in the list of records also shows its report, or an
    // empty code while there is none.
    const rows = state.rows
      .filter(({ original, recordCode, reportCode }) => original && (reports ? reportCode : recordCode))
      .filter(({ lift, testDate, recordCode, reportCode }) =>
        lift.unitId === staff.unitId && (!liftId || lift.liftId === liftId) && (!bdate || testDate >= bdate) && (!edate || testDate <= edate)
        && matches(search, recordCode, reportCode, lift.firm.unitName, lift.site.userName, lift.liftCode))
      .map((row) => ({
        repeatCode: row.recordCode, secondCode: row.reportCode, rirdNum: row.recordPage, rinrNum: row.reportPage,
        testDate: row.testDate, unitName: row.lift.firm.unitName, userName: row.lift.site.userName, liftCode: row.lift.liftCode,
      }))
    return paged(rows, fields)
  },
}
