/*
 * Runs entries through `enter` and `settle` on forms loaded for every pairing of region and form
 * name, and checks which results (`1` for a pass, `2` for ×) stand afterwards. Worked cases come
 * first, each with the values it expects. The second half rebuilds the rules independently:
 * `witnessesOf` lists what judges each result, `enterAtRandom` types into a few related places,
 * and after every change `objectionTo` compares the values before and after with those witnesses.
 * The random half shares `random` and `pick`, which have to be set from a seed before each run so
 * that a failing run can be repeated.
 */
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { choices, seeds } from '@/common/atRandom'
import { checkForAudit } from './engine/form/check'
import { readerOf, type Field, type MarkField, type Read, type Values } from './engine/form/fields'
import type { RecordForm } from './engine/form/form'
import { cellsOf, rowCells } from './engine/form/landings'
import { choicesOf } from './engine/form/pairs'
import { placeOf } from './engine/form/places'
import { sectionOf } from './engine/form/sections'
import { blankValues } from './engine/form/stored'
import { enter, settle, type RecordState } from './engine/record/recordState'
import { formNames, loadForm, regions } from './pages'

// Vitest hoists these mocks above the imports, so the engine gets them as soon as it loads.
// `session` answers '7' whatever key is asked for.
vi.mock('@/host/dialogs', () => ({ toast: () => undefined }))
vi.mock('@/common/session', () => ({ session: () => '7' }))

/**
 * The forms are awaited at the top level because `it.each(all)` needs the finished list while the
 * tests are still being declared. Each is known by region and name together, such as "140000 DJ".
 */
const all = await Promise.all(
  Object.keys(regions).flatMap((region) => formNames.map(async (name): Promise<[string, RecordForm]> => [`${region} ${name}`, await loadForm(region, name)])),
)
const formOf = (name: string) => new Map(all).get(name)!
const tableOf = (form: RecordForm) => sectionOf(form, 'landings')?.fields[0]
/**
 * Builds only the parts of a record's state named here, hence the cast. Entries are written into
 * `values`, so every case needs an object of its own.
 */
const open = (form: RecordForm, values: Values) => reactive({ form, values, contested: {} }) as unknown as RecordState

/** "6.6 3" is the third landing's cell in the first row that is called so. */
function placeNamed(form: RecordForm, name: string): string {
  const [row = '', column] = name.split(' ')
  const table = tableOf(form)
  // Cells are numbered row by row, and the first row of cells belongs to no entry of `rows`, hence
  // the + 1. If the table had 8 columns, "6.6 3" with its row at index 0 would give 1 * 8 + 3 - 1
  // = 10. The first label that starts with the name wins, so a short name such as "6.1" could also
  // meet "6.10". Names without a space are codes already and come back unchanged.
  return column ? placeOf(table!, (table!.rows.findIndex(({ label }) => label.startsWith(row)) + 1) * table!.columns + Number(column) - 1) : name
}

