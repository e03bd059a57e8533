/*
 * Exercises the supervision traction form from end to end: how a judgement climbs to the
 * conclusion, how the landing table is judged and sent, and how prefilled, stored and reported
 * values come out. Most cases start from a record in which every mark is '1', so that any other
 * outcome is due to the one change made.
 */
import { describe, expect, it } from 'vitest'
import { failedItems } from '../engine/form/failedItems'
import type { Values } from '../engine/form/fields'
import { withCell } from '../engine/form/landings'
import { prefillValues } from '../engine/form/prefill'
import { change } from '../engine/form/reactions'
import { sectionOf } from '../engine/form/sections'
import { sentValues } from '../engine/form/sent'
import { blankValues, loadedValues } from '../engine/form/stored'
import { linesOf } from '../engine/paper/cells'
import { reportBody } from '../engine/record/requests'
import { liftRecordJJWu } from './supervisionMachineRoomless'
import { liftRecordJJ as form } from './supervisionTraction'

const reader = (values: Values) => (code: string) => values[code] ?? ''
/**
 * Covers results, items and the conclusion alike, as far as they are fields of the kind 'mark'.
 */
const passed = Object.fromEntries(form.fields.filter((field) => field.kind === 'mark').map((field) => [field.code, '1']))

// Only marks with another mark above them are counted, and they come to one more than the figure
// in the row: 179 and 189.
it.each([[form, 73, 178], [liftRecordJJWu, 76, 188]])('has the items of the regulation, with and without a machine room', ({ items }, count, results) => {
  const below = items.flatMap((item) => item.fields.filter((field) => field.kind === 'mark' && field.above))
  expect([items.length, below.length]).toEqual([count, results + 1])
})

describe('a missing certificate', () => {
  // change() returns just the values that differ, so they are laid over the full record.
  const record = { ...passed, ...change(form, passed, 'P1_1_4_1_12', '2') }

  // The failure climbs three levels. Setting the certificate to '3' afterwards lifts all three
  // back to '1', so '3' doesn't count as a failure.
  it('fails its sub-item, its item and the lift', () => {
    expect(record).toMatchObject({ P1_1_4: '2', P1_1: '2', JYJL: '2' })
    expect(failedItems(form, reader(record))).toBe('1.1.4.1（12）:B')
    expect(change(form, record, 'P1_1_4_1_12', '3')).toMatchObject({ P1_1_4: '1', P1_1: '1', JYJL: '1' })
  })

  // The record prints 19 lines for item 1.1; the short form folds the certificates into clause 4.
  it('has a line of the record, and shares one of the report', () => {
    const lines = (short: boolean) => linesOf(form.items[0]!, [], short).map((line) => line.clause)
    expect(lines(false)).toHaveLength(19)
    expect(lines(true)).toEqual(['1', '2', '3', '4', '5', '6'])
  })
})

// The first row of cells lies above the judged rows, hence the + 1 before multiplying by the
// columns. The limit itself passes: 35 is good, 36 is not, and '/' counts as passed.
it.each([['36', '2'], ['35', '1'], ['/', '1']])('judges a distance of %s between the sills as %s', (entry, judged) => {
  const [table] = sectionOf(form, 'landings')!.fields
  const cell = (table.rows.findIndex((row) => row.about === 'P6_1_1') + 1) * table.columns
  expect({ ...passed, ...change(form, passed, 'F2', withCell(table, '', cell, entry)) }).toMatchObject({ P6_1_1: judged, P6_1: judged })
})

// An untouched table and a stored one of 129 commas are both sent as ''. With one cell filled, all
// 130 cells go out, so positions are kept.
it('sends a table of landings only where something stands in it', () => {
  const [table] = sectionOf(form, 'landings')!.fields
  const sent = (record: Values) => sentValues(form, reader(record)).F2
  expect([sent(blankValues(form)), sent(loadedValues(form, { F2: ','.repeat(129) })), sent({ F2: withCell(table, '', 1, '2') })]).toEqual(['', '', `,2${','.repeat(128)}`])
})

// P4_4_1 turns from '1' into '4', while P4_5_1 stays '1'. The firm's conclusion is dropped, and
// its empty F2 doesn't wipe out the blank table.
it('confirms from the papers what the installer has measured, and leaves the conclusion to the results', () => {
  const report = { P4_4: '1', P4_4_1: '1', P4_5_1: '1', JYJL: '2', JCTJ1: '0', F2: '', YQSB9_1: '1', KZFS: '6' }
  const values = { ...blankValues(form), ...prefillValues(form, form.prefill.sources.selfCheck!, report) }
  expect(values).toMatchObject({ P4_4: '1', P4_4_1: '4', P4_5_1: '1', JYJL: '', JCTJ1: '1', F2: ','.repeat(129), YQSB9_1: '1', KZFS: '' })
})

// Loading must not recompute an item from results that were never stored; only a new judgement
// beneath it does.
it('keeps an item that was confirmed as a whole until its results are judged anew', () => {
  const stored = loadedValues(form, { P2_1: '4', P2_7: '4' })
  expect([stored.P2_1, stored.P2_7]).toEqual(['4', '4'])
  expect(change(form, { ...passed, ...stored }, 'P2_1_1', '2').P2_1).toBe('2')
})

// staffId and inspector differ here, which shows that JYRY and EDITOR follow the inspector. KMFX
// stays a code, while SBPZ, SGLB and KZFS turn into words.
it('reports the whole record, with the words of its own codes', () => {
  const context = { staffId: '8', unitId: '3', regionCode: '140100', sinfoId: '11', liftId: '5', reportUrl: '../reportModel/140000/YYYJF/liftRecordJJ.html', inspector: '7' }
  const agency = { JYJGMC: '检验院', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' }
  const record = { SBPZ: '2', SGLB: '4', KZFS: '7', KMFX: '4', JCTJ1: '1', F4: '已整改' }
  expect(reportBody(form, reader(record), context, { year: '', key: '9', verifier: '8', verifiedOn: '2026-01-02', auditor: '9', agency })).toMatchObject({
    SBPZ: '曳引驱动载货电梯', SGLB: '移装', KZFS: '手柄开关操纵', KMFX: '4', JCTJ1: '1', F4: '已整改', REPORTCODE: '', REPORTTYPE: '4', TRTID: '9', JHRQ: '2026-01-02',
    staffId: '8', JYRY: '7', EDITOR: '7', CHECKER: '9', MODEURL: '../reportModel/140000/YYYJF/liftReportJJ.html',
  })
})
