/*
 * Fills the state with one agency's sample work. seedWork adds firms and sites, turns each plan
 * into a task with lifts and rows, and brings failed lifts back in re-inspection tasks. A planned
 * lift goes through addRow, walk, backdate and issueSheet in that order, since the later steps
 * work on the row and documents that the earlier ones left. Ids are counted from the lists in the
 * state, so a change in the order of calls changes them.
 */
import type { Fields } from '../operation.ts'
import { addRecord, addReport, documentOf, renewLift, takeStep, type Stage } from '../road.ts'
import type { LiftRow, Staff, State, Task } from '../state.ts'
import { inRegion36, type Agency } from './agencies.ts'
import { formPage } from './kinds.ts'
import { makeLift, makeSite, seedFirms, type Firm, type Lift, type Site } from './lifts.ts'
import { correspondence, finishedRecord, finishedReport, repeatedRecord, repeatPage, siteConditions } from './papers.ts'
import { day, personName } from './pick.ts'
import { morePlans, plans, type Plan } from './plans.ts'
import { installerReport, selfCheckReport } from './selfCheck.ts'

/**
 * The agency's staff must be in state.staff before this runs, because each task takes its
 * inspector and head from there.
 */
export function seedWork(state: State, agency: Agency) {
  const firms = seedFirms(agency)
  state.firms.push(...firms)
  const first = agency.regionCode === '140000'
  state.sites.push(...Array.from({ length: first ? 500 : 40 }, (_, index) => makeSite(agency, index)))
  for (const plan of plans) addTask(state, agency, firms, plan)
  // Collected before any re-inspection row exists, so the calls below never meet rows they have
  // added. The first two lifts stay open, the others get a finished re-inspection 5 days back.
  // Both slices need a row, so the plans must yield at least three failures.
  const failed = state.rows.filter(({ lift, testResult }) => lift.unitId === agency.unitId && testResult === '2')
  addReinspection(state, failed.slice(0, 2))
  for (const row of addReinspection(state, failed.slice(2), 5)) repeat(state, row, 5)
  if (first) for (const plan of morePlans) addTask(state, agency, firms, plan)
}

const own = <Item extends { unitId: string }>(list: Item[], unitId: string) => list.filter((one) => one.unitId === unitId)

/**
 * With two tasks already there for a unit starting 1400, number is 3 and tinfoId 1400103. The
 * dates shift with ago: for ago 5 the application lies at -14, acceptance at -13, payment at -12
 * and the reserved day at -4.
 */
