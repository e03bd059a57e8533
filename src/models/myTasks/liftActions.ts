import { regionForm } from '@/common/pageAddress'
import type { Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import type { Params } from '@/host/windows'
import type { Lift } from './lifts'
import type { Task } from './taskFields'

/** What a tap on a lift's button leads to. */
export type Step =
  | { say: string }
  /** A form at the server's address, or its read-only view. */
  | { form: string; params: Params }
  | { view: string; params: Params }
  | { picker: 'vqReportModal' | 'jjReportModal'; params: Params }
  | { ask: string; then: Step }
  /** The choice of correspondence sheets. */
  | 'correspondence'

/** How a button shows that its paper is missing, unfinished or not valid: the look, and a word. */
type Mark = readonly [look: 'missing' | 'open' | 'held' | 'review' | 'returned' | 'void', word: string]

export interface LiftAction {
  text: string
  /** The text on the cards of the device's copies, where it differs; '' where they have no such button. */
  storedText?: string
  mark?: (lift: Lift, stored: boolean, held: boolean) => Mark | undefined
  /**
   * How the server is asked for the task first: it must answer before anything opens, unless the lift is one that `worksOffline`.
   * Any other button asks only before it denies something.
   */
  asksServer?: (tinfoId: string) => Fields
  worksOffline?: (lift: Lift, held: boolean) => boolean
  /** A button without it does nothing. */
  tap?: (lift: Lift, task: Task) => Step
}

const missing: Mark = ['missing', '未生成']
const review: Mark = ['review', '审核中']
const returned: Mark = ['returned', '已退回']
const voided: Mark = ['void', '已作废']

const missingWithout = (code: keyof Lift) => (lift: Lift) => (lift[code] ? undefined : missing)

/** A record without a verifier and without a report lies with its inspector, new or returned. */
const isPassedOn = (lift: Lift, report: keyof Lift) => Boolean(lift.jhry || lift[report])

/** What the device holds of a record that lies with its inspector has yet to be uploaded. */
const recordMark = (record: keyof Lift, report: keyof Lift) => (lift: Lift, stored: boolean, held: boolean): Mark | undefined => {
  const passedOn = isPassedOn(lift, report)
  if (held && !passedOn) return ['held', '本机未上传']
  return !lift[record] ? missing : stored || passedOn ? undefined : ['open', '未提交']
}

const isReturned = '该自检报告已退回!'
const isVoid = '该自检报告已作废!'

/** How a sheet reads the states of a self-check report; the state 1 is approved. */
interface SelfCheckStates {
  marks: Record<string, Mark>
  otherwise?: Mark
  /** What a tap says; any other state has no report yet. */
  refusals: Record<string, string>
  leavesOut?: 'sinfoId'
  storedText?: ''
}

/** On copies from the device the states 2 and 4 read the other way round. */
const storedMarks: Record<string, Mark> = { 0: review, 2: returned, 3: voided }

const selfCheckReport = ({ marks, otherwise, refusals, leavesOut, storedText }: SelfCheckStates): LiftAction => ({
  text: '自检报告',
  storedText,
  mark({ isCheck }, stored) {
    if (isCheck === '1') return undefined
    return (stored ? storedMarks : marks)[isCheck] ?? (isCheck && otherwise ? otherwise : missing)
  },
  tap({ isCheck, sinrNum, testCode, tinfoId, sinfoId }) {
    const refusal = refusals[isCheck]
    if (refusal) return { say: refusal }
    if (isCheck !== '1' || !sinrNum || !testCode) return { say: '该电梯还未生成自检报告!' }
    return { view: sinrNum, params: { tinfoId, liftId: '', ...(!leavesOut && { sinfoId }), testCode, fatherUrl: 'taskManage' } }
  },
})

const newRecordQuestions: Record<string, string> = {
  0: '该电梯对应的自检报告正在审核中，是否还继续新增原始记录？',
  3: '该电梯对应的自检报告已作废，是否还继续新增原始记录？',
  4: '该电梯对应的自检报告已撤回，是否还继续新增原始记录？',
}
const withoutSelfCheck = '该电梯对应的自检报告还未生成，是否还继续新增原始记录？？'

function periodicRecord(lift: Lift, { tinfoId = '', distrMan = '' }: Task): Step {
  const { sinfoId, liftId, testCode, origlCode, cirdNum, isCheck } = lift
  if (isPassedOn(lift, 'reportCode')) {
    return { view: cirdNum, params: { origlCode, fatherUrl: 'taskManageChakan', sinfoId, tinfoId, ReportFlag: 1 } }
  }
  const common = { sinfoId, tinfoId, testCode, distrMan, recordFalg: 1 }
  if (origlCode) return { form: cirdNum, params: { ...common, origlCode, reportUrl: cirdNum } }
  const opening: Step = cirdNum
    ? { form: cirdNum, params: { ...common, liftId, reportUrl: cirdNum, modalFlag: true } }
    : { picker: 'vqReportModal', params: { ...common, liftId, modeType: 3 } }
  return isCheck === '1' ? opening : { ask: newRecordQuestions[isCheck] ?? withoutSelfCheck, then: opening }
}

function supervisionRecord(lift: Lift, { tinfoId = '', distrMan = '', testProp, constType }: Task): Step {
  const { sinfoId, liftId, testCode, inspectRecord, spirNum } = lift
  if (isPassedOn(lift, 'inspectCode')) {
    return { view: spirNum, params: { inspectRecord, fatherUrl: 'taskManageJJChakan', sinfoId, tinfoId, ReportFlag: 1, testCode } }
  }
  const common = { sinfoId, tinfoId, testCode, distrMan, recordFalg: 1 }
  if (inspectRecord) return { form: spirNum, params: { ...common, inspectRecord, reportUrl: spirNum } }
  if (spirNum) return { form: spirNum, params: { ...common, liftId, inspectRecord, reportUrl: spirNum, modalFlag: true } }
  // 5 are the templates for installations, 9 those for other construction work.
  const modeType = testProp === '2' && constType !== '1' ? 9 : 5
  return { picker: 'jjReportModal', params: { ...common, liftId, modeType } }
}

function repeatedRecord(lift: Lift): Step {
  const { sinfoId, tinfoId, liftId, repeatCode, reportCode, origlCode, rirdNum, cirdNum } = lift
  if (isPassedOn(lift, 'secondCode')) return { view: rirdNum, params: { repeatCode } }
  const common = { sinfoId, tinfoId, liftId, origlCode, recordUrl: cirdNum }
  if (repeatCode) return { form: rirdNum, params: { ...common, repeatCode, fjRecordFalg: 1, reportUrl: rirdNum } }
  const form = rirdNum || regionForm('liftRecordFJ')
  return { form, params: { ...common, reportCode, fjRecordFalg: '', reportUrl: form } }
}

const noRecord = '该电梯原始记录未生成!'
const noReport = '该电梯定检报告未生成!'

/** Opens the read-only view at one of the lift's addresses when the lift has all that `needs` names. */
const viewWhen = (needs: (keyof Lift)[], address: keyof Lift, params: (lift: Lift, task: Task) => Params, otherwise: string) =>
  (lift: Lift, task: Task): Step =>
    needs.every((name) => lift[name]) ? { view: lift[address] ?? '', params: params(lift, task) } : { say: otherwise }

const correspondence: LiftAction['tap'] = ({ reportCode }) => (reportCode ? 'correspondence' : { say: '请先生成检验报告!' })
const existingCorrespondence: LiftAction['tap'] = ({ type = '' }) => (['1', '2', '3'].includes(type) ? 'correspondence' : { say: '该电梯没有检验报告!' })

const periodicTask = (tinfoId: string): Fields => ({ tinfoId, staffId: session('staffIdVq') })

export const periodicActions: LiftAction[] = [
  selfCheckReport({ marks: { 0: review, 3: voided, 4: returned }, refusals: { 3: isVoid } }),
  {
    text: '原始记录',
    mark: recordMark('origlCode', 'reportCode'),
    asksServer: periodicTask,
    // A new record is filled from the device's copies and kept there until there is a network.
    worksOffline: (lift, held) => (held || !lift.origlCode) && !isPassedOn(lift, 'reportCode'),
    tap: periodicRecord,
  },
  {
    text: '检验报告',
    mark: missingWithout('reportCode'),
    tap: viewWhen(
      ['reportCode'], 'cinrNum',
      ({ reportCode, sinfoId }, { tinfoId }) => ({ reportCode, fatherUrl: 'taskManageChakan', sinfoId, tinfoId, reportFalg: 1 }),
      noReport,
    ),
  },
  { text: '结论反馈', storedText: '检验结论', asksServer: periodicTask, tap: correspondence },
]

export const periodicViewActions: LiftAction[] = [
  selfCheckReport({ marks: { 2: returned, 3: voided }, refusals: { 2: isReturned, 3: isVoid }, leavesOut: 'sinfoId' }),
  {
    text: '原始记录',
    mark: missingWithout('origlCode'),
    tap: viewWhen(['origlCode'], 'cirdNum', ({ origlCode }) => ({ origlCode, fatherUrl: 'taskManageChakan' }), noRecord),
  },
  {
    text: '检验报告',
    mark: missingWithout('reportCode'),
    tap: viewWhen(['reportCode'], 'cinrNum', ({ reportCode }) => ({ reportCode, fatherUrl: 'taskManageChakan', reportFalg: 1 }), noReport),
  },
  { text: '检验结论', tap: existingCorrespondence },
]

export const supervisionActions: LiftAction[] = [
  selfCheckReport({
    marks: { 2: returned, 3: ['returned', '已作废'], 4: returned },
    otherwise: ['returned', '未生成'],
    refusals: { 2: isReturned, 3: isVoid, 4: isReturned },
    storedText: '',
  }),
  {
    text: '监督记录',
    mark: recordMark('inspectRecord', 'inspectCode'),
    asksServer: (tinfoId) => ({ tinfoId }),
    worksOffline: (lift, held) => held && !isPassedOn(lift, 'inspectCode'),
    tap: supervisionRecord,
  },
  {
    text: '监督报告',
    mark: missingWithout('inspectCode'),
    tap: viewWhen(
      ['inspectCode'], 'spinrNum',
      ({ inspectCode, sinfoId }, { tinfoId }) => ({ inspectCode, fatherUrl: 'taskManageJJChakan', sinfoId, tinfoId, reportFalg: 1 }),
      noReport,
    ),
  },
  { text: '结论反馈' },
]

export const supervisionViewActions: LiftAction[] = [
  {
    text: '监督记录',
    mark: missingWithout('inspectRecord'),
    tap: viewWhen(['inspectRecord'], 'spirNum', ({ inspectRecord }) => ({ inspectRecord, fatherUrl: 'taskManageJJChakan' }), noRecord),
  },
  {
    text: '监督报告',
    mark: missingWithout('inspectCode'),
    tap: viewWhen(['inspectCode'], 'spinrNum', ({ inspectCode }) => ({ inspectCode, fatherUrl: 'taskManageJJChakan', reportFalg: 1 }), noReport),
  },
  { text: '检验结论', tap: existingCorrespondence },
]

/** The periodic papers that are inspected again, and the repeated inspection's own. */
const repeatedActions = (sheet: string, record: Pick<LiftAction, 'mark' | 'asksServer' | 'tap'>): LiftAction[] => [
  {
    text: '原始记录',
    tap: viewWhen(
      ['cirdNum', 'origlCode'], 'cirdNum',
      ({ origlCode }) => ({ tinfoId: '', liftId: '', origlCode, fatherUrl: 'taskManageFj' }),
      '该电梯还未生成原始记录!',
    ),
  },
  {
    text: '检验报告',
    tap: viewWhen(
      ['cinrNum', 'reportCode'], 'cinrNum',
      ({ reportCode }) => ({ tinfoId: '', liftId: '', reportFalg: 1, reportCode, fatherUrl: sheet }),
      '该电梯还未生成检验报告!',
    ),
  },
  { text: '复检记录', ...record },
  {
    text: '复检报告',
    mark: missingWithout('secondCode'),
    tap: viewWhen(
      ['secondCode'], 'rinrNum',
      ({ secondCode }) => ({ reportCode: secondCode, fatherUrl: 'taskManageFj', reportFalg: 1 }),
      '该电梯复检报告未生成!',
    ),
  },
]

export const reinspectionActions = repeatedActions('taskManageFj', {
  mark: recordMark('repeatCode', 'secondCode'),
  asksServer: (tinfoId) => ({ tinfoId }),
  tap: repeatedRecord,
})
export const reinspectionViewActions = repeatedActions('taskManageFjChakan', {
  mark: missingWithout('repeatCode'),
  tap: viewWhen(['repeatCode', 'rirdNum'], 'rirdNum', ({ repeatCode }) => ({ repeatCode }), '该电梯还未复检记录!'),
})
