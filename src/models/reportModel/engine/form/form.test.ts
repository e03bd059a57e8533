/*
 * Checks how one real record form reacts from the first tap to the stored record: results roll up
 * and conclude, the landing table judges, saves stop at gaps, and stored, drafted or pre-filled
 * values come back. Most cases run on the imported form, so its codes, item classes and limits are
 * part of what they expect. Entries travel through `after`, which lays what `change` returns over
 * the record; `fill` sends table cells the same way. The form is shared and must stay unmodified,
 * so cases that need another one derive it with `vary`.
 */
import { describe, expect, it, vi } from 'vitest'
import { getNowFormatDate, inAYear } from '@/common/dates'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { checkForAudit, conclusionMissing, dated, requiredFieldsYz } from './check'
import { dumbwaiterConclusion, escalatorConclusion, periodicConclusion, supervisionConclusion, type Conclusion } from './conclusions'
import { failedItems } from './failedItems'
import { readerOf, type MarkField, type Values } from './fields'
import { vary } from './form'
import { item } from './items'
import { pressKey, withCell } from './landings'
import { prefillValues } from './prefill'
import { change } from './reactions'
import { sectionOf } from './sections'
import { nextMark, resultRollUp, withTwoDecimals } from './results'
import { blankValues, draftValues, loadedValues } from './stored'

/**
 * Each step sees the record as the earlier ones left it, so the order of the steps matters. The
 * record passed in isn't altered, which lets a case branch off twice from the same one.
 */
const after = (record: Values, ...steps: [string, string][]) =>
  steps.reduce<Values>((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), record)

// A "2" outweighs an open result, so ",2" gives "2", while "1," stays open. "3" needs all of them
// to be "3", and "4" counts as passed. `undefined` differs from '': "5,1" gives no result at all,
// "5," an open one.
it.each([
  ['1,1', '1'], ['3,3', '3'], ['1,3', '1'], ['4', '1'], ['4,3', '1'], ['1,', ''], [',', ''], [',2', '2'], ['4,2', '2'], ['5,1', undefined], ['5,', ''],
])('rolls %s up to %s', (values, result) => expect(resultRollUp(values.split(','))).toBe(result))

describe('a tap on a result', () => {
  it('rolls the item up, counts, and concludes', () => {
    // Four failed results of class C, each under another item, still conclude "1"; a fifth turns
    // that into "2". One failed B item is enough by itself, as P2_6_2 shows.
    const four = after({}, ['P2_1_1', '2'], ['P2_5_1', '2'], ['P2_10_2', '2'], ['P2_11_1', '2'])
    expect(four).toMatchObject({ P2_1: '2', CNUM: '4', BNUM: '0', JYJL: '1' })
    expect(after(four, ['P3_11_1', '2'])).toMatchObject({ CNUM: '5', JYJL: '2' })
    expect(after({}, ['P2_6_2', '2'])).toMatchObject({ BNUM: '1', JYJL: '2' })
  })

  it('replaces an item set by hand, and a conclusion, but that not unseen', () => {
    expect(after({}, ['JYJL', '2'], ['P2_5', '2'], ['P2_5_1', '1'])).toMatchObject({ P2_5: '1', JYJL: '1' })
    const say = vi.fn()
    // Only the first start warns: a chosen "2" gives way to "1". In the second the results confirm
    // the choice, and in the third there was no choice to replace.
    for (const [chosen, tapped] of [['2', '1'], ['1', '1'], ['', '2']] as const) change(form, { JYJL: chosen }, 'P2_5_1', tapped, say)
    expect(say.mock.calls).toEqual([['您选的结论已按检验结果改为“合格”，请核对!']])
    // What follows from the results is nobody's choice.
    change(form, after({}, ['P2_6_2', '2']), 'P2_6_2', '1', say)
    // The spy still holds the call from above, so "once" means that this last change added none,
    // although the conclusion fell from "2" to "1".
    expect(say).toHaveBeenCalledOnce()
  })

  it('copies the sampled landings once', () => {
    // The later "3" in F1_3 stays there: F1_2 and F1_5 keep the "1-5" that came from F1_1.
    expect(after({}, ['F1_1', '1-5'], ['F1_3', '3'])).toMatchObject({ F1_2: '1-5', F1_3: '3', F1_5: '1-5' })
  })
})

