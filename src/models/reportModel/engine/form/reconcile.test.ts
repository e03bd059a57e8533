/*
 * Checks how a person's record is merged with the one that now stands on the server. Most tests
 * let two people start from the same record, enter things through `change` or `enterAt` so that
 * everything that follows is set too, and hand both results to `reconcile`. It gets the own
 * `values` with the `known` records that the server may hold, and answers with the values to show
 * and, in `contested`, the own entries that gave way, by place. Fixed cases come first, then
 * random work from numbered seeds, where a failure names its seed. The last cases test when two
 * entries, or two records, count as the same.
 */
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { formNames, loadForm, regions } from '../../pages'
import type { Field, Values } from './fields'
import type { RecordForm } from './form'
import { cellsOf, shownColumns, withCell } from './landings'
import { enter as enterAt } from './entered'
import { choicesOf } from './pairs'
import { change } from './reactions'
import { inOtherLetters } from './otherLetters'
import { placeOf, placesOf } from './places'
import { isHeld, isKnown, isSame, reconcile } from './reconcile'
import { sectionOf } from './sections'
import { blankValues, loadedValues } from './stored'

// Vitest lifts this call above the imports, so code that asks for the session while the forms load
// gets '7' as well.
vi.mock('@/common/session', () => ({ session: () => '7' }))

/**
 * Loaded while the tests are being collected, because `passed` and the rows of `it.each` below
 * need a form before any test runs. The tests share both forms, and `enter` builds a new record at
 * each step instead of changing the one it gets.
 */
const form = await loadForm('140000', 'DJ')
const regional = await loadForm('360000', 'DJ')
const tableOf = (form: RecordForm) => sectionOf(form, 'landings')!.fields[0]

/** A record after a person's entries, one after the other. */
const enter = (record: Values, entries: Values, on = form) =>
  Object.entries(entries).reduce((now, [code, value]) => ({ ...now, ...change(on, now, code, value) }), record)

/**
 * Enters '1' for each visible result that has another above it. The results above and the
 * conclusion aren't entered here: they follow through `change`, as they would from a person's own
 * work.
 */
const passed = enter(blankValues(form), Object.fromEntries(form.items.flatMap(({ fields }) => fields.flatMap((field) => (field.kind === 'mark' && field.above && !field.hidden ? [[field.code, '1']] : [])))))

// Each row has the entries of both people, then the fields to look at and all that is contested.
// For example, the own '3' and another's '2' at P2_8_4 show '2', which takes P2_8 and JYJL to '2',
// and the own '3' stays in `contested`.
it.each<[string, own: Values, other: Values, values: Values, contested: Values]>([
  ['what only one has entered', { F4: '已更换门锁' }, { XH: 'TKJ', P2_8_4: '2' }, { F4: '已更换门锁', XH: 'TKJ', P2_8: '2', JYJL: '2' }, {}],
  ['the failures of both', { P2_8_4: '2' }, { P3_11_1: '2' }, { P2_8: '2', P3_11: '2', BNUM: '1', CNUM: '1', JYJL: '2' }, {}],
  ["another's failure, and the own pass beside it", { P2_8_4: '3' }, { P2_8_4: '2' }, { P2_8_4: '2', P2_8: '2', JYJL: '2' }, { P2_8_4: '3' }],
  ["another's pass, and the own failure beside it", { P2_8_4: '2' }, { P2_8_4: '3' }, { P2_8_4: '3', P2_8: '1', JYJL: '1' }, { P2_8_4: '2' }],
  ['the same of both', { P2_8_4: '2', F4: '制动器' }, { P2_8_4: '2', F4: '制动器' }, { P2_8_4: '2', F4: '制动器' }, {}],
  ['what one has emptied and the other has changed', { XH: '' }, { XH: 'TKJ' }, { XH: 'TKJ' }, {}],
  ['a result that another has set by hand', { P2_8_2: '3' }, { P2_8: '2' }, { P2_8: '2', P2_8_2: '3', JYJL: '2' }, {}],
  ['a conclusion over a result, both set by hand by another', { P2_8_2: '3' }, { P2_8: '2', JYJL: '1' }, { P2_8: '2', P2_8_2: '3', JYJL: '1' }, {}],
  ['a conclusion that another has set by hand', { P2_8_2: '3' }, { JYJL: '2' }, { JYJL: '2', P2_8_2: '3' }, {}],
  ['a pass that another has set by hand over the failure of both', { P2_8_4: '2' }, { P2_8_4: '2', JYJL: '1' }, { P2_8: '2', JYJL: '1' }, { JYJL: '2' }],
])('shows %s', (_, own, other, values, contested) => {
  const merged = reconcile(form, { values: enter(passed, own), known: [passed], contested: {} }, enter(passed, other))
  // Only the fields that the row names are compared, so a row needn't tell the rest of the record.
  // `contested` is compared in full: one entry too many there fails the test.
  expect(merged.values).toMatchObject(values)
  expect(merged.contested).toEqual(contested)
})

