/*
 * Tests the periodic forms of region 360000 as loadForm delivers them, mostly the traction lift's.
 * A record is a plain object of codes and values; the tests put entries into it one after another
 * through the form's reactions and compare the outcome with what is expected. The second half is
 * about the landing table, which is kept as one comma-separated string and has to survive loading,
 * editing, changes of the landing count and sending.
 */
import { describe, expect, it, vi } from 'vitest'
import { checkForAudit } from '../engine/form/check'
import { failedItems } from '../engine/form/failedItems'
import type { MarkField, TextField, Values } from '../engine/form/fields'
import type { RecordForm } from '../engine/form/form'
import { cellsOf, countHidden, emptyTable, lacksCells, printedColumns, rowCells, sentTable, withCell } from '../engine/form/landings'
import { choicesOf, pairResult } from '../engine/form/pairs'
import { prefillValues } from '../engine/form/prefill'
import { change } from '../engine/form/reactions'
import { reconcile } from '../engine/form/reconcile'
import { sectionOf } from '../engine/form/sections'
import { blankValues, loadedValues } from '../engine/form/stored'
import { printedFields } from '../engine/form/views'
import { measuredText } from '../engine/paper/cells'
import { loadForm } from '../pages'
import { wording } from './wording'

const form = await loadForm('360000', 'DJ')
const machineRoomless = await loadForm('360000', 'DJWu')
/**
 * A code that the record lacks reads as an empty string, so tests need to name only the values
 * that matter to them.
 */
const reader = (values: Values) => (code: string) => values[code] ?? ''
/**
 * Each step sees the record with all that earlier steps set off, as if a person typed them in
 * turn. The record passed in stays unchanged, so several tests can branch from the same one.
 */
const after = (record: Values, ...steps: [string, string][]) =>
  steps.reduce<Values>((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), record)

// An empty result means that one half is not judged yet; undefined means that the two halves
// contradict each other. The star shifts what may stand together: documents 1 with site 1 is
// undefined without it and gives 1 with it, while 2 with 3 gives 2 or so only where neither half
// is refused, which it never is here.
it.each<[string, string, boolean, string | undefined]>([
  ['1', '3', false, '1'], ['2', '1', false, '1'], ['2', '2', false, '2'], ['3', '3', false, '3'],
  ['1', '1', false, undefined], ['1', '2', false, undefined], ['2', '3', false, undefined], ['3', '1', false, undefined],
  ['1', '1', true, '1'], ['1', '2', true, '2'], ['1', '3', true, '1'], ['2', '1', true, '1'], ['2', '2', true, '2'], ['2', '3', true, undefined], ['3', '3', true, undefined],
  ['', '3', false, ''], ['1', '', false, ''], ['3', '', true, ''],
])('documents %s and site %s, marked %s, make %s', (documents, site, starred, result) => expect(pairResult(documents, site, starred)).toBe(result))

describe('a general item', () => {
  it('follows its documents and its site, and is judged anew where they contradict each other', () => {
    const say = vi.fn()
    // Documents 1 leave 3 as the one choice on site, and the pair gives 1 for the item.
    const confirmed = after({}, ['P2_10_2', '1'], ['X2_10', '3'])
    expect(confirmed).toMatchObject({ Z2_10: '1', P2_10: '1', JYJL: '1' })
    // Site 3 cannot stand beside documents 2, so the site's half and the item's result are emptied
    // and the person is told to choose again.
    expect(change(form, confirmed, 'P2_10_2', '2', say)).toMatchObject({ Z2_10: '2', X2_10: '', P2_10: '' })
    expect(say).toHaveBeenCalledWith('请重新选择!')
    // The item now fails, yet JYJL stays 1: a single failed item of grade C does not fail the
    // lift, unlike the key item 2.7 further down.
    expect(after(confirmed, ['P2_10_2', '2'], ['X2_10', '2'])).toMatchObject({ P2_10: '2', JYJL: '1' })
  })

  it.each<[Values, string]>([
    [{}, '123'], [{ Z2_10: '1' }, '3'], [{ Z2_10: '2' }, '12'], [{ Z2_10: '3' }, '3'],
    // An older record may hold what could not be chosen now.
    [{ Z2_10: '1', X2_10: '1' }, '31'],
  ])('offers on site only what can stand beside %o', (record, choices) =>
    expect(choicesOf(form.byCode.get('X2_10') as MarkField, reader(record)).join('')).toBe(choices),
  )

  it.each<[Values, string, string[]]>([
    [{ P2_10: '1', Z2_10: '1', X2_10: '3' }, '合格', ['资料确认符合', '不符合']],
    // What the documents lack conforms on site.
    [{ P2_10: '1', Z2_10: '2', X2_10: '1' }, '合格', ['符合', '符合']],
    [{ P2_10: '2', Z2_10: '2', X2_10: '2' }, '不合格', ['符合', '不符合']],
    [{ P2_10: '3', Z2_10: '3', X2_10: '3' }, '—', ['无此项', '不符合']],
    // Nobody has judged it to the end.
    [{ Z2_10: '2' }, '', ['符合', '不符合']],
  ])('reads %o as "%s", and √ and × below it as %o', (values, own, subs) => {
    // `own` is the word for the item's result, `sub` the word for a mark below it. The same √
    // reads differently with the documents' half: 资料确认符合 beside 1, 符合 beside 2.
    const words = wording(form.items.find((item) => item.code === 'P2_10')!, reader(values))
    expect([words.own, [...'12'].map(words.sub)]).toEqual([own, subs])
    // These three marks read the same whatever the item's values are.
    expect(['', '3', '4'].map(words.sub)).toEqual(['', '无此项', '资料确认符合'])
  })
})