// The limits themselves conform: 0.15 passes and 0.16 fails, 7 passes and 6.9 fails. What isn't a
// plain number is judged field by field: "/" gives "3" for P3_7_1 but "1" for P6_9_1, and "约0.1"
// fails where "6mm" leaves the result open.
it.each([
  ['P3_7_1_1', '0.15', 'P3_7_1', '1'], ['P3_7_1_1', '0.16', 'P3_7_1', '2'], ['P3_7_1_1', '/', 'P3_7_1', '3'],
  ['P3_7_1_1', '-0.1', 'P3_7_1', '2'], ['P3_7_1_1', '约0.1', 'P3_7_1', '2'], ['P6_9_1_1', '7', 'P6_9_1', '1'], ['P6_9_1_1', '6.9', 'P6_9_1', '2'],
  ['P6_9_1_1', '/', 'P6_9_1', '1'], ['P6_9_1_1', '6mm', 'P6_9_1', ''],
])('judges %s %s as %s %s', (code, entry, result, judged) => expect(after({}, [code, entry])[result]).toBe(judged))

it('moves a box with one mark on at each tap, and nothing else', () => {
  const boxed = vary(form, { change: { P2_5_1: { box: true } } })
  const box = boxed.byCode.get('P2_5_1') as MarkField
  // Each tap starts from the mark expected of the one before, the first from an empty box, so the
  // list runs once round: 1, 2, 3, 4 and empty again.
  const taps = ['1', '2', '3', '4', ''].map((expected, index, all) => [nextMark(box, all[index - 1] ?? ''), expected])
  // `toEqual` matters here: the item's own "1", the counts and the conclusion must not come back,
  // even when the box moves to "2".
  for (const [mark, expected] of taps) expect(change(boxed, { P2_5: '1' }, 'P2_5_1', mark!)).toEqual({ P2_5_1: expected })
})

/** Cells by row; the first row of the table holds the landing numbers. */
const cell = (row: number, column = 0) => row * 10 + column
const [table] = sectionOf(form, 'landings')!.fields
/**
 * The table is judged after each cell, not once at the end, so a case can fill a cell and clear it
 * again. The next cell builds on the F2 that the last one left.
 */
const fill = (record: Values, ...cells: [number, string][]) =>
  cells.reduce<Values>((now, [at, entry]) => after(now, ['F2', withCell(table, now.F2 ?? '', at, entry)]), record)