// A pass set by hand covers the failures that its author saw, and no others. In the first row JYJL
// '1' was chosen over P2_8_4, then P3_10_1 '2' arrives from a colleague: JYJL is '2' again and the
// '1' is contested. Where the pass is the colleague's, it is shown and the own '2' is contested.
it.each<[string, own: Values, other: Values, values: Values, contested: Values]>([
  ['the own pass of the lift', { JYJL: '1' }, { P3_10_1: '2' }, { P3_10: '2', JYJL: '2' }, { JYJL: '1' }],
  ['the own pass of an item', { P2_8: '1' }, { P2_8_2: '2' }, { P2_8: '2', JYJL: '2' }, { P2_8: '1' }],
  ["another's pass of the lift", { P3_10_1: '2' }, { JYJL: '1' }, { P3_10: '2', JYJL: '1' }, { JYJL: '2' }],
  ["another's pass of an item", { P2_8_2: '2' }, { P2_8: '1' }, { P2_8_2: '2', P2_8: '1' }, { P2_8: '2' }],
])('lets %s, set by hand over a failure, cover no further one', (_, own, other, values, contested) => {
  // Both start from a record that has failed already, so P2_8 and JYJL are '2' before either of
  // them sets a pass by hand.
  const failed = enter(passed, { P2_8_4: '2' })
  const merged = reconcile(form, { values: enter(failed, own), known: [failed], contested: {} }, enter(failed, other))
  expect(merged).toMatchObject({ values, contested })
})

it('compares a table of landings cell by cell', () => {
  const table = tableOf(regional)
  // The number of floors goes in first, through `change`, so that the table gets its numbering
  // before anything is measured.
  const begun = enter(blankValues(regional), { [table.floors!]: '4' }, regional)
  // Each cell is put into the table that the step before has left. Starting from `begun` every
  // time would keep the last cell alone.
  const measured = (cells: Record<number, string>) =>
    Object.entries(cells).reduce((now, [cell, entry]) => enter(now, { [table.code]: withCell(table, now[table.code]!, Number(cell), entry) }, regional), begun)
  // Cells are counted row by row from 0, so `columns` is the first cell of the second row, and the
  // entries go into the cells right after it.
  const row = table.columns
  const { values, contested } = reconcile(regional, { values: measured({ [row + 1]: '5', [row + 2]: '6' }), known: [begun], contested: {} }, measured({ [row + 2]: '8', [row + 3]: '7' }))
  expect(cellsOf(table, values[table.code]!).slice(row + 1, row + 4)).toEqual(['5', '8', '7'])
  // Only the cell that both have filled is contested: the own '6' gives way to '8'. The own '5'
  // and the colleague's '7' lie in cells that the other left blank, and both stay.
  expect(contested).toEqual({ [placeOf(table, row + 2)]: '6' })
})

it('lets a × go with the slip that gave it, though a colleague has looked at another landing since', () => {
  const begun = enterAt(form, enterAt(form, blankValues(form), 'F2 1', '1'), 'F2 2', '2')
  // The × is known to the server but gone from the own values, which is how a withdrawn entry
  // looks to `reconcile`. The colleague's record still has it, with a √ added in cell 11, and
  // P6_6_1 must nevertheless come out as '1'.
  const slip = enterAt(form, begun, 'F2 12', '×')
  const { values, contested } = reconcile(form, { values: begun, known: [slip], contested: {} }, enterAt(form, slip, 'F2 11', '√'))
  expect([values.P6_6_1, contested]).toEqual(['1', {}])
})

