/*
 * Exercises copying a record and pasting it into another, with storage, server, session and
 * dialogs mocked. Storage is a plain object that lives through the whole run: tests after the
 * first paste the copy R1 that the first one left there, so their order matters. What the user is
 * told is read from the last toast.
 */
import { expect, it, vi } from 'vitest'
import { postAjax } from '@/common/postAjax'
import { mayLose, toast } from '@/host/dialogs'
import { endSession } from '@/models/login/logInAndOut'
import { loadForm } from '../../pages'
import { blankValues } from '../form/stored'
import { copyRecord, pasteRecord } from './copy'
import { kindOf } from './kinds'
import type { RecordState } from './recordState'

const form = await loadForm('510000', 'JJ')

/**
 * The mock factories are hoisted above this line, but their functions touch the object only when
 * called, after it exists.
 */
const stored: Record<string, string> = {}
vi.mock('@/host/storage', () => ({
  pageStorage: { get: (key: string) => stored[key] ?? '', set: (key: string, value: string) => (stored[key] = value), remove: (key: string) => delete stored[key] },
}))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))
vi.mock('@/common/session', async (original) => ({ ...(await original<object>()), session: () => '3' }))
// `mayLose` gives undefined here, which counts as a no.
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), mayLose: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))

const open = (more: Partial<RecordState> = {}) =>
  ({ form, kind: kindOf(form.reportType), values: { ...blankValues(form), XH: 'TKJ', F4: '原有' }, code: '', loading: 'done', inspector: '7', handler: '8', liftId: '5', key: '', began: {}, ...more }) as unknown as RecordState
const said = () => vi.mocked(toast).mock.lastCall![0]
/**
 * Good for a single request; without a queued answer `postAjax` gives undefined.
 */
const answer = (data: unknown) => vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data, message: '' })

it('copies only what the server holds, and pastes it only into a record of the same kind of lift', async () => {
  await pasteRecord(open())
  expect(said()).toBe('您还没有复制记录！')
  // Neither a record without a code nor one that failed to load may write anything, so `stored` is
  // still empty afterwards.
  for (const record of [open(), open({ code: 'R1', loading: 'failed' })]) copyRecord(record)
  expect([said(), stored]).toEqual(['该报告尚未提交原始记录，请提交后再试！', {}])
  copyRecord(open({ code: 'R1' }))
  expect(stored).toEqual({ copyType: '1', copyRecord: 'R1', copyUnitId: '3' })
  // The copy has type '1', so a form with selfType 2 is turned away before the server is asked.
  await pasteRecord(open({ form: { ...form, selfType: 2 } }))
  expect(said()).toBe('复制记录电梯类型与当前电梯类型不一致！')
  expect(postAjax).not.toHaveBeenCalled()
})

it('pastes what the server holds now; the people and the lift stay', async () => {
  const record = open()
  // The answer carries LIFTID 6, TRTID 9 and other people, none of which may reach the record.
  answer({ P2_7_1: '2', JYJL: '1', LIFTID: '6', TRTID: '9', JYRY: '1', JHRY: '2' })
  await pasteRecord(record)
  expect(record).toMatchObject({ unsaved: true, inspector: '7', handler: '8', liftId: '5', key: '', values: { XH: 'TKJ', P2_7_1: '2' } })
})

it.each<[string, Partial<RecordState>]>([
  ['typed', { unsaved: true }],
  ['fetched from the device', { showsDraft: true }],
  ['saved before', { code: 'R2' }],
])('asks before it replaces what was %s', async (_, more) => {
  const record = open(more)
  await pasteRecord(record)
  // F4 still says 原有 because the question was not answered with a yes, so nothing was fetched or
  // replaced.
  expect([vi.mocked(mayLose).mock.lastCall, record.values.F4]).toEqual([['填写的内容会被复制的记录替换，确定粘贴吗？', '粘贴', record.page], '原有'])
  // Otherwise the next case could pass on the call that this one made.
  vi.mocked(mayLose).mockClear()
})

it('says so when the copied record is gone', async () => {
  const record = open()
  answer(null)
  await pasteRecord(record)
  expect([said(), record.values.F4, record.unsaved]).toEqual(['没有找到复制的记录！', '原有', undefined])
})

it.each([
  ['JJ' as const, 'TWJ', ['尚无本地数据', '报告复制成功', '获取复制记录成功', '电梯类型不匹配!']],
  ['DJ' as const, '', ['本地尚无复制记录', '报告复制成功', '获取复制记录成功!', '电梯类型不匹配!']],
])('in region 360000 copies a record of the device (%s) without signatures, to lifts of its category', async (name, XH, words) => {
  // A copy left by an earlier test would keep the first paste from reporting an empty device.
  for (const key of Object.keys(stored)) delete stored[key]
  const regional = await loadForm('360000', name)
  const heard = []
  const record = open({ form: regional, values: { XH: '', checkMan: 'b.png' } })
  await pasteRecord(record)
  heard.push(said())
  copyRecord(open({ form: regional, values: { XH: 'TWJ', P2_7_2: '2', checkMan: 'a.png' } }))
  heard.push(said())
  await pasteRecord(record)
  heard.push(said())
  // The DJ form takes over the items alone, so its XH stays empty where the JJ form gets TWJ. The
  // signature b.png stays in both.
  expect(record.values).toMatchObject({ XH, P2_7_2: '2', checkMan: 'b.png' })
  await pasteRecord(open({ form: { ...regional, category: '其他类型电梯' } }))
  expect([...heard, said()]).toEqual(words)
})

it.each([
  ['510000', 'JJ', '您还没有复制记录！'],
  ['360000', 'DJ', '本地尚无复制记录'],
] as const)('leaves whoever logs in next nothing to paste (%s)', async (region, name, nothing) => {
  const record = open({ form: await loadForm(region, name), code: 'R1' })
  copyRecord(record)
  // `endSession` is not mocked here. It has to remove the copies under both key names, since the
  // case before this test leaves one under `copyReport` and `stored` must end empty.
  await endSession()
  await pasteRecord(record)
  expect([said(), stored]).toEqual([nothing, {}])
})
