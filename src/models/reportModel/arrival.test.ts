/*
 * Plays whole inspections at random against the practice server, in memory and without drawing a
 * page. inspect takes one lift through its stages, acting each time as the person whose turn it
 * is. Up to stage 4 passOn opens the real record page, taps about and submits until the record
 * leaves; after that the server is moved on directly. The mocks, the page and the server share the
 * module's variables (user, state, served, record, said), so these must be set before a page is
 * opened. A second test looks for contradictions in the sample records.
 */
import { defineComponent } from 'vue'
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { formWindow } from '@/common/pageAddress'
import { createTaskTables } from '@/common/taskStore/tables'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { runUndrawn } from '@/host/undrawnWindows'
import { findWindow, openWindow } from '@/host/windows'
import { Refusal } from '../../../server/operation.ts'
import { operations } from '../../../server/operations.ts'
import { other } from '../../../server/other.ts'
import { readFields } from '../../../server/requests.ts'
import { documentOf, handlerOf, takeStep } from '../../../server/road.ts'
import { createState, type LiftRow, type Staff } from '../../../server/state.ts'
import { contradictions } from './engine/form/contradictions'
import { readerOf, secondInspector, type Field, type LandingField, type Read } from './engine/form/fields'
import type { RecordForm } from './engine/form/form'
import { asksFor, cellsOf, keypadRows, shownColumns } from './engine/form/landings'
import { choicesOf } from './engine/form/pairs'
import { placeOf } from './engine/form/places'
import { shownItems } from './engine/form/repeatedItems'
import { loadedValues } from './engine/form/stored'
import { kindOf } from './engine/record/kinds'
import { useOpenedRecord } from './engine/record/opening'
import { enter, isMissing, reader, settle, type RecordState } from './engine/record/recordState'
import { returnRecord, saveRecord, submitToAuditor, submitToVerifier } from './engine/record/saving'
import { findFormPage } from './pages'

/**
 * People who know nothing of lifts tap about on a record of each form, and then do only what the page tells them: they fill in
 * what is marked, and answer questions as they please. Each rule may be right by itself, and yet two of them may let nobody through.
 */

let { random, pick } = choices(1)
/**
 * Calls random through the variable, so it follows when a new seed replaces the generator.
 */
const chance = (part: number) => random() < part

/**
 * said holds what the page told the user during the latest attempt, log the whole course for the
 * failure message.
 */
let user = {} as Staff
let said: string[] = []
let log: string[] = []
function hear(text: string) {
  said.push(text)
  if (text && !log.includes(`  ${text}`)) log.push(`  ${text}`)
}

const session = (key: string) => ({ vqServer: ' ', staffIdVq: user.staffId, unitIdVq: user.unitId, regionCodeVq: user.unitId.slice(0, 6) })[key] ?? ''
const storage = new Map<string, string>()
// vi.mock is hoisted above the constants of this module, so the factories may use session, storage
// and chance only inside functions that run later.
vi.mock('@/host/storage', () => ({
  pageStorage: { get: (key: string) => session(key) },
  appStorage: { get: (key: string) => storage.get(key) ?? '', set: (key: string, value: string) => void storage.set(key, value), remove: (key: string) => void storage.delete(key) },
}))
vi.mock('@/host/dialogs', () => ({
  toast: (text: string) => hear(text),
  alertDialog: async (text: string) => hear(text),
  confirmDialog: async (question: string) => (hear(question), chance(0.5)),
  mayLose: async (question: string) => (hear(question), chance(0.5)),
  waiting: (work: () => Promise<unknown>) => work(),
}))
// Stands in for the network: the body is encoded as a real request and read back by the server's
// own parser. The path is trimmed because the server address in session is a mere blank.
vi.mock('@/host/http', () => ({
  async post(path: string, body: BodyInit, headers: HeadersInit) {
    const request = new Request('http://practice', { method: 'POST', body, headers })
    const { fields, upload } = await readFields(Buffer.from(await request.arrayBuffer()), request.headers.get('content-type')!)
    try {
      // The clone keeps the page from sharing objects with the server's state, where a change on
      // one side would show on the other without a request.
      return { status: 200, body: structuredClone({ flag: '1', data: served[path.trim()]!(fields, user, state, upload) ?? null }) }
    } catch (error) {
      // Only a refusal is an answer the page has to cope with. Another error is a bug and has to
      // surface.
      if (!(error instanceof Refusal)) throw error
      return { status: 200, body: { flag: '0', message: error.message } }
    }
  },
}))
for (const name of ['addEventListener', 'removeEventListener', 'setInterval', 'clearInterval']) vi.stubGlobal(name, () => undefined)
vi.stubGlobal('document', { addEventListener: () => undefined })