it('lets a 不合格 that both have agreed on stand over what each has found since', () => {
  const begun = enter(passed, { JYJL: '2' })
  // JYJL is entered again because P2_8_4 changes to '3': the chosen '2' outlasts only changes to
  // '2', and `concluding` would put its own conclusion there. The colleague's P3_11_1 is such a
  // change to '2', so he needn't choose again.
  const own = enter(begun, { P2_8_4: '3', JYJL: '2' })
  const { values, contested } = reconcile(form, { values: own, known: [begun], contested: {} }, enter(begun, { P3_11_1: '2' }))
  expect([values.JYJL, contested]).toEqual(['2', {}])
})

// The colleague touches X2_5 alone, yet the own '1' at P2_5_1 gives way with it: his '2' was given
// beside a P2_5_1 of '2', and the two are shown together as he saw them.
it.each<[string, own: Values, contested: Values]>([
  ['found the documents to suffice', { P2_5_1: '1', X2_5: '3' }, { P2_5_1: '1', X2_5: '3' }],
  ['has not chosen anew what follows from that', { P2_5_1: '1' }, { P2_5_1: '1' }],
])("keeps another's failure on site where a person has %s", (_, own, contested) => {
  const begun = enter(blankValues(regional), { P2_5_1: '2', X2_5: '1' }, regional)
  const other = enter(begun, { X2_5: '2' }, regional)
  const merged = reconcile(regional, { values: enter(begun, own, regional), known: [begun], contested: {} }, other)
  expect(merged).toMatchObject({ values: { P2_5_1: '2', Z2_5: '2', X2_5: '2', P2_5: '2' }, contested })
})

it('takes what was sent without an answer for what the server may hold', () => {
  // No answer came for `sent`, so the server may hold it or still `passed`. Both are in `known`,
  // the older one first.
  const sent = enter(passed, { P2_8_4: '2' })
  const own = enter(sent, { F4: '制动器有异响' })
  const merged = (other: Values) => reconcile(form, { values: own, known: [passed, sent], contested: {} }, other)
  // Whichever of the two stands there, nobody else has changed anything, so the own record must
  // come back whole, with nothing contested.
  for (const other of [passed, sent]) expect(merged(other)).toEqual({ values: own, contested: {} })
  // A colleague may have seen the failure, or not.
  const { values, contested } = merged(enter(passed, { XH: 'TKJ' }))
  expect(values).toMatchObject({ P2_8_4: '1', XH: 'TKJ', F4: '制动器有异响' })
  // The colleague's record says '1' at P2_8_4. He may have left it from `passed` or set it over
  // the '2' that was sent, and the record can't tell which. So the '2' isn't put back unseen but
  // is contested.
  expect(contested).toEqual({ P2_8_4: '2' })
})

it('lets nothing that follows replace a × that a colleague has left, where he may have seen another result', () => {
  const failed = enter(blankValues(form), { P2_8: '2' })
  const sent = enter(failed, { P2_8_2: '1', P2_8: '3' })
  // Here the colleague's P2_8 is still the '2' of `failed`, though '3' may have reached the server
  // before he wrote. The own '1' at P2_8_2 is uncontested, but it must not lift the '2' above it.
  const { values, contested } = reconcile(form, { values: sent, known: [failed, sent], contested: {} }, enter(failed, { XH: 'TKJ' }))
  expect([values.P2_8, contested]).toEqual(['2', { P2_8: '3' }])
})

