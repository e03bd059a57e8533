/*
 * Checks the supervision form of a traction lift, above all its table of landings, through the
 * functions of the form engine. A record is a plain set of values by code. Each step goes through
 * change, whose answer is merged into the record before the next step, and the expectations read
 * rows of the table as it would be sent. F2 holds the cells joined by commas and addressed by one
 * running place, and CZMS1 the number of landings. Row 0 has the landings' numbers, and column 0
 * belongs to the car door, so landing n stands in column n.
 */
import { describe, expect, it } from 'vitest'
import { liftRecordDJZW } from '../140000/periodicDumbwaiter'
import { liftRecordJJ } from '../140000/supervisionTraction'
import type { LandingField, Values } from '../engine/form/fields'
import { cellsOf, emptyTable, lacksCells, rowCells, sentTable, withCell } from '../engine/form/landings'
import { change } from '../engine/form/reactions'
import { isSame } from '../engine/form/reconcile'
import { sectionOf } from '../engine/form/sections'
import { draftValues, flatRecord, loadedValues } from '../engine/form/stored'
import { periodicDumbwaiter } from './periodicDumbwaiter'
import { supervisionTraction } from './supervisionTraction'

const form = supervisionTraction(liftRecordJJ)
const dumbwaiter = periodicDumbwaiter(liftRecordDJZW)
const tableOf = (of: typeof form) => sectionOf(of, 'landings')!.fields[0]
const table = tableOf(form)

/**
 * A code without a value reads as empty text, so a record here needs only the values that matter
 * to its test.
 */
const reader = (values: Values) => (code: string) => values[code] ?? ''
/**
 * change answers with the altered values alone. They are laid over the record, so a later step
 * sees what an earlier one has derived.
 */
const after = (record: Values, ...steps: [string, string][]) =>
  steps.reduce<Values>((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), record)
/** The first cells of the row with this name. */
const cells = (of: LandingField, record: Values, label: string, count = 5) =>
  rowCells(of, cellsOf(of, sentTable(of, reader(record))), of.rows.findIndex((row) => row.label.startsWith(label)) + 1).slice(0, count).join(' ')

/**
 * With three landings, the car door and landings 1 to 3 take four of the five cells compared
 * below, and the fifth is struck out with "/".
 */
const blank = { F2: emptyTable(table), CZMS1: '3' }