let record: RecordState
/**
 * Renders nothing. Its setup runs the page's logic and hands the record to the test.
 */
const Page = defineComponent(({ form }: { form: RecordForm }) => {
  record = useOpenedRecord(form)
  return () => null
}, { props: ['form'] })
runUndrawn(async (address, params) => ({ component: Page, props: (await findFormPage(address, params))!.props }))

/** Whatever a tap has set off is over. */
async function settled() {
  // Each turn lets pending promises and their follow-ups run, so chains of several requests can
  // finish.
  for (let turns = 0; turns < 12; turns++) await new Promise(setImmediate)
}

let state = createState()
let served = operations

/**
 * Nobody follows 批准, so the duty is then empty, nobody matches and the result is an empty id.
 */
const colleague = (duty: string) => pick(state.staff.filter((person) => person.unitId === user.unitId && person.duty === duty))?.staffId ?? ''
/** Whoever may take the next step after this person. */
const chooseNext = () => colleague({ 检验: '校核', 校核: '审核', 审核: '批准', 批准: '' }[user.duty])

/** Where the page has a control. */
function controlsOf({ form, mode, kind }: RecordState, read: Read): Field[] {
  // For testProp 3 the items' fields count as unseen until shownItems shows them: an item with a
  // name shows all its fields, one without only its last.
  const unseen = new Set<Field>(kind.testProp === 3 ? form.items.flatMap(({ fields }) => fields) : [])
  for (const { name, fields } of unseen.size ? shownItems(form, read) : []) for (const field of name ? fields : fields.slice(-1)) unseen.delete(field)
  return form.fields.filter((field) => {
    if (field.kind === 'kept') return field.code === secondInspector && mode !== 'verifier'
    return !unseen.has(field) && !(field.kind === 'text' && (field.readonly || field.printed)) && !(field.kind === 'mark' && (field.hidden || field.pair))
  })
}

function typeCells(table: LandingField, read: Read) {
  // A place is row * columns + column: with 10 columns, place 23 is row 2, column 3. Place 0 is
  // skipped, as are filled cells and columns not shown. Rows that don't ask for anything get an
  // entry one time in ten.
  const places = cellsOf(table, read(table.code)).flatMap((cell, place) => {
    const row = Math.floor(place / table.columns)
    return place && !cell && place % table.columns < shownColumns(table, read) && (asksFor(table, row) || chance(0.1)) ? { place, row } : []
  })
  for (const { place, row } of places) {
    // Row 0 takes the landings' numbers and has its own keypad, so row r of the table is rows[r -
    // 1]. The keys that clear or delete are no entries.
    const keys = keypadRows[row ? table.rows[row - 1]!.keypad : (table.numbers ?? 'digits')].flat().filter((key) => !['C', '⌫'].includes(key))
    // The phone's own keyboard has all of them.
    enter(record, placeOf(table, place), pick(keys.length ? keys : ['B1', 'G', '2']))
  }
}

function fillIn(field: Field) {
  const read = reader(record)
  const entry = () => {
    switch (field.kind) {
      case 'mark':
        return pick(choicesOf(field, read))
      case 'options':
        return pick(field.options).code
      case 'date':
        // One date is long past and one far ahead, cut to what the picker offers: "2099-01" for a
        // month.
        return pick(['2020-01-02', '2099-01-02']).slice(0, { year: 4, month: 7, day: 10 }[field.picker])
      case 'tick':
        return pick(['0', '1'])
      case 'list':
        return field.entries.map(() => '1').join()
      case 'drawing':
        return 'data:image/png;base64,iVBORw0KGgo='
      case 'kept':
        return colleague('校核')
      default:
        return pick(['', '/', '1', '27', '0.5', '2.8（4）', '轿厢照明'])
    }
  }
  if (field.kind === 'landings') typeCells(field, read)
  else enter(record, field.code, entry())
  log.push(`  ${field.code} "${record.values[field.code]}"`)
}

/** Somebody else has the same record open on another phone. */
function changeElsewhere() {
  // Alters the server's copy behind the page's back. The form on the page still has the old value,
  // and passOn settles whatever is reported as contested.
  const stored = record.kind.testProp < 3 && documentOf(state, record.code)
  const field = pick(record.form.fields)
  if (stored && field.kind === 'mark' && !field.pair) stored.fields[field.code] = pick([...field.offers])
}

