/*
 * Checks how stored signatures and inspectors' names reach a record's page and what a save sends,
 * above all when answers come late, fail or meet somebody else's change. A faked server answers
 * from the shared variables below, and a save writes its fields back into them, so that a later
 * look finds what was saved. The tests set these variables, work on a page, let the answers
 * arrive, and compare the page's values and known states with the fields sent. Where a test holds
 * an answer back, the order of its calls is the case itself, so moving an await tests something
 * else.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { postAjax, type Fields } from '@/common/postAjax'
import { alertDialog, toast } from '@/host/dialogs'
import { formNames, loadForm } from '../../pages'
import { accepted, blankValues } from '../form/stored'
import type { Stored } from './archive'
import { kindOf } from './kinds'
import { showRecord } from './loading'
import { entriesOf, showEntries } from './putAside'
import { enter, settle, type RecordState } from './recordState'
import { saveRecord } from './saving'
import { signForStaff, useStaffChoice } from './staff'

// Whatever is asked of the session, the answer is '7', so the person at the page is staff member 7
// throughout.
vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/common/reportTables', () => ({ createTable: async () => undefined, firstRow: async () => undefined, deleteRows: async () => undefined }))
// confirmDialog and mayLose aren't here, so a record that makes a save ask one of these questions
// fails its test with an error from vitest.
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), alertDialog: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))

/** What the server holds, and whose signatures. */
let stored: Stored | null = null
let signers: string[]
/** When it tells them. It may not at first. */
let told: Promise<void> | undefined
let isOnline = true
/**
 * The fields of the latest add or update. While it is undefined, nothing has been saved.
 */
let sent: Fields | undefined
vi.mocked(postAjax).mockImplementation(async (path, fields = {}) => {
  const { staffId } = fields as { staffId: string }
  // This comes before the wait for told. A request made online can therefore still hang while a
  // later one fails at once.
  if (!isOnline) return { ok: false, why: 'failed', message: '网络连接异常!', data: undefined }
  if (path.endsWith('queryFileUrlByStaffId')) {
    try {
      await told
    } catch {
      return { ok: false, why: 'failed', message: '', data: undefined }
    }
  }
  // The fields are laid over what stood there, so whatever a save doesn't carry survives it.
  if (/^\/.*\/(add|update)/.test(path)) stored = { ...stored, ...(sent = fields), TRTID: 9 }
  const answers: [end: string, data: unknown][] = [
    ['queryFileUrlByStaffId', signers.includes(staffId) ? { fileUrl: `/files/${staffId}`, filePath: `files/${staffId}` } : null],
    ['queryVqTestReportTemplateByMap', stored],
    ['queryVqMobMtaskInfoById', { vqStaskInfoList: [{ sinfoId: 11, origlCode: stored && 'R1', jhry: stored?.JHRY }] }],
  ]
  // The copy keeps a page from sharing an object with the server's record, where a change to one
  // would show up in the other. A path without an entry above succeeds with undefined data.
  return { ok: true, message: '', data: structuredClone(answers.find(([end]) => path.endsWith(end))?.[1]) } as never
})

const regional = await Promise.all((['DJ', 'DJWu', 'DJZd', 'DJZW', 'JJ', 'JJWu'] satisfies typeof formNames).map((name) => loadForm('360000', name)))
/**
 * Picked by position: form is DJ and escalator is DJZd. Reordering the names above would give the
 * tests other forms.
 */
const [form, , escalator] = regional as [RecordState['form'], unknown, RecordState['form']]
/** A record that lacks nothing. */
const full = Object.fromEntries(escalator.fields.map((field) => [field.code, accepted(field, '1', () => '')]))

/** A page that has just opened: a new record, unless it names another one. */
const open = (more: Partial<RecordState> = {}) =>
  ({
    form, values: blankValues(form), page: { param: () => '11' }, kind: kindOf((more.form ?? form).reportType), mode: 'new', loading: 'done', code: '',
    known: [blankValues(form)], contested: {}, others: [], inspector: '7', verifier: '', handler: '', year: '', submittedTo: '', ...more,
  }) as unknown as RecordState

/** Lets the answers arrive. */
const answered = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  // This forgets the calls but keeps the implementations, so the server set up once above goes on
  // answering.
  vi.clearAllMocks()
  stored = null
  sent = undefined
  told = undefined
  isOnline = true
  signers = ['1', '6', '7']
})

