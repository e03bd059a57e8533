/*
 * Checks how a new record is filled from the server and the device's copies, and how the
 * instruments of the last record are taken over. Most tests go through `begin`, which sets up the
 * copies and the server's answers, runs startRecord on a real form and returns which sources were
 * asked, what chosen fields show and what the person was told. The mocks are shared, so the call
 * counts have to be cleared before each run.
 */
import { expect, it, vi } from 'vitest'
import { postAjax, type Answer } from '@/common/postAjax'
import { storedLift, storedSelfCheck } from '@/common/taskStore'
import { mayLose, toast } from '@/host/dialogs'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { loadForm } from '../../pages'
import { blankValues } from '../form/stored'
import type { Stored } from './archive'
import { kindOf } from './kinds'
import { historyYQSB, startRecord } from './loading'
import type { RecordState } from './recordState'

// Vitest lifts these mocks above the imports, so the loading code gets them from the start.
vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/common/taskStore', () => ({ storedSelfCheck: vi.fn(), storedLift: vi.fn() }))
// The person declines every question here, and waiting just runs its work.
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), mayLose: vi.fn(async () => false), waiting: (work: () => unknown) => work() }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))

// The history holds 温度计 and no remark. The same name typed already loses nothing, so nobody is
// asked; another name, or a remark of any kind, raises the question, and after the refusal the
// values stay as they were.
it.each([
  ['', '', '温度计', 0], ['温度计', '', '温度计', 0], ['声级计', '', '声级计', 1], ['', '编号 S-22', '', 1],
])('takes the instruments of the last record, but none in place of the typed "%s" and "%s" unasked', async (name, remark, left, asked) => {
  vi.mocked(mayLose).mockClear()
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, message: '', data: { YQSB14: '温度计', YQSB14_1: '1' } })
  const state = { form, values: { YQSB14: name, YQSB1_2: remark } } as unknown as RecordState
  await historyYQSB(state)
  expect([state.values.YQSB14, vi.mocked(mayLose).mock.calls.length]).toEqual([left, asked])
})

/**
 * Both `none` and `refused` are answers, which end the use of the device's copy. Only `lost` lets
 * the copy stand in, or is reported where there is none.
 */
const none: Answer<null> = { ok: true, data: null, message: '' }
const refused: Answer<null> = { ok: false, why: 'refused', data: null, message: '系统维护中' }
const lost: Answer<null> = { ok: false, why: 'failed', data: undefined, message: '网络连接异常!' }
const answers = { none, refused, lost }

/** What the server is asked, by what each answer is about. */
const sources = { selfCheck: 'queryVqTestReportTemplateByMap', register: 'queryTestReportInfoByLiftId', task: 'queryVqMobMtaskInfoById' }
type Told = Partial<Record<keyof typeof sources, keyof typeof answers | Stored>>

/** The device has an old self-check report of the lift and old register data, or nothing. */
async function begin(name: Parameters<typeof loadForm>[1], region: string, told: Told, holds = true, testCode = 'Z1', shown = ['XH', 'P1_4', 'WBDWMC']) {
  vi.mocked(storedSelfCheck).mockResolvedValue(holds ? { XH: '旧自检', P1_4: '1' } : undefined)
  vi.mocked(storedLift).mockResolvedValue(holds ? { XH: '旧登记', WBDWMC: '旧维保' } : undefined)
  vi.mocked(toast).mockClear()
  const asked: string[] = []
  vi.mocked(postAjax).mockImplementation(async (path) => {
    // A request is known by the end of its path; any other gets an empty answer and is left out of
    // `asked`.
    const [source] = Object.entries(sources).find(([, end]) => path.endsWith(end)) ?? []
    if (!source) return none
    asked.push(source)
    const answer = told[source as keyof Told]!
    return typeof answer === 'string' ? answers[answer] : { ok: true, data: answer, message: '' }
  })
  const form = await loadForm(region, name)
  const page = { param: (param: string) => (param === 'testCode' ? testCode : '11') }
  const state = { form, page, kind: kindOf(form.reportType), mode: 'new', values: blankValues(form), liftId: '5', loading: 'running' } as unknown as RecordState
  await startRecord(state)
  // What was pre-filled has to be the starting point of the record too, or it would pass for the
  // person's own entries.
  expect([state.loading, state.known]).toEqual(['done', [state.values]])
  return { asked, shows: shown.map((code) => state.values[code]), says: vi.mocked(toast).mock.calls.flat().filter(Boolean) }
}