// Gaps take the largest cell, 12 out of 9 and 12; the sill takes the smallest, 4.5, and passes
// over "/". An unreadable "60..5" keeps the result open beside 40, but 46 beside it already fails,
// since no reading of the other cell could mend that. The table has 120 cells, hence 119 commas.
it.each<[string, Values, [number, string][], Values]>([
  ['a cross among ticks', {}, [[cell(1), '√'], [cell(1, 1), '×']], { P6_6_1: '2', P6_6: '2', BNUM: '1', JYJL: '2' }],
  ['a tick of the door locks', {}, [[cell(4), '√']], { P6_9_1: '1' }],
  ['a measured door lock', {}, [[cell(4), '√'], [cell(4, 1), '5']], { P6_9_1: '2' }],
  ['gaps between panels', {}, [[cell(6), '9'], [cell(8, 3), '12']], { P6_3_1: '2', P6_3_1_1: '12' }],
  ['cleared gaps', {}, [[cell(6), '9'], [cell(6), '']], { P6_3_1: '1', P6_3_1_1: '' }],
  ['45 mm with centre doors', { KMFX: '1' }, [[cell(9), '45']], { P6_3_2: '1', P6_3_2_1: '45' }],
  ['31 mm with side doors', { KMFX: '2' }, [[cell(9), '31']], { P6_3_2: '2' }],
  ['any gap with other doors', { KMFX: '3' }, [[cell(9), '1']], { P6_3_2: '2' }],
  ['the smallest gap to the sill', {}, [[cell(10), '6'], [cell(10, 1), '/'], [cell(10, 2), '4.5']], { P6_12_1: '2', P6_12_1_1: '4.5', P6_12: '2' }],
  ['only "/"', { P6_12_1_2: '' }, [[cell(11), '/']], { P6_12_2: '1', P6_12_1_2: '' }],
  ['a gap that is no number', { KMFX: '1', P6_3_2: '4', P6_3: '1' }, [[cell(9), '60..5'], [cell(9, 1), '40']], { P6_3_2: '', P6_3_2_1: '40', P6_3: '' }],
  ['one beside a gap too wide', { KMFX: '1' }, [[cell(9), '60..5'], [cell(9, 1), '46']], { P6_3_2: '2', P6_3: '2' }],
  ['a distance to the sill that is no number', {}, [[cell(10), '3..5']], { P6_12_1: '', P6_12_1_1: '' }],
  ['a landing number', {}, [[cell(0), '3']], { F2: `3${','.repeat(119)}` }],
])('judges the landing table: %s', (_, record, cells, expected) => expect(fill(record, ...cells)).toMatchObject(expected))

// 40 conforms with KMFX "1" and fails with "2". The third record has a "4" but no measured cell,
// so the change of doors leaves it alone.
it('judges what was measured anew when the doors prove to open otherwise, and nothing that was not', () => {
  const measured = fill({ KMFX: '1' }, [cell(9), '40'])
  expect([measured.P6_3_2, after(measured, ['KMFX', '2']).P6_3_2, after({ P6_3_2: '4' }, ['KMFX', '2']).P6_3_2]).toEqual(['1', '2', '4'])
})

// Digits append to digits, but replace a mark, and a mark replaces whatever stands there. A second
// point is ignored, and "-" is taken only at the start.
it.each([['', '√', '√'], ['√', '√', '√'], ['/', '/', '/'], ['1', '1', '11'], ['11', '⌫', '1'], ['11', 'C', ''], ['/', '5', '5'], ['√', '×', '×'], ['7', '√', '√'], ['60.', '.', '60.'], ['60.5', '.', '60.5'], ['5', '-', '5'], ['', '-', '-']])('a cell "%s" and the key %s make "%s"', (before, key, cell) =>
  expect(pressKey(before, key)).toBe(cell),
)

// P2_1_3 loses its "P" and splits into 2, 1 and 3; the last part goes into the brackets, giving
// "2.1（3）". P3_7_1 is judged by a measured value, so its "2" counts while P3_7 is empty, but not
// once P3_7 reads "1".
it.each<[string, Values, string]>([
  ['sub-items with their class', { P2_1_3: '2', P2_8_4: '2', P3_7_1: '2', P5_1_1: '4' }, '2.1（3）:C、2.8（4）:B、3.7（1）:B'],
  ['an item that failed by its own result', { P2_1: '2', P2_1_1: '2', P2_8: '2', P2_8_4: '1' }, '2.1（1）:C、2.8:B'],
  ['no distance that conforms by its condition', { P3_7: '1', P3_7_1: '2', P3_7_2: '1' }, ''],
])('lists what failed: %s', (_, record, list) => expect(failedItems(form, readerOf(record))).toBe(list))

