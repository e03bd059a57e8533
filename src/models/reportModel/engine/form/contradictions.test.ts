/*
 * Checks `contradictions` against records that are built the way a person fills them in. Each case
 * names a form, a list of entries and the items that should be reported. The entries run one after
 * another through `change`, so the record also holds what follows from them, and the finished
 * record is then examined once. Many cases expect nothing, which guards against reporting results
 * that are merely strict or still incomplete.
 */
import { expect, it } from 'vitest'
import { loadForm } from '../../pages'
import { reinspectionForm } from '../../reinspection/reinspection'
import { contradictions } from './contradictions'
import { readerOf, type Values } from './fields'
import { withItems } from './form'
import { emptyTable, withCell } from './landings'
import { change } from './reactions'
import { formItems, itemValues, repeatedItems } from './repeatedItems'
import { sectionOf } from './sections'

/**
 * Both the form and the starting values of the re-inspection come from this one list, so they have
 * to stay in step. Its first entry is what the case with `P1_1` expects to see named as 2.8（4）.
 */
const repeated = repeatedItems('2.8（4）:B、2.1（1）:C')
/**
 * Functions, so that a case loads only the form it needs. The keys serve as the type of the second
 * column and as part of the test titles.
 */
const places = {
  'a traction lift': () => loadForm('140000', 'DJ'),
  'region 360000': () => loadForm('360000', 'DJ'),
  'an escalator there': () => loadForm('360000', 'DJZd'),
  'a new lift there': () => loadForm('360000', 'JJ'),
  'a new lift': () => loadForm('140000', 'JJ'),
  'a new lift of region 320000': () => loadForm('320000', 'JJWu'),
  'a dumbwaiter': () => loadForm('140000', 'DJZW'),
  'a new dumbwaiter': () => loadForm('140000', 'JJZW'),
  'a re-inspection': async () => withItems(reinspectionForm('140000'), formItems(repeated)),
}

