/*
 * Runs drafts through a database in memory: one page object stores, another for the same lift
 * fetches, and the values it ends with are compared. The later tests are about merging: `known`
 * holds what a page got, `values` what it shows, and the difference is what the inspector entered.
 * A draft brings its entries to a page that may know other things by then. Dialogs and session are
 * mocked, so a question is answered with yes only where a test says so.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { session } from '@/common/session'
import { confirmDialog, toast } from '@/host/dialogs'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { liftRecordDJWu } from '../../140000/periodicMachineRoomless'
import { liftRecordDJ } from '../../140000/periodicTraction'
import { loadForm } from '../../pages'
import type { Values } from '../form/fields'
import { withCell } from '../form/landings'
import { sectionOf } from '../form/sections'
import { blankValues } from '../form/stored'
import { fetchDraft, offerDraft, storeDraft } from './drafts'
import type { RecordState } from './recordState'

vi.mock('@/common/session', () => ({ session: vi.fn(() => '7') }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), confirmDialog: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))

/**
 * Any param is '11', so pages opened with the same form and user share one draft. Notes make the
 * page count as unsaved.
 */
const open = (notes = '', { form = liftRecordDJ, loading = 'done' }: Partial<RecordState> = {}) =>
  ({ form, values: { ...blankValues(form), F4: notes }, page: { param: () => '11' }, loading, code: '', known: [blankValues(form)], contested: {}, unsaved: !!notes }) as unknown as RecordState

/**
 * Reads the draft as a user would, through a fresh page. Without a draft the blank values of that
 * page come back.
 */
async function stored(form = liftRecordDJ) {
  const later = open('', { form })
  await fetchDraft(later)
  return later.values
}

beforeEach(useMemoryDatabases)

it('keeps the draft from a record that did not load, until it shows that draft', async () => {
  await storeDraft(open('已更换门锁'))
  const record = open('', { loading: 'failed' })
  // Refused, because the page is still at `failed`. Fetching moves it to `draft`; from then on it
  // may store, and without a question, since the draft it replaces is the one it shows.
  await storeDraft(record)
  await fetchDraft(record)
  expect(record).toMatchObject({ loading: 'draft', values: { F4: '已更换门锁' } })

  record.values.F4 = '已更换门锁和滚轮'
  await storeDraft(record)
  expect((await stored()).F4).toBe('已更换门锁和滚轮')
})

it.each([[false, '已更换门锁'], [true, '厂家自检合格']])('replaces a draft that the page has not shown only after a yes (%s)', async (answer, left) => {
  await storeDraft(open('已更换门锁'))
  vi.mocked(confirmDialog).mockResolvedValueOnce(answer)
  const record = open('厂家自检合格')
  await storeDraft(record)
  // After a no nothing was written, so the page keeps its unsaved mark; after a yes the row has
  // been replaced.
  expect(record.unsaved).toBe(!answer)
  expect((await stored()).F4).toBe(left)
})

it('still counts as unsaved what was entered while the draft was being written, and all after a failure', async () => {
  const record = open('已更换门锁')
  // `storeDraft` takes its entries before its first await, so the change on the next line misses
  // the row. The comparison after the write notices that.
  const storing = storeDraft(record)
  record.values.F4 = '已更换门锁和滚轮'
  await storing
  expect(record.unsaved).toBe(true)

  await storeDraft(record)
  expect(record.unsaved).toBe(false)
  // The String object makes the write fail. `unsaved` is set only after a successful write, so it
  // stays true.
  Object.assign(record, { unsaved: true, values: { ...record.values, XH: Object('TKJ') } })
  await storeDraft(record)
  expect(record.unsaved).toBe(true)
})

it('stores nothing for nobody', async () => {
  // Used up by the check for a logged-in user, which is the first session call in `storeDraft`.
  vi.mocked(session).mockReturnValueOnce('')
  const record = open('已更换门锁')
  await storeDraft(record)
  expect(toast).toHaveBeenLastCalledWith('当前没有人登录，请登录后再存储')
  expect(record.unsaved).toBe(true)
})