// Each entry is a place followed by what it holds after each keystroke, so '1', '12' is a 12 being
// typed. That matters in the row of the locks, where 1 is under the limit of 7 and 12 is not. An
// entry at F4 in between makes the next one at the old place a new change, not the continuation of
// the last.
it.each<[string, form: string, entries: [place: string, ...entries: string[]][], results: Values]>([
  ['a failing value outlives a tick in its row', '140000 DJ', [['P6_9_1_1', '5'], ['6.9 1', '√']], { P6_9_1: '2', P6_9: '2', JYJL: '2' }],
  ['a failing row outlives a good value', '140000 DJ', [['6.9 1', '5'], ['P6_9_1_1', '8']], { P6_9_1: '2' }],
  ['8 mm in the row of the locks are enough', '140000 DJ', [['6.9 1', '8']], { P6_9_1: '1' }],
  ['"/" in an empty cell says nothing', '140000 DJ', [['P6_6_1', '2'], ['6.6 1', '/'], ['6.3 1', '/']], { P6_6_1: '2', P6_3_1: '4', P6_3_1_1: '/' }],
  ["a person's × outlives a tick in its row", '650000 DJ', [['P6_6_1', '2'], ['6.6 1', '√']], { P6_6_1: '2' }],
  ["a person's × outlives a good value", '360000 DJ', [['P6_9_1', '2'], ['P6_9_1_1', '8']], { P6_9_1: '2', P6_9: '2' }],
  ['a failed check point outlives a good value', '360000 JJWu', [['P6_9_1_1_1', '2'], ['P6_9_1_1', '8']], { P6_9_1: '2', JYJL: '2' }],
  ['a failing value outlives good check points', '360000 JJ', [['P3_7_1_1', '0.3'], ['P3_7_1_1_1', '1'], ['P3_7_1_1_2', '1']], { P3_7_1: '2' }],
  ['a corrected value passes', '360000 DJ', [['P3_7_1_1', '0.3'], ['F4', ''], ['P3_7_1_1', '0.1']], { P3_7_1: '1', P3_7: '1' }],
  ['a corrected cell passes', '140000 DJ', [['6.6 1', '×'], ['6.7 1', '√'], ['6.6 1', '√']], { P6_6_1: '1' }],
  ['a tap decides over a failing value', '650000 DJ', [['P3_7_1_1', '0.18'], ['P3_7_1', '1'], ['P2_5_1', '1']], { P3_7_1: '1', P3_7: '1' }],
  ['up to the next value', '650000 DJ', [['P3_7_1_1', '0.18'], ['P3_7_1', '1'], ['P3_7_1_1', '0.17']], { P3_7_1: '2' }],
  ['an emptied value leaves its result open', '650000 DJ', [['P3_7_1_1', '0.3'], ['F4', ''], ['P3_7_1_1', ' ']], { P3_7_1: '', P3_7: '' }],
  ['an emptied value leaves no pass without a control', '140000 DJ', [['P3_7_2', '1'], ['P3_7_1_1', '0.1'], ['F4', ''], ['P3_7_1_1', '']], { P3_7: '' }],
  ['results below take the place of a tap', '140000 DJ', [['P2_8', '2'], ['P2_5', '2'], ['P2_5_1', '1']], { P2_8: '2', P2_5: '1' }],
  ['"○" explains no ×', '510400 DJWu', [['P2_5_1', '2'], ['P2_6_2', '1'], ['P2_5_1', '5']], { P2_5: '' }],
  ['a value is typed letter by letter', '650000 DJ', [['P6_9_1', '2'], ['6.9 1', '1', '12']], { P6_9_1: '2' }],
  ['a worse value reaches an item that was passed over it', '140000 DJ', [['P3_7_1_1', '0.18'], ['P3_7', '1'], ['F4', ''], ['P3_7_1_1', '0.45']], { P3_7: '2' }],
  ['so does another landing that fails', '140000 DJ', [['6.6 1', '×'], ['P6_6', '1'], ['6.6 2', '×']], { P6_6: '2' }],
  ['but not one that passes', '140000 DJ', [['6.6 1', '×'], ['P6_6', '1'], ['6.6 2', '√']], { P6_6: '1' }],
  ['nor an emptied value', '360000 JJ', [['P6_9_1_1_1', '2'], ['P6_9_1_1', '5'], ['P6_9', '1'], ['F4', ''], ['P6_9_1_1', '']], { P6_9: '1' }],
  ['a gap typed into the wrong row leaves no blank', '140000 DJ', [['P6_3_1', '1'], ['6.3 1', '8'], ['F4', ''], ['6.3 1', '']], { P6_3_1: '1' }],
  ['a picked 不合格 stays while no result changes but to ×', '140000 DJ', [['P6_6_1', '1'], ['P6_12_1', '1'], ['JYJL', '2'], ['6.6 1', '√'], ['6.12 1', '1', '12']], { JYJL: '2' }],
  ['a picked 合格 does not outlive a worse value', '140000 DJ', [['P3_7_1_1', '0.18'], ['JYJL', '1'], ['P3_7_1_1', '0.45']], { JYJL: '2' }],
  ['a slip leaves no trace', '360000 DJ', [['P2_10_2', '2'], ['X2_10', '2'], ['P2_10_2', '1', '2']], { X2_10: '2', P2_10: '2' }],
])('%s', (_, name, entries, results) => {
  const form = formOf(name)
  const state = open(form, blankValues(form))
  for (const [place, ...typed] of entries) for (const entry of typed) enter(state, placeNamed(form, place), entry)
  // Only the codes named in the case are compared; other values may change unnoticed.
  expect(state.values).toMatchObject(results)
})