// The columns are title, form, entries in order, then the expected `conclusion`, `items` and
// `unexplained`. Leaving out the last one still asserts that nothing is unexplained. For the
// conclusion, four failed general items are within the limit, so nothing is listed, while a failed
// 2.8 under a 合格 lists every failed item, 2.1 included. Limits themselves conform: 1.7 in
// `P10_3_1_2` is accepted and 1.8 is reported under 10.3. Failures noted at the landings appear as
// one entry, the label of the table with the item names in brackets.
it.each<[string, keyof typeof places, [string, string][], conclusion: string[], items: string[], unexplained?: string[]]>([
  ['nothing wrong with what passed', 'a traction lift', [['P2_8_4', '1'], ['JYJL', '1']], [], []],
  ['nothing wrong with what failed', 'a traction lift', [['P2_8_4', '2']], [], []],
  ['nothing wrong with four general items', 'a traction lift', [['P2_1_1', '2'], ['P2_5_1', '2'], ['P2_10_2', '2'], ['P2_11_1', '2']], [], []],
  ['"合格" over a key item', 'a traction lift', [['P2_8_4', '2'], ['P2_1_1', '2'], ['JYJL', '1']], ['2.1', '2.8'], []],
  ['nothing wrong with "不合格" over results that pass', 'a traction lift', [['P2_8_4', '1'], ['JYJL', '2']], [], []],
  ['an item at √ over a ×', 'a traction lift', [['P2_8_4', '2'], ['P2_8', '1']], [], ['2.8']],
  ['nothing wrong with one at × over a √', 'a traction lift', [['P2_8_4', '1'], ['P2_8', '2']], [], []],
  ['nothing wrong with a distance that conforms by its condition', 'a traction lift', [['P3_7_1_1', '0.18'], ['P3_7', '1']], [], []],
  ['a lock that engages too little and was passed', 'a traction lift', [['P6_9_1_1', '5'], ['P6_9_1', '1'], ['P6_9_2', '1']], [], ['6.9']],
  ['what was measured at a car door and a rope, where it judges nothing', 'a traction lift', [['P6_9_1', '1'], ['P6_9_2', '1'], ['P6_9_2_1', '5'], ['P5_1_1', '4'], ['P5_1_1_1', '85'], ['P6_3_2_1', '/']], [], ['5.1', '6.9']],
  ['a × and a gap at the landings that were passed', 'a traction lift', [['6.6', '×'], ['6.12', '4'], ['P6_6_1', '1'], ['P6_12_1', '1'], ['P6_12_2', '1']], [], ['6.12', '不合格数据记录表（6.6、6.12）']],
  ['nothing wrong where the site makes up for the documents', 'region 360000', [['P2_1_1', '2'], ['X2_1', '1']], [], []],
  ['any × that was passed over', 'a new dumbwaiter', [['P2_1_1', '2'], ['P2_1', '1'], ['JYJL', '1']], ['2.1'], ['2.1']],
  ['what has failed again', 'a re-inspection', [['P1_1', '2'], ['P2_1', '1'], ['JYJL', '1']], ['2.8（4）'], []],
  ['a × in the documents that √ passes over', 'region 360000', [['P2_1_1', '2'], ['Z2_1', '1'], ['X2_1', '3']], [], ['2.1']],
  ['a × at a check point', 'a new lift there', [['P2_1_1_1_3', '2'], ['P2_1_1', '1'], ['P2_1_2', '1'], ['P2_1_3', '1'], ['X2_1', '3']], [], ['2.1']],
  ['a worn rope', 'region 360000', [['P5_1_1', '1'], ['X5_1', '3'], ['P5_1_1_7', '85']], [], ['5.1']],
  ['a deviation and a stopping distance', 'an escalator there', [['P10_2_1', '1'], ['X10_2', '3'], ['P10_2_1_1', '3'], ['P10_3_1', '1'], ['P10_3_1_2', '1.8']], [], ['10.2', '10.3']],
  ['nothing wrong with values at their limits', 'an escalator there', [['P10_2_1', '1'], ['X10_2', '3'], ['P10_2_1_1', '2'], ['P10_3_1', '1'], ['P10_3_1_1', '0.2'], ['P10_3_1_2', '1.7']], [], []],
  // Failed as a whole.
  ['an item at × over √ alone', 'a traction lift', [['P4_1_1', '1'], ['P4_1_2', '1'], ['P4_1', '2']], [], [], ['4.1']],
  ['one whose documents failed so', 'region 360000', [['P4_1_1', '1'], ['P4_1_2', '1'], ['Z4_1', '2'], ['X4_1', '2']], [], [], ['4.1']],
  ['nothing wrong where a line is open', 'a traction lift', [['P4_1_1', '1'], ['P4_1', '2']], [], []],
  ['nothing wrong with a single line, which says the same', 'a traction lift', [['P5_2_1', '1'], ['P5_2', '2'], ['P3_7_1_1', '0.1'], ['P3_7_2', '1'], ['P3_7', '2']], [], []],
  ['nothing wrong where the landings say why', 'region 360000', [['CZMS1', '3'], ['P6_3_1', '1'], ['P6_3_2', '1'], ['Z6_3', '2'], ['X6_3', '2'], ['6.3', '10.5']], [], []],
  // What is only noted at the landings.
  ['a lock that engages too little', 'a new lift', [['P6_9_1', '1'], ['P6_9_2', '1'], ['6.9', '5']], [], ['不合格数据记录表（6.9）']],
  ['nothing wrong with one that engages enough', 'a new lift', [['P6_9_1', '1'], ['P6_9_2', '1'], ['6.9', '8']], [], []],
  ['a × and a gap', 'a new lift of region 320000', [['P6_6_1', '1'], ['P6_12_1', '1'], ['6.6', '×'], ['6.12', '4']], [], ['不合格数据记录表（6.6、6.12）']],
  ['a × at a door', 'a dumbwaiter', [['P6_5_1', '1'], ['6.5', '×']], [], ['不合格数据记录表（6.5）']],
  ['nothing wrong with an item that failed, too', 'a dumbwaiter', [['P6_5_1', '2'], ['6.5', '×']], [], []],
  ['a gap that no wear allows', 'region 360000', [['CZMS1', '3'], ['P6_3_1', '1'], ['P6_3_2', '1'], ['X6_3', '3'], ['6.3', '10.5']], [], ['层门检验记录表（6.3）']],
  ['nothing wrong with a worn door', 'region 360000', [['CZMS1', '3'], ['P6_3_1', '1'], ['P6_3_2', '1'], ['X6_3', '3'], ['6.3', '9']], [], []],
  ['a gap too wide for a new one', 'a new lift there', [['CZMS1', '3'], ['SGLB', '1'], ['P6_3_1', '1'], ['P6_3_2', '1'], ['X6_3', '3'], ['6.3', '9']], [], ['层门检验记录表（6.3）']],
  ['nothing at a landing that the lift has not', 'region 360000', [['CZMS1', '3'], ['P6_6_1', '1'], ['6.6', '×'], ['CZMS1', '0']], [], []],
])('finds %s in the record of %s', async (_, place, entries, conclusion, items, unexplained = []) => {
  const form = await places[place]()
  // Undefined for a form without a landings section; all entries then go to fields by their code.
  const table = sectionOf(form, 'landings')?.fields[0]
  // The re-inspection starts with the values of its repeated items. The others need an empty table
  // in `F2` before the first cell can be set.
  const start = place === 'a re-inspection' ? itemValues(repeated) : { F2: table ? emptyTable(table) : '' }
  // Order matters, as a later entry overrides what an earlier one brought about. That is why
  // `JYJL` stands last where a person overrules the conclusion, and why `CZMS1` is lowered to 0
  // only after the × has been noted.
  const record = entries.reduce<Values>((now, [code, value]) => {
    // A code such as 6.6 is looked up at the start of the row labels; -1 means that it is an
    // ordinary field.
    const row = table?.rows.findIndex(({ label }) => label.startsWith(code)) ?? -1
    // Skips the cells ahead of the first row and takes the second cell of the row found: for row
    // index 2 in a table of 5 columns, (2 + 1) * 5 + 1 = 16. The whole table is then entered as
    // the new value of `F2`.
    const entry = row < 0 ? [code, value] as const : ['F2', withCell(table!, now.F2!, (row + 1) * table!.columns + 1, value)] as const
    return { ...now, ...change(form, now, ...entry) }
  }, start)
  // `places` is not compared, but the three lists must match in length and order, so an empty list
  // fails on any extra finding.
  expect(contradictions(form, readerOf(record))).toMatchObject({ conclusion, items, unexplained })
})
