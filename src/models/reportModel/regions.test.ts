/*
 * Runs the forms of all regions through one record engine and checks what comes out: restored
 * drafts, request bodies, pre-filled entries, judgements, the checks before a save and printed
 * words. The forms are loaded once at the top, and `formOf` finds one by region and name, as in
 * "140000 DJ". `open` puts a form into a made-up record state, `filled` and `complete` supply its
 * entries, and `sent` reads back what the mocked `postAjax` was given. That mock is shared, so its
 * calls have to be cleared between tests, and within a test that counts requests per save.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getNowFormatDate } from '@/common/dates'
import { postAjax } from '@/common/postAjax'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { fetchDraft, storeDraft } from './engine/record/drafts'
import { checkRecord } from './engine/form/check'
import { failedItems } from './engine/form/failedItems'
import { readerOf as reader, type Field, type MarkField, type Read, type TextField, type Values } from './engine/form/fields'
import type { RecordForm } from './engine/form/form'
import { kindOf } from './engine/record/kinds'
import { emptyTable, withCell } from './engine/form/landings'
import { wordsFor } from './engine/form/points'
import { askedSources, prefillValues, type Source } from './engine/form/prefill'
import { change } from './engine/form/reactions'
import { inWords } from './engine/form/results'
import { sectionOf } from './engine/form/sections'
import { printedFields } from './engine/form/views'
import { isSame } from './engine/form/reconcile'
import type { RecordState } from './engine/record/recordState'
import { addBody, reportBody, updateBody } from './engine/record/requests'
import { saveRecord, submitToAuditor, submitToVerifier } from './engine/record/saving'
import { storedValues } from './engine/record/standing'
import { blankValues, loadedValues, presetOf } from './engine/form/stored'
import { measuredText, recordedText } from './engine/paper/cells'
import { findFormPage, formNames, loadForm, regions } from './pages'

// Each request succeeds at once and brings no data, so the tests look at what was passed in rather
// than at an answer.
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn(async () => ({ ok: true, data: null, message: '' })) }))
// Whatever is asked of the session, the answer is '7', the same as the staff, unit and inspector
// in `context`.
vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/common/dictionary', () => ({ liftName: (code: string) => ({ 1: '曳引式乘客电梯', 2: '曳引式载货电梯', 3: '液压乘客电梯' })[code] ?? '' }))
// `waiting` runs the work directly and hands back its promise, so awaiting a save here also awaits
// the work inside it.
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))
/** The server holds what each page began from. */
vi.mock('./engine/record/standing', async (original) => ({
  ...(await original<object>()),
  // Success without data means that nothing is found. The rest of the module stays real through
  // the spread above, which `storedValues` needs.
  fetchRecord: async () => ({ ok: true, data: null, message: '' }),
  findLift: async () => ({ ok: true, data: undefined, message: '' }),
  findStanding: async () => ({ ok: true, data: null, message: '' }),
  fetchOwn: async () => ({ ok: true, data: null, message: '' }),
}))

/** Every form of every region. */
const all = await Promise.all(
  Object.keys(regions).flatMap((region) => formNames.map(async (name): Promise<[string, RecordForm]> => [`${region} ${name}`, await loadForm(region, name)])),
)
/**
 * A name that no region has gives undefined, and the `!` hides that from the compiler. A typing
 * error therefore shows only where the form is first read.
 */
const formOf = (name: string) => new Map(all).get(name)!

/**
 * The ids agree with `open`, where the lift is '5' and the page answers '11' to any parameter.
 */