it("takes back a slip, and no colleague's × that has come into the record since", () => {
  const form = formOf('140000 DJ')
  const state = open(form, { ...blankValues(form), P2_8: '1', P2_8_2: '1', P2_8_4: '1' })
  enter(state, 'P2_8_4', '2')
  // Written straight into the values, past `enter`, as something that arrives from elsewhere.
  // Taking back P2_8_4 must therefore weigh what stands below P2_8 now; bringing back the '1' that
  // P2_8 had before the slip would lose this ×.
  state.values.P2_8_2 = '2'
  enter(state, 'P2_8_4', '1')
  expect(state.values).toMatchObject({ P2_8: '2', JYJL: '2' })
})

it('shows a × that was corrected for a moment at its item again, though a question has been answered meanwhile', () => {
  const form = formOf('140000 DJ')
  const state = open(form, { ...blankValues(form), P2_8: '3', P2_8_4: '2' })
  enter(state, 'P2_8_4', '1')
  // Falls between two entries at the same place. The last '2' equals what P2_8_4 held at the
  // start, when P2_8 was '3', yet it has to reach P2_8 and JYJL as a new ×.
  settle(state, 'P2_8')
  enter(state, 'P2_8_4', '2')
  expect(state.values).toMatchObject({ P2_8: '2', JYJL: '2' })
})

it('lets a good value correct a × that a firm has reported where nobody can tap it', () => {
  const form = formOf('140000 DJ')
  // The × at P3_7_1 is there from the start, with no entry or value behind it. 0.1 is within the
  // limit of 0.15, so it passes, and with P3_7_2 at '1' nothing below P3_7 fails any more.
  const state = open(form, { ...blankValues(form), P3_7: '2', P3_7_1: '2', P3_7_2: '1' })
  enter(state, 'P3_7_1_1', '0.1')
  expect(state.values).toMatchObject({ P3_7: '1', P3_7_1: '1' })
})

it.each(all)('in %s no lift passes with a result that was taken back', (_, form) => {
  const results = form.fields.filter((field) => field.kind === 'mark')
  const passed = Object.fromEntries(results.map(({ code, siteOf }) => [code, siteOf ? '3' : '1']))
  for (const seed of seeds(3)) {
    // Hidden, paired and optional results are left out of the draw, so that the emptied one is a
    // result whose absence has to be reported.
    const { code } = choices(seed).pick(results.filter(({ hidden, pair, optional }) => !hidden && !pair && !optional))
    const state = open(form, { ...blankValues(form), ...passed, JYJL: '1' })
    enter(state, code, '')
    expect(checkForAudit(form, readerOf(state.values), '8').missing).toContain(code)
  }
})

/**
 * The same told a second time, for people who enter things at random in every form. Somebody has given each ×, and it goes
 * only with what gave it, or by a tap.
 */

/** What judges a result beside a tap on it: what it goes by, also while the result is open, and whether that fails. */
interface Witness {
  /**
   * A fingerprint of the evidence: two readings that differ mean that this witness has something
   * new to say about the result.
   */
  sees: (read: Read, isOpen: boolean) => string
  fails: (read: Read) => boolean
  /** Whether that is due to what stands at this place. */
  blames: (place: string, read: Read) => boolean
  /**
   * Set for a result that stands below. Only a change in such a witness may clear a × that a
   * person has tapped above it.
   */
  isBelow?: boolean
}

/**
 * Takes plain decimals without a sign, including "0." and ".5" as they occur while typing.
 * Anything else, such as '', "/" or "约7", becomes NaN, and since every comparison with NaN is
 * false, it is neither under nor over a limit.
 */
