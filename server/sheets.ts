/*
 * Stores and finds the sheets written about inspection reports. Three kinds, '1' to '3', share add
 * and update, which the table at the end binds to their type. A sheet is found by type, report
 * code and agency together, so one agency never gets another's.
 */
import { refuse, type Fields, type Operation, type Operations } from './operation.ts'
import type { Sheet, Staff, State } from './state.ts'

const find = (state: State, staff: Staff, type: string | undefined, reportCode: string | undefined) =>
  state.sheets.find((sheet) => sheet.type === type && sheet.reportCode === reportCode && sheet.unitId === staff.unitId)

/** The row whose periodic report a sheet is about. */
const reportedRow = (state: State, staff: Staff, code?: string) =>
  state.rows.find((row) => code && row.reportCode === code && row.lift.unitId === staff.unitId) ?? refuse('没有这份检验报告')

/** A report has one sheet at most; its kind then stands in the lift's row. */
const add = (type: Sheet['type']): Operation => (fields, staff, state) => {
  // Without a PREPORTCODE this refuses, so a row whose reportCode is still empty cannot match by
  // accident.
  const row = reportedRow(state, staff, fields.PREPORTCODE)
  if (row.sheet) refuse('该报告已有检验结论反馈')
  row.sheet = type
  // These values are spread last and win over those sent. With 4 sheets stored, one of type '1'
  // gets CNOTEIDD 505.
  const given: Fields = { 1: { CNOTEIDD: String(state.sheets.length + 501) }, 2: { JYRQ: row.testDate }, 3: {} }[type]
  state.sheets.push({ type, reportCode: row.reportCode, unitId: staff.unitId, fields: { ...fields, ...given } })
}

const update = (type: Sheet['type']): Operation => (fields, staff, state) => {
  // The type must match too: a sheet of type '2' cannot be updated as type '3'.
  const sheet = find(state, staff, type, fields.PREPORTCODE) ?? refuse('没有这份单据')
  Object.assign(sheet.fields, fields)
}

export const sheets: Operations = {
  '/hqlx/vrmo/VqVRMOTestNotice/queryVqNoticeByReportCode': ({ pReportCode, type }, staff, state) => find(state, staff, type, pReportCode)?.fields,

  '/hqlx/vrmo/VqVRMOTestCnotice/addVqVRMOTestCnotice': add('1'),
  '/hqlx/vrmo/VqVRMOTestCnotice/updateVqVRMOTestCnotice': update('1'),
  '/hqlx/vrmo/VqVRMOTestLiaison/addVqVRMOTestLiaison': add('2'),
  '/hqlx/vrmo/VqVRMOTestLiaison/updateVqVRMOTestLiaison': update('2'),
  '/hqlx/vrmo/VqVRMOTestNotice/addVqVRMOTestNotice': add('3'),
  '/hqlx/vrmo/VqVRMOTestNotice/updateVqVRMOTestNotice': update('3'),
}