// A timeout of 0 turns off Vitest's limit, as the random rounds may take long.
it.each([['140000', form], ['360000', regional]])('loses no entry in region %s, whoever enters what', { timeout: 0 }, (_, form) => {
  const table = tableOf(form)
  for (const seed of seeds(20)) {
    const { random, pick } = choices(seed)
    // Results with nothing above them come in about one time in ten, so that some are set by hand
    // over what follows from below. Sixty results at most keep the places few enough for the two
    // people to meet.
    const results = form.items.flatMap(({ fields }) => fields).filter((field) => field.kind === 'mark' && !field.hidden && !field.pair && (field.above || random() < 0.1)).slice(0, 60)
    const places = [...results.map(({ code }) => code), ...['F4', 'XH', 'JYJL'].filter((code) => form.byCode.has(code)), ...(table.floors ? [1, 2, 3].map((cell) => placeOf(table, table.columns + cell)) : [])]

    /** Enters something at some places, and tells what stands there in the end. */
    const work = (begun: Values, count: number) => {
      let record = begun
      const entered = new Set<string>()
      for (; count; count--) {
        const place = pick(places)
        const field = form.byCode.get(place.split(' ')[0]!)!
        const entry = field.kind === 'mark' ? pick([...field.offers, '']) : field.kind === 'options' ? pick(field.options).code : pick(['3', '5', '8'])
        const changes = change(form, record, field.code, field === table ? withCell(table, record[table.code]!, Number(place.split(' ')[1]), entry) : entry)
        record = { ...record, ...changes }
        // What follows from this entry is nobody's own any more.
        for (const code of Object.keys(changes)) entered.delete(code)
        // Added after the deletions, since `changes` contains the entered field itself. Those keys
        // are field codes without a cell number, so cells of the table entered earlier stay in the
        // set.
        entered.add(place)
      }
      return { record, entered }
    }
    const at = (record: Values, place: string) => {
      const [code = '', cell] = place.split(' ')
      return (cell ? cellsOf(table, record[code]!)[Number(cell)] : record[code]) ?? ''
    }

    const begun = work({ ...blankValues(form), ...(table.floors && { [table.floors]: '4' }) }, 8).record
    // Guards the test itself: with a single column shown, the entries in the table would prove
    // little.
    expect(shownColumns(table, (code) => begun[code] ?? '')).toBeGreaterThan(1)
    const [own, other] = [work(begun, 12), work(begun, 12)]
    const { values, contested } = reconcile(form, { values: own.record, known: [begun], contested: {} }, other.record)
    // Such a result may rightly change when the other person's entries below it come in, so
    // further down only its '2' has to survive.
    const hasBelow = (place: string) => results.some(({ code }) => code.startsWith(`${place}_`)) || place === 'JYJL'
    // What would follow from a contested entry is open with it.
    const isOpen = (place: string) => Object.keys(contested).some((other) => place === 'JYJL' || other === place || other.startsWith(`P${place.slice(1)}_`))
    for (const { record, entered } of [own, other]) {
      for (const place of entered) {
        const entry = at(record, place)
        // Passes over what can't count as lost: an emptied place, an entry equal to the start, one
        // that is open, and a result with others below it unless it is '2'.
        if (!entry || entry === at(begun, place) || isOpen(place) || (hasBelow(place) && entry !== '2')) continue
        expect(at(values, place), `seed ${seed}: ${record === own.record ? 'own' : "another's"} ${place}`).toBe(entry)
      }
    }
    const follows = (place: string) => [...own.entered].some((entry) => entry.startsWith(`${place}_`))
    // A contested place shows what the colleague has there. Places below which the person has
    // entered something himself are left out, because their result may follow from both people's
    // work.
    for (const place of Object.keys(contested)) if (!follows(place)) expect(at(values, place), `seed ${seed}: ${place}`).toBe(at(other.record, place))
    for (const code of Object.keys(contested)) expect(at(values, code), `seed ${seed}: ${code}`).not.toBe(contested[code])
  }
})