const number = (entry: string) => (/^(\d+\.?\d*|\.\d+)$/.test(entry) ? Number(entry) : NaN)
const isCross = (cell: string) => cell === '×'
const isUnder = (limit: number) => (cell: string) => number(cell) < limit
/**
 * As no entry parses to a negative number, `isOver(-1)` is true of any number at all: there the
 * mere presence of a measurement fails.
 */
const isOver = (limit: number) => (cell: string) => number(cell) > limit

/** The rows of the landings by what they are called, with the results that they judge and what fails there. */
const tractionRows: [name: RegExp, result: string, fails: (cell: string, read: Read) => boolean][] = [
  [/^6\.6/, 'P6_6_1', isCross],
  [/^6\.7/, 'P6_7_1', isCross],
  [/^6\.8/, 'P6_8_1', isCross],
  // Under supervision, what is measured at the locks is noted only.
  [/^6\.9\(B\)门的锁紧/, 'P6_9_1', isUnder(7)],
  [/^6\.10/, 'P6_10_2', isCross],
  [/^6\.1\(/, 'P6_1_1', isOver(35)],
  [/^6\.3(?!.*最不利)/, 'P6_3_1', isOver(-1)],
  [/^6\.3.*最不利/, 'P6_3_2', (cell, read) => isOver({ 1: 45, 2: 30 }[read('KMFX')] ?? -1)(cell)],
  [/^6\.12.*门刀/, 'P6_12_1', isUnder(5)],
  [/^6\.12.*滚轮/, 'P6_12_2', isUnder(5)],
]
const dumbwaiterRows: typeof tractionRows = [[/^6\.2/, 'P6_2_1', isOver(10)]]
/** There they judge nothing. */
const notesOnly = /^360000|JJZW$|^320000 JJWu$/

const isResult = (field?: Field): field is MarkField => field?.kind === 'mark'

function witnessesOf(name: string, form: RecordForm): Map<string, Witness[]> {
  const witnesses = new Map<string, Witness[]>()
  // Appends, since one result may be judged by a value, a row of landings and results below it.
  // Called with no witness it still creates the entry, which the lookups with `!` rely on.
  const add = (result: string, ...more: Witness[]) => witnesses.set(result, [...(witnesses.get(result) ?? []), ...more])
  const isTraction = !/Z[dW]$/.test(name)
  // The two limits treat text differently. The first is negated, so "约7" fails because NaN <= 0.15
  // is false; 0.15 passes and 0.18 fails. `isUnder(7)` lets text through, and 7 itself passes.
  const values: [string, string, (entry: string) => boolean][] = [['P3_7_1', 'P3_7_1_1', (entry) => entry !== '/' && !(number(entry) <= 0.15)], ['P6_9_1', 'P6_9_1_1', isUnder(7)]]
  for (const [result, code, fails] of values) {
    const entry = (read: Read) => read(code).trim()
    const isFailed = (read: Read) => entry(read) !== '' && fails(entry(read))
    if (isTraction && form.byCode.has(code)) add(result, { sees: entry, fails: isFailed, blames: (place, read) => place === code && isFailed(read) })
  }

  const table = tableOf(form)
  table?.rows.forEach(({ label }, index) => {
    const [, result = '', fails] = (isTraction ? tractionRows : dumbwaiterRows).find(([row]) => row.test(label) && !notesOnly.test(name)) ?? []
    const cells = (read: Read) => rowCells(table, cellsOf(table, read(table.code)), index + 1)
    // "/" says that nothing was found, which tells something only of an open result.
    const told = (read: Read, isOpen: boolean) => cells(read).map((cell) => (isOpen ? cell : cell.replace(/^[/-]$/, '')))
    // Both gaps to the sills may have one result.
    const judged = form.byCode.has(result) ? result : result.replace(/_2$/, '_1')
    // KMFX sets the limit for P6_3_2, 45 or 30, so a change of it counts as new evidence, but only
    // once a number stands in the row.
    const limit = (read: Read) => (result === 'P6_3_2' && cells(read).some(isOver(-1)) ? read('KMFX') : '')
    if (!fails) return
    add(judged, {
      sees: (read, isOpen) => [...told(read, isOpen), limit(read)].join(),
      fails: (read) => cells(read).some((cell) => fails(cell, read)),
      // Blames only the cell just entered, and only if that cell fails itself. A good entry next
      // to a failing one is not the reason for the ×.
      blames: (place, read) => cells(read).some((cell, column) => place === placeOf(table, (index + 1) * table.columns + column) && fails(cell, read)),
    })
  })

  const results = form.fields.filter(isResult)
  /** What nobody can tap stands for what stands below it. */
  const tappedBelow = (code: string): MarkField[] =>
    results.filter(({ above }) => above === code).flatMap((result) => (result.hidden && tappedBelow(result.code).length ? tappedBelow(result.code) : result))
  // Follows a × downwards through the results below until it meets the place entered. It runs only
  // after the loop below has given every result an entry in the map, if only an empty one.
  const isBlamed = (code: string, place: string, read: Read): boolean => read(code) === '2' && (place === code || witnesses.get(code)!.some(({ blames }) => blames(place, read)))
  for (const { code } of results) {
    add(code, ...tappedBelow(code).map((below): Witness => ({
      sees: (read) => read(below.code), fails: (read) => read(below.code) === '2', blames: (place, read) => isBlamed(below.code, place, read), isBelow: true,
    })))
  }
  return witnesses
}

/**
 * Replaced for each seed before anything is drawn; the functions below read whichever pair is
 * current, so runs must not overlap.
 */
let { random, pick } = choices(1)

/** What people enter at a place, letter by letter. */
function entriesFor(form: RecordForm, place: string, read: Read): string[] {
  const [code = '', cell] = place.split(' ')
  const field = form.byCode.get(code)!
  if (field.kind === 'options') return [pick(field.options).code]
  if (isResult(field)) return [pick([...choicesOf(field, read), ''])]
  if (field.kind !== 'landings') return pick([['5'], ['8'], ['1', '12'], ['0', '0.', '0.1'], ['0', '0.', '0.3'], ['/'], [''], [' '], ['约', '约7']])
  // Undoes the numbering of cells: with 8 columns, cell 17 lies in row 2 of the cells, which is
  // `rows[1]`.
  const { keypad } = field.rows[Math.floor(Number(cell) / field.columns) - 1]!
  // The numbers fall on both sides of the limits: 3 is under 5 and 7, 12 is over 10, 40 lies
  // between 35 and 45, and 99 is over them all.
  return pick(keypad === 'ticks' ? [['×'], ['√'], ['/'], ['']] : [['3'], ['8'], ['1', '12'], ['4', '40'], ['9', '99'], ['/'], [''], [keypad === 'both' ? '√' : '6']])
}

/** Places that have to do with each other: those of a few items, the rows that name them, and how the doors open. */
function placesOf(form: RecordForm): string[] {
  const isOften = ({ number }: { number: string }) => random() < 0.2 || /^(3\.7|6\.\d+|1\.1)$/.test(number)
  // The draws are independent, so an item may come up twice and its fields are then chosen more
  // often.
  const items = [1, 2, 3].map(() => pick(form.items.filter(isOften)))
  const fields = items.flatMap((item) => item.fields).filter((field) => (isResult(field) ? !field.hidden && !field.pair : !field.readonly))
  const table = tableOf(form)
  const rows = table?.rows.flatMap(({ label }, row) => (items.some(({ number }) => label.startsWith(`${number}(`)) ? (row + 1) * table.columns : [])) ?? []
  // Two neighbouring landings of each row, so that one can pass while the other fails.
  const cells = rows.flatMap((cell) => [cell + 1, cell + 2].map((cell) => placeOf(table!, cell)))
  return [...fields.map(({ code }) => code), ...cells, ...cells, ...['KMFX', 'SBPZ'].filter((code) => form.byCode.get(code)?.kind === 'options')]
}

function entryAt(form: RecordForm, read: Read, place: string): string {
  const [code = '', cell] = place.split(' ')
  return cell ? cellsOf(tableOf(form)!, read(code))[Number(cell)]! : read(code)
}

/** Enters things at random, and tells the first × that has gone or come without a reason, or ''. */
function enterAtRandom(name: string, form: RecordForm): string {
  const witnesses = witnessesOf(name, form)
  const places = placesOf(form)
  // The firm may have passed everything.
  const passed = random() < 0.5 ? form.items.flatMap((item) => item.fields).filter(isResult) : []
  const state = open(form, { ...blankValues(form), ...Object.fromEntries(passed.map(({ code }) => [code, '1'])) })
  const log: string[] = []
  /** Who has given each ×. A person's that something else has confirmed since goes with that. */
  let givers = new Map<string, 'a person' | 'witnesses'>()
  // The state before the change in progress. It starts with the live values, which does no harm
  // because no place is called '' and the first entry replaces it.
  let latest = { place: '', values: state.values, givers }

  function objectionTo({ code, hidden }: MarkField, place: string, was: Read, is: Read): string {
    // What fails by this entry concerns all that stands above it.
    const isFound = entryAt(form, was, place) !== entryAt(form, is, place)
    // Both readings use the openness from before the change, so that a result's own opening or
    // closing doesn't pass for new evidence.
    const concerned = witnesses.get(code)!.filter(({ sees, blames }) => sees(was, !was(code)) !== sees(is, !was(code)) || (isFound && blames(place, is)))
    const fails = witnesses.get(code)!.some((witness) => witness.fails(is))
    const giver = givers.get(code)
    // The old giver is read before this line, because the checks below ask who gave the × that
    // stood before. A failing witness takes it over even from a person; otherwise a tap here makes
    // it a person's, and an untouched × keeps its giver.
    if (is(code) === '2') givers.set(code, fails ? 'witnesses' : place === code ? 'a person' : (giver ?? 'witnesses'))
    else givers.delete(code)
    if (place === code) return ''
    // With the lift's variety go the usual results of its gaps.
    if (place === 'SBPZ') return was(code) === '2' && is(code) !== '2' ? `the × at ${code} is gone` : ''
    // With no new evidence the result must stay exactly as it was.
    if (!concerned.length) return is(code) === was(code) ? '' : `${code} has become "${is(code)}" by itself`
    if (fails) return is(code) === '2' ? '' : `${code} is "${is(code)}" although something fails`
    if (is(code) === '2') return giver === 'a person' && !hidden ? '' : `nobody can tell why ${code} is ×`
    // A person's × may go when a result below it has changed, but not because a measured value has
    // become good.
    return giver === 'a person' && !concerned.some(({ isBelow }) => isBelow) ? `the × that a person has found at ${code} is gone` : ''
  }

  for (let count = 0; count < 20; count++) {
    const place = pick(places)
    const entries = entriesFor(form, place, (code) => state.values[code] ?? '')
    // A second tap on a result changes nothing.
    if (state.values[place] === entries.at(-1)) continue
    // Whoever goes on at a place makes one change of it.
    if (place === latest.place) givers = new Map(latest.givers)
    else latest = { place, values: { ...state.values }, givers: new Map(givers) }
    // Every keystroke goes through the engine, but results are compared only after the last one,
    // so a × that comes and goes while typing is allowed.
    for (const entry of entries) enter(state, place, entry)
    log.push(`${place} "${entries.at(-1)}"`)
    for (const field of form.items.flatMap((item) => item.fields)) {
      // Two columns that can't stand together are chosen anew.
      if (!isResult(field) || field.pair || field.siteOf) continue
      const objection = objectionTo(field, place, (code) => latest.values[code] ?? '', (code) => state.values[code] ?? '')
      if (objection) return `${objection}\n${log.join('\n')}`
    }
  }
  return ''
}

// A timeout of 0 switches off the time limit, as a run over a large form may take long.
it.each(all)('in %s each × stands until what gave it is corrected', { timeout: 0 }, (name, form) => {
  for (const seed of seeds(3)) {
    ;({ random, pick } = choices(seed))
    // The objection is itself the value compared, so a failure shows the reason, the entries that
    // led to it and the seed that repeats them.
    expect(enterAtRandom(name, form), `seed ${seed}`).toBe('')
  }
})