const register = { XH: '登记', WBDWMC: '登记维保' }

// Columns after the answers: sources asked, then XH, P1_4 and WBDWMC, then messages. In the first
// case the copy of the self-check gives 旧自检 and 1, and the register is not asked. In the second
// the empty answer has already dropped that copy, so the fields stay blank.
it.each<[string, Told, string[], string[], string[]]>([
  ['no answer at all', { selfCheck: 'lost' }, ['selfCheck'], ['旧自检', '1', ''], []],
  ['no report, and then no answer', { selfCheck: 'none', register: 'lost' }, ['selfCheck', 'register'], ['', '', ''], ['网络连接异常!']],
  ['a refusal, and then no answer', { selfCheck: 'refused', register: 'lost' }, ['selfCheck', 'register'], ['', '', ''], ['网络连接异常!']],
  ['no report, and then the register', { selfCheck: 'none', register }, ['selfCheck', 'register'], ['登记', '', '登记维保'], []],
  ['neither', { selfCheck: 'none', register: 'none' }, ['selfCheck', 'register'], ['', '', ''], []],
  ['an object without keys', { selfCheck: {}, register }, ['selfCheck', 'register'], ['登记', '', '登记维保'], []],
])('fills a new record, where the server gives %s, with nothing older than that', async (_, told, asked, shows, says) => {
  expect(await begin('DJ', '140000', told)).toEqual({ asked, shows, says })
})

it('takes no report from the device that the task no longer names, and says where there is nothing to take', async () => {
  // Without a testCode the self-check is neither asked for nor read from the device, so the
  // register's copy is the first one found.
  expect(await begin('DJ', '140000', { register: 'lost' }, true, '')).toEqual({ asked: ['register'], shows: ['旧登记', '', '旧维保'], says: [] })
  expect(await begin('DJ', '140000', { selfCheck: 'lost' }, false)).toEqual({ asked: ['selfCheck'], shows: ['', '', ''], says: ['网络连接异常!'] })
})

const task = { unitName: '现维保' }

// The task comes besides the register and its unitName replaces the register's firm. Where the
// register has no such lift, only DJWu and DJZd still ask for the task. Where it doesn't answer,
// the copy is taken and the loop ends before the task.
it.each<[string, Told, Partial<Record<'DJ' | 'DJWu' | 'DJZd' | 'DJZW', [firm: string, asksTask: boolean, says: string]>>]>([
  ['tells the lift and its task', { register, task }, { DJ: ['现维保', true, ''], DJWu: ['现维保', true, ''], DJZd: ['现维保', true, ''], DJZW: ['现维保', true, ''] }],
  ['tells the lift alone', { register, task: 'lost' }, { DJ: ['登记维保', true, '网络连接异常!'], DJZW: ['登记维保', true, '网络连接异常!'] }],
  ['has no such lift', { register: 'none', task }, { DJ: ['', false, ''], DJWu: ['现维保', true, ''], DJZd: ['现维保', true, ''], DJZW: ['', false, '获取自检报告信息失败'] }],
  ['does not answer', { register: 'lost', task }, { DJ: ['旧维保', false, ''], DJWu: ['旧维保', false, ''] }],
])('names the firm that maintains the lift, where the server of region 360000 %s', async (_, told, expected) => {
  for (const name of Object.keys(expected) as (keyof typeof expected)[]) {
    const { asked, shows, says } = await begin(name, '360000', told)
    // The form's name stands on both sides so that a failure tells which form it was.
    expect([name, shows[2], asked.includes('task'), says.join()]).toEqual([name, ...expected[name]!])
  }
})

// The number 5 must not reach SBPZ, and the name must not depend on an answer.
it.each<[string, Told]>([['knows it by a number', { register: { SBPZ: '5' } }], ['lacks it', { register: 'none' }], ['does not answer', { register: 'lost' }]])(
  'calls a supervised dumbwaiter of region 320000 by its name, where the register %s',
  async (_, told) => expect((await begin('JJZW', '320000', told, true, '', ['SBPZ'])).shows).toEqual(['杂物电梯']),
)