// Each row gives the record, who has a stored signature, and whose signature the page shows in the
// end. In the fourth, 7 has none stored, so that of 6 stays.
it.each<[string, Stored, signers: string[], confirms: string]>([
  ['where nobody has signed', { staffId: '1' }, ['7'], '7'],
  ['in place of the signature of another, whose date the server has kept', { staffId: '1', confirmMan: '6', confirmManImg: '/files/6', JHRQ: '2026-01-02' }, ['6', '7'], '7'],
  ['in place of what another has drawn, whose date the server has cleared', { staffId: '1', confirmMan: 'drawn' }, ['7'], '7'],
  ['but leaves the signature of another where he has none', { staffId: '1', confirmMan: '6', JHRQ: '2026-01-02' }, ['6'], '6'],
  ['but not in place of what he has drawn and saved', { staffId: 7, confirmMan: 'drawn', JHRQ: '2026-01-02' }, ['7'], 'drawn'],
  ['nor on a form that dates nothing', { staffId: '7', confirmMan: 'drawn' }, [], 'drawn'],
])("a verifier's page lets him confirm the record %s", async (_, record, known, confirms) => {
  for (const form of regional) {
    signers = known
    stored = { ...record, JYRY: '1', JHRY: '7', checkMan: '1' }
    const page = open({ form, mode: 'verifier', code: 'R1' })
    showRecord(page, stored)
    await answered()
    expect(page.values).toMatchObject({ confirmMan: confirms, checkMan: '1' })
    // What the page has put in is nobody's change.
    expect(page.known[0]).toMatchObject({ confirmMan: confirms })
  }
})

/** The page of a record that has come to its second verifier. */
function verify(record: Stored = {}) {
  stored = { ...full, JYRY: '1', JHRY: '7', staffId: '1', confirmMan: '6', confirmManImg: '/files/6', TRTID: 9, ...record }
  const page = open({ form: escalator, mode: 'verifier', code: 'R1' })
  // The request for the signature is still on its way when the page is returned. A test that needs
  // its result has to await answered() first.
  showRecord(page, stored)
  return page
}

it('sends the signature of whoever verifies the record, however early he saves', async () => {
  let tell = () => {}
  told = new Promise((resolve) => (tell = resolve))
  const page = verify()
  // Caught before the save, as replaceStored puts a new array in page.known and a successful save
  // leaves just the sent values there. The first entry is still the state that the page began
  // from.
  const { known } = page
  const saving = saveRecord(page)
  await answered()
  // What stands there stays until then, and nobody takes its replacement for a change of the record.
  expect([page.values.confirmMan, sent]).toEqual(['6', undefined])
  tell()
  await answered()
  expect(known[0]).toMatchObject({ confirmMan: '7' })
  await saving
  expect(sent).toMatchObject({ confirmMan: '7' })
})

it('asks again with a save where there was no answer, and never waits for one in vain', async () => {
  const lost = Promise.reject(new Error())
  // In the first round the page's own request fails and the one made by the save succeeds, so 7 is
  // sent. In the second both fail, and the save goes out with the 6 that stood there.
  for (const [later, confirms] of [[undefined, '7'], [lost, '6']] as const) {
    told = lost
    const page = verify()
    await answered()
    told = later
    await saveRecord(page)
    expect(sent).toMatchObject({ confirmMan: confirms })
  }
})

it('says at once that a save has no network, though the signature is still on its way', async () => {
  told = new Promise(() => undefined)
  const page = verify()
  // Set after the page has opened, so its signature request hangs for good. The save has to fail
  // on its own requests before it waits for the signature, or this test would never end.
  isOnline = false
  await saveRecord(page)
  expect(toast).toHaveBeenLastCalledWith('网络连接异常!')
})

it.each([['1'], ['7'], ['']])('leaves what a verifier has drawn and saved as it is, though the server tells of its sender "%s"', async (staffId) => {
  let tell = () => {}
  told = new Promise((resolve) => (tell = resolve))
  const page = verify()
  // Drawn before the stored signature arrives, which then must not replace it.
  enter(page, 'confirmMan', 'drawn')
  tell()
  await saveRecord(page)
  for (const XH of ['TWJ', 'TZJ']) {
    // Somebody else goes on with the record, too.
    stored = { ...stored, staffId, XH }
    // The changed XH makes the stored record unknown to the page, so this save sends nothing and
    // takes the record over with the drawn signature kept.
    await saveRecord(page)
    await answered()
    expect(page).toMatchObject({ values: { confirmMan: 'drawn', XH }, contested: {} })
  }
})