function makeTask(state: State, site: Site, firm: Firm, testProp: Task['testProp'], { constType, ago = 0 }: Pick<Plan, 'constType' | 'ago'>): Task {
  const { unitId } = site
  const { inspector, head } = peopleOf(state, unitId)
  const number = own(state.tasks, unitId).length + 1
  const task: Task = {
    tinfoId: `${unitId.slice(0, 4)}${100 + number}`,
    testProp,
    unitId,
    staffId: inspector.staffId,
    info: {
      taskCode: `RW${day(-ago - 9).replaceAll('-', '')}${String(number).padStart(3, '0')}`,
      constType: constType ?? '',
      deviceType: '',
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
      unitLinkman: personName(number + 39),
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

function addTask(state: State, agency: Agency, firms: Firm[], plan: Plan) {
  const { unitId } = agency
  // Counted before makeTask pushes, so it is a zero-based index while the task gets number + 1.
  // Re-inspection tasks count too, so plans added after them skip sites; a site must exist for
  // each number reached.
  const number = own(state.tasks, unitId).length
  const site = own(state.sites, unitId)[number]!
  // Firms repeat in turn: with 4 firms, number 5 takes firms[1].
  const firm = firms[number % firms.length]!
  const inspection = plan.constType ? 'JJ' : 'DJ'
  const task = makeTask(state, site, firm, plan.constType ? '2' : '1', plan)
  for (const planned of plan.lifts) {
    const lift = { ...makeLift(agency, site, firm, planned.kind, own(state.lifts, unitId).length + 1), ...planned.machine }
    state.lifts.push(lift)
    const row = addRow(state, task, lift)
    row.isCheck = planned.isCheck ?? '1'
    row.recordPage = planned.picker ? '' : formPage(lift, `liftRecord${inspection}`)
    // A void, returned or withdrawn report has no code to fill a record from.
    if (row.isCheck === '1' || row.isCheck === '0') addSelfCheck(state, row)
    if (planned.stage) {
      const record = finishedRecord(lift, inspection, task.info.constType!, planned.failed)
      walk(state, row, record, finishedReport(lift, record), planned.stage)
    }
    // Runs after walk, because it changes only documents already stored, and before issueSheet,
    // which copies the report's fields. A planned sheet needs a stage above 3, or there is no
    // report to copy.
    if (plan.ago) backdate(state, row, plan.ago)
    if (planned.sheet) issueSheet(state, row, planned.sheet)
  }
}

/**
 * Rows are matched by the task object itself, not by its id. The first lift of task 1400101 gets
 * sinfoId 1400101001, the second 1400101002.
 */
function addRow(state: State, task: Task, lift: Lift) {
  const position = state.rows.filter((row) => row.task === task).length + 1
  const row: LiftRow = {
    sinfoId: `${task.tinfoId}${String(position).padStart(3, '0')}`,
    task, lift, stage: 1, isCheck: '', testCode: '', selfCheckPage: '', recordPage: '', recordCode: '', reportPage: '', reportCode: '',
    inspectors: [], verifier: '', auditor: '', approver: '', testDate: '', testResult: '', nextDate: lift.nextDate, sheet: '',
  }
  task.info.deviceType ||= lift.kind.deviceType
  state.rows.push(row)
  return row
}

/** The report of the firm that maintains the lift, or of the one that installed it. Only installers of traction lifts have a page for theirs. */
function addSelfCheck(state: State, row: LiftRow) {
  const { lift, sinfoId, task } = row
  const supervision = task.testProp === '2'
  const fields = supervision ? installerReport(lift, task.info.constType!) : selfCheckReport(lift)
  // Row 1400101001 of a unit starting 1400 gets 1400ZJ101001.
  row.testCode = `${lift.unitId.slice(0, 4)}ZJ${sinfoId.slice(4)}`
  if (!supervision || lift.kind.deviceType === '1') row.selfCheckPage = formPage(lift, 'liftReportZJ', supervision ? 'AZ' : '')
  state.documents.push({ id: `6${sinfoId}`, code: row.testCode, type: supervision ? '10' : '1', sinfoId, lift, page: row.selfCheckPage, date: fields.ZJRQ!, fields })
}

/** The people who take the sample work along: an agency's first four, and the next who may verify as second inspector. */
function peopleOf(state: State, unitId: string) {
  // The order of state.staff decides the roles. second is undefined where nobody else has the
  // verifier's duty, which matters only when walk fills a DJ record of region 36.
  const people = own(state.staff, unitId)
  const [inspector, verifier, auditor, head] = people as [Staff, Staff, Staff, Staff]
  return { inspector, verifier, auditor, head, second: people.find((one) => one.duty === verifier.duty && one !== verifier)! }
}

/** Takes a lift as far as planned, by the steps that real work takes. */
function walk(state: State, row: LiftRow, record: Fields, report: Fields, stage: Stage) {
  const { inspector, verifier, auditor, head, second } = peopleOf(state, row.lift.unitId)
  // Stage 2 ends with a record that names no verifier, stage 3 with one that does, and from stage
  // 4 on there is a report too.
  const people = { JYRY: inspector.staffId, JHRY: stage > 2 ? verifier.staffId : '', JHRQ: stage > 3 ? day() : '' }
  Object.assign(record, people)
  if (inRegion36(row.lift) && !row.original) {
    const inspection = row.task.testProp === '2' ? 'JJ' : 'DJ'
    // The record names two inspectors, joined by a comma. For JJ the last argument is false, which
    // Object.assign ignores. people stays as it was, so the report below is given the first
    // inspector alone.
    Object.assign(record, siteConditions(row.lift, inspection, people.JYRY, people.JHRY), inspection === 'DJ' && { JYRY: `${inspector.staffId},${second.staffId}` })
  }
  addRecord(state, row, record)
  if (stage > 3) addReport(state, row, Object.assign(report, people, { EDITOR: inspector.staffId, CHECKER: auditor.staffId }), verifier)
  if (stage > 4) takeStep(state, row, { from: 4, to: 5, next: head.staffId }, auditor)
  if (stage > 5) takeStep(state, row, { from: 5, to: 6 }, head)
}

function issueSheet(state: State, row: LiftRow, sheet: '1' | '2' | '3') {
  const report = documentOf(state, row.reportCode)!
  row.sheet = sheet
  // Not every report lists what failed.
  const { UNQUALIFIED } = documentOf(state, row.recordCode)!.fields
  const fields = correspondence(row.lift, sheet, { ...report.fields, UNQUALIFIED })
  state.sheets.push({ type: sheet, reportCode: row.reportCode, unitId: row.lift.unitId, fields })
}

function backdate(state: State, row: LiftRow, ago: number) {
  const date = day(-ago)
  Object.assign(row, { testDate: date, nextDate: day(-ago, 12) })
  renewLift(row)
  for (const document of state.documents) {
    if (document.sinfoId !== row.sinfoId) continue
    document.date = date
    // A field that is still empty stays empty, so a step not yet taken gets no date.
    for (const field of ['JYRQ', 'JHRQ', 'EDITDATE', 'CHECKDATE', 'APPROVEDATE', 'RELEASEDATE']) if (document.fields[field]) document.fields[field] = date
    if (document.fields.XCJYRQ) document.fields.XCJYRQ = row.nextDate
  }
}

/** Lifts that failed come back in a task of their own, until they pass. */
export function addReinspection(state: State, failed: LiftRow[], ago = 0) {
  // failed must hold a row: the site and firm of its first lift stand for the whole task.
  const { site, firm } = failed[0]!.lift
  const task = makeTask(state, site, firm, '3', { ago })
  return failed.map((original, position) => {
    const row = addRow(state, task, original.lift)
    // A lift that fails again keeps pointing to its first inspection, never to a re-inspection.
    row.original = original.original ?? original
    // The others open the form of their region.
    if (position === 0) row.recordPage = repeatPage(row.lift)
    return row
  })
}

/** Takes a re-inspection to its approved report. */
function repeat(state: State, row: LiftRow, ago: number) {
  const record = repeatedRecord(row.lift, documentOf(state, row.original!.reportCode)!.fields)
  // The spread makes the report an object of its own, apart from the record. Its MODEURL turns
  // from liftRecordFJ.html into liftReportFJ.html.
  walk(state, row, record, { ...record, REPORTTYPE: '6', MODEURL: record.MODEURL!.replace('Record', 'Report'), JYJL: '复检合格' }, 6)
  row.testResult = '1'
  backdate(state, row, ago)
}