const context = { staffId: '7', unitId: '7', regionCode: '320100', sinfoId: '11', liftId: '5', reportUrl: '../reportModel/320000/YYYJF/liftRecordDJ.html', inspector: '7' }
const agency = { JYJGMC: '', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' }

/**
 * Gives a field an entry that its kind can hold. The tests by kind come first, since the last line
 * would put a plain text into whatever is left. An editable text gets its own code as entry, so
 * two fields swapped on the way to the server or back would show in the comparison; a read-only
 * one keeps its preset.
 */
function entryFor(field: Field): string {
  if (field.kind === 'options') return field.options.at(-1)!.code
  // `offers` is a string of one-character marks, so '123' gives '3'.
  if (field.kind === 'mark') return field.offers.at(-1)!
  if (field.kind === 'tick') return '0'
  if (field.kind === 'text' && field.whole) return '1000'
  // Puts a 3 into the first cell, behind the car door's label if the table begins with one: ",,"
  // becomes "3,,", and "轿门,," becomes "轿门,3,". The group is optional, so the pattern matches
  // without the label too, and `carDoor` is then empty.
  if (field.kind === 'landings') return emptyTable(field).replace(/^(轿门,)?/, (carDoor) => `${carDoor}3`)
  // No request sends it, so none brings it back.
  if (field.kind === 'kept') return ''
  // A made-up text would not do here: where the table of landings follows this entry, the check
  // stops at anything but a whole number above zero.
  if (field.code === 'CZMS1') return '40'
  return field.kind === 'text' && field.readonly ? presetOf(field) : `${field.code}，1`
}
/**
 * The entries are set side by side without going through `change`, so results, counts and
 * conclusion need not agree with each other.
 */
const filled = (form: RecordForm): Values => Object.fromEntries(form.fields.map((field) => [field.code, entryFor(field)]))

/**
 * Builds a state with just the properties listed here. The cast by way of `unknown` silences the
 * compiler, so a property that the engine begins to read must be added by hand. `more` is spread
 * last and wins; note that the code 'R1' is there even in the mode 'new' unless a test empties it.
 */
const open = (form: RecordForm, more: Partial<RecordState> = {}) =>
  ({
    form, values: blankValues(form), page: { param: () => '11', close: vi.fn() }, kind: kindOf(form.reportType), mode: 'new', loading: 'done', missing: new Set(),
    liftId: '5', code: 'R1', key: '9', known: [blankValues(form)], contested: {}, others: [], inspector: '7', verifier: '8', verifiedOn: '', submittedTo: '', handler: '6', year: '', curve: [],
    ...more,
  }) as unknown as RecordState

/**
 * The second argument of each `postAjax` call, oldest first, so an index here follows the order in
 * which a test saved.
 */
const sent = () => vi.mocked(postAjax).mock.calls.map(([, fields]) => fields as Values)

beforeEach(useMemoryDatabases)
// `mockClear` forgets the calls but keeps the implementation, so the answer given at the top stays
// in force. Real timers are restored here so that a test that fails halfway doesn't leave its date
// to the next one.
afterEach(() => {
  vi.mocked(postAjax).mockClear()
  vi.useRealTimers()
})

const steps = { year: '', key: '9', verifier: '8', verifiedOn: '2026-01-02', auditor: '' }
/**
 * Builds the three bodies from the same entries. The add has no record code to give, while the
 * update and the report name the record 'R1'.
 */
const bodiesOf = (form: RecordForm, read: Read) => ({
  add: addBody(form, read, context, steps),
  update: updateBody(form, read, context, { ...steps, code: 'R1' }),
  report: reportBody(form, read, context, { ...steps, agency }),
})

it.each(all)('the record %s passes through a draft and the server unchanged', async (_, form) => {
  const values = filled(form)
  // The instrument of this row has no name yet.
  const unfinished = { ...values, ...(form.byCode.has('YQSB17') ? { YQSB17: '' } : {}) }
  await storeDraft(open(form, { values: unfinished }))
  // A second state with blank values, which `fetchDraft` fills in place. What it holds afterwards
  // can only have come from the stored draft.
  const restored = open(form)
  await fetchDraft(restored)
  expect(restored.values).toEqual(unfinished)

  const { add } = bodiesOf(form, reader(values))
  // The body of the add plays the server's answer. A field that it doesn't carry falls back to its
  // blank value, which is why `entryFor` leaves the 'kept' fields empty.
  expect({ ...blankValues(form), ...loadedValues(form, add) }).toEqual(values)
  // Whoever gets no answer to a save knows his own record again.
  expect(isSame(form, storedValues(form, add), values)).toBe(true)
})

it.each(all)('a new record %s without any source has every result once a person has passed what is open, and concludes nothing before', (_, form) => {
  const values = blankValues(form)
  expect(values.JYJL).toBe('')
  // Skips a field that already has an entry, also one that an earlier `change` brought along.
  // Otherwise it merges what `change` returns, which can hold derived results and the conclusion
  // besides the field itself.
  const enter = ({ code }: Field, entry: string) => values[code] || Object.assign(values, change(form, values, code, entry))
  for (const field of form.fields) {
    // Texts that judge and visible marks with something above them are passed first. The marks of
    // the site column come in a loop of their own, after these, so that they get a '3' only where
    // the first loop has left them open.
    if (field.kind === 'text' && field.judges) enter(field, '/')
    if (field.kind === 'mark' && field.above && !field.hidden) enter(field, '1')
  }
  // In two columns nothing is left to see on site.
  for (const field of form.fields) if (field.kind === 'mark' && field.siteOf) enter(field, '3')
  // Comparing the numbers of the open items instead of a yes or no makes a failure name them. The
  // '1' is the conclusion of a passed lift.
  expect([form.items.filter(({ code }) => !values[code]).map(({ number }) => number), values.JYJL]).toEqual([[], '1'])
})

it.each(all)('the report of %s has a word for each result that an item may have', (_, form) => {
  // A form without a wording of its own uses `inWords`.
  const { wording = inWords } = form.views.report
  // Spreading the string of offers gives one case per mark: '123' becomes '1', '2' and '3'.
  const offered = form.items.flatMap((item) => [...(form.byCode.get(item.code) as MarkField).offers].map((code) => ({ item, code })))
  // The reader knows nothing but this one result, so the word must follow from it alone. An empty
  // `own` counts as having no word.
  expect(offered.filter(({ item, code }) => !wording(item, reader({ [item.code]: code })).own)).toEqual([])
})

/** Keys on a line for each chapter, so that a difference is seen at once. */
const inLines = (keys: string[]) => keys.join(' ').replace(/(?<=(\bP\d+_)\S*) (?!-?\1)/g, '\n    ')

/** The second list as it differs from the first. */
const differences = (from: string[], to: string[]) => [...from.filter((key) => !to.includes(key)).map((key) => `-${key}`), ...to.filter((key) => !from.includes(key))]

/** The fields of a form, and what each request carries beside them or lacks ("-"); with a base, only what differs from that. */
function keysOf(form: RecordForm, base?: RecordForm): [fact: string, keys: string[]][] {
  // Without a base `known` is empty, so each field of the form counts as a difference and the form
  // is listed in full.
  const [codes, known] = [form, base].map((one) => one?.fields.map((field) => field.code) ?? []) as [string[], string[]]
  // Only the names of the keys matter here, so a reader without any entries will do.
  const sends = (of: RecordForm | undefined, request: 'add' | 'update' | 'report') => (of ? Object.keys(bodiesOf(of, reader({}))[request]) : [])
  // What a request would carry if it had changed just as the fields did. Say the base has the
  // fields A and B and sends A, B and X, and this form has A and C: B is dropped, X stays, C is
  // added, which gives A, X, C. If the form then sends A and X, the one fact left to tell is "-C".
  const expected = (keys: string[]) => [...keys.filter((key) => !known.includes(key) || codes.includes(key)), ...codes.filter((code) => !known.includes(code))]
  return [
    ['fields', differences(known, codes)],
    ...(['add', 'update', 'report'] as const).map((request): [string, string[]] => [request, differences(expected(sends(base, request)), sends(form, request))]),
  ]
}

it.each(Object.keys(regions))('holds in region %s these fields, and sends these keys', (region) => {
  // Region 140000 is the base of the others and has none itself. A change to one of its forms can
  // therefore move the snapshots of other regions as well.
  const facts = formNames.flatMap((name) => keysOf(formOf(`${region} ${name}`), region === '140000' ? undefined : formOf(`140000 ${name}`)).map(([fact, keys]) => ({ name, fact, keys })))
  // Facts without a difference are left out, so a form that equals its base doesn't appear in the
  // snapshot.
  expect(facts.filter(({ keys }) => keys.length).map(({ name, fact, keys }) => `${name} ${fact}: ${inLines(keys)}`).join('\n')).toMatchSnapshot()
})

const [earlier, now] = ['2026-01-02 17:30:05', '2028-02-29 08:05:09']

// The third entry is the date that the first submission below must send although an earlier
// verification is known: some forms keep that one, others stamp anew.
it.each<[string, RecordForm, string]>([
  ['140000', formOf('140000 DJ'), now],
  ['320000', formOf('320000 DJ'), earlier],
  ['650000', formOf('650000 DJWu'), earlier],
  ['510000, under supervision', formOf('510000 JJWu'), now],
  ['320000, under supervision', formOf('320000 JJ'), earlier],
  ['650000, of an escalator under supervision', formOf('650000 JJZd'), now],
])('submits a verified record of region %s with the right date and time', async (_, form, stamp) => {
  // Months count from 0, so this is 29 February. Month, hour, minute and second of one digit show
  // that the stamp is padded with zeros.
  vi.setSystemTime(new Date(2028, 1, 29, 8, 5, 9))
  const values = filled(form)
  // Three steps: a submission with a known time of verification, one without, and a plain save
  // with a known time. The last two must stamp the present in all these forms; the first depends
  // on the form.
  await submitToAuditor(open(form, { mode: 'verifier', values, verifiedOn: earlier }))
  await submitToAuditor(open(form, { mode: 'verifier', values }))
  await saveRecord(open(form, { mode: 'verifier', values, verifiedOn: earlier }))
  // A submission sends more than one request. The filter leaves one body per step, so the dates
  // come out in the order of the steps.
  expect(sent().filter((body) => body.REPORTCODE === 'R1').map((body) => body.JHRQ)).toEqual([stamp, now, now])
})

/** What a save tells of the verification, by who saves: the verifier's names him and the time, any other nobody. */
const verification = {
  always: { new: 'JHRY', inspector: 'JHRY JHRQ', verifier: 'JHRY JHRQ' },
  stamped: { new: 'JHRY', inspector: 'JHRY', verifier: 'JHRY JHRQ' },
  undated: { new: 'JHRY', inspector: 'JHRY', verifier: 'JHRY' },
  named: { new: '', inspector: '', verifier: 'JHRY' },
}
/**
 * Which pattern above applies to each form, unless its region differs.
 */
const usual: Record<(typeof formNames)[number], keyof typeof verification> = {
  DJ: 'always', DJWu: 'always', DJZd: 'always', DJZW: 'stamped', JJ: 'stamped', JJWu: 'stamped', JJZd: 'stamped', JJZW: 'stamped',
}
/**
 * Overrides by form name. What isn't listed keeps the usual pattern, in region 360000 JJZd and
 * JJZW; a region without an entry spreads undefined, which adds nothing.
 */
const differing: Record<string, Partial<typeof usual>> = {
  360000: { DJ: 'stamped', DJWu: 'stamped', DJZd: 'stamped', DJZW: 'undated', JJ: 'named', JJWu: 'named' },
}

it.each(Object.keys(regions))('sends an empty verifier or date in region %s only where a server expects them', async (region) => {
  for (const [name, expected] of Object.entries({ ...usual, ...differing[region] })) {
    const form = formOf(`${region} ${name}`)
    for (const mode of ['new', 'inspector', 'verifier'] as const) {
      // `afterEach` runs only once the whole test is over. Without clearing here, `sent` would go
      // on finding the body of the first save.
      vi.mocked(postAjax).mockClear()
      // The save has to get past the checks to send anything, hence the complete entries and a
      // second inspector. A new record must not have a code yet.
      await saveRecord(open(form, { mode, code: mode === 'new' ? '' : 'R1', values: { ...complete(form), JYRY2: '8' }, verifiedOn: earlier, handler: '' }))
      const [body] = sent().filter((body) => 'SBDM' in body)
      // Looks at the presence of the keys, not at their values, and at their order too, since they
      // are joined as they stand in the body. Name and mode stand on both sides so that a failure
      // tells the combination.
      expect([name, mode, Object.keys(body!).filter((code) => /^JHR/.test(code)).join(' ')]).toEqual([name, mode, verification[expected][mode]])
    }
  }
})

it('names in region 360000 the page, an inspector and the widest gap, where a stored record lacks them', async () => {
  const form = await loadForm('360000', 'DJZW')
  // The form's table of landings, whose `columns` place the second entry below.
  const [table] = sectionOf(form, 'landings')!.fields
  // Two cells are filled, with 1 and 8. The stored record has an empty P6_2_1_1, so the 8, as the
  // wider gap, must be put there.
  const F2 = withCell(table, withCell(table, emptyTable(table), 1, '1'), table.columns + 1, '8')
  await submitToAuditor(open(form, { mode: 'verifier', inspector: '', values: { ...filled(form), CZMS1: '1', F2, P6_2_1_1: '' } }))
  // Matching against an array also fixes its length, so exactly two requests go out. '11' is what
  // the page answers to any parameter, and '7' agrees with the mocked session, as the state names
  // no inspector.
  expect(sent()).toMatchObject([{ MODEURL: '11', JYRY: '7', P6_2_1_1: '8' }, { REPORTTYPE: '2', JYRY: '7', P6_2_1_1: '8' }])
})

// The close function is made anew by each `open`, so its calls are counted per form.
it('closes after a submission for verification, but for one form', async () => {
  const closed = async (form: RecordForm) => {
    const state = open(form, { mode: 'inspector', values: filled(form) })
    await submitToVerifier(state)
    return vi.mocked(state.page.close).mock.calls.length
  }
  expect([await closed(formOf('140000 DJ')), await closed(formOf('320000 DJ')), await closed(formOf('320000 DJWu'))]).toEqual([1, 0, 1])
  // The handler '6' of the state goes out as the verifier, with one request per form.
  expect(sent().map((body) => body.JHRY)).toEqual(['6', '6', '6'])
})

it('lets a save submit the supervision of an escalator again, but in one region', async () => {
  const escalators = all.filter(([name]) => name.endsWith('JJZd'))
  // One save after another, with one request each, so that the index in `sent` fits the index in
  // `escalators` below.
  for (const [, form] of escalators) await saveRecord(open(form, { mode: 'inspector', values: filled(form) }))
  expect(escalators.filter((_, index) => sent()[index]!.JHRY !== '6').map(([name]) => name)).toEqual(['320000 JJZd'])
  // Without a handler there is nobody to submit to, and the key goes out empty.
  await saveRecord(open(formOf('140000 JJZd'), { mode: 'inspector', values: filled(formOf('140000 JJZd')), handler: '' }))
  expect(sent().at(-1)!.JHRY).toBe('')
})

/** A record that lacks nothing but a second inspector. */
function complete(form: RecordForm): Values {
  // A form without landings leaves `table` undefined, and the spread below then adds nothing.
  const [table] = sectionOf(form, 'landings')?.fields ?? []
  // Each part between the commas gets a tick: ",," becomes "√,√,√". Without this, `filled` would
  // leave the table with a single entry, and the check would report F2 as missing.
  return { ...filled(form), ...(table?.floors && { F2: emptyTable(table).split(',').fill('√').join(',') }) }
}

// Full-width digits, a number with its unit, a Chinese numeral, zero and a negative number must
// all be refused.
it.each(['１２', '12层', '四', '0', '-3'])('asks for the number of landings where the table follows it, and "%s" is none', (CZMS1) => {
  const counting = all.filter(([, form]) => sectionOf(form, 'landings')?.fields[0].floors)
  const checks = counting.map(([name, form]) => [name, checkRecord(form, reader({ ...complete(form), CZMS1 }), 'inspector', '6')])
  const check = { missing: ['CZMS1'], stop: '设备技术参数请填写整数!' }
  // Keyed by name, so the order of the forms doesn't matter. A form of another region whose table
  // begins to follow the number would turn up here as an extra key.
  expect(Object.fromEntries(checks)).toEqual(Object.fromEntries(['DJ', 'DJWu', 'DJZW', 'JJ', 'JJWu'].map((name) => [`360000 ${name}`, check])))
})

// The fourth entry is the verifier: '' means that one is needed but not chosen, which makes
// 'handler' missing, while undefined asks for none. A blank counts as empty, the full-width one
// too.
it.each<[string, string, Values, string | undefined, string[], string]>([
  ['tells all that it lacks, and says the first', '360000 DJ', { F2: '', cooperateMan: '', P2_7_2: '' }, '', ['JYRY2', 'F2', 'cooperateMan', 'handler', 'P2_7_2'], '请选择检验人员!'],
  ['goes to nobody without a name of the lift or its user', '510000 JJ', { SBDM: '', SYDWMC: ' ' }, '6', ['SBDM', 'SYDWMC'], '请将输出框填写完整!'],
  ['lacks a fact that is only a blank', '140000 DJ', { XH: ' ', SBSYDD: '　' }, undefined, ['XH', 'SBSYDD'], '请将输出框填写完整!'],
  ['goes on with one of them', '510000 JJ', { SBDM: '' }, '6', [], ''],
  ['is uploaded with neither', '510000 JJ', { SBDM: '', SYDWMC: '' }, undefined, [], ''],
])('a new record %s', (_, name, gaps, verifier, missing, stop) => {
  const form = formOf(name)
  // The order of `missing` is compared as well, since the message speaks of its first entry.
  expect(checkRecord(form, reader({ ...complete(form), ...gaps }), 'new', verifier)).toEqual({ missing, stop })
})

it.each<[string, RecordForm, Values, Values]>([
  ['140000 with a machine room', formOf('140000 DJ'), { F3_1: '/', F3_2: '/', P6_3_1: '4', GZRQ: '', SBPZ: '2' }, { F3_1: '10', F3_2: '', P6_3_1: '4', GZRQ: '/', SBPZ: '2' }],
  ['140000 without', formOf('140000 DJWu'), { F3_1: '/', F3_2: '/', P6_3_1: '4', GZRQ: '', SBPZ: '2' }, { F3_1: '10', F3_2: '', P6_3_1: '4', GZRQ: '', SBPZ: '2' }],
  ['320000', formOf('320000 DJ'), { F3_1: '10', F3_2: '', P6_3_1: '2', REMARK: '', P6_9_1_1: '8' }, { F3_1: '10', P6_3_1: '2', GZRQ: '/', REMARK: '', P6_9_1_1: '8' }],
  ['510000', formOf('510000 DJWu'), { F3_1: '10', F3_2: '/', P6_3_1: '4' }, { F3_1: '10', F3_2: '', GZRQ: '' }],
  ['650000', formOf('650000 DJ'), { F3_1: '10', F3_2: '', P6_3_1: '4', P3_7_1: '1' }, { F3_1: '10', F3_2: '', GZRQ: '/' }],
])('pre-fills the record of region %s from a self-check report, online and offline', (_, form, online, offline) => {
  // One report serves all five rows, and the regions take it over differently. Online, 140000 ends
  // with '/' in F3_1 and F3_2 and turns the '2' of P6_3_1 into '4'; 320000 keeps 10, the blank and
  // the '2'.
  const report = { SBPZ: '2', F3_1: '10', F3_2: '', P6_3_1: '2', GZRQ: '', REMARK: '', P6_9_1_1: '8', P3_7_1: '1' }
  const { presets, sources } = form.prefill
  // Blank values first, then the presets, then what the source fills, so that the source has the
  // last word.
  const start = { ...blankValues(form), ...presets }
  expect({ ...start, ...prefillValues(form, sources.selfCheck!, report) }).toMatchObject(online)
  expect({ ...start, ...prefillValues(form, sources.storedSelfCheck!, report) }).toMatchObject(offline)
})

it('fills a record from what the device keeps of the register as the register does, an alteration too', () => {
  // Hides the outer `filled`: this one asks a named source of the form about a lift.
  const filled = (form: RecordForm, name: 'register' | 'storedRegister', lift: Values) => prefillValues(form, form.prefill.sources[name]!, lift)
  const altered = { SBDM: '3110', GZRQ: '2024-05-06', GZDWMC: '改造公司', KZFS: '5', KMFX: '2' }
  for (const [name, form] of all.filter(([, { prefill }]) => prefill.sources.storedRegister)) {
    expect([name, filled(form, 'storedRegister', altered)]).toEqual([name, filled(form, 'register', altered)])
  }
  // A lift that was never altered has neither date nor company, and both must then read '/', not
  // stay empty.
  expect([altered, {}].map((lift) => filled(formOf('650000 DJWu'), 'storedRegister', lift))).toMatchObject([{ GZRQ: '2024-05-06', GZDWMC: '改造公司' }, { GZRQ: '/', GZDWMC: '/' }])
})

// All rows start from the same source record, given at the end of the test. Its KMFX '3' and TDFS
// '3' become '' and '3' in 140000, but '2' and '4' in 320000; its date is taken over by some
// regions and replaced by today's in others.
it.each<[string, RecordForm, Values]>([
  ['140000', formOf('140000 JJ'), { JYRQ: '2026-01-02', KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '4' }],
  ['510000', formOf('510000 JJ'), { JYRQ: getNowFormatDate(), KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '4' }],
  ['360000', formOf('360000 JJ'), { JYRQ: getNowFormatDate(), KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '' }],
  ['320000', formOf('320000 JJWu'), { JYRQ: '2026-01-02', KZFS: '7', KMFX: '2', TDFS: '4', YQSB13_1: '1' }],
  ['650000', formOf('650000 JJ'), { JYRQ: '2026-01-02', KZFS: '7', KMFX: '2', TDFS: '4', P2_1_3: '' }],
])('begins a supervision record of region %s from the only source that it asks', (_, form, expected) => {
  // Takes the source out of the first pair of name and source; whatever else would be asked lands
  // in `others`, which must be empty.
  const [[, source], ...others] = askedSources(form.prefill) as [[string, Source]]
  expect(others).toEqual([])
  expect({ ...blankValues(form), ...prefillValues(form, source, { JYRQ: '2026-01-02', KZFS: '7', KMFX: '3', TDFS: '3', P2_1_3: '1' }) }).toMatchObject(expected)
})

// A city code falls back on its province unless it has a form of its own: 510400 has one for DJWu,
// but shows that of 510000 for DJ. Region 360000 shows the JJZd form of 140000. An unknown region
// or an unknown page gives undefined.
it.each<[string, RecordForm | undefined]>([
  ['140000/YYYJF/liftRecordDJ', formOf('140000 DJ')],
  ['320000/YYWJF/liftReportDJWuDetail', formOf('320000 DJWu')],
  ['510400/YYYJF/liftRecordDJDetail', formOf('510000 DJ')],
  ['510400/YYWJF/liftRecordDJWu', formOf('510400 DJWu')],
  ['513400/YYWJF/liftRecordDJWu', formOf('510000 DJWu')],
  ['650000/YYYJF/liftReportZJDetail', formOf('650000 DJ')],
  ['320000/YYWJF/liftReportJJWuDetail', formOf('320000 JJWu')],
  ['513400/YYYJF/liftReportZJAZDetail', formOf('510000 JJ')],
  ['320000/ZWDT/liftReportZJZWDetail', formOf('320000 DJZW')],
  ['320000/ZWDT/liftReportZJZWAZDetail', undefined],
  ['360000/ZDFT/liftRecordJJZd', formOf('140000 JJZd')],
  ['999999/YYYJF/liftRecordDJ', undefined],
])('shows at %s the form of its region and lift kind', async (address, form) => {
  const shown = await findFormPage(`models/reportModel/${address}`)
  // Compares the fields, not the form objects. Where no page is expected, both sides come to
  // undefined.
  expect((shown?.props?.form as RecordForm | undefined)?.fields).toEqual(form?.fields)
  // The first of them loads the pages, which takes long on a busy machine.
}, 60_000)

// Blanks count: forms with and without a machine room differ by a single one. Undefined means that
// the form has no such field, '' that it has the field but prints no words for it.
it.each<[string, RecordForm, (string | undefined)[]]>([
  ['140000 with a machine room', formOf('140000 DJ'), ['最大值  _ m', '', '最小值 _ mm', '照明 、安全 2 MΩ']],
  ['140000 without', formOf('140000 DJWu'), ['最大值 _ m', '', '最小值  _ mm', '照明 、安全2 MΩ']],
  ['320000 with a machine room', formOf('320000 DJ'), ['最大值  _ m', '最小值 _ mm', undefined, '照明 、安全 2 MΩ']],
  ['320000 without', formOf('320000 DJWu'), ['最大值 _ m', '最小值  _ mm', undefined, '照明 、安全2 MΩ']],
  ['510000 with a machine room', formOf('510000 DJ'), ['最大值  _ m', undefined, '最小值 _ mm', '照明 、安全 2 MΩ']],
  ['650000 without', formOf('650000 DJWu'), ['最大值 _ m', undefined, '最小值  _ mm', '照明 、安全2 MΩ']],
])('prints measured values of region %s in its own words', (_, form, texts) => {
  const missing = ['P3_7_1_1', 'P6_9_1_1', 'P6_12_1_1'].map((code) => form.byCode.has(code) ? recordedText(form.byCode.get(code) as TextField, '') : undefined)
  // The insulation is looked up among the fields printed on the self-check report, and printed
  // with the value '2', whereas the three above are printed without a value.
  const insulation = printedFields(form, form.views.selfCheck.measured).find((field) => field.code === 'P2_11_1_2') as TextField
  expect([...missing, measuredText(insulation, '2', '')]).toEqual(texts)
})

it.each([['140000 DJ', '1、2'], ['360000 DJ', '1、2、3'], ['360000 DJZd', '1、2、3'], ['510000 DJWu', '1、2、3'], ['510000 DJZW', '1、2'], ['650000 DJ', '1、2、3']])(
  'the record paper of %s names the amendments %s',
  (name, amendments) => {
    // A section without a text of its own for the record prints its general text there.
    const { text, recorded = text } = sectionOf(formOf(name), 'basis')!
    // The characters after the numbers matter: "含第1、2号修改单" is not contained in "含第1、2、3号修改单", so a
    // paper that names one amendment too many fails.
    expect(recorded).toContain(`含第${amendments}号修改单`)
  },
)

it.each([
  ['1.4', 'A', ['140000 JJWu', '320000 JJWu', '360000 JJWu', '650000 JJWu']], ['1.4', 'B', ['140000 JJ', '360000 JJ', '140000 JJZd', '140000 JJZW']],
  ['9.2', 'B', ['140000 JJZd', '360000 JJZd', '510000 JJZd', '650000 JJZd']], ['9.2', 'C', ['320000 JJZd']],
])('prints item %s as one of class %s in %s, and counts it as a key item', (number, printed, names) => {
  // The printed class and the one that counts are separate properties. Item 9.2 in 320000 is
  // printed as C, yet its `grade` must not be C.
  const classes = names.map((name) => formOf(name).items.find((item) => item.number === number)!).map(({ printedGrade, grade }) => [printedGrade, grade !== 'C'])
  expect(classes).toEqual(names.map(() => [printed, true]))
})

it.each([
  ['140000 DJ', ['门刀', '滚轮']], ['140000 JJ', ['门刀滚轮']], ['320000 DJWu', ['门刀滚轮']], ['360000 DJ', ['门刀滚轮']], ['650000 DJ', ['门刀', '滚轮']],
])('asks in %s, beside each result for the gaps to the sills, for what it judges', (name, asked) => {
  const { regulation, items } = formOf(name)
  const item = items.find(({ number }) => number === '6.12')!
  // Marks without a clause are left out, so that one entry remains for each result that has words
  // of the regulation beside it.
  const results = item.fields.filter((field): field is MarkField => field.kind === 'mark' && Boolean(field.clause))
  // One result that judges both gaps finds both words and joins them to "门刀滚轮"; two separate
  // results give one word each.
  expect(results.map((result) => wordsFor(regulation, item, result).text.match(/门刀|滚轮/g)?.join(''))).toEqual(asked)
})

it('judges both gaps to the sills where they have one result', () => {
  const form = formOf('320000 DJ')
  const [table] = sectionOf(form, 'landings')!.fields
  // Starts from a record without entries and puts a 4 into cell number rows times columns. The one
  // gap fails its line, then the item, and is counted in CNUM.
  expect(change(form, {}, 'F2', withCell(table, '', table.rows.length * table.columns, '4'))).toMatchObject({ P6_12_1: '2', P6_12: '2', CNUM: '1' })
})

it('lets the distance to the wall decide where it is the only result', () => {
  // Nothing else has been judged, yet the conclusion is already '2': this one failure is enough.
  for (const form of [formOf('320000 DJ'), formOf('650000 DJWu')]) expect(change(form, {}, 'P3_7_1_1', '0.3')).toMatchObject({ P3_7_1: '2', P3_7: '2', JYJL: '2' })
})

it('takes more marks in one city, which change no class and no conclusion', () => {
  const form = formOf('510400 DJWu')
  // `toEqual` allows no further keys, so P2_7 itself must not be among the changes.
  expect(change(form, { P2_7: '1', P2_7_2: '1', P2_7_3: '1' }, 'P2_7_4', '5')).toEqual({ P2_7_4: '5', JYJL: '1', BNUM: '0', CNUM: '0' })
  // The '4' of P2_6_2 is no failure and isn't listed. The list follows the order of the items, not
  // that of the entries: 2.5 comes before 2.7.
  expect(failedItems(form, reader({ P2_7_4: '2', P2_5_1: '2', P2_6_2: '4' }))).toBe('2.5（1）:C、2.7（4）:B')
})

it('expects the next inspection in a year where the region says so', () => {
  // Month 11 is December. The clock has to be set before `blankValues` runs, as the expected
  // '2027-12' is one year after this date, without the day.
  vi.useFakeTimers({ now: new Date(2026, 11, 31) })
  expect([formOf('650000 DJ'), formOf('140000 DJ')].map((form) => blankValues(form).XCJYRQ)).toEqual(['2027-12', ''])
  vi.useRealTimers()
})
