/*
 * Runs the saving, submitting and returning of records, and the passing on of reports, against a
 * small server kept in this module. The replaced `postAjax` finds an operation by the last part of
 * its path, logs it in `sent` unless it is a query, and lets it work on `stored` and `row`. A test
 * opens a page with `open` or `openStored`, sets a mishap or changes the server's state, takes a
 * step, and compares what was sent and said. `beforeEach` renews `sent`, `stored` and `row` but
 * not `operations`, so a test that replaces an operation has to put it back.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { postAjax, send, type Fields } from '@/common/postAjax'
import { alertDialog, confirmDialog, toast } from '@/host/dialogs'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { liftRecordJJZd } from '../../140000/supervisionEscalator'
import { liftRecordJJ } from '../../140000/supervisionTraction'
import { supervisionTraction } from '../../360000/supervisionTraction'
import { loadForm } from '../../pages'
import { reinspectionForm } from '../../reinspection/reinspection'
import type { Values } from '../form/fields'
import { withItems } from '../form/form'
import { formItems, itemValues } from '../form/repeatedItems'
import { withoutGaps } from '../form/rows'
import { accepted } from '../form/stored'
import { kindOf } from './kinds'
import { entriesOf, showEntries } from './putAside'
import { enter, isMissing, settle, type RecordState } from './recordState'
import { returnRecord, saveRecord, submitToAuditor, submitToVerifier } from './saving'
import { storedValues } from './standing'
import { checkReport } from './workflow'

// Whoever is logged in is '7': each key but the name's gives that number, so '7' as inspector or
// verifier below means the user of the page, and '6' or '8' somebody else.
vi.mock('@/common/session', () => ({ session: (key: string) => (key === 'staffNameVq' ? '王明' : '7') }))
// `confirmDialog` answers undefined, which counts as a no, unless a test queues an answer.
// `waiting` has to run its work, or no step wrapped in it would ever happen.
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), alertDialog: vi.fn(), confirmDialog: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn(), send: vi.fn() }))

/** The server's record of the lift, and what its row in the task says: with whom it lies, and how far it has come. */
let stored: Fields | null
/**
 * The tests use state 3 for a record that lies with its verifier and 4 for one whose report has
 * gone to the auditor.
 */
let row: { jhry?: string; stastState?: number; reportCode?: string }
/**
 * Fields that a request leaves out stay as they were, since the new ones are laid over the old.
 * Code and key are the server's own: whatever a request asks for, the record is R1 with the key 9.
 */
const keep = (fields: Fields) => {
  stored = { ...stored, ...fields, REPORTCODE: 'R1', TRTID: 9 }
  // An empty JHRY doesn't take the record back from anybody. A test in which a record returns to
  // its inspector therefore empties `row.jhry` itself.
  if (fields.JHRY) row.jhry = String(fields.JHRY)
}
/**
 * `reportBody` sends the type of the record less one, so a record of type 3 comes in as report 2
 * and one of type 5 as report 4.
 */
const isReport = ({ REPORTTYPE }: Fields) => ['2', '4'].includes(String(REPORTTYPE))
const operations: Record<string, (fields: Fields) => unknown> = {
  // Reports and records arrive by the same operation. A report changes only the row of the lift;
  // `stored` goes on holding the record it was made from.
  addVqTestReportTemplate: (fields) => void (isReport(fields) ? Object.assign(row, { stastState: 4, reportCode: 'B1' }) : keep(fields)),
  updateVqTestReportTemplate: keep,
  // Only the state moves here; `jhry` still names the verifier after a return.
  checkReport: ({ afterState }) => void (row.stastState = Number(afterState)),
  queryVqTestReportTemplateByMap: () => stored,
  // Every parameter of an opened page is '11', so the second row is its own, and the first must
  // not be mistaken for it. The row has no `origlCode` of a record until one is stored.
  queryVqMobMtaskInfoById: () => ({ vqStaskInfoList: [{ sinfoId: 10, origlCode: 'R0' }, { sinfoId: 11, origlCode: stored && 'R1', ...row }] }),
}

/** What the server does with the next call of an operation: it refuses, its answer is lost on the way, or comes with another flag. */
const mishaps: Record<string, 'refused' | 'lost' | 'failed' | 'flagged'> = {}
/**
 * Requests are logged before their mishap takes effect, so one that is refused or never arrives
 * counts as well.
 */
const sent: [operation: string, fields: Fields][] = []
// The mishaps differ in what the server has done: 'refused' and 'failed' leave it untouched,
// 'lost' carries the operation out and then answers as 'failed' does, and 'flagged' carries it out
// and hands over the data with `ok` false. The page can't tell 'lost' from 'failed' by the answer.
vi.mocked(postAjax).mockImplementation(async (path, fields = {}) => {
  const operation = path.slice(path.lastIndexOf('/') + 1)
  const mishap = mishaps[operation]
  // A mishap strikes once. The next call of the same operation goes through unless the test sets
  // another.
  delete mishaps[operation]
  if (!operation.startsWith('query')) sent.push([operation, fields])
  // The copy keeps page and server apart: without it, a later change to `stored` would show up in
  // data that the page has already received.
  const data = mishap === 'refused' || mishap === 'failed' ? null : structuredClone(operations[operation]!(fields))
  if (mishap === 'flagged') return { ok: false, why: 'refused', message: '', data } as never
  if (mishap) return { ok: false, why: mishap === 'refused' ? 'refused' : 'failed', message: mishap === 'refused' ? '' : '网络连接异常!' } as never
  return { ok: true, message: '', data } as never
})

