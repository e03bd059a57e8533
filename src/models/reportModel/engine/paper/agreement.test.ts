/*
 * Checks that what a report prints line by line agrees with what the record holds, and that
 * contradictions speaks up exactly where the two part. Fixed examples come first; then random
 * records are filled in through change, as entries on the page would be. One kind is judged
 * without regard to consistency and compared with reportedItem and contradictions; the other lets
 * each result follow from the findings and must raise no question. The seed stands in each failure
 * message, so that a failing record can be made again.
 */
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { formNames, loadForm, regions } from '../../pages'
import { contradictions } from '../form/contradictions'
import { readerOf, type MarkField, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { withCell } from '../form/landings'
import { choicesOf } from '../form/pairs'
import { change } from '../form/reactions'
import { inMarks } from '../form/results'
import { sectionOf } from '../form/sections'
import { blankValues } from '../form/stored'
import { reportedItem } from './cells'

vi.mock('@/common/session', () => ({ session: () => '' }))

// The first text expected is the item's own result, the rest are its lines. With P5_2 '2' and
// P5_2_1 '1', lineResult finds a single line under a failed item and returns '2', so the line
// reads 不符合 although '1' was entered there. With P5_2 '1' and P5_2_1 '3' the line keeps its own
// '3'.
it.each<[string, region: string, form: (typeof formNames)[number], item: string, found: Values, said: string[]]>([
  ['what was found below a failed item', '140000', 'DJ', '4.1', { P4_1: '2', P4_1_1: '1', P4_1_2: '4' }, ['不合格', '符合', '资料确认符合']],
  ['what was found below one that the lift lacks', '140000', 'DJ', '4.1', { P4_1: '3', P4_1_1: '1', P4_1_2: '3' }, ['一', '符合', '无此项']],
  ['nothing where nobody has looked', '140000', 'DJ', '4.1', { P4_1: '2', P4_1_1: '1' }, ['不合格', '符合', '']],
  ['the × of an item at its only line', '140000', 'DJ', '5.2', { P5_2: '2', P5_2_1: '1' }, ['不合格', '不符合']],
  ['nothing else of an item there', '140000', 'DJ', '5.2', { P5_2: '1', P5_2_1: '3' }, ['合格', '无此项']],
  ['a distance that is too wide', '140000', 'DJ', '3.7', { P3_7: '2', P3_7_1: '2', P3_7_2: '1' }, ['不合格', '不符合']],
  ['a distance that conforms by its condition', '320000', 'DJ', '3.7', { P3_7: '1', P3_7_1: '2' }, ['合格', '符合']],
  ['nothing of a moving walk that only an escalator has', '140000', 'DJZd', '10.3', { SBPZ: '自动人行道', P10_3: '1', P10_3_1: '1', P10_3_2: '3' }, ['合格', '无此项']],
  ['"/" beside "○"', '510400', 'DJWu', '4.1', { P4_1: '1', P4_1_1: '5', P4_1_2: '3' }, ['合格', '○', '无此项']],
  ['on site what the documents lack', '360000', 'DJ', '4.1', { P4_1: '1', Z4_1: '2', X4_1: '1', P4_1_1: '2', P4_1_2: '1' }, ['合格', '符合', '符合']],
  ['a × that the documents pass over', '360000', 'DJ', '4.1', { P4_1: '1', Z4_1: '1', X4_1: '3', P4_1_1: '2', P4_1_2: '1' }, ['合格', '不符合', '资料确认符合']],
])('a report says %s', async (_, region, name, number, found, said) => {
  const form = await loadForm(region, name)
  const { own, lines } = reportedItem(form, form.items.find((item) => item.number === number)!, readerOf(found), form.views.report)
  expect([own, ...lines.map((line) => line.said)]).toEqual(said)
})

type Pick = ReturnType<typeof choices>['pick']

/** A lift that passes, with a way to enter more. */
function begun(form: RecordForm, pick: Pick) {
  const marks = form.items.flatMap(({ fields }) => fields).filter((field) => field.kind === 'mark').filter((field) => !field.hidden && !field.pair)
  const record: Values = { ...blankValues(form), SBPZ: pick(['1', '2']), CZMS1: '3' }
  // Merges what change returns into the same object, so each entry reacts to those before it and
  // whoever holds record sees the current state.
  const enter = (code: string, value: string) => Object.assign(record, change(form, record, code, value))
  for (const { code, above } of marks) if (above) enter(code, '1')
  for (const { code, siteOf } of marks) if (siteOf) enter(code, '3')
  return { marks, record, enter }
}

/** An inspector has judged and measured this and that as it came, and some items as a whole. */
function inspected(form: RecordForm, pick: Pick): Values {
  const { record, enter } = begun(form, pick)
  for (let visit = 0; visit < 30; visit++) {
    // Hidden and paired marks are passed over; fields of other kinds take part only if they judge
    // something.
    const entries = pick(form.items).fields.filter((field) => (field.kind === 'mark' ? !field.hidden && !field.pair : field.judges))
    for (let entry = 0; entry < 3; entry++) {
      const field = pick(entries)
      enter(field.code, pick(field.kind === 'mark' ? [...field.offers] : ['0.1', '0.3', '5', '8', '/']))
    }
    // Two of the five choices are empty, so some visits leave the item's own marks as the single
    // entries made them.
    const whole = pick(['', '', '1', '2', '3'])
    for (const field of entries) if (whole && field.kind === 'mark' && !field.above) enter(field.code, whole)
  }
  return record
}

/**
 * The position is the stored digit: '2' gives ×, '5' gives ○. An empty result becomes Number('') =
 * 0 and so stays empty.
 */
const signs = ['', '√', '×', '/', 'Δ', '○']

// A timeout of 0 switches off the time limit, as the number of forms and seeds decides how long
// this runs.
it.each(Object.keys(regions))('the papers of region %s say line by line what was found, and whoever passes on what contradicts that is asked', { timeout: 0 }, async (region) => {
  const forms = await Promise.all(formNames.map((name) => loadForm(region, name)))
  for (const seed of seeds(3)) {
    const { pick } = choices(seed)
    for (const form of forms) {
      const record = readerOf(inspected(form, pick))
      // A report names the variety in words.
      const variety = form.byCode.get('SBPZ')
      // The stored variety counts from 1 and the options from 0, so '2' reads as the text of
      // options[1]. Only the report gets this reader; contradictions works on the stored digits.
      const read = (code: string) => (code === 'SBPZ' && variety?.kind === 'options' ? variety.options[Number(record(code)) - 1]!.text : record(code))
      const { items, unexplained } = contradictions(form, record)
      for (const item of form.items) {
        const where = `seed ${seed}: ${form.title} ${item.number} ${item.fields.map(({ code }) => `${code}=${record(code)}`)}`
        // inMarks replaces the wording in words, so that lines can be compared with the signs
        // above.
        const { own, lines } = reportedItem(form, item, read, { ...form.views.report, wording: inMarks })
        const said = lines.map((line) => line.said)
        const found = lines.map(({ result }) => signs[Number(record(result.code))])
        const tapped = item.fields.filter((field) => field.kind === 'mark').filter((field) => field.above && !field.hidden)
        // Only clauses without a dot count as lines of their own: '1' and '1.1' together still
        // make a single line, whose × lineResult takes from the item.
        const isSingle = tapped.filter(({ clause }) => !clause!.includes('.')).length < 2
        if (isSingle && own === '×') expect(said, where).toEqual(['×'])
        // A line that nobody can tap says what was measured, unless that conforms by its condition.
        else expect(said, where).toEqual(tapped.length || own === '' ? found : found.map((sign) => (sign === '×' ? own : sign)))

        // A × under an item that has a result other than × must be reported. For item P4_1 the
        // field Z4_1 is consulted, and a '2' there lifts that demand.
        const crosses = tapped.filter(({ code }) => record(code) === '2')
        // The site may have what the documents lack.
        if (crosses.length && !['', '×'].includes(own) && record(`Z${item.code.slice(1)}`) !== '2') expect(items, where).toContain(item.number)
        // The reverse case: the item fails, yet each of its lines is filled in and none has a ×.
        // Items with fields other than marks are left out, because such a field could account for
        // the failure.
        if (!crosses.length && !isSingle && own === '×' && tapped.every(({ code }) => record(code)) && item.fields.every(({ kind }) => kind === 'mark')) expect(unexplained, where).toContain(item.number)
      }
    }
  }
})

it.each(Object.keys(regions))('asks nobody in region %s who lets each result follow from what he has found', { timeout: 0 }, async (region) => {
  const forms = await Promise.all(formNames.map((name) => loadForm(region, name)))
  for (const seed of seeds(3)) {
    const { pick } = choices(seed)
    for (const form of forms) {
      const { marks, record, enter } = begun(form, pick)
      // Results with no other mark below them. Entering only these leaves the results above to
      // follow through change.
      const lowest = marks.filter(({ code, above }) => above && !marks.some((mark) => mark.above === code))
      for (let entry = 0; entry < 12; entry++) {
        const { code, offers } = pick(lowest)
        enter(code, pick([...offers]))
      }
      // What he measures, or finds at a landing, fails the result that it is about.
      const table = sectionOf(form, 'landings')?.fields[0]
      const row = table && pick(table.rows)
      const measured = pick(form.fields.filter((field) => field.kind === 'text').filter((field) => field.least))
      // With 4 columns, the second row gives (1 + 1) * 4 + 1 = 9: the count skips one row, then
      // one cell.
      if (row) enter(table.code, withCell(table, record[table.code]!, (table.rows.indexOf(row) + 1) * table.columns + 1, '×'))
      // Half of the least value falls short of it: 0.5 becomes 0.25.
      if (measured) enter(measured.code, String(measured.least! / 2))
      const seen = [row?.about, measured?.beside].filter((code) => code !== undefined)
      // The × goes to the first lowest result whose code begins with the one concerned, or to that
      // one itself where none does.
      for (const result of seen) enter(lowest.find(({ code }) => code.startsWith(result))?.code ?? result, '2')
      for (const { code, siteOf } of marks) {
        if (!siteOf) continue
        // Its own value is blanked first, so that the choices depend on the other entries and not
        // on what stands there already.
        const choices = choicesOf(form.byCode.get(code) as MarkField, readerOf({ ...record, [code]: '' }))
        // For X4_1 the comparison is with 'P4_1_'. A failed P4_1_2 matches and forces '2'; the
        // closing underscore keeps P4_10 from matching.
        enter(code, seen.some((result) => `${result}_`.startsWith(`P${code.slice(1)}_`)) ? '2' : pick(choices))
      }
      expect(contradictions(form, readerOf(record)), `seed ${seed}: ${form.title} ${JSON.stringify(record)}`).toEqual({ conclusion: [], items: [], unexplained: [], places: [] })
    }
  }
})