/** A few things that one person does at random about two items, by hand over what follows too. */
function work(form: RecordForm, begun: Values, { pick }: ReturnType<typeof choices>) {
  const [table] = sectionOf(form, 'landings')?.fields ?? []
  // The same item may be drawn twice. Staying with two items makes entries meet, and lets a result
  // be set by hand over what has just followed from below.
  const items = [pick(form.items), pick(form.items)]
  const fields = items.flatMap((item) => item.fields).filter((field) => (field.kind === 'mark' ? !field.hidden && !field.pair : !field.readonly))
  // The table's first row has no label in `rows`, hence `row + 1`. With 10 columns, the first
  // labelled row would give cells 11 and 12.
  const cells = table?.rows.flatMap(({ label }, row) => (items.some(({ number }) => label.startsWith(`${number}(`)) ? [1, 2].map((column) => placeOf(table, (row + 1) * table.columns + column)) : []))
  const places = [...fields.map(({ code }) => code), ...(cells ?? []), 'JYJL']
  return Array.from({ length: pick([1, 2, 3, 5]) }).reduce<Values>((record) => {
    const place = pick(places)
    const field = form.byCode.get(place.split(' ')[0]!)!
    // The choices for a mark are asked anew from the record at each step, since earlier entries
    // may have changed what it offers.
    const entries = field.kind === 'mark' ? [...choicesOf(field, (code) => record[code] ?? ''), ''] : place === 'JYJL' ? ['1', '2'] : ['0.1', '0.3', '8', '60', '×', '']
    return enterAt(form, record, place, pick(entries))
  }, begun)
}

it.each(Object.keys(regions))("leaves what one person has done as it stood when others have changed the lift's model (region %s)", { timeout: 0 }, async (region) => {
  const forms = await Promise.all(formNames.map((name) => loadForm(region, name)))
  for (const seed of seeds(40)) {
    // All forms draw from this one generator in turn, so a failed seed is repeated only if the
    // forms before the failing one run too.
    const chosen = choices(seed)
    for (const form of forms) {
      const marks = form.items.flatMap(({ fields }) => fields.flatMap((field) => (field.kind === 'mark' ? [[field.code, field.siteOf ? '3' : '1']] : [])))
      // The marks are written straight into the record without their reactions. The conclusion is
      // therefore set here as well, and `work` then starts from a lift that has passed.
      const begun = work(form, { ...blankValues(form), CZMS1: '4', ...Object.fromEntries(marks), JYJL: '1' }, chosen)
      const own = work(form, begun, chosen)
      const { values, contested } = reconcile(form, { values: own, known: [begun], contested: {} }, { ...begun, XH: 'TKJ' })
      // Compared place by place, as the same cells of a table could be stored as different text.
      expect([placesOf(form, values), contested], `seed ${seed}: ${form.title}`).toEqual([placesOf(form, { ...own, XH: 'TKJ' }), {}])
    }
  }
})

/** Entries that servers may return in other letters. */
const entryFor = (field: Field) => {
  if (field.kind === 'date') return field.picker === 'day' ? '2027-12-24' : '2027-12'
  // Every other entry is filled: three entries give '1,,1', so gaps in a list are tried as well.
  if (field.kind === 'list') return field.entries.map((_, index) => (index % 2 ? '' : '1')).join()
  // Zeros in front and behind and a line break are what another way of writing could alter. Fields
  // that are read-only or judge something get nothing, and the caller leaves them out.
  return field.kind === 'text' && !field.readonly && !field.judges ? (field.number || field.whole ? '1.5' : '0012\n1.50') : ''
}