/**
 * A page with every field filled in: '/' where the field has a `beside`, otherwise '1', each as
 * `accepted` lets it through. The inspector is the user himself, and '6' is the one chosen to get
 * the record next.
 */
const open = (more: Partial<RecordState> = {}) =>
  ({
    form, values: Object.fromEntries(form.fields.map((field) => [field.code, accepted(field, 'beside' in field ? '/' : '1', () => '')])), page: { param: () => '11', close: vi.fn() }, kind: kindOf(form.reportType),
    mode: 'new', loading: 'done', code: '', key: '', known: [{}], contested: {}, others: [], inspector: '7', verifier: '', handler: '6', year: '', submittedTo: '', ...more,
  }) as unknown as RecordState

/** Opens the page of a record that the server holds as the page shows it. */
async function openStored(more: Partial<RecordState> = {}) {
  // `more` can replace the values too, and the stored record is then made from those, so page and
  // server agree at the start whatever a test passes.
  const record = open({ mode: 'inspector', code: 'R1', verifier: '7', ...more })
  stored = { ...record.values, JYRY: '7', JHRY: record.mode === 'verifier' ? '7' : '', TRTID: 9 }
  // What the page has seen of the server is set to just what the server holds. Differences that a
  // test makes afterwards then count as somebody's change.
  record.known = [storedValues(record.form, stored)]
  // Only a verifier's page sets the row, and it replaces the whole of it. A test that wants
  // another row has to set it after opening the page.
  if (record.mode === 'verifier') row = { jhry: '7', stastState: 3 }
  return record
}

// Clearing the mocks forgets their calls but keeps the implementation given to `postAjax` above,
// on which each test relies.
beforeEach(async () => {
  sent.length = 0
  stored = null
  row = {}
  vi.clearAllMocks()
  await useMemoryDatabases()
})

// In both cases the page sees the same network error. After 'lost' the server holds R1, so the
// next save has to change it; after 'failed' it holds nothing, and the next save has to add the
// record.
it.each([
  ['changes the record that has arrived', 'lost', 'updateVqTestReportTemplate', { REPORTCODE: 'R1', TRTID: '9', F4: '更正' }],
  ['adds one that has not', 'failed', 'addVqTestReportTemplate', { F4: '更正' }],
] as const)('after an upload without an answer %s', async (_, mishap, operation, fields) => {
  const record = open()
  mishaps.addVqTestReportTemplate = mishap
  await saveRecord(record)
  expect(record.page.close).not.toHaveBeenCalled()

  record.values.F4 = '更正'
  await saveRecord(record)
  expect(sent.at(-1)).toMatchObject([operation, fields])
  expect(confirmDialog).not.toHaveBeenCalled()
  expect(record.page.close).toHaveBeenCalledOnce()
})

// The second page stands for the restarted program: it knows of the first only the entries that
// were put aside. If it didn't recognize R1 as its own upload, it would report a colleague's
// changes instead of updating.
it('knows its own upload again after a restart without a network', async () => {
  const [first, next] = [open(), open()]
  first.values.F4 = '制动器'
  mishaps.addVqTestReportTemplate = 'lost'
  await saveRecord(first)
  showEntries(next, entriesOf(first))
  await saveRecord(next)
  expect(alertDialog).not.toHaveBeenCalled()
  expect(sent.at(-1)).toMatchObject(['updateVqTestReportTemplate', { REPORTCODE: 'R1', F4: '制动器' }])
})

it('asks for a lift and its record at once before somebody returns it', async () => {
  const record = await openStored({ mode: 'verifier' })
  const answer = vi.mocked(postAjax).getMockImplementation()!
  // Neither question is answered before the other has come.
  let askedBoth = () => {}
  // The first question gets its answer only when the second has been asked. Code that waited for
  // one before asking the other would hang here until the test times out.
  const both = new Promise<void>((resolve) => (askedBoth = resolve))
  vi.mocked(postAjax).mockImplementationOnce((...question) => both.then(() => answer(...question)))
  vi.mocked(postAjax).mockImplementationOnce((...question) => (askedBoth(), answer(...question)))
  await returnRecord(record)
  expect(toast).toHaveBeenLastCalledWith('记录退回成功!')
})

// The lost submission has put '6' into the row. The second try finds the record there and reports
// success without a request, hence one entry in `sent` for two tries.
it('sends no submission again that has arrived without an answer', async () => {
  const record = await openStored()
  mishaps.updateVqTestReportTemplate = 'lost'
  for (const message of ['网络连接异常!', '提交校核成功!']) {
    await submitToVerifier(record)
    expect(toast).toHaveBeenLastCalledWith(message)
  }
  expect(sent).toHaveLength(1)
})