describe('the landings of a lift under supervision', () => {
  it('are measured only where the documents do not suffice', () => {
    const record = after(blank, ['P6_3_1', '1'], ['P6_3_2', '1'], ['P6_1_1', '2'])
    expect([cells(table, record, '6.1'), cells(table, record, '6.3'), cells(table, record, '6.12')]).toEqual(['    /', '/ / / / /', '    /'])
    // Place columns * 2 + 1 is row 2, column 1, the first landing of 6.3. The cell is written into
    // the table as the step before leaves it, hence the repeated P6_3_1.
    const measured = after(record, ['P6_3_1', '2'], ['F2', withCell(table, after(record, ['P6_3_1', '2']).F2!, table.columns * 2 + 1, '5')])
    expect(cells(table, measured, '6.3')).toBe(' 5   /')
    // What was measured stays, whatever the documents turn out to say.
    expect(cells(table, after(measured, ['P6_3_1', '1']), '6.3')).toBe('/ 5 / / /')
  })

  // Typing 1 for the first landing numbers the others too, and the four results then spare the
  // measurements, so three landings lack nothing.
  const spared = after(blank, ['F2', withCell(table, blank.F2, 1, '1')], ...['1_1', '3_1', '3_2', '12_1'].map((code): [string, string] => [`P6_${code}`, '1']))
  const sent = sentTable(table, reader(spared))
  const carDoorOnly = sentTable(table, reader({ ...spared, CZMS1: '0' }))

  it.each<[string, Values]>([
    ['as the page keeps them', {}],
    ['as they are sent', { F2: sent }],
    ["as an earlier version sent them, with a cell for the car door's number", { F2: `轿门,${sent}` }],
    ['sent when their number could not be read', { F2: carDoorOnly, CZMS1: '四' }],
  ])('are all asked for, those that the lift has after all too: %s', (_, stored) => {
    expect(lacksCells(table, reader(spared))).toBe(false)
    for (const opened of [loadedValues, draftValues]) {
      // Going from 3 to 4 landings must give the new one the same strokes and ticks as its
      // neighbours, however the record was stored, and must leave the table incomplete again.
      const higher = after({ ...spared, ...opened(form, { ...spared, ...stored }) }, ['CZMS1', '4'])
      expect([cells(table, higher, '6.3'), cells(table, higher, '6.6'), lacksCells(table, reader(higher))]).toEqual(['/ / / / /', '√ √ √ √ √', true])
    }
  })

  it('may be more than the table has room for', () => expect(after(blank, ['CZMS1', '41']).CZMS1).toBe('41'))

  it('stay without a door, whatever is typed elsewhere', () => {
    // The remainder is 2 once in each row, so landing 2 is struck out throughout, its number
    // included.
    const noDoor = { ...blank, F2: cellsOf(table, blank.F2).map((cell, index) => (index % table.columns === 2 ? '/' : cell)).join(',') }
    const stored = { ...noDoor, ...loadedValues(form, { ...noDoor, F2: sentTable(table, reader(noDoor)) }) }
    for (const record of [noDoor, stored]) {
      // 6.3 is spared and then asked for again, and the count is emptied on its way to 4. The
      // other cells of 6.3 end up blank, while the stroke of landing 2 has to survive.
      const typed = after(record, ['P6_3_1', '1'], ['P6_3_2', '1'], ['CZMS1', ''], ['CZMS1', '4'], ['P6_3_1', '2'])
      expect([cells(table, typed, '6.3'), cells(table, typed, '6.6')]).toEqual(['  /  ', '√ √ / √ √'])
    }
  })

  it('have no ticks where a landing has no door, but what has failed there stays', () => {
    // The third row from the end, column 2: landing 2 of 6.10.
    const cross = cellsOf(table, blank.F2).length - table.columns * 3 + 2
    const numbered = (record: Values, number: string) => after(record, ['F2', withCell(table, record.F2!, 2, number)])
    const noDoor = numbered(after(blank, ['F2', withCell(table, blank.F2, cross, '×')]), '-')
    expect([cells(table, noDoor, '6.1'), cells(table, noDoor, '6.6'), cells(table, noDoor, '6.10')]).toEqual(['  /  /', '√ √ / √ /', '√ √ × √ /'])
    expect(cells(table, numbered(noDoor, '2'), '6.6')).toBe('√ √ √ √ /')
  })

  // A typed number counts on through the landings after it, passing over those marked "/" or "-".
  // There is no landing 0, so -2 is followed by -1, 1, 2. An emptied number leaves the others
  // alone.
  it.each([
    [['', '1', '/', '2'], 1, '3', ['3', '4', '/', '5']],
    [['', '/', '-', '', ''], 1, '1', ['1', '/', '-', '2', '3']],
    [['', '', '', ''], 1, '-2', ['-2', '-1', '1', '2']],
    [['1', '2', '3'], 2, '', ['1', '', '3']],
  ])('%j read, with landing %i typed as "%s", %j', (before, landing, entry, expected) => {
    // withCell merely writes the cell, so nothing is renumbered before the one entry under test.
    const record = { CZMS1: String(before.length), F2: before.reduce((stored, cell, index) => withCell(table, stored, index + 1, cell), blank.F2) }
    const typed = change(form, record, 'F2', withCell(table, record.F2, landing, entry)).F2!
    expect(cellsOf(table, typed).slice(1, before.length + 1)).toEqual(expected)
  })
})

it("tells a dumbwaiter's widest gap and judges nothing by it", () => {
  const doors = tableOf(dumbwaiter)
  // The 20 stands at landing 5 of a lift with two landings, so it must not count, and the 12 typed
  // below becomes the widest gap.
  const record = { F2: withCell(doors, withCell(doors, emptyTable(doors), doors.columns + 1, '3'), doors.columns * 2 + 5, '20'), CZMS1: '2' }
  expect(change(dumbwaiter, record, 'F2', withCell(doors, record.F2, doors.columns * 3, '12'))).toEqual({ F2: expect.any(String), P6_2_1_1: '12' })
  expect(cells(doors, record, '6.5', 4)).toBe('√ √ √ /')
})

// Zeros and blanks in a list equal no entry at all, whereas a single 1 or 2 makes a difference. A
// name in checkMan counts only when checkManImg has a value.
it.each<[stored: Values, other: Values, same: boolean]>([
  [{ CHECK_REMARK: '0,0,0' }, { CHECK_REMARK: ',,' }, true], [{ CHECK_REMARK: '0,1,0' }, { CHECK_REMARK: ',,' }, false], [{ F5: ',,,,' }, {}, true],
  [{ P3_6_3_1: ',,,' }, {}, true], [{ P3_6_3_1: '2,,,' }, {}, false],
  [{ checkMan: '1.png', checkManImg: '' }, {}, true], [{ checkMan: '1.png', checkManImg: '/files/1.png' }, {}, false],
])('reads %o as %o: %s', (stored, other, same) => {
  const [one, another] = [stored, other].map((record) => loadedValues(form, flatRecord({ ...record, safetySituations: [record] })))
  expect(isSame(form, one!, another!)).toBe(same)
})
