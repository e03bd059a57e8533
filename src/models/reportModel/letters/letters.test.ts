/*
 * Checks how letters to a user unit are turned into requests, filled on the page, brought back and
 * saved. Session, network and dialogs are mocked, while the letter code and the form engine run
 * for real. Most cases build a state with `open`, fill it through `showLetter` or `showEntries`,
 * and pass it to `saveLetter`, which asks the mocked `postAjax` what stands there before it
 * stores. The shared `server` object plays the far side: tests change it between steps to act as a
 * colleague, a lost answer or a withdrawn report, and `beforeEach` sets it back.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { postAjax, type Fields } from '@/common/postAjax'
import { alertDialog, confirmDialog } from '@/host/dialogs'
import type { AppWindow } from '@/host/windows'
import type { Values } from '../engine/form/fields'
import { letters } from './letters'
import { loadForm } from '../pages'
import { letterRequest, problemsOf, problemText } from './requests'
import { saveLetter, showEntries, showLetter, type LetterState } from './saving'

/**
 * Hoisted because vitest moves `vi.mock` above the imports. The mocked `session` reads this object
 * at each call, so a test can change the region midway.
 */
const user = vi.hoisted(() => ({ regionCodeVq: '140100', unitIdVq: '7', staffIdVq: '7' }) as Record<string, string>)
vi.mock('@/common/session', () => ({ session: (name: string) => user[name] }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))
vi.mock('@/host/dialogs', () => ({ alertDialog: vi.fn(), confirmDialog: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))

const letterOn = (page: string) => letters.find((letter) => letter.page === page)!

/**
 * Order is of no account here, since both sides are sorted before they are compared.
 */
const problem = 'BJDWMC SBNUM SCENE SBPZ SBDM PUTPROBLEM PUTSTATE JYRY JYRQ GETSTATE SJDWJSR SJRQ CLRESULT SJDWZGFZR CLRQ'
const notice = 'BJDWMC SBPZ ZGRQ SBDM SBBZ SBNUM BJDWJSR JYRY JSRQ'

it.each([
  ['liftContactSheet', 'VqVRMOTestLiaison', `${problem} ZGRQ OTHERSTATE`, ''],
  ['liftOpinionNotice', 'VqVRMOTestNotice', problem, ''],
  ['liftNoticeSheet', 'VqVRMOTestCnotice', notice, ' CNOTEIDD'],
])('%s is stored with all that stands in it, and changed under its own key', (page, resource, fields, key) => {
  const letter = letterOn(page)
  // `other` belongs to no letter and must not reach the body; the blanks around 门锁 must be trimmed
  // off.
  const stored = { CNOTEIDD: '501', BJDWMC: '甲', CLRQ: '2026-01-02', PUTSTATE: '2', PUTPROBLEM: ' 门锁 ', other: 'x' }
  const requests = [false, true].map((exists) => letterRequest(letter, { param: (name: string) => name } as AppWindow, stored, exists))
  expect(requests.map(([path]) => path)).toEqual([`/hqlx/vrmo/${resource}/add${resource}`, `/hqlx/vrmo/${resource}/update${resource}`])
  // Adding also names the lift, the task and the form's address. A change leaves those out, and
  // only the letter with a `key` sends CNOTEIDD instead.
  expect(requests.map(([, body]) => Object.keys(body).sort().join(' '))).toEqual(
    [`unitId PREPORTCODE LIFTID sinfoId MODEURL ${fields}`, `unitId PREPORTCODE ${fields}${key}`].map((keys) => keys.split(' ').sort().join(' ')),
  )
  expect(requests[1]![1]).toMatchObject(key ? { CNOTEIDD: '501' } : { PUTPROBLEM: '门锁', PUTSTATE: '2', CLRQ: '2026-01-02' })
})

it('names the agency in every region but one', () => {
  user.regionCodeVq = '360100'
  const [, body] = letterRequest(letterOn('liftContactSheet'), { param: (name: string) => name } as AppWindow, {}, false)
  // Set back before the assertion, because `beforeEach` doesn't restore `user` and a failing
  // `expect` would leave region 36 to the tests after it.
  user.regionCodeVq = '140100'
  expect(body).not.toHaveProperty('unitId')
})

it('names as many problems as its field has room for, and counts them all', () => {
  const text = problemText(Array.from({ length: 40 }, (_, index) => `2.8（${index + 1}）`))
  // With 31 items named the text has 249 characters: 208 for the items, 30 separators and 11
  // around them. A 32nd would make it 257, over the field's 255.
  expect(text).toMatch(/^该报告2\.8（1）、.*、2\.8（31）等40项存在问题$/)
  expect(text.length).toBeLessThanOrEqual(255)
})

/** The server with one report, or none any more, and at most one letter. The lift's row may name another report. */
const server = { conclusion: '' as string | null, letter: null as Fields | null, answers: true, reportCode: '' }
const ok = (data: unknown) => ({ ok: true, data, message: '' }) as const
/**
 * Only paths that add or change a letter count; queries match nothing and drop out through the
 * empty array.
 */
const saves = () => vi.mocked(postAjax).mock.calls.flatMap(([path]) => /(add|update)Vq/.exec(path)?.[1] ?? [])

beforeEach(() => {
  // `reportCode` is also what the page's `param('reportCode')` returns, so by default the lift's
  // row names the very report that the letter is about.
  Object.assign(server, { conclusion: '2', letter: null, answers: true, reportCode: 'reportCode' })
  // Queries are told apart by the end of their path, and whatever remains is taken as a save. The
  // reset concerns `postAjax` alone, not the calls that the dialog mocks have counted.
  vi.mocked(postAjax).mockReset().mockImplementation(async (path, fields = {}) => {
    if (path.endsWith('ByMap')) return ok(server.conclusion === null ? null : { JYJL: server.conclusion })
    if (path.endsWith('ByReportCode')) return ok(server.letter)
    if (path.endsWith('InfoById')) return ok({ vqStaskInfoList: [{ sinfoId: 'sinfoId', reportCode: server.reportCode }] })
    // Stored before `answers` is looked at, so a save whose answer gets lost has still arrived.
    server.letter = { ...server.letter, ...fields }
    return server.answers ? ok(null) : { ok: false, why: 'failed', data: undefined, message: '网络连接异常!' }
  })
})

const open = (page: string, values: Values = {}): LetterState => ({
  letter: letterOn(page), page: { param: (name: string) => name } as unknown as AppWindow,
  exists: false, values, unsaved: true, known: [{}], contested: {},
})

// A new letter is refused where the report's conclusion differs from its `concludes`: '1' for the
// notice sheet, '2' for the opinion notice. The contact sheet has none and passes with both.
it.each([
  ['liftNoticeSheet', '2', '检验报告的结论为不合格，不能出具特种设备检验初步结论通知单'], ['liftNoticeSheet', '1', ''],
  ['liftOpinionNotice', '1', '检验报告的结论为合格，不能出具特种设备检验工作意见通知书'], ['liftOpinionNotice', '2', ''],
  ['liftContactSheet', '1', ''], ['liftContactSheet', '2', ''],
])('%s about a lift whose report says %s: "%s"', async (page, conclusion, message) => {
  server.conclusion = conclusion
  expect((await saveLetter(open(page))).message).toBe(message)
  expect(saves()).toEqual(message ? [] : ['add'])
})

it('corrects a letter that its report has outgrown, and names who does where nobody was named', async () => {
  const state = { ...open('liftOpinionNotice'), exists: true }
  server.letter = { PUTPROBLEM: '门锁', JYRY: null! }
  showLetter(state, server.letter)
  // Conclusion '1' would forbid a new opinion notice, but `findStanding` skips that check once the
  // server holds the letter.
  Object.assign(server, { conclusion: '1' })
  state.values.PUTPROBLEM = '缓冲器'
  // The array is evaluated in order, so `server.letter` is read after the save has replaced it.
  // JYRY falls back to the staff id of the session.
  expect([await saveLetter(state), server.letter]).toMatchObject([{ ok: true }, { PUTPROBLEM: '缓冲器', JYRY: '7' }])
})

it.each([
  ['liftContactSheet', 'has been withdrawn', { conclusion: null }],
  ['liftNoticeSheet', 'has been withdrawn', { conclusion: null }],
  ['liftContactSheet', 'was made anew, though the server keeps it', { reportCode: 'B2' }],
])('stores no %s about a report that %s', async (page, _, now) => {
  // A withdrawn report comes back as null. One made anew can still be read, but the lift's row
  // names B2 instead of the page's code. Both end in the same refusal before anything is sent.
  Object.assign(server, now)
  expect(await saveLetter(open(page))).toMatchObject({ ok: false, message: '检验报告已经撤回或重新生成，请返回任务单查看' })
  expect(saves()).toEqual([])
})

it('stores a letter where the row of the lift names no report', async () => {
  server.reportCode = ''
  expect(await saveLetter(open('liftContactSheet'))).toMatchObject({ ok: true })
})

it.each([
  ['of all that failed', () => loadForm('140000', 'DJ'), '该报告2.8（4）、3.10项存在问题'],
  ['of what a report lists whose form is unknown', async () => undefined, '该报告2.8（4）项存在问题'],
  ['the same where the form does not arrive', () => Promise.reject(new Error()), '该报告2.8（4）项存在问题'],
])('tells the user unit %s', async (_, findForm, text) => {
  // Answers the report query in place of the default. P3_10 is missing from UNQUALIFIED, so it is
  // told only where the form is there to find it; 2.8（4） is listed and needs no form.
  vi.mocked(postAjax).mockResolvedValueOnce(ok({ MODEURL: 'x', UNQUALIFIED: '2.8（4）:B', P2_8: '2', P2_8_4: '2', P3_10: '2' }))
  expect(await problemsOf('F1', findForm)).toBe(text)
})

it('changes a letter whose saving got no answer, and does not add it again', async () => {
  const state = open('liftContactSheet', { PUTPROBLEM: '门锁' })
  server.answers = false
  await saveLetter(state)
  server.answers = true
  state.values.PUTPROBLEM = '门锁、缓冲器'
  // The second save finds the letter on the server, which sets `exists` and turns the request into
  // an update.
  expect(await saveLetter(state)).toMatchObject({ ok: true })
  expect([saves(), server.letter?.PUTPROBLEM, vi.mocked(confirmDialog).mock.calls]).toEqual([['add', 'update'], '门锁、缓冲器', []])
})

it.each([
  ['nothing where a colleague has taken up his words', '缓冲器', '门锁', {}],
  ['on all that he has written where a colleague has written on', '缓冲器、限速器', '轿门', { PUTPROBLEM: '缓冲器、限速器\n门锁' }],
])('leaves an inspector to decide %s', (_, written, stored, contested) => {
  const state = { ...open('liftContactSheet'), exists: true }
  showLetter(state, { PUTPROBLEM: stored })
  // Both rows began from 缓冲器. In the first he changed nothing, so the stored 门锁 stands and settles
  // the equal contested text. In the second his longer text meets 轿门, so it waits together with
  // the older 门锁, one per line.
  showEntries(state, { values: { PUTPROBLEM: written }, known: [{ PUTPROBLEM: '缓冲器' }], contested: { PUTPROBLEM: '门锁' } })
  expect([state.values.PUTPROBLEM, state.contested]).toEqual([stored, contested])
})

it('knows its own letter again after a restart', async () => {
  const [first, next] = [open('liftContactSheet', { PUTPROBLEM: '门锁' }), open('liftContactSheet')]
  server.answers = false
  await saveLetter(first)
  server.answers = true
  // `next` gets only the entries, not `exists`; the save has to find out by itself that the letter
  // is there.
  showEntries(next, first)
  expect([await saveLetter(next), vi.mocked(alertDialog).mock.calls, saves()]).toMatchObject([{ ok: true }, [], ['add', 'update']])
})

it('comes back as it stood, whatever the page fills in by then', () => {
  const [morning, evening] = [open('liftContactSheet'), open('liftContactSheet')]
  showLetter(morning, { PUTPROBLEM: '该报告2.8项存在问题', BJDWMC: '甲', SBPZ: '' })
  Object.assign(morning.values, { BJDWMC: '' })
  showLetter(evening, { PUTPROBLEM: '', BJDWMC: '乙', SBPZ: '电梯' })
  showEntries(evening, morning)
  // The prefilled problems survive an empty evening text, and the name he cleared stays empty
  // despite 乙. SBPZ was empty and untouched in the morning, so it takes the evening's 电梯.
  expect(evening.values).toMatchObject({ PUTPROBLEM: '该报告2.8项存在问题', BJDWMC: '', SBPZ: '电梯' })
})

it('shows what a colleague has written beside its own words, and keeps what the user unit has answered', async () => {
  const state = open('liftContactSheet')
  showLetter(state, { PUTPROBLEM: '门锁', GETSTATE: null })
  // GETSTATE isn't the inspector's to write, yet each save sends it. `findStanding` therefore
  // copies the server's value into the state first; otherwise the empty one loaded earlier would
  // overwrite the answer.
  server.letter = { PUTPROBLEM: '门锁', GETSTATE: '已接收' }
  expect(await saveLetter(state)).toMatchObject({ ok: true })
  expect(server.letter).toMatchObject({ GETSTATE: '已接收' })

  server.letter.PUTPROBLEM = '缓冲器'
  Object.assign(state.values, { PUTPROBLEM: '门锁、限速器', SBNUM: '1' })
  expect(await saveLetter(state)).toMatchObject({ ok: false, message: '' })
  // Both changed PUTPROBLEM from 门锁, so the colleague's text is shown and his own waits in
  // `contested`. Nobody else changed SBNUM, so it simply stays.
  expect([server.letter.PUTPROBLEM, state.values.PUTPROBLEM, state.contested, state.values.SBNUM]).toEqual(['缓冲器', '缓冲器', { PUTPROBLEM: '门锁、限速器' }, '1'])
})

it.each([
  ['the option itself', { PUTSTATE: '2', OTHERSTATE: '' }],
  ['only its words', { PUTSTATE: '4', OTHERSTATE: '限速使用' }],
])('keeps the words of an option where a colleague has chosen another one since, also of who has changed %s', async (_, begun) => {
  const state = open('liftContactSheet')
  showLetter(state, begun)
  server.letter = { PUTSTATE: '1', OTHERSTATE: '' }
  Object.assign(state.values, { PUTSTATE: '4', OTHERSTATE: '夜间停用' })
  await saveLetter(state)
  // OTHERSTATE belongs to option 4. `clearUnchosen` spares it although 1 is shown, because 4 still
  // waits in `contested`; in the second row that comes from the changed words alone.
  expect(state.values).toMatchObject({ PUTSTATE: '1', OTHERSTATE: '夜间停用' })
  expect(state.contested).toEqual({ PUTSTATE: '4' })
})

it.each([
  ['stay as an earlier program has stored them', '2 旧', '2 旧', '2 旧', '2 旧', {}],
  ['go with a tap on another option', '2 旧', '1 ', '2 旧', '1 ', {}],
  ['go with that tap although a colleague has changed them since', '4 旧', '1 ', '4 新', '1 ', {}],
  ['wait with their option for a decision where other words are stored with another one', '4 旧', '4 夜间停用', '2 新', '2 新', { PUTSTATE: '4', OTHERSTATE: '夜间停用' }],
])('the words of an option %s', async (_, begun, own, stored, merged, contested) => {
  // The text before the blank is the option, the text after it its words, so '1 ' means option 1
  // without words.
  const entriesOf = (text: string) => ({ PUTSTATE: text.split(' ')[0]!, OTHERSTATE: text.split(' ')[1]! })
  const [state, reopened] = [open('liftContactSheet'), { ...open('liftContactSheet'), exists: true }]
  showLetter(state, entriesOf(begun))
  Object.assign(state.values, entriesOf(own), { SBNUM: '1' })
  server.letter = { ...entriesOf(stored), BJDWMC: '乙' }
  showLetter(reopened, server.letter)
  // The same merge by the other way in, a page opened again with kept entries. The JSON copy
  // shares no objects with `state`, and it must be taken before the save below changes them.
  showEntries(reopened, JSON.parse(JSON.stringify({ values: state.values, known: state.known, contested: {} })))
  await saveLetter(state)
  for (const shown of [state, reopened]) expect(shown).toMatchObject({ values: { ...entriesOf(merged), BJDWMC: '乙', SBNUM: '1' }, contested })
})