it("names a verifier as his record does, where the lift's row tells his name", async () => {
  const { queryVqMobMtaskInfoById: find } = operations
  // Puts a name in place of each number that the row gives as verifier. It is the name of the
  // logged-in user, although the record says '6', so a page that took its number from the row
  // would go wrong.
  operations.queryVqMobMtaskInfoById = (fields) => JSON.parse(JSON.stringify(find!(fields), (name, value: unknown) => (name === 'jhry' && value ? '王明' : value))) as unknown
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  mishaps.updateVqTestReportTemplate = 'lost'
  for (const save of [submitToVerifier, submitToVerifier, saveRecord]) await save(record)
  await saveRecord(await openStored({ mode: 'verifier' }))
  operations.queryVqMobMtaskInfoById = find!
  // Four saves by the inspector's and the verifier's pages send three requests: the second
  // submission finds the first one arrived. The first value is the handler still chosen on the
  // page.
  expect([record.handler, ...sent.map(([, { JHRY }]) => JHRY)]).toEqual(['6', '6', '6', '7'])
})

// The stored record names '6' from its earlier round, while the row names nobody. Taking the
// record's JHRY as proof of arrival would turn the failed first try into a success; the row
// decides, so two requests go out.
it('submits a returned record that still names its verifier, though the first try has come to nothing', async () => {
  const record = await openStored({ verifier: '6' })
  stored!.JHRY = '6'
  mishaps.updateVqTestReportTemplate = 'failed'
  await submitToVerifier(record)
  await submitToVerifier(record)
  expect([sent.length, row.jhry, vi.mocked(toast).mock.lastCall]).toEqual([2, '6', ['提交校核成功!']])
})

// Once the verifier has the record, a correction must be as complete as a submission: with P2_8_4
// empty and a passing result nothing is sent. When it is filled in, the save goes out and still
// names '6', so the record stays with him.
it('takes no record from a verifier who has got it without an answer, nor gives him half a correction', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  mishaps.updateVqTestReportTemplate = 'lost'
  await submitToVerifier(record)
  enter(record, 'P2_8_4', '')
  record.values.JYJL = '1'
  await saveRecord(record)
  expect([sent.length, vi.mocked(toast).mock.lastCall, [...record.missing]]).toEqual([1, ['请将检验项选择完整!'], expect.arrayContaining(['P2_8_4'])])
  enter(record, 'P2_8_4', '1')
  await saveRecord(record)
  expect(sent.map(([, { JHRY, P2_8_4 }]) => [JHRY, P2_8_4])).toEqual([['6', '1'], ['6', '1']])
  // Whoever has it keeps it, and the page names him.
  record.handler = '5'
  // The server now accepts a request without changing anything, so the row goes on naming '6'
  // while the page has '5' chosen.
  operations.updateVqTestReportTemplate = () => undefined
  await submitToVerifier(record)
  operations.updateVqTestReportTemplate = keep
  expect(record).toMatchObject({ handler: '6', submittedTo: '6' })
})

it('shows first what a colleague has submitted since, and asks for nothing that he has filled in', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  Object.assign(record.values, { P2_8_4: '' })
  // The empty place becomes part of what the page has seen. Otherwise the '1' on the server would
  // meet an entry that looks as if the user had cleared it.
  record.known = [{ ...record.values }]
  row = { jhry: '6' }
  await saveRecord(record)
  expect([record.values.P2_8_4, vi.mocked(alertDialog).mock.lastCall?.[1]]).toEqual(['1', '内容有改动'])
})

it('asks together for what a submission has led to, as each question may wait long for a line that has gone', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  const answer = vi.mocked(postAjax).getMockImplementation()!
  // Counts the questions that are open at the same time. A highest count of 1 would mean that they
  // were asked in turn, and more than 2 that something else was asked along with them.
  let [underWay, most] = [0, 0]
  vi.mocked(postAjax).mockImplementation(async (...question) => {
    most = Math.max(most, ++underWay)
    return answer(...question).finally(() => underWay--) as never
  })
  await submitToVerifier(record)
  // `beforeEach` leaves implementations alone, so the counting one has to be taken out here.
  vi.mocked(postAjax).mockImplementation(answer)
  expect(most).toBe(2)
})

// Without a state in the row, the only signs of an arrived step are a report code that has changed
// from B1 to B2, or a verifier who is no longer named. The second try must read them and send
// nothing more.
it('takes no step twice where the row of the lift does not tell how far it has come', async () => {
  const steps = { ...operations }
  operations.addVqTestReportTemplate = () => void (row.reportCode = 'B2')
  operations.checkReport = () => void (row.jhry = '')
  for (const [take, lost, said] of [[submitToAuditor, 'addVqTestReportTemplate', '已提交审核'], [returnRecord, 'checkReport', '记录退回成功!']] as const) {
    const record = await openStored({ mode: 'verifier' })
    // Set after opening, so that the state 3 from `openStored` is gone.
    row = { jhry: '7', reportCode: 'B1' }
    sent.length = 0
    mishaps[lost] = 'lost'
    await take(record)
    const { length } = sent
    await take(record)
    expect([sent.length, [...vi.mocked(alertDialog).mock.calls, ...vi.mocked(toast).mock.calls].flat()]).toEqual([length, expect.arrayContaining([said])])
  }
  Object.assign(operations, steps)
})

