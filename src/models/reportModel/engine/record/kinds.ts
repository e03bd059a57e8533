import { reportTemplates, type Archive } from './archive'
import { reinspections } from './reinspections'

/** What differs between the three kinds of inspection on the way of a record and its report. */
export interface InspectionKind {
  archive: Archive
  testProp: 1 | 2 | 3
  recordType: number
  reportType: number
  /** The type of the report that a firm has written before: the maintenance firm's, or the installer's. */
  selfCheckType: number
  /** The page parameters that hold the codes of the record and of the report. */
  recordCode: string
  reportCode: string
  /** What the lift's row in its task calls the report. */
  reported: string
  /** The page parameter that tells the inspector's page from the verifier's. */
  mode: string
  /** What the page's buttons and messages call its record. */
  words: { add: string; added: string; change: string; changed: string }
  /** The windows that a record or report comes from, and that show it anew after a step. */
  sheet: string
  picker: string
  verification: string
  audit: string
  approval: string
}

const words = { add: '上传记录', added: '原始记录新增成功!', change: '修改记录', changed: '报告修改成功!' }

const periodic: InspectionKind = {
  archive: reportTemplates, mode: 'recordFalg', words,
  testProp: 1, recordType: 3, reportType: 2, selfCheckType: 1, recordCode: 'origlCode', reportCode: 'reportCode', reported: 'reportCode',
  sheet: 'taskManage', picker: 'vqReportModal', verification: 'liftRecordJH', audit: 'liftReportCHECK', approval: 'liftReportAPPROVE',
}

const supervision: InspectionKind = {
  archive: reportTemplates, mode: 'recordFalg', words,
  testProp: 2, recordType: 5, reportType: 4, selfCheckType: 10, recordCode: 'inspectRecord', reportCode: 'inspectCode', reported: 'inspectCode',
  sheet: 'taskManageJJ', picker: 'jjReportModal', verification: 'jjRecordJH', audit: 'jjReportCHECK', approval: 'jjReportAPPROVE',
}

const reinspection: InspectionKind = {
  archive: reinspections, mode: 'fjRecordFalg',
  words: { add: '上传复检记录', added: '上传复检记录成功!', change: '修改复检记录', changed: '复检记录修改成功!' },
  testProp: 3, recordType: 7, reportType: 6, selfCheckType: 0, recordCode: 'repeatCode', reportCode: 'reportCode', reported: 'secondCode',
  sheet: 'taskManageFj', picker: '', verification: 'fjRecordJH', audit: 'fjReportCHECK', approval: 'fjReportAPPROVE',
}

const kinds = [periodic, supervision, reinspection]

/** The kind of inspection that a record type or report type belongs to. */
export function kindOf(type: number): InspectionKind {
  const kind = kinds.find((entry) => entry.recordType === type || entry.reportType === type)
  if (!kind) throw new Error(`no inspection kind has type ${type}`)
  return kind
}