it('stops a save at the first gap and names them all', () => {
  // Everything is filled with "1" first, so a check can find no gaps but those the case makes.
  const full = Object.fromEntries(form.fields.map((field) => [field.code, '1']))
  const check = (gaps: Values, verifier?: string) => requiredFieldsYz(form, readerOf({ ...full, ...gaps }), verifier)
  expect(check({ XH: '', SBPZ: '', JYJL: '' })).toEqual({ missing: ['XH', 'SBPZ', 'JYJL'], stop: '请将输出框填写完整!' })
  expect(check({ SBPZ: '' }).stop).toBe('请将单选框选择完整!')
  expect(check({ JYJL: '' }, '').stop).toBe('请选择检验结论!')
  // With an empty verifier the save asks for one before it asks for the date; with "8" given, the
  // next line gets to the date.
  expect(check({ XCJYRQ: '' }, '').stop).toBe('请选择校核人!')
  expect(check({ XCJYRQ: '', P1_4_1: '' }, '8')).toEqual({ missing: ['XCJYRQ', 'P1_4_1'], stop: '请选择下次检验日期!' })
  // A missing result is named but stops nothing, and the measured value's result and YQSB14_1
  // aren't even named.
  expect(check({ P1_4_1: '', P3_7_1: '', YQSB14_1: '' })).toEqual({ missing: ['P1_4_1'], stop: '' })
  expect(check({ YQSB14: '', YQSB14_1: '' })).toEqual({ missing: ['YQSB14'], stop: '请将输出框填写完整!' })
  // An empty name is asked for only where the fields beside it say something; "3" and "/" don't.
  expect(check({ YQSB14: '', YQSB14_1: '3', YQSB14_2: '/' }).stop).toBe('')
})

// An empty entry passes, as this check is about form, not gaps. Leading zeros are refused, so
// "035" and "00" stop a save even where "0" itself may stand.
it.each<[string, true | 'orZero', string]>([
  ['1000', true, ''], ['', true, ''], ['27.3', true, '设备技术参数请填写整数!'], ['035', true, '设备技术参数请填写整数!'], ['0', true, '设备技术参数请填写整数!'],
  ['0', 'orZero', ''], ['30', 'orZero', ''], ['00', 'orZero', '设备技术参数请填写整数!'], ['-1', 'orZero', '设备技术参数请填写整数!'],
])('"%s" where a whole number belongs (%s) stops a save with "%s"', (entry, whole, stop) => {
  const wholes = vary(form, { change: { EDZZL: { whole } } })
  expect(conclusionMissing(wholes, readerOf({ JYJL: '1', XCJYRQ: '/', EDZZL: entry }), '8', '')).toEqual({ missing: stop ? ['EDZZL'] : [], stop })
})

// The next date must be later by the day: a time of 09:30 on the same day doesn't help. A bare
// month and "/" are accepted, and an empty inspection date counts as today.
it.each([
  ['2026-12-01', '2026-12-02', true], ['2026-12-01', '2026-12-01', false], ['2026-12-01 09:30:00', '2026-12-01', false], ['2026-12-01', '2025-12-01', false],
  ['2026-12-01', '2027-12', true], ['2026-12-01', '/', true], ['', getNowFormatDate(), false], ['', inAYear(), true],
])('after an inspection on "%s" the next one may be on "%s": %s', (JYRQ, XCJYRQ, taken) => {
  const check = conclusionMissing(form, dated(readerOf({ JYJL: '1', JYRQ, XCJYRQ })), '8', '')
  expect(check).toEqual(taken ? { missing: [], stop: '' } : { missing: ['XCJYRQ'], stop: '下次检验日期应晚于检验日期!' })
})

// Decimals are cut, not rounded: 0.657 becomes 0.65. "1." keeps its point, so that typing can go
// on.
it.each([['0.657', '0.65'], ['1.', '1.'], ['a5b', '5'], ['-3', '3'], ['约27.3°', '27.3'], ['/', '']])('makes of "%s", typed where two decimals are enough, "%s"', (typed, entry) =>
  expect(withTwoDecimals(typed)).toBe(entry),
)

