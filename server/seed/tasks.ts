import { addRecord, addReport, documentOf, takeStep, type Stage } from '../road.ts'
import type { Fields } from '../operation.ts'
import type { LiftRow, Staff, State, Task } from '../state.ts'
import type { Agency } from './agencies.ts'
import { formPage, type KindName } from './kinds.ts'
import { makeLift, makeSite, seedFirms, type Firm, type Site } from './lifts.ts'
import { correspondence, finishedRecord, finishedReport, repeatedRecord, type Failure } from './papers.ts'
import { day, personName } from './pick.ts'
import { selfCheckReport } from './selfCheck.ts'

/** One lift of a planned task: its kind, the state of its self-check report, how far its inspection has come. */
interface PlannedLift {
  kind: KindName
  isCheck?: LiftRow['isCheck']
  stage?: Stage
  /** The row names no form, so that the inspector picks a template. */
  picker?: boolean
  failures?: Failure[]
  sheet?: '1' | '2' | '3'
}

interface Plan {
  testProp: Task['testProp']
  constType?: string
  lifts: PlannedLift[]
  /** How many days ago the work was done. */
  ago?: number
}

const lifts = (kind: KindName, count: number, more: Partial<PlannedLift> = {}) => Array.from({ length: count }, (): PlannedLift => ({ kind, ...more }))

const failures: Failure[] = [['P2_8_4', '2.8（4）:B'], ['P3_12_1', '3.12（1）:C']]

/** The first tasks are the same in every agency, so that each region can be tried in the same way. */
const plans: Plan[] = [
  { testProp: '1', lifts: lifts('machineRoom', 1) },
  { testProp: '1', lifts: lifts('machineRoomLess', 1) },
  {
    testProp: '1',
    lifts: [
      ...(['1', '0', '2', '3', '4', ''] as const).map((isCheck): PlannedLift => ({ kind: 'machineRoom', isCheck })),
      { kind: 'machineRoom', picker: true },
      { kind: 'machineRoomLess', picker: true },
      { kind: 'machineRoomLess', isCheck: '' },
    ],
  },
  {
    testProp: '1',
    lifts: [
      ...([1, 2, 3, 4, 5, 6] as const).map((stage): PlannedLift => ({ kind: 'machineRoom', stage })),
      ...([2, 3, 4, 5, 6] as const).map((stage): PlannedLift => ({ kind: 'machineRoomLess', stage })),
    ],
  },
  { testProp: '1', lifts: lifts('escalator', 3) },
  { testProp: '1', lifts: lifts('dumbwaiter', 2) },
  {
    testProp: '1', ago: 20,
    lifts: [
      { kind: 'machineRoom', stage: 6, sheet: '1' },
      { kind: 'machineRoom', stage: 6, failures, sheet: '2' },
      { kind: 'machineRoomLess', stage: 6, failures, sheet: '3' },
      { kind: 'machineRoom', stage: 6, failures },
      { kind: 'machineRoomLess', stage: 6 },
    ],
  },
  { testProp: '2', constType: '1', lifts: [...lifts('machineRoom', 1), ...lifts('machineRoomLess', 1), { kind: 'machineRoom', picker: true }] },
  { testProp: '2', constType: '2', lifts: [...lifts('machineRoom', 1, { picker: true }), ...lifts('escalator', 1, { isCheck: '' })] },
  { testProp: '2', constType: '1', ago: 35, lifts: [{ kind: 'machineRoom', stage: 6 }, { kind: 'machineRoomLess', stage: 6 }] },
]

/** The first region also has a full day's list, a large building and a whole estate. */
const morePlans: Plan[] = [
  { testProp: '1', lifts: lifts('machineRoom', 20) },
  { testProp: '1', lifts: lifts('machineRoom', 200) },
  ...Array.from({ length: 12 }, (_, index): Plan => ({ testProp: '1', lifts: lifts(index % 3 ? 'machineRoom' : 'machineRoomLess', 1 + (index % 4)) })),
  ...Array.from({ length: 11 }, (_, index): Plan => ({ testProp: '1', ago: 30 + index * 9, lifts: lifts('machineRoom', 1 + (index % 2), { stage: 6 }) })),
]

