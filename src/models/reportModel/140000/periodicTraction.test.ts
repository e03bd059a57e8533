import { describe, expect, it } from 'vitest'
import type { Values } from '../engine/form/fields'
import { addBody, recordKeys, reportBody, updateBody, type RecordContext } from '../engine/record/requests'
import { blankValues } from '../engine/form/stored'
import { liftRecordDJZW } from './periodicDumbwaiter'
import { liftRecordDJ as form } from './periodicTraction'
import { liftRecordJJZW } from './supervisionDumbwaiter'

/** The keys of the record as the server stores them, in their order. */
const recordCodes = `
  REPORTCODE staffId unitId regionCode sinfoId LIFTID MODEURL REPORTTYPE selfType SBDM SYDWMC SBLB XCJYRQ BNUM CNUM JYJL GJX JCTJ1 JCTJ2 JCTJ3 JCTJ4
  JCTJ5 YQSB1_1 YQSB1_2 YQSB2_1 YQSB2_2 YQSB3_1 YQSB3_2 YQSB4_1 YQSB4_2 YQSB5_1 YQSB5_2 YQSB6_1 YQSB6_2 YQSB7_1 YQSB7_2 YQSB8_1 YQSB8_2 YQSB9_1 YQSB9_2
  YQSB10_1 YQSB10_2 YQSB11_1 YQSB11_2 YQSB12_1 YQSB12_2 YQSB13_1 YQSB13_2 YQSB14 YQSB14_1 YQSB14_2 YQSB15 YQSB15_1 YQSB15_2 YQSB16 YQSB16_1 YQSB16_2
  YQSB17 YQSB17_1 YQSB17_2 SBPZ XH CPBH ZZRQ ZZDWMC SYDWDZ SBSYDD SYDWDM SYDJZBH AQGLRY YHLXDH DWNBH GZRQ GZDWMC WBDWMC WBDWLXR WBLXDH YJJYDH EDZZL EDSD
  CZMS1 CZMS2 CZMS3 KZFS KMFX KMFS XGZZGG XGZZSL HCQXS AQQXS TDFS ZDJYCZZZ NLHKJNZZ ICKXT UCMPYXYDJL XSQXCQRRQ ZDSYRQ REMARK JYRY JHRY P1_4 P1_4_1
  P1_4_2 P1_4_3 P1_4_4 P1_4_5 P2_1 P2_1_1 P2_1_2 P2_1_3 P2_5 P2_5_1 P2_6 P2_6_2 P2_7 P2_7_2 P2_7_3 P2_7_4 P2_7_5 P2_8 P2_8_2 P2_8_4 P2_8_6 P2_8_7 P2_8_8
  P2_8_9 P2_9 P2_9_2 P2_9_3 P2_9_4 P2_10 P2_10_2 P2_11 P2_11_1 P3_4 P3_4_3 P3_4_4 P3_5 P3_5_3 P3_5_4 P3_7 P3_7_1_1 P3_7_1 P3_7_2 P3_10 P3_10_1 P3_11
  P3_11_1 P3_12 P3_12_1 P3_12_3 P3_14 P3_14_2 P3_15 P3_15_3 P3_15_4 P3_15_5 P4_1 P4_1_1 P4_1_2 P4_3 P4_3_3 P4_5 P4_5_1 P4_5_2 P4_6 P4_6_2 P4_8 P4_8_1
  P4_8_2 P4_9 P4_9_1 P4_10 P4_10_1 P5_1 P5_1_1 P5_1_1_1 P5_2 P5_2_1 P5_3 P5_3_1 P5_3_2 P5_3_3 P5_5 P5_5_1 P5_6 P5_6_1 P6_3 P6_3_1 P6_3_2 P6_3_1_1
  P6_3_2_1 P6_4 P6_4_1 P6_5 P6_5_1 P6_6 P6_6_1 P6_7 P6_7_1 P6_8 P6_8_1 P6_9 P6_9_1 P6_9_1_1 P6_9_2 P6_9_2_1 P6_10 P6_10_1 P6_10_2 P6_11 P6_11_1 P6_11_2
  P6_12 P6_12_1 P6_12_2 P6_12_1_1 P6_12_1_2 P8_1 P8_1_1 P8_2 P8_2_1 P8_3 P8_3_1 P8_3_2 P8_4 P8_4_2 P8_5 P8_5_1 P8_6 P8_6_1 P8_7 P8_7_1 P8_7_2 P8_7_3
  P8_9 P8_9_1 P8_10 P8_10_1 P8_11 P8_11_1 P8_12 P8_12_1 P8_13 P8_13_1 F1_1 F1_2 F1_3 F1_5 F2 F3_1 F3_2 F3_3 F3_4 F3_5 F3_6 F3_7 F3_8 F3_9 F3_10 F4
  UNQUALIFIED
`.trim().split(/\s+/)

