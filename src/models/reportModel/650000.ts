/*
 * Adapts the shared record forms to one region, as a table from form name to a function that takes
 * a form and returns a varied one. The variations are layered: regional comes first, and the later
 * ones add to it or override it.
 */
import { inAYear } from '@/common/dates'
import { allInUse } from './140000/blocks'
import { vary, type RecordForm } from './engine/form/form'
import { alike } from './engine/form/prefill'
import { codesIn, sectionOf } from './engine/form/sections'
import type { Region } from './pages'

const regional = (form: RecordForm) =>
  vary(form, { change: { XCJYRQ: { preset: inAYear } }, saving: { stampsOnlyWhenEmpty: true }, views: { record: { verifiedOn: '校核日期:' } } })

/**
 * The codes and the update list are read from the form as it was passed in. UNQUALIFIED is
 * appended to that list, so what it already omitted stays omitted.
 */
const periodicTraction = (form: RecordForm) =>
  vary(regional(form), {
    drop: ['P3_7_2', 'P6_9_1_1', 'P6_9_2_1'],
    change: { P3_7_1: { hidden: false } },
    saving: { omits: { add: ['UNQUALIFIED'], update: [...form.saving.omits.update, 'UNQUALIFIED'] } },
    prefill: { sources: { selfCheck: alike(codesIn(form, 'currents'), {}) } },
  })

const escalator = (form: RecordForm) => vary(form, { change: allInUse, views: { record: { verifiedOn: '校核时间:' } } })

const supervision = (form: RecordForm) => vary(regional(form), { prefill: { asks: ['register'] } })

export default {
  DJ: (form) => vary(periodicTraction(form), { sections: [{ ...sectionOf(form, 'basis')!, recorded: undefined }] }),
  DJWu: periodicTraction,
  // The escalator's label for the verification date has to come last, because regional sets
  // another one.
  DJZd: (form) => escalator(regional(form)),
  DJZW: (form) => vary(regional(form), { views: { record: { undated: true } } }),
  JJ: supervision,
  JJWu: supervision,
  // Each verification has its own date.
  JJZd: (form) => vary(escalator(supervision(form)), { saving: { stampsOnlyWhenEmpty: false } }),
  JJZW: supervision,
} satisfies Region
