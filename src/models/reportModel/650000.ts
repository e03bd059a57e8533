import { inAYear } from '@/common/dates'
import { allInUse } from './140000/blocks'
import { vary, type RecordForm } from './engine/form/form'
import { alike } from './engine/form/prefill'
import { codesIn, sectionOf } from './engine/form/sections'
import type { Region } from './pages'

const region = (form: RecordForm) =>
  vary(form, {
    drop: ['P3_7_2', 'P6_9_1_1', 'P6_9_2_1'],
    change: { XCJYRQ: { preset: inAYear }, P3_7_1: { hidden: false } },
    saving: { stampsOnlyWhenEmpty: true, omits: { add: ['UNQUALIFIED'], update: [...form.saving.omits.update, 'UNQUALIFIED'] } },
    prefill: { sources: { selfCheck: alike(codesIn(form, 'currents'), {}) } },
    views: { record: { verifiedOn: '校核日期:' } },
  })

const supervision = (form: RecordForm) =>
  vary(form, {
    change: { XCJYRQ: { preset: inAYear } },
    saving: { stampsOnlyWhenEmpty: true },
    prefill: { asks: ['register'] },
    views: { record: { verifiedOn: '校核日期:' } },
  })

/** The distances between the sills are noted, not judged. */
function supervisedTraction(form: RecordForm) {
  const { P6_1_1, ...judges } = sectionOf(form, 'landings')!.fields[0].judges
  return vary(supervision(form), { change: { F2: { judges } } })
}

const dumbwaiter = (form: RecordForm) =>
  vary(form, { change: { XCJYRQ: { preset: inAYear } }, saving: { stampsOnlyWhenEmpty: true }, views: { record: { verifiedOn: '校核日期:' } } })

const escalator = (form: RecordForm) =>
  vary(form, {
    change: { ...allInUse, XCJYRQ: { preset: inAYear } },
    saving: { stampsOnlyWhenEmpty: true },
    views: { record: { verifiedOn: '校核时间:' } },
  })

export default {
  DJ: region,
  DJWu: region,
  DJZd: escalator,
  DJZW: dumbwaiter,
  JJ: supervisedTraction,
  JJWu: supervisedTraction,
  JJZd: (form) => vary(supervision(form), { change: allInUse, views: { record: { verifiedOn: '校核时间:' } } }),
  JJZW: supervision,
} satisfies Region