// The page shows report 11. The row's code passes it if it is '11' or empty, as an empty one
// contradicts nothing, and stops it if it is '12'. Each type has its own name for that code: for
// types 4 and 6 the '10' under `reportCode` must not matter.
it.each([[2, 'reportCode'], [4, 'inspectCode'], [6, 'secondCode']])('passes on no report (%i) that its lift has no more, though the server keeps it', async (type, name) => {
  // This report always counts as known, which leaves the code in the row as the only reason to
  // stop.
  const shown = { find: async () => ({ ok: true, data: {}, message: '' }) as const, isKnown: () => true, takeOver: () => undefined, note: () => '' }
  const passed = []
  for (const code of ['11', '', '12']) {
    row = { reportCode: '10', stastState: 4, [name]: code }
    passed.push(await checkReport('passToApproval', open().page, kindOf(type), { handler: '5', shown }))
  }
  expect([passed, sent.length, vi.mocked(toast).mock.lastCall]).toEqual([[true, true, false], 2, ['这份报告已经撤回或重新生成，请返回列表查看']])
})

// The row names a report besides the verifier, so even a form that allows corrections after
// submission sends nothing. `withheld` tells that entries stay behind on the page.
it('changes no record whose repetition has been reported', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  row = { jhry: '6', reportCode: 'B1' }
  await saveRecord(record)
  expect([sent, record.withheld]).toEqual([[], true])
})

// The first try sends the record and its report, and only the answer to the report is lost. The
// second finds the report: with nothing entered since, the page closes; with '更正' added, it stays
// open and says that the entry isn't in the report. Both rounds end at two requests.
it('makes one report, however late its answer, and none of what was entered since', async () => {
  for (const [entry, closed, withheld] of [['', 1, false], ['更正', 0, true]] as const) {
    const record = await openStored({ mode: 'verifier' })
    sent.length = 0
    mishaps.addVqTestReportTemplate = 'lost'
    await submitToAuditor(record)
    record.values.F4 += entry
    await submitToAuditor(record)
    expect([sent.length, vi.mocked(record.page.close).mock.calls.length, record.withheld ?? false]).toEqual([2, closed, withheld])
  }
  expect(alertDialog).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('您填写的内容留在本机'), '已提交审核', expect.anything())
})

it('knows its report again that has arrived while the next try was under way', async () => {
  const record = await openStored({ mode: 'verifier' })
  mishaps.addVqTestReportTemplate = 'failed'
  await submitToAuditor(record)
  mishaps.updateVqTestReportTemplate = 'refused'
  await submitToAuditor(record)
  // Stands for the report of the first try arriving late, after the second try was refused.
  // Nothing in the third try may treat it as somebody else's.
  Object.assign(row, { stastState: 4, reportCode: 'B1' })
  await submitToAuditor(record)
  expect([alertDialog, toast].map((said) => vi.mocked(said).mock.lastCall)).toEqual([undefined, ['提交审核成功!']])
})

/** How the two requests of a submission may end, twice in a row. */
const troubles = ['updateVqTestReportTemplate', 'addVqTestReportTemplate'].flatMap((operation) => (['refused', 'lost', 'failed'] as const).map((mishap) => ({ [operation]: mishap })))
/**
 * Seven ways for the first try, one of them without trouble, and six for the second make 42 pairs.
 */
const inTurn = [{}, ...troubles].flatMap((first) => troubles.map((second) => [first, second]))

// Servers may differ in two ways: the lift goes to its auditor with the updated record or only
// with the report, and a new report gets a new code or keeps the one the lift had before. Each
// combination must end with a single report.
it.each([
  ['its report', 'a new name', ''], ['its report', 'a new name', 'B1'],
  ['its record', 'a new name', ''], ['its record', 'a new name', 'B1'], ['its record', 'the same name', 'B1'],
])('makes one report, and says so once there is one, where a lift moves on with %s and that gets %s after "%s"', async (mover, name, before) => {
  const [early, keepsName] = [mover === 'its record', name === 'the same name']
  const steps = { ...operations }
  let reports: string[]
  operations.updateVqTestReportTemplate = (fields) => {
    // Nobody changes what lies with its auditor.
    if (!early && row.stastState === 4) reports.push('changed')
    keep(fields)
    // Only a submission to the auditor names a CHECKER, so a plain save wouldn't move the lift.
    if (early && fields.CHECKER) row.stastState = 4
  }
  operations.addVqTestReportTemplate = () => {
    // Numbers start at B2 and grow with each report, so a new code never equals the B1 from
    // before.
    row = { ...row, stastState: 4, reportCode: keepsName ? before : `B${reports.length + 2}` }
    // Nothing tells whether one of the same name has arrived, and another one takes its place.
    if (!(early && keepsName && reports.length)) reports.push(row.reportCode!)
  }
  for (const trouble of inTurn) {
    const record = await openStored({ mode: 'verifier' })
    row.reportCode = before
    reports = []
    vi.clearAllMocks()
    // The last try has no mishap, so each pair gets a fair chance to finish. A page that has
    // closed is done and takes no further try.
    for (const mishap of [...trouble, {}]) {
      if (vi.mocked(record.page.close).mock.calls.length) break
      Object.assign(mishaps, mishap)
      await submitToAuditor(record)
      // A mishap for a request that was never sent would otherwise strike in the next try.
      for (const operation in mishaps) delete mishaps[operation]
    }
    // The pair of mishaps is the message of the assertion, as the loop alone wouldn't tell which
    // one failed.
    expect([reports.length, vi.mocked(toast).mock.lastCall, vi.mocked(alertDialog).mock.calls], JSON.stringify(trouble)).toEqual([1, ['提交审核成功!'], []])
  }
  Object.assign(operations, steps)
})