// The same failed C item concludes "1" for a supervision and "2" for an escalator's. Without any
// results the supervisions conclude nothing.
it.each<[string, Values, string, Conclusion]>([
  ['a supervision', {}, '', supervisionConclusion],
  ['a supervision', { P1_3: '2', P1_3_1: '2' }, '1', supervisionConclusion],
  ["a dumbwaiter's supervision", {}, '', dumbwaiterConclusion],
  ["a dumbwaiter's supervision", { P1_3_1: '3' }, '1', dumbwaiterConclusion],
  ["a dumbwaiter's supervision", { P1_3_1: '2' }, '2', dumbwaiterConclusion],
  ["an escalator's supervision", {}, '', escalatorConclusion],
  ["an escalator's supervision", { P1_1_1: '3' }, '1', escalatorConclusion],
  ["an escalator's supervision", { P1_3: '2' }, '2', escalatorConclusion],
  ['a periodic inspection', { P1_1: '2' }, '2', periodicConclusion],
])('the conclusion of %s with %o is "%s"', (_, results, conclusion, conclude) => {
  const items = [item('1.1', 'A', [1]), item('1.2', 'B', [1]), item('1.3', 'C', [1])]
  expect(conclude({ items }, readerOf(results)).JYJL).toBe(conclusion)
})

describe('stored records', () => {
  // Gives each choice a valid code, so that the audit check below can stumble only over the one
  // that a case replaces.
  const allChosen = Object.fromEntries(form.fields.flatMap((field) => (field.kind === 'options' ? [[field.code, field.options[0]!.code]] : [])))

  it('shows cleared values as cleared', () => {
    const loaded = loadedValues(form, { JCTJ3: '0', KZFS: '6', F3_1: '', P5_1_1: 'undefined', XH: null })
    expect(loaded).toMatchObject({ JCTJ3: '0', KZFS: '6', F3_1: '', P5_1_1: '', XH: '' })
    // A field that the stored record lacks stays absent instead of turning up empty; the landing
    // table is the exception and is filled up to its 119 commas.
    expect(loaded).not.toHaveProperty('SBLB')
    expect(loaded.F2).toBe(','.repeat(119))
    // "3,5" already holds one comma, so 118 more complete the table. Text with "<thead>" is passed
    // through without any padding.
    expect(loadedValues(form, { F2: '3,5' }).F2).toBe(`3,5${','.repeat(118)}`)
    expect(loadedValues(form, { F2: '<thead>' }).F2).toBe('<thead>')
  })

  it('keeps a code that the form lacks until somebody chooses anew, and leads its verifier to the choice', () => {
    const stored = { KMFX: '4', P2_8_4: '4', P2_8_6: '0' }
    const record = loadedValues(form, stored)
    expect(record).toMatchObject({ KMFX: '4', P2_8_4: '4', P2_8_6: '' })
    expect(draftValues(form, record)).toMatchObject({ KMFX: '4', P2_8_4: '4' })
    const check = (chosen: Values) => checkForAudit(form, readerOf({ ...blankValues(form), ...allChosen, SBDM: '1', JYJL: '2', XCJYRQ: '/', ...chosen }), '8')
    // The unknown KMFX "4" survives loading and drafting, yet counts as missing here, which forces
    // a new choice before the record moves on.
    expect([check({ KMFX: '4' }), check({ KMFX: '2' })]).toEqual([{ missing: ['KMFX'], stop: '请将单选框选择完整!' }, { missing: [], stop: '' }])
    expect(check({ JYJL: '3' }).stop).toBe('请选择检验结论!')
  })

  // Midnight is dropped as no real time, while 10:30 stays. ZZRQ shortens to its month only from
  // the first of a month; "2020-05-17" would lose its day.
  it.each([
    ['XCJYRQ', '2027-12-24 00:00:00', '2027-12-24'], ['ZZRQ', '2020-05-01 00:00:00.0', '2020-05'], ['GZRQ', '/', '/'], ['ZZRQ', '2020-05-17', '2020-05-17'],
    ['F4', '2027-12-24 10:30', '2027-12-24 10:30'], ['XH', ',,,', ''], ['XH', '12,,', '12,,'],
  ])('shows %s "%s" as "%s"', (code, stored, shown) => expect(loadedValues(form, { [code]: stored })[code]).toBe(shown))

  it('takes from a draft only what its form stored', () => {
    // Keys match whatever their case, so "xh" arrives as XH. An empty text is kept as a cleared
    // value, but null is left out.
    expect(draftValues(form, { P3_7_2: '2', xh: '', CPBH: null, P2_8_5: '1' })).toEqual({ P3_7_2: '2', XH: '' })
  })
})

