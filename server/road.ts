import { refuse, type Fields } from './operation.ts'
import { inRegion36 } from './seed/agencies.ts'
import { day } from './seed/pick.ts'
import type { Duty, LiftRow, Staff, State, StoredDocument } from './state.ts'

/**
 * The road of a lift's inspection: 1 nothing yet, 2 the record is being filled, 3 it waits for its verifier,
 * 4 the report waits for its auditor, 5 for its approver, 6 it is approved.
 */
export type Stage = 1 | 2 | 3 | 4 | 5 | 6

const handlers = { 3: 'verifier', 4: 'auditor', 5: 'approver' } as const

/** Whose turn it is at a stage that waits for one certain person. */
export const handlerOf = (row: LiftRow) => (row.stage in handlers ? row[handlers[row.stage as 3 | 4 | 5]] : '')

/** No two documents have the same code. */
export const documentOf = (state: State, code?: string) => state.documents.find((one) => one.code === code)

/** A document as its own agency may see it, asked for by code and type. */
export function ownDocument(state: State, staff: Staff, code?: string, type?: string) {
  const found = documentOf(state, code)
  return found?.type === type && found?.lift.unitId === staff.unitId ? found : undefined
}

/** A lift's row in the tasks of the person's agency. */
export const rowOf = (state: State, staff: Staff, sinfoId?: string): LiftRow =>
  state.rows.find((row) => row.sinfoId === sinfoId && row.lift.unitId === staff.unitId) ?? refuse('任务单中没有这台电梯')

function count(state: State, what: string) {
  const next = (state.numbers.get(what) ?? 0) + 1
  state.numbers.set(what, next)
  return next
}

/** Codes count through a year: 1400JL20260012. */
function nextCode(state: State, row: LiftRow, kind: 'JL' | 'BG', year = '') {
  if (year && !/^\d{4}$/.test(year)) refuse('编号年份不正确')
  const start = row.lift.unitId.slice(0, 4) + kind + (year || day().slice(0, 4))
  return start + String(count(state, start)).padStart(4, '0')
}

/** A person of the row's agency who may do the next step. */
function colleague(state: State, row: LiftRow, staffId: string | undefined, duty: Duty) {
  const person = state.staff.find((one) => one.staffId === staffId && one.unitId === row.lift.unitId && one.duty === duty)
  return person?.staffId ?? refuse(`所选人员没有${duty}权限`)
}

/** A record names its inspectors with commas between them. */
function inspectorsOf(state: State, row: LiftRow, names = '') {
  const staffIds = names.split(',').filter(Boolean)
  const unknown = staffIds.some((staffId) => !state.staff.some((one) => one.staffId === staffId && one.unitId === row.lift.unitId))
  return unknown ? refuse('没有这名检验人员') : staffIds
}

function store(state: State, row: LiftRow, code: string, { REPORTCODE, TRTID, ...fields }: Fields, given: Fields) {
  const document: StoredDocument = {
    id: String(70000 + count(state, 'documents')),
    code,
    type: fields.REPORTTYPE ?? '',
    sinfoId: row.sinfoId,
    lift: row.lift,
    page: fields.MODEURL ?? '',
    date: day(),
    fields: { ...fields, ...given },
  }
  state.documents.push(document)
  return document
}

export function addRecord(state: State, row: LiftRow, fields: Fields) {
  if (row.recordCode) refuse('该电梯已有原始记录，请刷新任务单')
  const inspectors = inspectorsOf(state, row, fields.JYRY)
  const verifier = fields.JHRY ? colleague(state, row, fields.JHRY, '校核') : ''
  // Most forms leave the day of the inspection to the server.
  const testDate = fields.JYRQ || day()
  const record = store(state, row, nextCode(state, row, 'JL', fields.REPORTCODE), fields, { JYRQ: testDate })
  Object.assign(row, { recordCode: record.code, recordPage: record.page, inspectors, verifier, stage: verifier ? 3 : 2, testDate })
}

/** Where the page stays open after its submission, an inspector corrects the record until its verifier has saved it. */
const takesCorrections = ({ inspectors, lift, original }: LiftRow, { fields }: StoredDocument, { staffId }: Staff) =>
  (lift.unitId.startsWith('32') || (inRegion36(lift) && original)) && !fields.JHRQ && inspectors.includes(staffId)