it('finds its report to have arrived, also where the server keeps what an empty entry was to replace', async () => {
  const record = await openStored({ mode: 'verifier' })
  // This server ignores empty values, so it keeps the old F4 that the page has cleared. The record
  // then differs from what was sent, and the report must still be recognized as the page's own.
  operations.updateVqTestReportTemplate = (fields) => keep(Object.fromEntries(Object.entries(fields).filter(([, value]) => value)))
  enter(record, 'F4', '')
  mishaps.addVqTestReportTemplate = 'lost'
  await submitToAuditor(record)
  await submitToAuditor(record)
  operations.updateVqTestReportTemplate = keep
  expect([alertDialog, toast].map((said) => vi.mocked(said).mock.lastCall)).toEqual([undefined, ['提交审核成功!']])
})

it('marks what was cleared, and the server shows as it was, until somebody enters something else there', async () => {
  const record = await openStored()
  // Empty values are ignored except for YQSB1_2. Of the two cleared places only F4 survives on the
  // server, so one place is counted and marked.
  operations.updateVqTestReportTemplate = (fields) => keep(Object.fromEntries(Object.entries(fields).filter(([code, value]) => value || code === 'YQSB1_2')))
  for (const code of ['F4', 'YQSB1_2']) enter(record, code, '')
  const said = []
  // The first round saves the cleared fields as they are; the second enters '/' in F4, which
  // removes both the mark and the notice.
  for (const entry of ['', '/']) {
    if (entry) enter(record, 'F4', entry)
    await saveRecord(record)
    said.push([vi.mocked(toast).mock.lastCall![0], ['F4', 'YQSB1_2'].filter((code) => isMissing(record, code))])
  }
  operations.updateVqTestReportTemplate = keep
  expect(said).toEqual([['有 1 处清除的内容服务器仍然保留，已经标出，请核对。', ['F4']], ['报告修改成功!', []]])
})

it('marks nothing where the server has closed the gap that a cleared name leaves', async () => {
  const items = ['2.8（4）', '3.10', '4.6'].map((p1) => ({ p0: 'B', p1, p2: '', p3: '1', p4: '1' }))
  const repeated = withItems(reinspectionForm('140000'), formItems([...items, { p0: '', p1: '', p2: '', p3: '', p4: '' }]))
  const record = await openStored({ form: repeated, values: { SBDM: '3110', XCJYTJ: '1', XCJYRQ: '2099-01-01', JYJL: '1', ...itemValues(items) } })
  // The server moves later items up into a gap. After the second item is cleared, the third one's
  // '4.6' stands at P2_3. That place isn't empty as sent, yet nothing cleared was kept, so no
  // notice may follow.
  operations.updateVqTestReportTemplate = (fields) => keep(withoutGaps(repeated, fields as Values))
  for (const code of ['P2_3', 'P2_1', 'P2']) enter(record, code, '')
  await saveRecord(record)
  operations.updateVqTestReportTemplate = keep
  expect([record.values.P2_3, vi.mocked(toast).mock.lastCall]).toEqual(['4.6', ['报告修改成功!']])
})

// A lost return is known by the state of the row. Once the record is back at state 3 with another
// F4, the earlier return no longer counts: the verifier sees the new text first, and only his next
// try sends a second return.
it('returns a record once, and no other than its verifier has read', async () => {
  const record = await openStored({ mode: 'verifier' })
  mishaps.checkReport = 'lost'
  await returnRecord(record)
  // The inspector has corrected it and submitted it again.
  row.stastState = 3
  stored!.F4 = '更正'
  await returnRecord(record)
  expect([sent.length, record.values.F4, vi.mocked(alertDialog).mock.lastCall![1]]).toEqual([1, '更正', '内容有改动'])

  mishaps.checkReport = 'lost'
  await returnRecord(record)
  expect(record.page.close).not.toHaveBeenCalled()
  await returnRecord(record)
  expect([sent.length, vi.mocked(toast).mock.lastCall]).toEqual([2, ['记录退回成功!']])
  expect(record.page.close).toHaveBeenCalledOnce()
})

