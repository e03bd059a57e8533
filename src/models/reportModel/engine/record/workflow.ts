import { postAjax, type Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import { confirmDialog, toast } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { findWindow, type AppWindow } from '@/host/windows'
import type { InspectionKind } from './kinds'
import { refused, sendSeen, sendStep, type Shown } from './sending'
import type { Role } from './staff'
import { findLift, isReplaced } from './standing'

interface Step {
  from: number
  to: number
  /** 1 passes it on, 0 returns it. */
  dealType: 0 | 1
  about: 'record' | 'report'
  /** The queue that no longer holds the row. */
  queue: 'verification' | 'audit' | 'approval'
  done: string
  /** What to say when a return gives no reason; steps without it need none. */
  reasonMissing?: string
}

/** The moves that a person makes without saving a record. */
const steps = {
  returnRecord: { from: 3, to: 2, dealType: 0, about: 'record', queue: 'verification', done: '记录退回成功!' },
  passToApproval: { from: 4, to: 5, dealType: 1, about: 'report', queue: 'audit', done: '提交批准成功!' },
  returnToVerifier: { from: 4, to: 3, dealType: 0, about: 'report', queue: 'audit', done: '报告退回成功!', reasonMissing: '请填写撤回意见!' },
  approve: { from: 5, to: 6, dealType: 1, about: 'report', queue: 'approval', done: '报告批准成功!' },
  returnToAuditor: { from: 5, to: 4, dealType: 0, about: 'report', queue: 'approval', done: '报告退回成功!', reasonMissing: '请填写撤回意见!' },
} satisfies Record<string, Step>

interface Review {
  /** The queue that the report comes from. */
  queue: 'audit' | 'approval'
  passes: keyof typeof steps
  button: string
  /** Whom he chooses to take it next. */
  chooses?: Role
  returns: keyof typeof steps
}

/** What a person may do with a report, by the page parameter `reportFalg`; with any other he reads it. */
export const reviews: Record<2 | 3, Review> = {
  2: { queue: 'audit', passes: 'passToApproval', button: '提交批准', chooses: 'approver', returns: 'returnToVerifier' },
  3: { queue: 'approval', passes: 'approve', button: '批准', returns: 'returnToAuditor' },
}

interface StepDetails<Stored> {
  reason?: string
  /** Who takes it next, where the person chooses. */
  handler?: string
  /** What he has read. */
  shown: Shown<Stored>
}

/** Nobody passes on a report that its lift has no more. */
export const reportGone = refused('这份报告已经撤回或重新生成，请返回列表查看')

/** The steps of pages that have had no answer: they may have been taken all the same. */
const unanswered = new WeakMap<AppWindow, string>()

/** Asks the server for a step and shows its outcome. True when the row has moved on. */
export async function checkReport<Stored>(name: keyof typeof steps, page: AppWindow, kind: InspectionKind, { reason = '', handler, shown }: StepDetails<Stored>): Promise<boolean> {
  const step: Step = steps[name]
  if (step.reasonMissing && !reason) return refuse(step.reasonMissing)

  const fields: Fields = {
    unitId: session('unitIdVq'),
    userId: session('staffIdVq'),
    ...(handler ? { staffId: handler } : {}),
    sinfoId: page.param('sinfoId'),
    tinfoId: page.param('tinfoId'),
    staskDeal: reason,
    reportCode: page.param(step.about === 'record' ? kind.recordCode : kind.reportCode),
    staskState: step.from,
    afterState: step.to,
    testProp: kind.testProp,
    reportType: step.about === 'record' ? kind.recordType : kind.reportType,
    dealType: step.dealType,
  }
  const own = [name, handler].join()
  let isTaken = false
  async function find() {
    // Neither answer has to wait for the other.
    const [lift, standing] = await Promise.all([findLift({ page }), shown.find()])
    // Not every server tells of the task whoever has no part in it.
    if (!lift.ok && lift.why !== 'refused') return { ...lift, data: undefined }
    if (step.about === 'report' && isReplaced(lift.data?.[kind.reported], page.param(kind.reportCode))) return reportGone
    // The row of a re-inspection may not tell how far it has come, but it names who verifies the record.
    const isReturned = step.from === 3 && lift.data && !textOf(lift.data.jhry)
    const state = Number(textOf(lift.data?.stastState)) || (isReturned ? 2 : step.from)
    isTaken = (state - step.to) * (step.to - step.from) >= 0 && unanswered.get(page) === own
    if (isTaken) return { ok: true, data: null, message: '' } as const
    return state === step.from ? standing : refused('该任务的状态已改变，请刷新列表')
  }
  const answer = await sendSeen(page, { ...shown, find }, async () => {
    if (isTaken) return { ok: true, data: null, message: '' }
    const answer = await postAjax('/hqlx/vrmo/vqMtaskInfo/checkReport', fields)
    if (!answer.ok && answer.why === 'failed') unanswered.set(page, own)
    return answer
  })
  if (!answer.ok) return refuse(answer.message)
  toast(step.done)
  findWindow(kind[step.queue])?.reload()
  return true
}

/** Returns a self-check report to the firm that wrote it. True when it has gone. */
export async function retreatZJ(page: AppWindow, kind: InspectionKind, reportCode: string): Promise<boolean> {
  if (!(await confirmDialog('是否退回报告？', '报告退回提示', ['取消', '确定'], page))) return false
  const answer = await sendStep(page, () => postAjax('/hqlx/vrmo/VqTestReportTemplate/selfCheckReport', { reportCode, sinfoId: page.param('sinfoId') }))
  if (!answer.ok) return refuse(answer.message)
  toast('自检报告退回成功!')
  findWindow(kind.sheet)?.reload()
  return true
}

function refuse(message: string) {
  toast(message)
  return false
}
