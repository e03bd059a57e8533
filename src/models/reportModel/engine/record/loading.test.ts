import { expect, it, vi } from 'vitest'
import { postAjax } from '@/common/postAjax'
import { mayLose } from '@/host/dialogs'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { historyYQSB } from './loading'
import type { RecordState } from './recordState'

vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), mayLose: vi.fn(async () => false) }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))

it.each([
  ['', '', '温度计', 0], ['温度计', '', '温度计', 0], ['声级计', '', '声级计', 1], ['', '编号 S-22', '', 1],
])('takes the instruments of the last record, but none in place of the typed "%s" and "%s" unasked', async (name, remark, left, asked) => {
  vi.mocked(mayLose).mockClear()
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, message: '', data: { YQSB14: '温度计', YQSB14_1: '1' } })
  const state = { form, values: { YQSB14: name, YQSB1_2: remark } } as unknown as RecordState
  await historyYQSB(state)
  expect([state.values.YQSB14, vi.mocked(mayLose).mock.calls.length]).toEqual([left, asked])
})