// A failed result beside a passing conclusion needs a confirmation. The yes holds for the retry
// after a failure, but a further failed item, P3_10, makes a different contradiction and brings
// the question again.
it('asks once whether a record that contradicts itself is to go on, however often that fails', async () => {
  const record = await openStored()
  Object.assign(record.values, { P2_8_4: '2', P2_8: '2', JYJL: '1' })
  vi.mocked(confirmDialog).mockResolvedValueOnce(true).mockResolvedValueOnce(true)
  for (const asked of [1, 1]) {
    mishaps.updateVqTestReportTemplate = 'failed'
    await submitToVerifier(record)
    expect(confirmDialog).toHaveBeenCalledTimes(asked)
  }
  record.values.P3_10 = '2'
  await submitToVerifier(record)
  expect(confirmDialog).toHaveBeenCalledTimes(2)
})

// The first save sends nothing: the page takes over the colleague's F4 and keeps the user's own as
// contested. Saving and submitting are both blocked until each contested place is settled.
it.each([
  ['a new record', () => open()],
  ['a changed one', () => openStored()],
])('adds to what a colleague has saved since what %s says, and sends it when both have been seen', async (_, openPage) => {
  const record = await openPage()
  stored = { ...record.values, F4: '同事的记录', XH: '同事的型号', JYRY: '8', TRTID: 9 }
  record.values.F4 = '制动器有异响'
  await saveRecord(record)
  // Nobody else who has logged in gets to see it.
  expect(alertDialog).toHaveBeenCalledExactlyOnceWith(expect.any(String), '内容有改动', record.page)
  expect(record).toMatchObject({ mode: 'inspector', values: { F4: '同事的记录' }, contested: { F4: '制动器有异响' } })

  for (const save of [saveRecord, submitToVerifier]) await save(record)
  expect([vi.mocked(toast).mock.lastCall, sent]).toEqual([['请先核对标出的内容：服务器上的与您填写的不同!'], []])
  // For F4 the user's own entry is handed back, for any other place nothing, so XH keeps the
  // colleague's value, as the request below shows.
  for (const place of Object.keys(record.contested)) settle(record, place, place === 'F4' ? record.contested[place] : undefined)
  await saveRecord(record)
  // It stays the colleague's.
  expect(sent).toMatchObject([['updateVqTestReportTemplate', { REPORTCODE: 'R1', JYRY: '8', F4: '制动器有异响', XH: '同事的型号' }]])
})

// After the slip '2' in P2_8_4, others store P2_8 and JYJL as '2'. Correcting the slip to '1' may
// undo only the user's own entry, not the conclusions that the others have reached.
it("takes back a slip that others have come before, and nothing of what they have concluded", async () => {
  const record = await openStored({ values: { ...open().values, BNUM: '0', CNUM: '0' } })
  enter(record, 'P2_8_4', '2')
  Object.assign(stored!, { P2_8: '2', BNUM: '1', JYJL: '2' })
  await saveRecord(record)
  enter(record, 'P2_8_4', '1')
  expect(record).toMatchObject({ values: { P2_8_4: '1', P2_8: '2', JYJL: '2' }, contested: {} })
})

// While the row names a verifier, the colleague's values are not even compared: both tries give
// the same message and nothing becomes contested. When the row is empty again, the difference in
// F4 comes up, though the record still names '6'.
it('says at once that a record which was submitted from another phone has to come back first', async () => {
  const record = await openStored()
  Object.assign(stored!, { F4: '二号手机的记录', JHRY: '6' })
  record.values.F4 = '制动器有异响'
  row.jhry = '6'
  for (const save of [saveRecord, submitToVerifier]) await save(record)
  expect(vi.mocked(alertDialog).mock.calls).toEqual(Array(2).fill([expect.stringContaining('您填写的内容留在本机'), '已提交校核', record.page]))
  expect([record.values.F4, record.contested, sent]).toEqual(['制动器有异响', {}, []])

  // It has come back, and still names its verifier.
  row.jhry = ''
  await saveRecord(record)
  expect(record.contested).toEqual({ F4: '制动器有异响' })
})

// With `staysWithVerifier` the record won't come back to the inspector, so the message asks him to
// tell the verifier, and `withheld` stays false, unlike where entries wait for a return.
it('sends whoever corrects a record that no verifier returns to him, and keeps nothing for later', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysWithVerifier: true } } })
  row = { jhry: '6' }
  await saveRecord(record)
  expect([vi.mocked(alertDialog).mock.lastCall![0], record.withheld, sent]).toEqual([expect.stringMatching(/请告诉校核人。$/), false, []])
})

// The record names '6', but that may be left from an earlier round. Without the row the question
// stays open, so nothing is sent and the entries remain unsaved.
it('sends nothing as long as nobody tells with whom the record lies', async () => {
  const record = await openStored({ unsaved: true })
  stored!.JHRY = '6'
  mishaps.queryVqMobMtaskInfoById = 'failed'
  await saveRecord(record)
  expect([vi.mocked(toast).mock.lastCall, sent, record.unsaved]).toEqual([['网络连接异常!'], [], true])
})

