/*
 * Turns the shared record form of region 140000 into the one for a dumbwaiter. The base's landing
 * rows supply both the door table and the labels of the gaps measured in it; the periodic form is
 * built from these, then completed as a whole record and adjusted code by code.
 */
import { getNowFormatDate } from '@/common/dates'
import { reported } from '../140000/blocks'
import type { LandingRow } from '../engine/form/fields'
import { vary, type RecordForm } from '../engine/form/form'
import { inTwoColumns } from '../engine/form/pairs'
import { alike } from '../engine/form/prefill'
import { sectionOf } from '../engine/form/sections'
import { doorTable, measuredIn } from './landings'
import { periodicRecord, unlessZero } from './periodicRecord'
import { wholeRecord } from './record'

const category = '其他类型电梯'

/** The region's periodic record of a dumbwaiter. */
export function periodicDumbwaiter(base: RecordForm): RecordForm {
  const { rows } = sectionOf(base, 'landings')!.fields[0]
  // Only label and keypad are carried over, so anything else a base row holds, such as `about`,
  // has to be read from `rows` itself, as the gaps below are.
  const doors = rows.map(({ label, keypad }): LandingRow => ({ label, keypad, ...(keypad === 'ticks' && { starts: ['√', '√'] }) }))
  // Between a cellar and a kitchen, landings are called "B1" and "G".
  const landings = doorTable(doors, { numbers: 'text', staysOpen: true })
  const gaps = rows.filter((row) => row.about === 'P6_2_1').map((row) => row.label)
  const form = periodicRecord(vary(base, { category, sections: [reported(sectionOf(base, 'facts')!)] }), {
    draftName: '记录',
    items: base.items.map(inTwoColumns),
    appendices: [landings],
    rules: [measuredIn(landings, (taken) => ({ P6_2_1_1: taken(gaps, Math.max) }))],
    register: alike(['EDZZL', 'EDSD', 'CZMS1', 'CZMS2', 'CZMS3', 'KZFS'], unlessZero),
  })
  // These changes come last because wholeRecord replaces the saving settings that periodicRecord
  // made. P6_2_1_1 is read-only and not required since the rule above fills it from the table.
  return vary(wholeRecord(form), {
    prefill: { unknown: '获取自检报告信息失败' },
    // The next inspection follows from this one.
    drop: ['XCJYRQ'],
    change: {
      SBLB: { preset: category },
      JYRQ: { preset: getNowFormatDate },
      P6_2_1_1: { readonly: true, required: false },
      // As the register counts them.
      KZFS: { options: [{ code: '5', text: '按钮控制' }, { code: '1', text: '集选' }] },
    },
  })
}