// The comparison is exact, so a further code set by the reaction would fail it. An emptied date is
// not copied, which leaves an existing confirmDate alone.
it.each<[string, string, Values]>([
  ['checkDate', '2026-12-23', { confirmDate: '2026-12-23' }],
  ['checkDate', '', {}],
  ['P2_9_4_1', '2028-06', {}],
])('takes over from %s "%s" only %o', (code, entry, others) => expect(change(form, {}, code, entry)).toEqual({ [code]: entry, ...others }))

it('takes nothing from the register about a variety that the form does not know', () => {
  const taken = (SBPZ: string) => prefillValues(form, form.prefill.sources.register!, { SBPZ })
  expect(taken('2')).toMatchObject({ SBPZ: '2', P6_3_1: '1', P6_3_1_1_1: '3', P6_3_1_1_2: '1' })
  // Variety 3 is in none of the lists by variety, so neither a result nor SBPZ itself is taken
  // over.
  expect(Object.keys(taken('3')).filter((code) => code.startsWith('P') || code === 'SBPZ')).toEqual([])
})

it.each<[string, Values, Values]>([
  ['its own result', {}, { P6_3_1: '1', Z6_3: '' }],
  ['the whole item where nothing else is open', { P6_3_2: '1', X6_3: '3' }, { P6_3_1: '1', Z6_3: '1', P6_3: '1' }],
  ['nothing that a person has judged', { P6_3_1: '2', Z6_3: '2', X6_3: '2', P6_3: '2', JYJL: '1' }, { P6_3_1: '2', Z6_3: '2', P6_3: '2', JYJL: '1' }],
])("judges by the usual gaps of the lift's variety %s, and concludes nothing", (_, record, judged) => {
  const chosen = after(record, ['SBPZ', '2'])
  // Z6_3 may never have been set, and the empty default lets such a record match an expected empty
  // string. Variety 2 sets the gaps to 3 and 1, which gives 1 for P6_3_1 unless that was already
  // failed.
  expect({ Z6_3: '', ...chosen }).toMatchObject({ P6_3_1_1_1: '3', P6_3_1_1_2: '1', ...judged })
  expect(chosen.JYJL).toBe(record.JYJL)
})

// Choice 1 brings 0.40 and choice 3 brings 0.35. A new choice replaces only an empty distance or
// the one that belonged to the choice before; after a cleared result any of the usual distances
// may be replaced. So 0.28 stays, being neither empty nor 0.40.
it.each<[string, [string, string][], Values]>([
  ['follows the buffer', [['P3_15_4', '1'], ['P3_15_4', '3']], { P3_15_5_1: '0.35' }],
  ['stays beside a cleared result', [['P3_15_4', '1'], ['P3_15_4', '']], { P3_15_5_1: '0.40' }],
  ['follows the buffer after a cleared result', [['P3_15_4', '1'], ['P3_15_4', ''], ['P3_15_4', '3']], { P3_15_5_1: '0.35' }],
  ['stays as it was measured', [['P3_15_4', '1'], ['P3_15_5_1', '0.28'], ['P3_15_4', '3']], { P3_15_5_1: '0.28' }],
])('the distance above a buffer %s', (_, entries, distance) => expect(after({}, ...entries)).toMatchObject(distance))