it('passes on no record that its verifier has not seen, nor one that is no longer his', async () => {
  const record = await openStored({ mode: 'verifier' })
  stored!.JYJL = '2'
  await submitToAuditor(record)
  expect(alertDialog).toHaveBeenCalledOnce()
  expect([record.values.JYJL, record.contested]).toEqual(['2', {}])

  // Three ways for a record to have left its verifier: nobody is named at all, the record names
  // somebody else, or the row is empty though the record still names him. Two saves each make the
  // six messages below.
  for (const [JHRY, jhry] of [['', ''], ['8', '7'], ['7', '']]) {
    Object.assign(stored!, { JHRY })
    row = { jhry }
    for (const save of [saveRecord, submitToAuditor]) await save(record)
  }
  expect(vi.mocked(toast).mock.calls.flat().filter(Boolean)).toEqual(Array(6).fill('该记录已不由您校核'))
  expect(sent).toEqual([])

  // An earlier program didn't name him, and the task says that it lies with him.
  for (const jhry of ['7', '王明']) {
    Object.assign(stored!, { JHRY: '' })
    row = { jhry }
    sent.length = 0
    await saveRecord(record)
    expect(sent).toMatchObject([['updateVqTestReportTemplate', { JHRY: '7' }]])
  }
})

// The flag alone must not hide a record that has come along with it. An empty object, on the other
// hand, is no record, and then there is nothing to change.
it.each([
  ['goes on from a record whatever flag it comes with', (record: Fields) => record, 1],
  ['takes an object without keys for none', () => ({}), 0],
])('%s', async (_, answered, count) => {
  const record = await openStored()
  const { queryVqTestReportTemplateByMap: query } = operations
  operations.queryVqTestReportTemplateByMap = () => answered(stored!)
  mishaps.queryVqTestReportTemplateByMap = 'flagged'
  await saveRecord(record)
  operations.queryVqTestReportTemplateByMap = query!
  expect(sent).toHaveLength(count)
})

// Without a JYRQ there is no inspection date to compare with, and both dates lie in the past. The
// newly entered 2021-03-01 is refused and marked, while going back to the stored 2020-03-01
// removes the mark and lets the save through.
it.each([
  ['inspector', saveRecord],
  ['inspector', submitToVerifier],
  ['verifier', submitToAuditor],
] as const)('takes no next inspection in the past from the %s but the one that stands there, where a record does not tell its date', async (mode, save) => {
  const record = await openStored({ mode, values: { ...open().values, JYRQ: '', XCJYRQ: '2020-03-01' } })
  enter(record, 'XCJYRQ', '2021-03-01')
  await save(record)
  expect([sent, vi.mocked(toast).mock.lastCall, isMissing(record, 'XCJYRQ')]).toEqual([[], ['下次检验日期应晚于检验日期!'], true])
  enter(record, 'XCJYRQ', '2020-03-01')
  expect(isMissing(record, 'XCJYRQ')).toBe(false)
  await save(record)
  expect(sent[0]).toMatchObject(['updateVqTestReportTemplate', { XCJYRQ: '2020-03-01' }])
})

it('names whoever saves a record that was stored without an inspector', async () => {
  await saveRecord(await openStored({ inspector: '' }))
  expect(sent).toMatchObject([['updateVqTestReportTemplate', { JYRY: '7' }]])
})

// Where JYRY is empty, `staffId` tells who sent the record last. '8' can pass for its inspector;
// '7' is the verifier himself, who must not be named as inspector, so the field stays empty in the
// record and in the report.
it.each([
  ['whoever has sent the record', '8', '8'],
  ['nobody where its verifier has saved it since', '7', ''],
])('names in the report of a record without an inspector %s', async (_, staffId, inspector) => {
  const record = await openStored({ mode: 'verifier', inspector: '' })
  Object.assign(stored!, { JYRY: '', staffId })
  await submitToAuditor(record)
  expect(sent).toMatchObject([['updateVqTestReportTemplate', { JYRY: inspector }], ['addVqTestReportTemplate', { staffId: inspector, JYRY: inspector, EDITOR: inspector }]])
})

// The second tap on the same page is dropped while the first is under way, but the other page
// sends its own: two requests for three calls.
it('sends one request for two taps, and holds up no other page', async () => {
  const [record, next] = [open(), open()]
  await Promise.all([record, record, next].map(saveRecord))
  expect(sent).toHaveLength(2)
})

it('has words for a refusal without any', async () => {
  mishaps.addVqTestReportTemplate = 'refused'
  await saveRecord(open())
  expect(toast).toHaveBeenLastCalledWith('服务器没有接受，也没有说明原因')
})