/** A record in plain letters, a month as its first day. */
const plainly = (record: Values) => JSON.stringify(record).replace(/"(\d{4}-\d\d)"/g, '"$1-01"').replace(/\\r/g, '').replace(/(?<=[",]) *0*(\d+(?:\.\d+)?) *(?=[",])/g, (_, number: string) => String(Number(number))).replace(/(?:\\n| )*"(?:\\n| )*/g, '"')

it.each(Object.keys(regions))('merges a record that its server has written in other letters like any other (region %s)', { timeout: 0 }, async (region) => {
  const forms = await Promise.all(formNames.map((name) => loadForm(region, name)))
  for (const seed of seeds(10)) {
    const chosen = choices(seed)
    for (const form of forms) {
      const filled = Object.fromEntries(form.fields.flatMap((field) => (entryFor(field) && chosen.random() < 0.7 ? [[field.code, entryFor(field)]] : [])))
      const begun = work(form, { ...blankValues(form), ...filled, CZMS1: '4' }, chosen)
      const [own, other] = [work(form, begun, chosen), work(form, { ...begun, XH: 'TKJ' }, chosen)]
      // Sends a record through the other spelling and reads it back as a loaded one. Fields that
      // loading doesn't return keep their value from `record`.
      const told = (record: Values) => ({ ...record, ...loadedValues(form, inOtherLetters(form, record, chosen)) })
      const story = `seed ${seed}: ${form.title}`
      expect(isHeld(form, begun, told(begun)), story).toBe(true)
      // The same merge is done twice, against the respelled record and against the plain one, so
      // the plain one serves as the expected result and no outcome has to be written down.
      const [merged, expected] = [told(other), other].map((standing) => reconcile(form, { values: own, known: [begun], contested: {} }, standing))
      expect([plainly(placesOf(form, merged!.values)), plainly(merged!.contested)], story).toEqual([plainly(placesOf(form, expected!.values)), plainly(expected!.contested)])
    }
  }
})

// Whether zeros matter depends on the field: '1.50' and '1.5' are the same for EDSD but not for
// CPBH, where they are plain text. An empty entry is never the same as '0'. For ZZRQ a month
// equals its first day, for XCJYRQ it doesn't.
it.each<[string, entry: string, other: string, same: boolean]>([
  ['CPBH', '0012', '12', false], ['CPBH', '1.50', '1.5', false], ['YHLXDH', '0351', '351', false], ['EDSD', '1.50', '1.5', true], ['EDSD', '', '0', false], ['EDSD', '1.5', '1.6', false],
  ['GZRQ', '2027-12-24', '2027-12-24 00:00:00', true], ['GZRQ', '2027-12-24', '2027-12-25', false], ['GZRQ', '/', '', false], ['ZZRQ', '2020-05', '2020-05-01', true], ['ZZRQ', '2020-05', '2020-06-01', false], ['XCJYRQ', '2027-12', '2027-12-01', false],
  ['F4', '门锁\n制动器', '门锁\r\n制动器 ', true], ['F4', '门锁\n制动器', '门锁制动器', false],
])('%s "%s" and "%s" say the same: %s', (code, entry, other, same) => expect(isSame(form, { [code]: entry }, { [code]: other })).toBe(same))

// A day tells more than its month, so it replaces the month without a contest, whoever chose it.
// Two different days do contest, even if one is the first of the month.
it.each<[string, own: string, other: string, shown: string, contested: Values]>([
  ['a day that a colleague has chosen, or the server', '2027-12', '2027-12-01', '2027-12-01', {}],
  ['a day that he has chosen', '2027-12-01', '2027-12', '2027-12-01', {}],
  ["a colleague's day, and his own beside it", '2027-12-01', '2027-12-24', '2027-12-24', { XCJYRQ: '2027-12-01' }],
  ["a colleague's first day of the month, and his own day beside it", '2027-12-24', '2027-12-01', '2027-12-01', { XCJYRQ: '2027-12-24' }],
])('shows in place of a month %s', (_, own, other, shown, contested) => {
  const begun = { ...passed, XCJYRQ: '2027-12' }
  const merged = reconcile(form, { values: { ...begun, XCJYRQ: own }, known: [begun], contested: {} }, { ...begun, XCJYRQ: other, XH: 'TKJ' })
  expect([merged.values.XCJYRQ, merged.contested]).toEqual([shown, contested])
})

it('takes the first day of a month for a change, but where the server has got it as a month', () => {
  const [month, day] = [{ ...passed, XCJYRQ: '2027-12' }, { ...passed, XCJYRQ: '2027-12-01' }]
  expect([isHeld(form, month, day), isHeld(form, day, month)]).toEqual([true, false])
  // With `month` alone in `known`, the day is somebody's change. Where `month` comes after
  // `passed`, it was sent from here, and the server may have written it as '2027-12-01', so that
  // day is known. A day that was sent never comes back as a month.
  expect([isKnown(form, [month], day), isKnown(form, [passed, month], day), isKnown(form, [day], month)]).toEqual([false, true, false])
})