it.each([
  ['where nobody has signed', '', ['7']],
  ['in place of his stored signature', '6', ['7']],
  ['in place of that of another', '6', []],
])('keeps what a verifier draws %s, whoever goes on with the record', async (_, confirmMan, known) => {
  signers = known
  const page = verify({ confirmMan, confirmManImg: confirmMan && '/files/6' })
  await answered()
  enter(page, 'confirmManImg', '/files/drawn')
  enter(page, 'confirmMan', 'drawn')
  const kept = entriesOf(page)
  stored = { ...stored, XH: 'TWJ' }
  await saveRecord(page)
  // Two new pages of the changed record get the same entries, one before its signature has arrived
  // and one after. Both orders must end alike.
  const [early, late] = [verify({ ...stored }), verify({ ...stored })]
  showEntries(early, kept)
  await answered()
  showEntries(late, kept)
  for (const { values, contested } of [page, early, late]) {
    expect(values).toMatchObject({ confirmMan: 'drawn', confirmManImg: '/files/drawn', XH: 'TWJ' })
    expect(contested).toEqual({})
  }
})

it("puts the verifier's signature on no other page", async () => {
  stored = { staffId: '1', JYRY: '7', JHRY: '6' }
  const page = open({ mode: 'inspector', code: 'R1' })
  showRecord(page, stored)
  await answered()
  expect(page.values).toMatchObject({ checkMan: '7', confirmMan: '' })
})

it('brings a draft back with the signature that the page has found since, or with what was drawn', async () => {
  const [morning, evening, next] = [open(), open(), open()]
  for (const page of [evening, next]) {
    signForStaff(page)
    await answered()
  }
  // The morning page never got a signature, so its empty checkMan is no entry and leaves the one
  // found here alone. Once something is drawn there, it counts and wins.
  showEntries(evening, entriesOf(morning))
  expect(evening.values).toMatchObject({ checkMan: '7', checkManImg: '/files/7' })
  enter(morning, 'checkMan', 'drawn')
  showEntries(next, entriesOf(morning))
  expect(next.values.checkMan).toBe('drawn')
})

it('leaves late signatures out where somebody has signed, or where the record is another inspector’s by then', async () => {
  const [signed, taken] = [open(), open()]
  for (const page of [signed, taken]) signForStaff(page)
  // Both requests are still unanswered here, so the drawing and the other inspector's record are
  // in place before the signatures come.
  enter(signed, 'checkMan', 'drawn')
  signers = ['7']
  showRecord(taken, { JYRY: '1' })
  await answered()
  expect([signed, taken].map(({ values }) => values.checkMan)).toEqual(['drawn', ''])
})

// The columns are the second inspector before, the one chosen, the server's JYRY, the second one
// shown afterwards, and what is contested. With '7' before, '8' chosen and '1,7' on the server,
// the colleague left that place unchanged, so 8 stands. With '1,9' against a chosen 8 both have
// changed it: 9 is shown and 8 is kept as contested.
it.each([
  ['the first inspector of that', '', '1', '1,7', '7', {}],
  ['its only inspector', '', '1', '1', '', {}],
  ['an inspector whom another program has stored twice', '', '1', '1,1', '', {}],
  ['another one, who would take the place that the colleague has given him,', '', '8', '1,7', '7', {}],
  ['another one in his own place, which he had before,', '7', '8', '1,7', '8', {}],
  ['another one than the colleague', '', '8', '1,9', '9', { JYRY2: '8' }],
])("names each inspector once where a person finds a colleague's record and has chosen %s", async (_, before, chosen, JYRY, second, contested) => {
  const begun = { ...full, JYRY2: before }
  const page = open({ form: escalator, values: { ...begun }, known: [begun] })
  enter(page, 'JYRY2', chosen)
  // The colleague has been faster.
  stored = { ...full, XH: 'TKJ', JYRY, TRTID: 9 }
  // The page still takes its record for new, so this save meets the colleague's and shows it
  // instead of sending.
  await saveRecord(page)
  expect(alertDialog).toHaveBeenCalledOnce()
  expect(page.values).toMatchObject({ JYRY2: second, XH: 'TKJ' })
  expect(page.contested).toEqual(contested)
  // A contested place stops a save before anything is sent, so each has to be settled first.
  for (const place of Object.keys(contested)) settle(page, place)
  await saveRecord(page)
  expect(sent).toMatchObject({ JYRY: [1, second].filter(Boolean).join() })
})

it('tells of the names what the latest try has brought, and not that of the one before while it waits', async () => {
  const choice = useStaffChoice('verifier', '1')
  isOnline = false
  await choice.list()
  expect(choice.none).toBe('人员名单没有加载成功')
  isOnline = true
  // Not awaited, so that the next line sees the text while the request is under way.
  const listed = choice.list()
  expect(choice.none).toBe('正在加载...')
  await listed
  // The faked server has no entry for names, so the list loads but is empty.
  expect(choice.none).toBe('暂无可选人员')
})