it('shows a draft to nobody but its user', async () => {
  await storeDraft(open('已更换门锁'))
  // Somebody else in the same unit: staffId is part of the draft's key, so this look-up finds no
  // row.
  vi.mocked(session).mockImplementation((key) => (key === 'staffIdVq' ? '8' : '7'))
  expect((await stored()).F4).toBe('')
  // Also resets the mock for the tests below, which would otherwise go on as staff 8.
  vi.mocked(session).mockReturnValue('7')
  expect((await stored()).F4).toBe('已更换门锁')
})

it('gives each form its own columns in the table that all share', async () => {
  // This makes the table with the columns of the first form. Storing the second form has to add
  // those it lacks, or its values could not all come back.
  await storeDraft(open('有机房'))
  const record = open('无机房', { form: liftRecordDJWu })
  await storeDraft(record)
  expect(await stored(liftRecordDJWu)).toEqual(record.values)
})

/**
 * Every field of every item at 1, a ground on which the tests below set single failures as 2.
 */
const passed = Object.fromEntries(liftRecordDJ.items.flatMap((item) => item.fields.map((field) => [field.code, '1'])))

/** A page with what it got, and what was entered since. */
function fill(got: Values, entered: Values = {}, more: Partial<RecordState> = {}) {
  // What the page got goes into both `known` and `values`, what was entered into `values` alone.
  // That is how the two can be told apart when a draft is stored.
  const state = open()
  const values = { ...state.values, ...got }
  return Object.assign(state, { known: [values], values: { ...values, ...entered }, unsaved: false, ...more })
}

it.each<[string, Values]>([['less', {}], ['other things', { ...passed, P3_4: '2', P3_4_3: '2', XH: 'TWJ', F3_1: '9.1', JYJL: '2' }]])(
  'brings a new record back as it stood on a page that knows %s of the lift',
  async (_, known) => {
    // The record has no code yet, so the page as it stood wins over what the later one knows: XH
    // goes back from TWJ to TKJ, and JYJL from 2 to 1.
    const stored = fill({ ...passed, SBDM: '3110', XH: 'TKJ', JYJL: '1', BNUM: '0', CNUM: '0' }, { SBDM: '', F4: '已更换门锁' })
    await storeDraft(stored)
    const later = fill(known)
    await fetchDraft(later)
    expect(later.values).toEqual(stored.values)
  },
)

it('adds to a new record what was empty and has stayed so, items as a whole, and judges by both', async () => {
  await storeDraft(fill({ XH: 'TKJ' }, { XH: '', P2_8_4: '1', JYJL: '1', BNUM: '0', CNUM: '0' }))
  // P2_8 was begun in the draft, so the whole item comes from there and the failure in P2_8_2
  // vanishes. P3_4 was untouched and keeps its 2, which leaves CNUM at 1 while BNUM falls to 0.
  // SBDM was empty in the draft and keeps the 3110 of this page.
  const evening = fill({ ...passed, SBDM: '3110', XH: 'TKJ', P2_8: '2', P2_8_2: '2', P3_4: '2', P3_4_3: '2', JYJL: '2', BNUM: '1', CNUM: '1' })
  await fetchDraft(evening)
  // Its model had been emptied, and what the firm says of an item that he has begun counts no more.
  expect(evening.values).toMatchObject({ SBDM: '3110', XH: '', P2_8: '', P2_8_2: '', P2_8_4: '1', P3_4: '2', CNUM: '1', BNUM: '0' })
})

it("adds what was entered to what a colleague has changed since, so that his failures stay", async () => {
  vi.mocked(confirmDialog).mockResolvedValue(true)
  const record = { ...passed, P2_8: '2', P2_8_4: '2', JYJL: '2', BNUM: '1', CNUM: '0' }
  await storeDraft(fill(record, { P2_8: '1', P2_8_4: '1', JYJL: '1', BNUM: '0', F4: '已更换门锁' }, { code: 'R1' }))
  // With a code, an item merges field by field. The correction of P2_8_4 to 1 arrives, but the
  // colleague's P2_8_2 is still 2, so P2_8, JYJL and BNUM end at 2, 2 and 1, although the draft
  // had entered 1, 1 and 0 for them.
  const now = fill({ ...record, P2_8_2: '2', XH: 'TKJ' }, {}, { code: 'R1' })
  await fetchDraft(now)
  expect(now.values).toMatchObject({ XH: 'TKJ', F4: '已更换门锁', P2_8_4: '1', P2_8_2: '2', P2_8: '2', JYJL: '2', BNUM: '1' })
})