export function seedWork(state: State, agency: Agency) {
  const firms = seedFirms(agency)
  state.firms.push(...firms)
  const first = agency.regionCode === '140000'
  state.sites.push(...Array.from({ length: first ? 500 : 40 }, (_, index) => makeSite(agency, index)))
  const all = first ? [...plans, ...morePlans] : plans
  all.forEach((plan, index) => addTask(state, agency, firms[index % firms.length]!, plan, index))
  const failed = state.rows.filter(({ lift, testResult }) => lift.unitId === agency.unitId && testResult === '2')
  addReinspection(state, agency, failed.slice(0, 2), all.length)
  addReinspection(state, agency, failed.slice(2), all.length + 1, 5)
}

function makeTask(state: State, agency: Agency, site: Site, firm: Firm, { testProp, constType = '', ago = 0 }: Plan, index: number): Task {
  const [inspector, , , head] = peopleOf(state, agency)
  const tinfoId = `${agency.regionCode.slice(0, 4)}${101 + index}`
  const task: Task = {
    tinfoId,
    testProp,
    unitId: agency.unitId,
    staffId: inspector.staffId,
    info: {
      taskCode: `RW${day(-ago - 9).replaceAll('-', '')}${String(index + 1).padStart(3, '0')}`,
      constType,
      deviceType: '1',
      userName: site.userName,
      mangDept: '设备管理部',
      userMob: `${site.linkman} ${site.userMob}`,
      userCode: site.userCode,
      regionName: site.regionName,
      userAddr: site.userAddr,
      unitName: firm.unitName,
      starGrade: firm.starGrade,
      rescTel: '0351-0000110',
      maintnLic: firm.maintnLic,
      unitTel: `${firm.linkman} ${firm.unitTel}`,
      unitLinkman: personName(index + 40),
      totalPrice: '',
      totalFee: '',
      actualCost: '',
      invoiceNum: '',
      payDate: day(-ago - 7),
      applDate: day(-ago - 9),
      acceptDate: day(-ago - 8),
      leaderView: '同意',
      fileUrl: '',
      examDate: day(-ago - 7),
      orgName: inspector.orgName,
      rtestDate: day(-ago + 1),
      staffName: head.staffName,
      distrMan: head.staffId,
      distrManName: head.staffName,
      distrDate: day(-ago - 6),
      resvDate: day(-ago + 1),
      unreason: '',
    },
  }
  state.tasks.push(task)
  return task
}

function addTask(state: State, agency: Agency, firm: Firm, plan: Plan, index: number) {
  const supervision = plan.testProp === '2'
  const site = state.sites.filter(({ unitId }) => unitId === agency.unitId)[index]!
  const task = makeTask(state, agency, site, firm, plan, index)
  plan.lifts.forEach((planned, position) => {
    const serial = state.lifts.filter(({ unitId }) => unitId === agency.unitId).length + 1
    const lift = makeLift(agency, site, firm, planned.kind, serial)
    // What is being installed comes into the register with its first inspection.
    lift.registered = plan.constType !== '1' || planned.stage === 6
    state.lifts.push(lift)
    task.info.deviceType = lift.kind.deviceType
    const row = addRow(state, task, lift, position)
    row.isCheck = planned.isCheck ?? '1'
    row.selfCheckPage = formPage(agency.regionCode, lift.kind, 'liftReportZJ').replace('.html', supervision ? 'AZ.html' : '.html')
    row.recordPage = planned.picker ? '' : formPage(agency.regionCode, lift.kind, supervision ? 'liftRecordJJ' : 'liftRecordDJ')
    // A void, returned or withdrawn report has no code to fill a record from.
    if (row.isCheck === '1' || row.isCheck === '0') addSelfCheck(state, row)
    walk(state, agency, row, planned, supervision)
    if (plan.ago) backdate(state, row, plan.ago)
    if (planned.sheet) issueSheet(state, agency, row, planned.sheet)
  })
}