const reportCodes = `
  REPORTCODE staffId unitId regionCode sinfoId LIFTID MODEURL REPORTTYPE selfType JYJGMC JYJGDZ JYJGYZBM JYJGLXDH XCJYRQ SBPZ SBDM XH CPBH ZZRQ ZZDWMC
  SYDWMC SYDWDM SYDJZBH SBSYDD DWNBH AQGLRY GZRQ GZDWMC WBDWMC EDZZL EDSD CZMS1 CZMS2 CZMS3 KZFS YQSB1_1 YQSB1_2 YQSB2_1 YQSB2_2 YQSB3_1 YQSB3_2 YQSB4_1
  YQSB4_2 YQSB5_1 YQSB5_2 YQSB6_1 YQSB6_2 YQSB7_1 YQSB7_2 YQSB8_1 YQSB8_2 YQSB9_1 YQSB9_2 YQSB10_1 YQSB10_2 YQSB11_1 YQSB11_2 YQSB12_1 YQSB12_2 YQSB13_1
  YQSB13_2 YQSB14 YQSB14_1 YQSB14_2 YQSB15 YQSB15_1 YQSB15_2 YQSB16 YQSB16_1 YQSB16_2 YQSB17 YQSB17_1 YQSB17_2 JYJL REMARK JYRY JHRY EDITOR CHECKER P1_4
  P1_4_1 P1_4_2 P1_4_3 P1_4_4 P1_4_5 P2_1 P2_1_1 P2_1_2 P2_1_3 P2_5 P2_5_1 P2_6 P2_6_2 P2_7 P2_7_2 P2_7_3 P2_7_4 P2_7_5 P2_8 P2_8_2 P2_8_4 P2_8_6 P2_8_7
  P2_8_8 P2_8_9 P2_9 P2_9_2 P2_9_3 P2_9_4 P2_10 P2_10_2 P2_11 P2_11_1 P3_4 P3_4_3 P3_4_4 P3_5 P3_5_3 P3_5_4 P3_7 P3_7_1 P3_7_2 P3_7_1_1 P3_10 P3_10_1
  P3_11 P3_11_1 P3_12 P3_12_1 P3_12_3 P3_14 P3_14_2 P3_15 P3_15_3 P3_15_4 P3_15_5 P4_1 P4_1_1 P4_1_2 P4_3 P4_3_3 P4_5 P4_5_1 P4_5_2 P4_6 P4_6_2 P4_8
  P4_8_1 P4_8_2 P4_9 P4_9_1 P4_10 P4_10_1 P5_1 P5_1_1 P5_1_1_1 P5_2 P5_2_1 P5_3 P5_3_1 P5_3_2 P5_3_3 P5_5 P5_5_1 P5_6 P5_6_1 P6_3 P6_3_1 P6_3_1_1 P6_3_2
  P6_3_2_1 P6_4 P6_4_1 P6_5 P6_5_1 P6_6 P6_6_1 P6_7 P6_7_1 P6_8 P6_8_1 P6_9 P6_9_1 P6_9_2 P6_10 P6_10_1 P6_10_2 P6_11 P6_11_1 P6_11_2 P6_12 P6_12_1
  P6_12_2 P6_12_1_1 P6_12_1_2 P8_1 P8_1_1 P8_2 P8_2_1 P8_3 P8_3_1 P8_3_2 P8_4 P8_4_2 P8_5 P8_5_1 P8_6 P8_6_1 P8_7 P8_7_1 P8_7_2 P8_7_3 P8_9 P8_9_1 P8_10
  P8_10_1 P8_11 P8_11_1 P8_12 P8_12_1 P8_13 P8_13_1 UNQUALIFIED
`.trim().split(/\s+/)

const context: RecordContext = {
  staffId: '7', unitId: '3', regionCode: '140100', sinfoId: '11', liftId: '5',
  reportUrl: '../reportModel/140000/YYYJF/liftRecordDJ.html', inspector: '7',
}
const reader = (values: Values) => (code: string) => values[code] ?? ''
const agency = { JYJGMC: '检验院', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' }

describe('the periodic record of a lift with a machine room', () => {
  it('has the 262 keys of the record, in order', () => {
    expect(recordKeys(form)).toEqual(recordCodes)
    expect(Object.keys(addBody(form, reader({}), context, { year: '', verifier: '' }))).toEqual(recordCodes)
  })

  it('updates with its own key, and makes a report of 223 keys in words', () => {
    const update = updateBody(form, reader({}), context, { code: 'R1', key: '9', verifier: '', verifiedOn: '', auditor: '' })
    expect(Object.keys(update).sort()).toEqual([...recordCodes.filter((code) => code !== 'MODEURL'), 'TRTID', 'JHRQ', 'CHECKER'].sort())

    const report = reportBody(form, reader({ SBPZ: '2', KZFS: '6', KMFX: '1' }), context, { year: '2026', key: '9', verifier: '8', verifiedOn: '', auditor: '9', agency })
    expect(Object.keys(report).sort()).toEqual([...reportCodes].sort())
    expect(report).toMatchObject({
      SBPZ: '曳引驱动载货电梯', KZFS: '手柄开关操纵', REPORTTYPE: '2', REPORTCODE: '2026',
      MODEURL: '../reportModel/140000/YYYJF/liftReportDJ.html', JYRY: '7', EDITOR: '7', JHRY: '8', CHECKER: '9',
    })
  })

  it('starts with its presets', () => {
    const blank = blankValues(form)
    expect([blank.JCTJ5, blank.YQSB8_1, blank.YQSB9_1, blank.F3_10, blank.F2]).toEqual(['1', '1', '3', '/', ','.repeat(119)])
  })

  it('sends a free instrument only with its name, unless the lift is a dumbwaiter', () => {
    const row = { YQSB15_1: '1', YQSB15_2: '借用' }
    expect(addBody(form, reader(row), context, { year: '', verifier: '' })).toMatchObject({ YQSB15_1: '', YQSB15_2: '' })
    expect(addBody(form, reader({ ...row, YQSB15: '测速仪' }), context, { year: '', verifier: '' })).toMatchObject(row)
    for (const dumbwaiter of [liftRecordDJZW, liftRecordJJZW]) expect(addBody(dumbwaiter, reader(row), context, { year: '', verifier: '' })).toMatchObject(row)
  })
})
