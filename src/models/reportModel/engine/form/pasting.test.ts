/*
 * Pastes a copied record into the one that is shown, and checks what comes over, what stays and
 * what is judged anew. The tests build both records as plain values, tables of landings cell by
 * cell, and hand them to pastedValues with one of three forms that are loaded once and shared.
 * Results in the copy don't settle the matter: they have to fit the measured values and data that
 * stand after pasting.
 */
import { expect, it } from 'vitest'
import { loadForm } from '../../pages'
import type { Values } from './fields'
import { cellsOf, emptyTable, rowCells, sentTable, withCell } from './landings'
import { pastedValues } from './pasting'
import { sectionOf } from './sections'

const supervision = await loadForm('510000', 'JJ')
const periodic = await loadForm('360000', 'DJ')
const dumbwaiter = await loadForm('360000', 'DJZW')

// An item is replaced as a whole once the copy has results for it: P2_8_4 goes from "2" to ""
// because the copy holds P2_8 without it. In the last case P2_7 keeps its "2", so JYJL stays "2"
// although the copy says "1".
it.each<[string, shown: Values, copy: Values, pasted: Values]>([
  ['what the lift is stays', { SBPZ: '2', EDZZL: '2000', CZMS1: '10', SBSYDD: '2号楼' }, { SBPZ: '1', EDZZL: '630', CZMS1: '4', SBSYDD: '1号楼' }, { SBPZ: '2', EDZZL: '2000', CZMS1: '10', SBSYDD: '2号楼' }],
  ['what it has no entry for comes, and the remarks', { XH: '', HCQXS: '', REMARK: '无' }, { XH: 'TKJ', HCQXS: '1', REMARK: '已整改' }, { XH: 'TKJ', HCQXS: '1', REMARK: '已整改' }],
  ['what the copy lacks stays', { XH: 'TKJ', P2_8: '2', P2_8_4: '2' }, { XH: '' }, { XH: 'TKJ', P2_8: '2', P2_8_4: '2' }],
  ['a copy that has judged nothing concludes nothing', { JYJL: '' }, { REMARK: '无', JYJL: '1' }, { REMARK: '无', JYJL: '' }],
  [
    'whose a lift is and where it stands never comes',
    { SYDWMC: '', SBSYDD: '', WBDWMC: '' },
    { SYDWMC: '东方商场', SYDWDZ: '人民路1号', SYDWDM: '9134', AQGLRY: '王安', YHLXDH: '13900000000', SBSYDD: '1号楼', WBDWMC: '安捷' },
    { SYDWMC: '', SYDWDZ: '', SYDWDM: '', AQGLRY: '', YHLXDH: '', SBSYDD: '', WBDWMC: '安捷' },
  ],
  ['no lift gets the numbers of another', { SBDM: '', CPBH: '7' }, { SBDM: '3120', CPBH: '8', SYDJZBH: '梯11' }, { SBDM: '', CPBH: '7', SYDJZBH: '' }],
  ['dates stay, and that of the inspection never comes', { XCJYRQ: '2027-12', JYRQ: '' }, { XCJYRQ: '2027-11', JYRQ: '2026-11-02', ZDSYRQ: '2026-10-01' }, { XCJYRQ: '2027-12', JYRQ: '', ZDSYRQ: '2026-10-01' }],
  ['results come, each item with what is missing', { P2_8: '2', P2_8_4: '2', P4_4_1: '4' }, { P2_8: '1', P2_8_2: '1', P4_4_1: '1', F3_1: '9.5' }, { P2_8: '1', P2_8_4: '', P2_8_2: '1', P4_4_1: '1', F3_1: '9.5' }],
  ['the conclusion follows from the results that now stand', { P2_7: '2', JYJL: '2' }, { P2_8: '1', JYJL: '1' }, { P2_7: '2', P2_8: '1', JYJL: '2' }],
])('%s', (_, shown, copy, pasted) => {
  // The shown record has every field, empty unless a case names it, while the copy stays sparse:
  // there a field left out and an empty one are separate cases.
  const blank = Object.fromEntries(supervision.fields.map(({ code }) => [code, '']))
  expect(pastedValues(supervision, { ...blank, ...shown }, copy)).toMatchObject(pasted)
})