describe('the pre-fill of a new record', () => {
  const { prefill } = form
  const blank = blankValues(form)

  it('takes the self-check report, but for what is measured anew', () => {
    const report = { SBDM: '1', JCTJ3: '0', YQSB9: '1', YQSB1: '3', KZFS: '7', TDFS: '4', P6_3_1: '1', P6_3: '1', F3_1: '10', GZRQ: '', REMARK: 'x', P2_8_4: '2' }
    // Later layers win: the source's values replace presets, and these replace blanks.
    const values = { ...blank, ...prefill.presets, ...prefillValues(form, prefill.sources.selfCheck!, report) }
    expect(values).toMatchObject({ SBDM: '3110', JCTJ3: '0', YQSB9_1: '1', YQSB1_1: '1', KZFS: '', TDFS: '4', P6_3_1: '4', P6_3: '1', P5_1: '1', F3_1: '/', GZRQ: '', P2_8_4: '2' })
    expect(values.REMARK).toBe(blank.REMARK)
    // The stored self-check keeps the measured "10" and turns an empty GZRQ into "/", where the
    // other source gives "/" and ''.
    expect(prefillValues(form, prefill.sources.storedSelfCheck!, report)).toMatchObject({ F3_1: '10', GZRQ: '/' })
  })

  it('confirms nothing from the papers that the firm found failed or missing', () => {
    const report = { P6_3: '2', P6_3_1: '1', P6_3_2: '2', P5_1: '3', P5_1_1: '3', P6_12: '1', P6_12_1: '1' }
    // With P6_3 failed, P6_3_1 stays "1"; in the case above, where the item had passed, the same
    // "1" became "4".
    const taken = prefillValues(form, prefill.sources.selfCheck!, report)
    expect([taken.P6_3_1, taken.P6_3_2, taken.P5_1_1, taken.P6_12_1]).toEqual(['1', '2', '3', undefined])
  })

  it('reads the register in its own codes', () => {
    // Codes are translated source by source: KZFS "7" becomes "6" here, but came out empty from
    // the self-check report.
    const values = prefillValues(form, prefill.sources.register!, { SBDM: '1', KZFS: '7', KMFX: '3', TDFS: '4', AQQXS: '3', GZRQ: '', ICKXT: '1', P2_8_4: '2' })
    expect(values).toMatchObject({ SBDM: '1', KZFS: '6', KMFX: '2', TDFS: '5', AQQXS: '3', GZRQ: '/', XSQXCQRRQ: '/' })
    // The key must be absent, not empty, or it would overwrite what an earlier layer gave.
    expect(values).not.toHaveProperty('ICKXT')
    expect(values).not.toHaveProperty('P2_8_4')
  })
})

it('varies a form by naming what differs', () => {
  const other = vary(form, { drop: ['P6_9_1_1'], change: { CPBH: { required: true } } })
  expect(other.byCode.has('P6_9_1_1')).toBe(false)
  expect(other.byCode.get('CPBH')?.required).toBe(true)
  // Dropping an item's result takes its sub-items along. The pattern ends in "_" or the end of the
  // code, so that P2_10 and P2_11 aren't mistaken for parts of P2_1.
  expect(vary(form, { drop: ['P2_1'] }).fields.filter(({ code }) => /^P2_1(_|$)/.test(code))).toEqual([])
  // A name that the form lacks, a result without which a measured value has no place, and an item of no chapter.
  for (const strange of [{ drop: ['P9_9'] }, { drop: ['P6_3_1'] }, { items: [item('9.1', 'C', [1])] }]) expect(() => vary(form, strange)).toThrow('there is no')
})
