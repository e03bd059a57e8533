import { postAjax, type Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { textOf } from '@/host/text'
import { inspectorsIn, secondInspector, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { loadedValues, told } from '../form/stored'
import type { Stored } from './archive'
import type { RecordState } from './recordState'
import { refused } from './sending'

export type Row = Record<string, unknown>
type Task = Partial<Record<'vqStaskInfoList' | 'vqStaskRepeatList', Row[] | null>>

/** A record as the server holds it. */
export const fetchRecord = ({ form, kind }: RecordState, code: string, unitId?: string) => kind.archive.find(form, code, form.reportType, unitId)

/**
 * With whom a record lies, or ''. Its lift's row in the task tells whether it lies with anybody, as a returned one may still name its
 * verifier; with whom, the record tells, as the row may hold his name.
 */
export const holderOf = (stored: Stored, { jhry }: Row) => textOf(jhry) && (textOf(stored.JHRY) || textOf(jhry))

/** The record of an open page. It may have moved on from its verifier, which its lift's row tells, if anybody has asked for that. */
export async function fetchOwn(state: RecordState, lift?: Row, asked = fetchRecord(state, state.code)): Promise<Answer<Stored | null>> {
  const answer = await asked
  if (state.mode !== 'verifier' || !answer.data) return answer
  const named = textOf(answer.data.JHRY)
  if (!named && !lift) {
    // Earlier programs left out whoever had no signature file.
    const task = await findLift(state)
    if (!task.ok) return { ...task, data: undefined }
    lift = task.data
  }
  const own = session('staffIdVq')
  const holder = lift ? holderOf(answer.data, lift) : named
  const isOwn = holder && [own, session('staffNameVq')].includes(holder)
  if (!isOwn) return refused('该记录已不由您校核')
  // So they did with an inspector. He has sent the record, unless its verifier has saved it since.
  const sender = textOf(answer.data.staffId)
  const JYRY = textOf(answer.data.JYRY) || (sender === own ? '' : sender)
  return { ...answer, data: { ...answer.data, JYRY, JHRY: own } }
}

/** What a stored record says, in the fields of its form, and when the lift was inspected. */
export function storedValues(form: RecordForm, stored: Stored): Values {
  const [, second = ''] = inspectorsIn(textOf(stored.JYRY))
  return { JYRQ: told('JYRQ', textOf(stored.JYRQ)), ...loadedValues(form, stored), ...(form.byCode.has(secondInspector) && { [secondInspector]: second }) }
}

/** The server's key of a record, and whose it is. */
export const ownersOf = (stored: Stored) => ({ key: textOf(stored.TRTID), inspector: textOf(stored.JYRY).split(',')[0]!, verifier: textOf(stored.JHRY) })

/** The lift of a page as its task has it now, whatever has been concluded of it. */
export async function findLift({ page }: Pick<RecordState, 'page'>): Promise<Answer<Row | undefined>> {
  const question = { tinfoId: page.param('tinfoId'), testResult: 1, staffId: session('staffIdVq') }
  const task = await postAjax<Task | null>('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById', question)
  if (!task.ok) return { ...task, data: undefined }
  const lifts = [...(task.data?.vqStaskInfoList ?? []), ...(task.data?.vqStaskRepeatList ?? [])]
  return { ok: true, data: lifts.find((lift) => textOf(lift.sinfoId) === page.param('sinfoId')), message: '' }
}

/** Whether a lift's row names another report than a page shows: a server may keep that one, and not every row names any. */
export const isReplaced = (named: unknown, shown: string) => ![shown, ''].includes(textOf(named))

/**
 * The record that the server holds by now; null without any. A new page may have one, too: an upload without an answer has
 * arrived, or a colleague has been faster. It is changed from now on, and not added again.
 */
export async function findStanding(state: RecordState, lift?: Row, asked?: ReturnType<typeof fetchRecord>): Promise<Answer<Stored | null>> {
  // Without a record its task names none.
  state.code ||= textOf(lift?.[state.kind.recordCode])
  if (!state.code) return { ok: true, data: null, message: '' }
  const answer = await fetchOwn(state, lift, asked)
  if (!answer.data) return answer.ok ? refused('没有找到该记录') : answer
  Object.assign(state, ownersOf(answer.data))
  return answer
}