it('lifts no × from a gap when another variety is chosen', () => {
  // Variety 1 would set the gaps to 1 and 3. The first holds a 2 and is left out, the second goes
  // from 1 to 3, and the sub-item stays failed.
  expect(after({}, ['P6_3_1_1_1', '2'], ['P6_3_1_1_2', '1'], ['SBPZ', '1'])).toMatchObject({ P6_3_1_1_1: '2', P6_3_1_1_2: '3', P6_3_1: '2' })
})

it('lets no verifier pass on a failed lift with an item that he has corrected by half', () => {
  // With 1 in all fields, the only gap that the check can find is the one that the correction
  // opens.
  const full = Object.fromEntries(form.fields.map(({ code }) => [code, '1']))
  const corrected = after({ ...full, Z2_10: '2', X2_10: '2', P2_10: '2', P2_10_2: '2', P2_7_2: '2', P2_7: '2', JYJL: '2' }, ['P2_10_2', '1'])
  // Emptying the item does not withdraw the conclusion: JYJL still says 2, and the check has to
  // stop on the missing half nonetheless.
  expect(corrected).toMatchObject({ X2_10: '', P2_10: '', JYJL: '2' })
  expect(checkForAudit(form, reader(corrected), '6')).toEqual({ missing: ['X2_10'], stop: '请将检验项选择完整!' })
})

it('fails the lift for one failed check point of a key item', () => {
  // The other sub-items are filled beforehand, so the result hangs on P2_7_3 alone. Its second
  // check point carries the 2 up through sub-item and item to JYJL.
  expect(after({ P2_7_2: '1', P2_7_4: '1', P2_7_5: '1' }, ['P2_7_3_1_1', '1'], ['P2_7_3_1_2', '2'])).toMatchObject({ P2_7_3: '2', P2_7: '2', JYJL: '2' })
})

it.each<[string, Values, string]>([
  ['a sub-item, whatever check point of it', after({}, ['P2_7_3_1_1', '2'], ['P2_7_3_1_2', '2']), '2.7（3）:B'],
  ['what neither papers nor site confirm', after({}, ['P2_10_2', '2'], ['X2_10', '2']), '2.10（2）:C'],
  ['nothing that was found in order on site', after({}, ['P2_10_2', '2'], ['X2_10', '1']), ''],
])('lists what failed: %s', (_, record, list) => expect(failedItems(form, reader(record))).toBe(list))

it("prints what a firm has measured at a lift's ropes as one sentence, and no gap that a program had no number for", () => {
  // The values are matched by position to the text fields beside the given result, in the order in
  // which the view prints them.
  const printed = (of: RecordForm, result: string, values: string[]) =>
    printedFields(of, of.views.selfCheck.measured)
      .filter((field) => field.kind === 'text' && field.beside === result)
      .map((field, index) => measuredText(field as TextField, values[index]!, ''))
      .join('')
  const ropes = ['无', '8', '0', '1', '2', '3', '4', '无', '/']
  const sentence = '①变形： 无 ;②断丝（ 8股钢丝绳）：均布：0 根：/集中：1根 /相邻：2根 /股谷（缝）： 3 根③磨损后： 4 %原公称直径；④锈蚀： 无 / 其他悬挂装置/'
  expect(printed(form, 'P5_1_1', ropes)).toBe(sentence)
  expect(printed(machineRoomless, 'P5_1_1', ropes)).toBe(sentence.replace(' 根：/集中', '根/集中'))
  // Math.min and Math.max of no numbers give Infinity and -Infinity, and a program may have stored
  // these as text. Both print as a slash.
  expect(printed(form, 'P6_12_1', ['Infinity', '-Infinity'])).toBe('实测： /~/（mm）；')
})

it.each([['DJ', '—'], ['DJZd', '—'], ['DJZW', '合格'], ['JJ', '合格'], ['JJWu', '合格']] as const)(
  'reports for %s an item that somebody passed with nothing to see as "%s"',
  async (name, own) => {
    const { items, views } = await loadForm('360000', name)
    // The first item of grade C stands for the others; its first field must be a mark with a pair,
    // or the next lines fail.
    const item = items.find(({ grade }) => grade === 'C')!
    const { pair } = item.fields[0] as MarkField
    expect(views.report.wording!(item, reader({ [item.code]: '1', [pair!.documents]: '3', [pair!.site]: '3' })).own).toBe(own)
  },
)