function addRow(state: State, task: Task, lift: LiftRow['lift'], position: number) {
  const row: LiftRow = {
    sinfoId: `${task.tinfoId}${String(position + 1).padStart(3, '0')}`,
    task, lift, stage: 1, isCheck: '', testCode: '', selfCheckPage: '', recordPage: '', recordCode: '', reportPage: '', reportCode: '',
    verifier: '', auditor: '', approver: '', testDate: '', testResult: '', nextDate: lift.nextDate, sheet: '',
  }
  state.rows.push(row)
  return row
}

function addSelfCheck(state: State, row: LiftRow) {
  row.testCode = `${row.lift.unitId.slice(0, 4)}ZJ${row.sinfoId.slice(4)}`
  const fields = selfCheckReport(row.lift)
  state.documents.push({ id: `6${row.sinfoId}`, code: row.testCode, type: '1', sinfoId: row.sinfoId, lift: row.lift, page: row.selfCheckPage, date: fields.ZJRQ!, fields })
}

const peopleOf = (state: State, agency: Agency) =>
  state.staff.filter(({ unitId }) => unitId === agency.unitId) as [Staff, Staff, Staff, Staff, ...Staff[]]

/** Takes the lift as far as planned, by the steps that real work takes. */
function walk(state: State, agency: Agency, row: LiftRow, { stage = 1, failures }: PlannedLift, supervision: boolean) {
  if (stage === 1) return
  const record = finishedRecord(agency, row.lift, supervision, failures)
  walkRecord(state, agency, row, record, finishedReport(agency, record), stage)
}

function issueSheet(state: State, agency: Agency, row: LiftRow, sheet: '1' | '2' | '3') {
  const report = documentOf(state, row.reportCode)!
  row.sheet = sheet
  state.sheets.push({ type: sheet, reportCode: row.reportCode, unitId: agency.unitId, fields: correspondence(agency, row.lift, sheet, report.fields) })
}

function walkRecord(state: State, agency: Agency, row: LiftRow, record: Fields, report: Fields, stage: Stage) {
  const [inspector, verifier, auditor, approver] = peopleOf(state, agency)
  const people = { JYRY: inspector.staffId, JHRY: stage > 2 ? verifier.staffId : '' }
  addRecord(state, row, { ...record, ...people })
  if (stage > 3) addReport(state, row, { ...report, ...people, EDITOR: inspector.staffId, CHECKER: auditor.staffId }, verifier)
  if (stage > 4) takeStep(state, row, { from: 4, to: 5, next: approver.staffId }, auditor)
  if (stage > 5) takeStep(state, row, { from: 5, to: 6 }, approver)
}

function backdate(state: State, row: LiftRow, ago: number) {
  const date = day(-ago)
  Object.assign(row, { testDate: date, nextDate: day(-ago, 12) })
  for (const document of state.documents) {
    if (document.sinfoId !== row.sinfoId) continue
    document.date = date
    for (const field of ['JYRQ', 'EDITDATE', 'CHECKDATE', 'APPROVEDATE', 'RELEASEDATE']) if (document.fields[field]) document.fields[field] = date
    if (document.fields.XCJYRQ) document.fields.XCJYRQ = row.nextDate
  }
}

/** Lifts that failed come back in a task of their own; with days given, it is done since then. */
function addReinspection(state: State, agency: Agency, failed: LiftRow[], index: number, ago = 0) {
  const { site, firm } = failed[0]!.lift
  const task = makeTask(state, agency, site, firm, { testProp: '3', lifts: [], ago }, index)
  failed.forEach((original, position) => {
    const row = addRow(state, task, original.lift, position)
    row.original = original
    if (position === 0) row.recordPage = `../reportModel/${agency.regionCode}/liftRecordFJ.html`
    if (!ago) return
    const report = documentOf(state, original.reportCode)!
    const record = repeatedRecord(agency, row.lift, report.fields)
    walkRecord(state, agency, row, record, { ...record, REPORTTYPE: '6', MODEURL: record.MODEURL!.replace('Record', 'Report'), JYJL: '复检合格' }, 6)
    row.testResult = '1'
    backdate(state, row, ago)
  })
}
