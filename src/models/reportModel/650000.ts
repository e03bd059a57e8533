import { getNowFormatDate } from '@/common/dates'
import { liftRecordDJWu } from './140000/periodicMachineRoomless'
import { liftRecordDJ } from './140000/periodicTraction'
import { vary, type RecordForm } from './engine/form/form'
import type { RegionForms } from './pages'

/** This month of next year, such as 2027-12. */
function inAYear() {
  const today = getNowFormatDate()
  return `${Number(today.slice(0, 4)) + 1}${today.slice(4, 7)}`
}

const region = (form: RecordForm) =>
  vary(form, {
    stampsOnlyWhenEmpty: true,
    drop: ['P3_7_2', 'P6_9_1_1', 'P6_9_2_1'],
    change: { XCJYRQ: { preset: inAYear }, P3_7_1: { hidden: false } },
    omits: { add: ['UNQUALIFIED'], update: ['UNQUALIFIED'] },
    prefill: { selfCheck: { fixed: {} } },
    views: { record: { verifiedOn: '校核日期:' } },
  })

export default { YYYJF: region(liftRecordDJ), YYWJF: region(liftRecordDJWu) } satisfies RegionForms
