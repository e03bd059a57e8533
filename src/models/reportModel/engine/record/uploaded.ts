import { postAjax } from '@/common/postAjax'
import { session } from '@/common/session'
import { toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { fetchRecord } from './loading'
import type { RecordState } from './recordState'

type Row = Record<string, unknown>
type Task = Partial<Record<'vqStaskInfoList' | 'vqStaskRepeatList', Row[] | null>>

/**
 * Learns what became of an upload without an answer. A record that has arrived gets its code here, so that it is
 * changed from now on and not added again. False when the server doesn't answer this either.
 */
export const findUploaded = (state: RecordState): Promise<boolean> =>
  waiting(async () => {
    const key = { tinfoId: state.page.param('tinfoId'), staffId: session('staffIdVq') }
    const task = await postAjax<Task | null>('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById', key)
    const lifts = [...(task.data?.vqStaskInfoList ?? []), ...(task.data?.vqStaskRepeatList ?? [])]
    const code = textOf(lifts.find((lift) => textOf(lift.sinfoId) === state.page.param('sinfoId'))?.[state.kind.recordCode])
    const record = code ? await fetchRecord(state, code) : undefined
    // A colleague's record is not this one.
    if (record?.data && textOf(record.data.JYRY).split(',')[0] === state.inspector) Object.assign(state, { code, key: textOf(record.data.TRTID) })
    const last = record ?? task
    if (!last.ok) toast(last.message)
    return last.ok
  })