/** Opens the record as the task sheet or the verifier's queue does, and goes on until it has left. */
async function passOn(row: LiftRow) {
  const { task, lift, sinfoId, testCode, recordCode, recordPage, original } = row
  const kind = kindOf({ 1: 3, 2: 5, 3: 7 }[task.testProp])
  // Without this the previous record, already loaded, would satisfy the wait below before the new
  // page is set up.
  record = {} as RecordState
  openWindow(formWindow(recordPage)!.page, {
    sinfoId, tinfoId: task.tinfoId, liftId: lift.liftId, testCode, reportUrl: recordPage, [kind.recordCode]: recordCode, [kind.mode]: user.duty === '校核' ? 2 : 1,
    ...(original && { reportCode: original.reportCode, recordUrl: original.recordPage }),
  }, { id: 'record' })
  await vi.waitFor(() => expect(record.loading).toBe('done'), { timeout: 20_000, interval: 1 })
  await settled()

  const controls = () => controlsOf(record, reader(record))
  // Taps without aim, on a nearly untouched or a well-filled record. The controls are looked up
  // anew for each tap, since an entry may show or hide others.
  for (let taps = pick([0, 3, 100]); taps; taps--) fillIn(pick(controls()))
  for (let taps = 0; taps < 60; taps++) {
    if (chance(0.1)) changeElsewhere()
    // Both are emptied first, so that what is read afterwards comes from this attempt alone.
    said = []
    record.missing = new Set()
    const verifies = record.mode === 'verifier'
    // A verifier sends one record in ten back, and an inspector sometimes only saves. Neither
    // needs special care, because inspect goes by the stage the row has afterwards.
    if (verifies && chance(0.1)) await returnRecord(record)
    else await (verifies ? submitToAuditor : chance(0.1) && kind.testProp !== 3 ? saveRecord : submitToVerifier)(record)
    await settled()
    if (!findWindow('record') || record.submittedTo) return
    // For each contested place, either the entry listed there or undefined is chosen, at random.
    for (const [place, entry] of Object.entries(record.contested)) settle(record, place, pick([entry, undefined]))
    if (said.some((text) => /选择(校核|审核)人/.test(text))) record.handler = chooseNext()
    // Only what the page marks as missing is filled in. A rule that blocks the record without
    // marking a field therefore uses up the 60 attempts and fails the test.
    for (const field of controls()) if (isMissing(record, field.code)) fillIn(field)
  }
  const marked = record.form.fields.filter(({ code }) => isMissing(record, code)).map(({ code }) => code)
  expect.fail(`${record.form.title} (${lift.unitId}) never leaves: ${said.join()} ${marked.join()}\n${log.join('\n')}`)
}

/** Takes a lift from wherever it stands to its approved report. */
async function inspect(row: LiftRow) {
  // Of some failed inspections nobody knows what had failed.
  if (row.original && chance(0.5)) documentOf(state, row.original.reportCode)!.fields = { SBDM: row.lift.liftCode }
  while (row.stage < 6) {
    // Whoever the row is waiting for acts; where there is no handler, it is the person of the
    // task.
    user = state.staff.find(({ staffId }) => staffId === (handlerOf(row) || row.task.staffId))!
    log.push(`${user.duty}, ${row.stage}`)
    if (row.stage < 4) await passOn(row)
    else takeStep(state, row, { from: row.stage, to: row.stage + 1, next: chooseNext() }, user)
  }
}

// The parameter hides the import of the same name, so each run serves its own operations. The time
// limit is off because whole inspections take long.
it.each([['this server', operations], ['another server', other.operations]])('leads everybody to an approved report on %s', { timeout: 0 }, async (_, operations) => {
  served = operations
  await useMemoryDatabases()
  await createTaskTables()
  for (const seed of seeds(1)) {
    ;({ random, pick } = choices(seed))
    // Each seed starts from a fresh state, so a failure can be repeated from the seed at the head
    // of the log.
    state = createState()
    const rows = state.rows.filter(({ stage, recordPage }) => stage < 4 && recordPage)
    // One lift for each different record page, picked among those that haven't passed stage 3.
    for (const form of new Set(rows.map(({ recordPage }) => recordPage))) {
      log = [`seed ${seed}`]
      await inspect(pick(rows.filter(({ recordPage }) => recordPage === form)))
    }
  }
})

it('has no sample record whose verifier is asked about a contradiction', async () => {
  const records = createState().documents.filter(({ type }) => ['3', '5'].includes(type))
  const doubtful = await Promise.all(records.map(async ({ page, fields }) => {
    const { form } = (await findFormPage(formWindow(page)!.page))!.props as { form: RecordForm }
    const { conclusion, items, unexplained } = contradictions(form, readerOf(loadedValues(form, fields)))
    return [...conclusion, ...items, ...unexplained].map((item) => `${page} ${item}`)
  }))
  // The count makes sure that the test can't pass for want of records, and the set names each
  // contradiction once.
  expect([records.length > 100, new Set(doubtful.flat())]).toEqual([true, new Set()])
})