describe('the landing table', () => {
  const [table] = sectionOf(form, 'landings')!.fields
  const blank = { F2: emptyTable(table) }
  // Position of a cell in the whole table, counted row by row with the label column as 0: with 41
  // columns, cell(1, 2) is 43.
  const cell = (row: number, column: number) => row * table.columns + column

  it('is sent with the landings that the lift has, numbered from the first', () => {
    const record = after({ ...blank, CZMS1: '3' }, ['F2', withCell(table, blank.F2, cell(0, 1), '-1')])
    const cells = cellsOf(table, sentTable(table, reader(record)))
    // Three landings, the first entered as -1: the next are 1 and 2, with no 0 between them, and
    // the column past the third landing gets a slash.
    expect(rowCells(table, cells, 0).slice(0, 5)).toEqual(['轿门', '-1', '1', '2', '/'])
    expect(rowCells(table, cells, 6).slice(0, 5)).toEqual(['/', '√', '√', '√', '/'])
  })

  // The first line has 40 cells because the corner above the labels is not stored, the others have
  // 41. The car door's row is filled up with empty cells instead of slashes, and its label cell
  // holds a 4.
  const theirs = [['1', '2'], ...table.rows.map((_, row) => (row === 0 ? ['4', '5', '6'] : ['7', '8', '9']))]
    .flatMap((cells, row) => Array.from({ length: row ? 41 : 40 }, (_, column) => cells[column] ?? (row === 1 ? '' : '/')))
    .join(',')
  // The trailing comma adds the cell too many. As the corner is missing, the label cells sit at
  // 40, 81 and so on, where the remainder is 40, and so they turn into slashes.
  const sentBack = `${theirs},`.split(',').map((cell, index) => (index % 41 < 3 ? cell : '/')).join(',')

  it.each([
    ['of another program', theirs, '4'],
    ['with a cell above the car door', `轿门,${theirs}`, '4'],
    ['with an empty cell there', `,${theirs}`, '4'],
    ['of another program, sent back with a cell too many', sentBack, '/'],
  ])('reads a stored table %s in its place, and sends it so', (_, stored, carDoor) => {
    // First, second and last row: a table read one cell off would show in at least one of them.
    const columns = (F2: string) => [0, 1, 13].map((row) => rowCells(table, cellsOf(table, F2), row).slice(0, 3).join(' '))
    const record = loadedValues(form, { F2: stored, CZMS1: '2' })
    const sent = sentTable(table, reader(record))
    expect(columns(record.F2!)).toEqual(['轿门 1 2', `${carDoor} 5 6`, `${carDoor === '/' ? '/' : '7'} 8 9`])
    // 14 rows of 41 cells, less the corner, make 573.
    expect([columns(sent), sent.split(',')]).toEqual([columns(record.F2!), expect.objectContaining({ length: 573 })])
    // Only empty cells change on sending. The lookahead leaves the second comma in place, so that
    // each cell in a run of empty ones gets its slash.
    if (stored === theirs) expect(sent).toBe(theirs.replace(/,(?=,)/g, ',/'))
    const changed = sentTable(table, reader(after(record, ['F2', withCell(table, record.F2!, cell(1, 2), '5.5')])))
    // Without the corner, row 1 starts at index 40, and the changed cell is at 42.
    expect(changed.split(',').slice(40, 43)).toEqual([carDoor, '5', '5.5'])
  })

  it('tells the widest door gap and the narrowest and widest to the sills, or none', () => {
    const record = after({ ...blank, CZMS1: '5' }, ['F2', withCell(table, blank.F2, cell(1, 2), '4.5')])
    const more = after(record, ['F2', withCell(table, record.F2!, cell(12, 1), '8')])
    expect(after(more, ['F2', withCell(table, more.F2!, cell(13, 3), '12')])).toMatchObject({ P6_3_1_1: '4.5', P6_12_1_1: '8', P6_12_1_2: '12' })
    expect(record).toMatchObject({ P6_12_1_1: '', P6_12_1_2: '' })
    // With no landings left there is nothing to take a maximum of, and the derived value is
    // emptied.
    expect(after(record, ['CZMS1', '0'])).toMatchObject({ P6_3_1_1: '' })
    // A stored table that cannot be read as cells must not wipe the value that came with it.
    expect(after({ F2: '<thead></thead>', P6_3_1_1: '4.5' }, ['CZMS1', '7'])).toMatchObject({ P6_3_1_1: '4.5' })
  })

  // On the way to 12 the field is empty and then 1, which hides column 11 for a moment. Reducing
  // the count therefore must not erase cells.
  it('keeps what was entered while the number of landings is typed anew', () => {
    const crossed = after({ ...blank, CZMS1: '12' }, ['F2', withCell(table, blank.F2, cell(5, 11), '×')])
    expect(after(crossed, ['CZMS1', ''], ['CZMS1', '1'], ['CZMS1', '12']).F2).toBe(crossed.F2)
  })

  // 45 is kept in spite of the warning, whereas what is no count, such as -1 or 十二, becomes 0. A
  // plain 0 passes without a warning.
  it.each([['40', '40', 0], ['41', '41', 1], ['45', '45', 1], ['-1', '0', 1], ['十二', '0', 1], ['0', '0', 0]])('reads %s floors as %s', (entry, floors, warnings) => {
    const say = vi.fn()
    expect(change(form, blank, 'CZMS1', entry, say).CZMS1).toBe(floors)
    expect(say.mock.calls).toEqual(Array(warnings).fill(['输入的层数必须在40层之内!']))
  })

  it('asks for the numbers of the first 40 landings of a higher building, and sends them', () => {
    const numbered = after({ ...blank, CZMS1: '45' }, ['F2', withCell(table, blank.F2, cell(0, 1), '1')])
    // One number is enough: entered at the first landing, it lets the others follow up to the last
    // column.
    expect([{ ...numbered, F2: blank.F2 }, numbered].map((record) => lacksCells(table, reader(record)))).toEqual([true, false])
    expect(rowCells(table, cellsOf(table, sentTable(table, reader(numbered))), 0).at(-1)).toBe('40')
  })

  // Columns 2 and 5 are slashes. With 3 floors, column 2 is a landing of the lift and stays, while
  // column 5 lies beyond and starts again as √. A count that is no number leaves both.
  it.each([['3', '√'], ['三层', '/']])('leaves a landing without a door as it is stored, but for those beyond %s floors', (CZMS1, beyond) => {
    const F2 = cellsOf(table, blank.F2).map((cell, index) => ([2, 5].includes(index % table.columns) ? '/' : cell)).slice(1).join(',')
    const row = rowCells(table, cellsOf(table, loadedValues(form, { F2, CZMS1 }).F2!), 5)
    expect([row[2], row[5]]).toEqual(['/', beyond])
  })

  // Three landings and the label column make 4. An entry further right widens the print up to its
  // own column: × in column 7 gives 8, and with 4.5 in column 9 it is 10.
  it.each([[[], 4], [[['√', 3]], 4], [[['×', 7]], 8], [[['4.5', 9], ['×', 7]], 10]] as [[string, number][], number][])('prints the landings of the lift and what %o says beyond them', (said, columns) => {
    const F2 = said.reduce((stored, [entry, column]) => withCell(table, stored, cell(5, column), entry), cellsOf(table, '').map(() => '/').join(','))
    expect(printedColumns(table, reader({ F2, CZMS1: '3' }))).toBe(columns)
  })

  it('counts what a slip in the number of landings would drop, keeps it beside a change of a colleague, and starts those landings anew once it is saved', () => {
    const begun = after({ ...blankValues(form), CZMS1: '19' }, ['F2', withCell(table, blank.F2, cell(0, 1), '1')])
    const slipped = after(begun, ['F2', withCell(table, begun.F2!, cell(5, 5), '×')], ['CZMS1', '1'])
    expect([begun, slipped].map((record) => countHidden(table, reader(record)))).toEqual([0, 1])

    // The colleague changed only XH, so the merged record keeps the hidden ×, and it shows again
    // once the count is back at 19.
    const merged = reconcile(form, { values: slipped, known: [begun], contested: {} }, after(begun, ['XH', 'TKJ']))
    expect(after(merged.values, ['CZMS1', '19'])).toMatchObject({ XH: 'TKJ', F2: slipped.F2 })

    // Sending drops what is hidden. After the reload the × is gone for good, the row starts with √
    // throughout, and the table counts as incomplete again.
    const corrected = after(loadedValues(form, { ...slipped, F2: sentTable(table, reader(slipped)) }), ['CZMS1', '19'])
    expect(rowCells(table, cellsOf(table, corrected.F2!), 5).slice(0, 21).join('')).toBe('√'.repeat(21))
    expect(lacksCells(table, reader(corrected))).toBe(true)
  })
})