// Six saves send five requests. The one after JHRQ appears is stopped, because the verifier has
// worked on the record by then. After the return the last save names nobody and may again leave
// P2_8_4 empty beside a passing result.
it('goes on naming the verifier who has got the record, where the page stays open, until he returns it', async () => {
  const record = await openStored({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } } })
  for (const save of [saveRecord, submitToVerifier, saveRecord, saveRecord]) await save(record)
  // The verifier has saved it, and then returns it.
  stored!.JHRQ = '2026-12-01'
  await saveRecord(record)
  expect(vi.mocked(alertDialog).mock.lastCall![1]).toBe('已提交校核')
  delete stored!.JHRQ
  row.jhry = ''
  // From then on the record takes half a correction again.
  Object.assign(record.values, { P2_8_4: '', JYJL: '1' })
  await saveRecord(record)
  expect(sent.map(([, fields]) => fields.JHRY)).toEqual(['', '6', '6', '6', ''])
})

// Gaps stop whatever puts a passing record before a verifier or an auditor, including a change to
// one already submitted. While it is only the inspector's, it may be saved with gaps.
it.each<[string, typeof saveRecord, Partial<RecordState>, boolean]>([
  ["doesn't go to its verifier", submitToVerifier, {}, false],
  ["doesn't go there again", submitToVerifier, { mode: 'inspector' }, false],
  ["isn't changed there", saveRecord, { mode: 'inspector', form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } }, submittedTo: '6' }, false],
  ["doesn't go to its auditor", submitToAuditor, { mode: 'verifier' }, false],
  ['is uploaded', saveRecord, {}, true],
  ['is changed', saveRecord, { mode: 'inspector' }, true],
])('a lift that passes with results missing %s', async (_, save, more, taken) => {
  const values = { ...open().values, P2_8_4: '', P3_4_3: '' }
  const page = (entries: Values) => (more.mode ? openStored : open)({ ...more, values: entries })
  const record = await page(values)
  if (more.submittedTo) row = { jhry: more.submittedTo }
  await save(record)
  expect(sent.length > 0).toBe(taken)
  if (!taken) expect([vi.mocked(toast).mock.lastCall, [...record.missing]]).toEqual([['请将检验项选择完整!'], ['P2_8_4', 'P3_4_3']])

  // An inspection may end at a grave fault.
  stored = null
  sent.length = 0
  await save(await page({ ...values, JYJL: '2' }))
  expect(sent).not.toEqual([])
})

// With this form a plain save names the verifier '6', but only if the record is complete and the
// user's own. With P1_2_1 empty, or with inspector '8', the record is saved and JHRY stays empty.
it.each([
  ['submits a finished record to its verifier', '1', '7', '6'],
  ['saves an unfinished one as it is', '', '7', ''],
  ["saves a colleague's as it is", '1', '8', ''],
])('where a save submits, it %s', async (_, result, inspector, verifier) => {
  const values = Object.fromEntries(liftRecordJJZd.fields.map((field) => [field.code, field.code === 'XCJYRQ' ? '/' : accepted(field, '1', () => '')]))
  await saveRecord(await openStored({ form: liftRecordJJZd, kind: kindOf(5), inspector, values: { ...values, P1_2_1: result } }))
  expect(sent).toMatchObject([['updateVqTestReportTemplate', { JHRY: verifier, P1_2_1: result }]])
})

// The missing auditor is asked for first, and only then the empty X2_1. Once both are there, the
// record goes out before its report.
it('audits only whole records where the form says so', async () => {
  const regional = supervisionTraction(liftRecordJJ)
  const values = Object.fromEntries(regional.fields.map((field) => [field.code, field.kind === 'landings' ? 'thead' : '1']))
  const record = await openStored({ form: regional, mode: 'verifier', handler: '', values: { ...values, P6_9_1_1: '8', X2_1: '' } })
  const said = []
  for (const handler of ['', '6']) {
    record.handler = handler
    await submitToAuditor(record)
    said.push(vi.mocked(toast).mock.lastCall![0])
  }
  expect([said, sent]).toEqual([['请选择审核人!', '请将检验项选择完整!'], []])
  record.values.X2_1 = '3'
  await submitToAuditor(record)
  expect(sent.map(([operation]) => operation)).toEqual(['updateVqTestReportTemplate', 'addVqTestReportTemplate'])
})

// The drawing itself never goes into a record. If its upload fails, the save stops and the drawing
// stays in the values for another try; after a successful one the record carries the file's id,
// '8'.
it('names the file of a signature that was drawn without a network, and sends no record while that is missing', async () => {
  const drawn = 'data:image/png;base64,iVBORw0KGgo='
  const regional = await loadForm('360000', 'DJZd')
  const record = await openStored({ form: regional, values: Object.fromEntries(regional.fields.map((field) => [field.code, accepted(field, '1', () => '')])) })
  record.values.cooperateMan = drawn
  vi.mocked(send).mockResolvedValueOnce({ ok: false, why: 'failed', message: '网络连接异常!', data: undefined })
  await saveRecord(record)
  expect([vi.mocked(toast).mock.lastCall, sent, record.values.cooperateMan]).toEqual([['网络连接异常!'], [], drawn])
  vi.mocked(send).mockResolvedValueOnce({ ok: true, message: '', data: { fileUrl: '/files/8', fileUuid: '8' } })
  await saveRecord(record)
  expect(sent).toMatchObject([['updateVqTestReportTemplate', { cooperateMan: '8' }]])
})
