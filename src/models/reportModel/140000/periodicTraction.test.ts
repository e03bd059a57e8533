/*
 * Checks the periodic traction form through the engine's public steps: the values it starts with,
 * the body sent when a record is added and the body of its report. The dumbwaiter forms serve as
 * the contrast in the case about instruments.
 */
import { describe, expect, it } from 'vitest'
import type { Values } from '../engine/form/fields'
import { addBody, reportBody, type RecordContext } from '../engine/record/requests'
import { blankValues } from '../engine/form/stored'
import { liftRecordDJZW } from './periodicDumbwaiter'
import { liftRecordDJ as form } from './periodicTraction'
import { liftRecordJJZW } from './supervisionDumbwaiter'

/**
 * The address names liftRecordDJ.html; the report is expected to name liftReportDJ.html in the
 * same folder.
 */
const context: RecordContext = {
  staffId: '7', unitId: '3', regionCode: '140100', sinfoId: '11', liftId: '5',
  reportUrl: '../reportModel/140000/YYYJF/liftRecordDJ.html', inspector: '7',
}
/**
 * Reads a code that has no value as an empty string, so a case needs to list only the fields it is
 * about.
 */
const reader = (values: Values) => (code: string) => values[code] ?? ''
const agency = { JYJGMC: '检验院', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' }

describe('the periodic record of a lift with a machine room', () => {
  // SBPZ and KZFS are given as codes and expected as words, since their options report their text.
  // The people are told apart by number: inspector 7 and verifier 8.
  it('makes a report in words', () => {
    const report = reportBody(form, reader({ SBPZ: '2', KZFS: '6', KMFX: '1' }), context, { year: '2026', key: '9', verifier: '8', verifiedOn: '', auditor: '9', agency })
    expect(report).toMatchObject({
      SBPZ: '曳引驱动载货电梯', KZFS: '手柄开关操纵', REPORTTYPE: '2', REPORTCODE: '2026',
      MODEURL: '../reportModel/140000/YYYJF/liftReportDJ.html', JYRY: '7', EDITOR: '7', JHRY: '8', CHECKER: '9',
    })
  })

  // F2 holds a table as one string, so 119 commas stand for 120 empty cells.
  it('starts with its presets', () => {
    const blank = blankValues(form)
    expect([blank.JCTJ5, blank.YQSB8_1, blank.YQSB9_1, blank.F3_10, blank.F2]).toEqual(['1', '1', '3', '/', ','.repeat(119)])
  })

  // Without YQSB15, the name, both other fields go out empty even though they were filled in. The
  // dumbwaiters send the same row untouched.
  it('sends a free instrument only with its name, unless the lift is a dumbwaiter', () => {
    const row = { YQSB15_1: '1', YQSB15_2: '借用' }
    expect(addBody(form, reader(row), context, { year: '', verifier: '' })).toMatchObject({ YQSB15_1: '', YQSB15_2: '' })
    expect(addBody(form, reader({ ...row, YQSB15: '测速仪' }), context, { year: '', verifier: '' })).toMatchObject(row)
    for (const dumbwaiter of [liftRecordDJZW, liftRecordJJZW]) expect(addBody(dumbwaiter, reader(row), context, { year: '', verifier: '' })).toMatchObject(row)
  })
})