it.each([['1', '1'], ['2', '2'], ['', '1']])('judges the 40 mm of a copy with centre doors for a lift that opens "%s" as %s', (KMFX, judged) => {
  const [table] = sectionOf(supervision, 'landings')!.fields
  // One is added because row 0 holds the landing numbers; row times columns is then the first cell
  // of that row.
  const row = table.rows.findIndex(({ about }) => about === 'P6_3_2') + 1
  const F2 = withCell(table, emptyTable(table), row * table.columns, '40')
  // The copy passes throughout, so a "2" can only come from judging its 40 again by the KMFX that
  // stands after pasting. An empty KMFX takes the copy's "1", and the 40 still passes.
  const copy = { KMFX: '1', F2, P6_3_1: '1', P6_3_2: '1', P6_3: '1' }
  expect(pastedValues(supervision, { KMFX }, copy)).toMatchObject({ KMFX: KMFX || '1', P6_3_2: judged, P6_3: judged })
})

it('takes of a periodic record the items alone, and what follows from this lift\'s own data', () => {
  const [table] = sectionOf(periodic, 'landings')!.fields
  // Writes to the second column of the first row below the landing numbers.
  const cell = (gap: string) => withCell(table, emptyTable(table), table.columns + 1, gap)
  const copy = { SBPZ: '1', CZMS1: '4', F2: cell('6'), F3_1: '9.5', P6_3_1_1: '6', P6_3_1: '1', P6_3_1_1_1: '1', P6_3_1_1_2: '3', P3_7_1_1: '0.2', Z6_3: '1', X6_3: '3', P6_3: '1' }
  const shown = { SBPZ: '2', CZMS1: '9', F2: withCell(table, cell('4'), 3, '5'), F3_1: '', XH: '', GTZLSY: '' }
  // The shown table stays, so P6_3_1_1 becomes its 4 and not the copy's 6. P3_7_1_1 comes over as
  // 0.2, but F3_1 stays empty, as do XH and GTZLSY.
  expect(pastedValues(periodic, shown, { ...copy, XH: 'TKJ', GTZLSY: '12' }, ['items'])).toMatchObject({
    ...shown, P6_3_1_1: '4', P6_3_1: '1', P6_3_1_1_1: '3', P6_3_1_1_2: '1', P3_7_1_1: '0.2', X6_3: '3', P6_3: '1', JYJL: '1',
  })
})

it('fits the landings of the copy to those that the lift has', () => {
  const [table] = sectionOf(dumbwaiter, 'landings')!.fields
  const F2 = withCell(table, emptyTable(table), table.columns + 1, '5')
  // Passes the table through sentTable, so that landings beyond CZMS1 read "/" in it, as in a
  // record that was sent.
  const sent = (record: Values) => sentTable(table, (code) => record[code] ?? '')
  const copy = { CZMS1: '2', F2: sent({ CZMS1: '2', F2 }), P6_2_1: '1', P6_2_1_1: '5' }
  const pasted = pastedValues(dumbwaiter, { CZMS1: '4' }, copy)
  expect(pasted).toMatchObject({ CZMS1: '4', P6_2_1_1: '5' })
  // With two landings the copy had "/" from the fourth cell on. Ticks in the fourth and fifth
  // cells show that the added landings started anew; the sixth lies beyond four landings and reads
  // "/" because the result is sent once more.
  expect(rowCells(table, cellsOf(table, sent(pasted)), 4).slice(0, 6)).toEqual(['√', '√', '√', '√', '√', '/'])
})

it.each(['', '<thead></thead>'])('leaves this lift its landings, and what they say of it, where the copy has "%s"', (stored) => {
  const [table] = sectionOf(supervision, 'landings')!.fields
  const row = table.rows.findIndex(({ about }) => about === 'P6_1_1') + 1
  // Starting from an empty string instead of emptyTable leaves the 40 as the only entry below the
  // landing numbers.
  const F2 = withCell(table, '', row * table.columns, '40')
  const copy = { F2: stored, P6_1_1: '1', P6_1: '1', P6_8_1: '2', P6_8: '2' }
  // The 40 outweighs the copy's "1" for P6_1_1 and fails P6_1 above it, while P6_8 and P6_8_1 come
  // over as they are.
  expect(pastedValues(supervision, { F2 }, copy)).toMatchObject({ F2, P6_1_1: '2', P6_1: '2', P6_8_1: '2', P6_8: '2' })
})
