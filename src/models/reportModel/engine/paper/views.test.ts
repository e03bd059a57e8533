/*
 * Checks how the recorded values of a form become the text and cells of a printed page. A real
 * form supplies the fields, small helpers look them up by code, and the expected strings fix
 * blanks, order and units to the letter. The last cases follow a comparison with another record's
 * values, from the reply to the text shown for it.
 */
import { describe, expect, it } from 'vitest'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { isChosen, type TextField } from '../form/fields'
import { vary } from '../form/form'
import { instrumentSentence } from '../form/instruments'
import { namedFields, printedFields } from '../form/views'
import { differences, landingCells, linesOf, measuredText, otherText, pairedCells, recordedText } from './cells'

const reader = (values: Record<string, string>) => (code: string) => values[code] ?? ''
const measured = (code: string) => form.byCode.get(code) as TextField
const itemOf = (code: string, of = form) => of.items.find((item) => item.code === code)!

it('names only fields that the form has', () => {
  // A code that the form lacks passes the filter, so a failure names it.
  expect(namedFields(form.views).filter((code) => !form.byCode.has(code))).toEqual([])
})

it.each([
  ['P3_7_1_1', '0.12', '最大值 0.12 m'], ['P3_7_1_1', '', '最大值  _ m'], ['P5_1_1_1', '', '直径比 _ %'],
  ['P6_12_1_1', '5', '最小值 5 mm'], ['P6_9_1_1', '8', '8'], ['P6_9_1_1', '', ''],
])('the record shows %s "%s" as "%s"', (code, value, text) => expect(recordedText(measured(code), value)).toBe(text))

// The third argument stands where a value is missing: '_' gives `最大值 _ m`, while '' leaves both
// spaces around nothing. A field without a unit still keeps the space after its value.
it('the report and the self-check report have their own blanks', () => {
  expect(measuredText({ ...measured('P3_7_1_1'), label: '系数', unit: undefined }, '0.46', '')).toBe('系数 0.46 ')
  expect(measuredText(measured('P3_7_1_1'), '', '_')).toBe('最大值 _ m')
  expect(measuredText(printedFields(form, form.views.selfCheck.measured)[0] as TextField, '', '')).toBe('通道  m')
})

// A leading zero makes no difference, but an empty value must not tick option 0, although
// Number('') is 0.
it.each([['1', '1', true], ['01', '1', true], ['', '0', false], ['7', '1', false], ['一', '1', false]])('a stored "%s" ticks option %s: %s', (value, code, ticked) =>
  expect(isChosen(value, code)).toBe(ticked),
)

describe('the lines of an item', () => {
  const lines = (code: string, of = form) => linesOf(itemOf(code, of)).map((line) => [line.result.code, ...line.measured.map((field) => field.code)])

  it('put a value without a result of its own above the next result', () => {
    expect(lines('P3_7')).toEqual([['P3_7_2', 'P3_7_1_1']])
    expect(lines('P6_3')).toEqual([['P6_3_1', 'P6_3_1_1'], ['P6_3_2', 'P6_3_2_1']])
  })

  it('show a judged result where it is the only one', () => {
    // Without P3_7_2 no other result is left to carry the value, so P3_7_1 gets the line.
    expect(lines('P3_7', vary(form, { drop: ['P3_7_2'] }))).toEqual([['P3_7_1', 'P3_7_1_1']])
  })
})

it('cells stand in pairs, and one without a partner gets the line', () => {
  const codes = ['XH', 'KZFS', 'EDZZL', 'CZMS1', 'CZMS2', 'CZMS3', 'EDSD']
  // The seven fields make five cells: EDZZL shares its line with the three CZMS fields, which form
  // one cell, and EDSD is left over.
  expect(pairedCells(printedFields(form, codes)).map((cell) => [cell.fields.length, cell.wide])).toEqual([[1, true], [1, true], [1, false], [3, false], [1, true]])
})

// An instrument needs both a name and a mark: YQSB15 has no mark and YQSB16 no name, so YQSB14
// alone is named.
it.each([
  [{}, '。'],
  [{ YQSB2_1: '1', YQSB1_1: '1', YQSB3_1: '3' }, '温湿度计、万用表或钳型电流表。'],
  [{ YQSB14: '激光测距仪', YQSB14_1: '1', YQSB15: '秒表', YQSB16_1: '1' }, '激光测距仪。'],
])('names the instruments of %o', (values, sentence) => expect(instrumentSentence(form, reader(values))).toBe(sentence))

// Cells beyond the stops are cut, and a short last row is filled with ''. Stops that are empty,
// negative or no number give no rows.
it.each([
  ['1,2,3,4', '2', [['1', '2'], ['3', '4']]], ['1,2,3', '2', [['1', '2'], ['3', '']]], ['1,2,3,4', '1', [['1', '2']]],
  ['', '1', [['', '']]], ['1,2', '', []], ['1,2', '二', []], ['1,2', '-3', []],
])('lays "%s" out for "%s" stops', (stored, stops, rows) => expect(landingCells(stored, stops, 2)).toEqual(rows))

// Numbers come back as strings, and a contrasted code without a value as ''. P6_3_1 brings its
// measurement P6_3_1_1 along.
it.each([
  [{ contrasts: ['XH', 'P1_4'], reportMap: { XH: 'A', P1_4: 4 } }, { XH: 'A', P1_4: '4' }],
  [{ contrasts: ['SYDWMC'], reportMap: { ZJDWYJ: 'B' }, zjContrasts: ['ZJDWYJ'] }, { ZJDWYJ: 'B' }],
  [{ contrasts: ['P6_3_1'], reportMap: { P6_3_1_1: '9' } }, { P6_3_1: '', P6_3_1_1: '9' }],
  [{ contrasts: ['XH'], reportMap: null }, { XH: '' }],
  [{ contrasts: [], reportMap: { XH: 'A' }, zjContrasts: [] }, {}],
  [{}, {}],
])('reads the comparison %o', (reply, others) => expect(differences(reply)).toEqual(others))

// KZFS shows the label of its option, or '' for the unknown code 9; XH is plain text and shows the
// 2 itself.
it.each([['P1_4_1', '4', 'Δ'], ['KZFS', '2', '并联控制'], ['KZFS', '9', ''], ['XH', '2', '2']])('shows the other value of %s, %s, as "%s"', (code, other, text) =>
  expect(otherText(form.byCode.get(code)!, other)).toBe(text),
)
