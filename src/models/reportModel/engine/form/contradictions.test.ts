import { expect, it } from 'vitest'
import { loadForm } from '../../pages'
import { reinspectionForm } from '../../reinspection/reinspection'
import { contradictions } from './contradictions'
import { readerOf, type Values } from './fields'
import { withItems } from './form'
import { change } from './reactions'
import { formItems, itemValues, repeatedItems } from './repeatedItems'

const repeated = repeatedItems('2.8（4）:B、2.1（1）:C')
const places = {
  'a traction lift': () => loadForm('140000', 'DJ'),
  'region 360000': () => loadForm('360000', 'DJ'),
  'a new dumbwaiter': () => loadForm('140000', 'JJZW'),
  'a re-inspection': async () => withItems(reinspectionForm('140000'), formItems(repeated)),
}

it.each<[string, keyof typeof places, [string, string][], conclusion: string[], items: string[]]>([
  ['nothing wrong with what passed', 'a traction lift', [['P2_8_4', '1'], ['JYJL', '1']], [], []],
  ['nothing wrong with what failed', 'a traction lift', [['P2_8_4', '2']], [], []],
  ['nothing wrong with four general items', 'a traction lift', [['P2_1_1', '2'], ['P2_5_1', '2'], ['P2_10_2', '2'], ['P2_11_1', '2']], [], []],
  ['"合格" over a key item', 'a traction lift', [['P2_8_4', '2'], ['P2_1_1', '2'], ['JYJL', '1']], ['2.1', '2.8'], []],
  ['nothing wrong with "不合格" over results that pass', 'a traction lift', [['P2_8_4', '1'], ['JYJL', '2']], [], []],
  ['an item at √ over a ×', 'a traction lift', [['P2_8_4', '2'], ['P2_8', '1']], [], ['2.8']],
  ['nothing wrong with one at × over a √', 'a traction lift', [['P2_8_4', '1'], ['P2_8', '2']], [], []],
  ['nothing wrong with a distance that conforms by its condition', 'a traction lift', [['P3_7_1_1', '0.18'], ['P3_7', '1']], [], []],
  ['nothing wrong where the site makes up for the documents', 'region 360000', [['P2_1_1', '2'], ['X2_1', '1']], [], []],
  ['any × that was passed over', 'a new dumbwaiter', [['P2_1_1', '2'], ['P2_1', '1'], ['JYJL', '1']], ['2.1'], ['2.1']],
  ['what has failed again', 'a re-inspection', [['P1_1', '2'], ['P2_1', '1'], ['JYJL', '1']], ['2.8（4）'], []],
])('finds %s in the record of %s', async (_, place, entries, conclusion, items) => {
  const form = await places[place]()
  const record = entries.reduce<Values>((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), place === 'a re-inspection' ? itemValues(repeated) : {})
  expect(contradictions(form, readerOf(record))).toEqual({ conclusion, items })
})
