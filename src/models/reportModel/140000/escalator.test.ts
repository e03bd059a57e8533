/*
 * Checks the escalator forms from entry to paper: how failed items are classed and counted, what
 * is taken from a firm's report or the register, what is sent when a report is made and how
 * measured values are printed. The regions have forms of their own, so several tests load the form
 * by region and expect different results from the same input.
 */
import { expect, it } from 'vitest'
import { failedItems } from '../engine/form/failedItems'
import type { TextField, Values } from '../engine/form/fields'
import type { RecordForm } from '../engine/form/form'
import { prefillValues } from '../engine/form/prefill'
import { change } from '../engine/form/reactions'
import { blankValues } from '../engine/form/stored'
import { recordedText } from '../engine/paper/cells'
import { reportBody } from '../engine/record/requests'
import { loadForm } from '../pages'
import { liftRecordDJZd as periodic } from './periodicEscalator'
import { liftRecordJJZd as supervision } from './supervisionEscalator'

// In a periodic inspection a failed B item turns the conclusion to 2, while a single C item is
// only counted and leaves it at 1. Under supervision a single C item is enough for 2. In the told
// text the last number of the code goes into brackets: P4_7_1 becomes 4.7（1）:C.
it.each<[string, RecordForm, string, Values, string]>([
  ['one that papers print as general', periodic, 'P10_2_1', { P10_2: '2', BNUM: '1', CNUM: '0', JYJL: '2' }, '10.2（1）:B'],
  ['a general one', periodic, 'P4_7_1', { BNUM: '0', CNUM: '1', JYJL: '1' }, '4.7（1）:C'],
  ['a general one under supervision', supervision, 'P2_1_2', { JYJL: '2' }, '2.1（2）:C'],
  ['one with "Δ" under supervision', supervision, 'P9_2_1', { JYJL: '2' }, '9.2（1）:B'],
  ['a certificate', supervision, 'P1_1_4_1_5', { P1_1_4: '2', P1_1: '2', JYJL: '2' }, '1.1.4.1（5）:B'],
])('counts a failed item by its class: %s', (_, form, code, follows, told) => {
  const changed = change(form, {}, code, '2')
  expect(changed).toMatchObject(follows)
  // The failed item is among the changed values itself; everything else reads as empty.
  expect(failedItems(form, (name) => changed[name] ?? '')).toBe(told)
})

// In 140000 the firm's 1 for P3_2_1 becomes 4 and its 900 a stroke, while 320000 keeps the 1. An
// instrument that the firm did not use, YQSB10 at 0, becomes 3 in 140000 but stays 1 in the other
// two. The condition JCTJ1 is 1 everywhere, though the firm told 0.
it.each<[string, Values]>([
  ['140000', { SBDM: '3310', P3_2_1: '4', P3_2_1_1: '/', P3_4_1_1: '/', P4_6_1_1: '3', JCTJ1: '1', YQSB9_1: '1', YQSB10_1: '3' }],
  ['320000', { SBDM: '3310', P3_2_1: '1', P4_6_1_1: '3', JCTJ1: '1', REMARK: '已保养', YQSB10_1: '1' }],
  ['650000', { SBDM: '3310', P3_2_1: '4', P3_4_1_1: '/', JCTJ1: '1', YQSB10_1: '1' }],
])('takes over what the firm found in region %s, but for what is confirmed from the papers', async (region, expected) => {
  const form = await loadForm(region, 'DJZd')
  const report = { SBDM: '1', P3_2_1: '1', P3_2_1_1: '900', P3_4_1_1: '0.4', P4_6_1_1: '3', JCTJ1: '0', YQSB9: '1', YQSB10: '0', REMARK: '已保养' }
  // The order decides: presets replace blank values, and what the firm tells replaces both.
  expect({ ...blankValues(form), ...form.prefill.presets, ...prefillValues(form, form.prefill.sources.selfCheck!, report) }).toMatchObject(expected)
})

it('reports the supervision of an escalator in the name of its inspector', () => {
  // The staff member and the inspector differ, so the test can tell which of them reaches the
  // body: 7 has to be sent as staffId, although 8 is in the context.
  const context = { staffId: '8', unitId: '3', regionCode: '140100', sinfoId: '11', liftId: '5', reportUrl: '', inspector: '7' }
  const steps = { year: '', key: '9', verifier: '8', verifiedOn: '', auditor: '9', agency: { JYJGMC: '', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' } }
  expect(reportBody(supervision, () => '', context, steps)).toMatchObject({ staffId: '7', JYRY: '7', JHRY: '8' })
})

it('reads an escalator or a moving walk in the words of the register, and leaves the choice open where it names another lift', async () => {
  for (const form of [periodic, supervision, await loadForm('360000', 'DJZd')]) {
    // The register's 7 and 8 become 1 and 2. Its own 1 and 2 are other lifts and must not pass
    // through unchanged, as they would then read as an escalator and a moving walk.
    const read = ['7', '8', '1', '2', ''].map((SBPZ) => prefillValues(form, form.prefill.sources.register!, { SBPZ, QXJ: '12' }))
    // The angle arrives in all five cases, so an unknown variety does not stop the other fields
    // from being filled.
    expect(read.map(({ SBPZ, QXJD }) => [SBPZ, QXJD])).toEqual([['1', '12'], ['2', '12'], ...Array(3).fill([undefined, '12'])])
  }
})

it('leaves conclusion and kind of work under supervision to the inspector', () => {
  const taken = prefillValues(supervision, supervision.prefill.sources.register!, { JYJL: '1', SGLB: '1', ZDQXS: '2' })
  // Undefined means that the field is not filled at all. ZDQXS shows that the source was read.
  expect([taken.JYJL, taken.SGLB, taken.ZDQXS]).toEqual([undefined, undefined, '2'])
})

// The first list is printed with an empty value, the second with 3. Wording and spaces are those
// of the region's paper, so 3mm and 3 mm both occur.
it.each([
  ['140000', ['高度    _ m', '缘下   _ mm', '空隙  _ mm', '水平间隙：△max= _ mm', '垂直间隙：h max= _ mm'], ['水平间隙：△max= 3mm', '间隙总和：Σmax= 3mm', '垂直间隙：h max= 3mm']],
  ['320000', ['水平间隙：△max= _ mm', '垂直间隙：hmax= _ mm'], ['水平间隙：△max=3mm', '间隙总和：Σmax=3mm', '垂直间隙：hmax=3mm']],
  ['360000', ['高度 _ m', '缘下 _ mm', '空隙 _ mm', '水平间隙：△max= _ mm', '垂直间隙：hmax= _ mm'], ['水平间隙：△max= 3 mm', '间隙总和：Σmax= 3 mm', '垂直间隙：hmax= 3 mm']],
])('leaves the blanks of region %s beside a value on the paper of a record, and where it is missing', async (region, missing, gaps) => {
  const { byCode } = await loadForm(region, 'DJZd')
  // Codes that a region's form lacks are left out first, which is why 320000 gives two texts for
  // the five codes asked.
  const printed = (codes: string[], value: string) => codes.filter((code) => byCode.has(code)).map((code) => recordedText(byCode.get(code) as TextField, value))
  expect(printed(['P3_4_1_1', 'P3_4_1_2', 'P4_4_1_1', 'P4_6_1_1', 'P4_6_1_3'], '')).toEqual(missing)
  expect(printed(['P4_6_1_1', 'P4_6_1_2', 'P4_6_1_3'], '3')).toEqual(gaps)
})