it.each([
  ['that has arrived goes without a word', '已更换门锁', 0, '本地尚无报告', {}],
  ['shows what it says beside what a colleague has entered since', '门锁合格', 1, '有 1 处与服务器上的不同，已经标出，请核对。', { F4: '已更换门锁' }],
])('a draft %s', async (_, notes, questions, outcome, contested) => {
  await storeDraft(open('已更换门锁'))
  // Drops the calls counted in earlier tests as well as their answers.
  vi.mocked(confirmDialog).mockReset().mockResolvedValue(true)
  const record = fill({ F4: notes }, {}, { code: 'R1' })
  // A draft whose entries the record already has is deleted here without a dialog, so the fetch
  // below finds none. Where F4 differs, the record keeps 门锁合格 and `contested` holds the text of
  // the draft.
  await offerDraft(record)
  expect(confirmDialog).toHaveBeenCalledTimes(questions)
  await fetchDraft(record)
  expect(toast).toHaveBeenLastCalledWith(outcome)
  expect([record.values.F4, record.contested]).toEqual([notes, contested])
})

it('offers a draft that adds only an instrument without a name, with the year of its number', async () => {
  // The mark is the only entry. It must count as not yet arrived, or the draft would be deleted
  // instead of offered.
  await storeDraft(fill({}, { YQSB14_1: '1' }, { code: 'R1', year: '2026' }))
  vi.mocked(confirmDialog).mockReset().mockResolvedValue(true)
  const record = fill({}, {}, { code: 'R1', year: '' })
  await offerDraft(record)
  expect(record).toMatchObject({ year: '2026', values: { YQSB14_1: '1' } })
})

// Where both have a year the page wins: 2025 against 2026 stays 2025.
it.each([
  ['', '2026', '2026'], ['2025', '', '2025'], ['2025', '2026', '2025'],
])('numbers a record in the year that the page has ("%s"), or else in that of the draft ("%s")', async (year, earlier, numbered) => {
  await storeDraft(fill({}, { F4: '已更换门锁' }, { year: earlier }))
  const record = fill({}, {}, { year })
  await fetchDraft(record)
  expect(record).toMatchObject({ year: numbered, values: { F4: '已更换门锁' } })
})

it('tells without a network when the lift was inspected, and otherwise what the server says of that', async () => {
  const form = await loadForm('140000', 'DJZd')
  // An empty JYRQ spreads to nothing, so such a page keeps the blank values of the form.
  const page = (JYRQ: string, loading: RecordState['loading'] = 'done') => {
    const state = open('', { form, loading })
    return Object.assign(state, { code: 'R1', values: { ...state.values, ...(JYRQ && { JYRQ }) } })
  }
  await storeDraft(page('2026-12-01'))
  const shown = []
  // The page that failed to load has no date and takes 2026-12-01 from the draft; the loaded one
  // has 2026-12-03 and keeps it.
  for (const state of [page('', 'failed'), page('2026-12-03')]) {
    await fetchDraft(state)
    shown.push(state.values.JYRQ)
  }
  expect(shown).toEqual(['2026-12-01', '2026-12-03'])
})

it('offers a draft with a measurement at a landing that the record has lost since', async () => {
  const regional = await loadForm('360000', 'DJ')
  const table = sectionOf(regional, 'landings')!.fields[0]
  const page = (floors: string, cell = '') => {
    const record = { ...blankValues(regional), [table.floors!]: floors }
    // The position lies past the first row of the table, at a landing that exists with 12 floors
    // but not with 1.
    const values = { ...record, [table.code]: withCell(table, record[table.code]!, table.columns + 2, cell) }
    return Object.assign(open('', { form: regional }), { code: 'R1', known: [record], values })
  }
  const questions: number[] = []
  // The empty cell adds nothing, so that draft is deleted unasked, and the second round can store
  // without a question about an older one. The 5 has no place in the shorter record and would be
  // lost silently, so that draft must be offered.
  for (const cell of ['', '5']) {
    await storeDraft(page('12', cell))
    vi.mocked(confirmDialog).mockReset().mockResolvedValue(false)
    await offerDraft(page('1'))
    questions.push(vi.mocked(confirmDialog).mock.calls.length)
  }
  expect(questions).toEqual([0, 1])
})