/** Inspectors save while the record is being filled, and the first of them submits it; its verifier saves while it is being verified. */
export function saveRecord(state: State, row: LiftRow, record: StoredDocument, fields: Fields, staff: Staff) {
  if (row.stage > 3) refuse('该记录已生成检验报告，不能修改')
  const verifies = row.verifier === staff.staffId
  if (row.stage === 3 && !verifies && !takesCorrections(row, record, staff)) refuse('该记录正在校核，只有校核人可以修改')
  const { REPORTCODE, TRTID, MODEURL, CHECKER, ...changed } = fields
  const inspectors = changed.JYRY ? inspectorsOf(state, row, changed.JYRY) : row.inspectors
  if (row.stage === 3) {
    changed.JHRY = row.verifier
    // Some forms leave this date to the server.
    if (verifies) changed.JHRQ ||= day()
  } else if (changed.JHRY) {
    const [inCharge = staff.staffId] = row.inspectors
    if (inCharge !== staff.staffId) refuse('只有负责该记录的检验人员可以提交校核')
    Object.assign(row, { verifier: colleague(state, row, changed.JHRY, '校核'), stage: 3 })
  }
  row.inspectors = inspectors
  Object.assign(record.fields, changed)
}

/** The verifier's report replaces an earlier one of the same lift and waits for the chosen auditor. */
export function addReport(state: State, row: LiftRow, fields: Fields, staff: Staff) {
  if (row.stage !== 3) refuse('该电梯的原始记录不在校核中')
  if (row.verifier !== staff.staffId) refuse('只有校核人可以提交审核')
  const auditor = colleague(state, row, fields.CHECKER, '审核')
  removeReport(state, row)
  const report = store(state, row, nextCode(state, row, 'BG', fields.REPORTCODE), fields, { JYRQ: row.testDate, EDITDATE: day() })
  Object.assign(row, {
    reportCode: report.code, reportPage: report.page, auditor, approver: '', stage: 4,
    // A form without this date leaves it to the server.
    testResult: fields.JYJL ?? '', nextDate: fields.XCJYRQ ?? day(0, 12),
  })
}

/** Its letter goes with it: the next report gets one of its own. */
function removeReport(state: State, row: LiftRow) {
  state.documents = state.documents.filter(({ code }) => code !== row.reportCode)
  state.sheets = state.sheets.filter(({ reportCode }) => reportCode !== row.reportCode)
  row.sheet = ''
}

interface Step {
  from: number
  to: number
  /** Who takes the report next, when the step names someone. */
  next?: string
  reason?: string
}

/** One step of the person whose turn it is: on to the next, or back with a reason. */
export function takeStep(state: State, row: LiftRow, { from, to, next, reason }: Step, staff: Staff) {
  if (row.stage !== from) refuse('该任务的状态已改变，请刷新列表')
  if (handlerOf(row) !== staff.staffId) refuse('您不是该任务当前的处理人')
  const report = documentOf(state, row.reportCode)
  const { staffId } = staff

  if (from === 3 && to === 2) {
    removeReport(state, row)
    Object.assign(documentOf(state, row.recordCode)!.fields, { JHRY: '', JHRQ: '' })
    Object.assign(row, { verifier: '', auditor: '', approver: '', reportCode: '', reportPage: '', testResult: '' })
  } else if (from === 4 && to === 5) {
    row.approver = colleague(state, row, next, '批准')
    Object.assign(report!.fields, { CHECKER: staffId, CHECKDATE: day() })
  } else if (from === 5 && to === 6) {
    Object.assign(report!.fields, { APPROVER: staffId, APPROVEDATE: day(), RELEASEDATE: day() })
  } else if ((from === 4 && to === 3) || (from === 5 && to === 4)) {
    if (!reason) refuse('请填写退回意见')
    Object.assign(report!.fields, { CHECKDATE: '' })
  } else {
    refuse('不能这样流转')
  }
  row.stage = to as Stage
  renewLift(row)
}

/** A lift may run until the date that its last approved inspection names, if it has passed. */
export function renewLift({ lift, stage, testResult, nextDate }: LiftRow) {
  if (stage === 6 && testResult === '1' && nextDate) lift.nextDate = nextDate
}
