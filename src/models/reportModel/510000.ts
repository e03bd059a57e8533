import { getNowFormatDate } from '@/common/dates'
import { vary, type RecordForm } from './engine/form/form'
import { alike } from './engine/form/prefill'
import { codesIn } from './engine/form/sections'
import type { Region } from './pages'

const region = (form: RecordForm) =>
  vary(form, {
    drop: ['P6_9_1_1', 'P6_9_2_1'],
    prefill: { sources: { selfCheck: alike(codesIn(form, 'currents'), { orElse: '/' }) } },
  })

/** Every result may also be "△" or "○"; where "Δ" stands under 4, it stays. */
const withMoreMarks = (form: RecordForm) => {
  const marks = form.fields.filter((field) => field.kind === 'mark')
  const change = marks.map(({ code, offers }) => [code, offers.includes('4') ? { offers: `${offers}5` } : { offers: `${offers}45`, signs: { 4: '△' } }])
  return vary(form, { change: Object.fromEntries(change) })
}

/** A new installation is inspected on the day its record is begun, and resembles its neighbours. */
const supervision = (form: RecordForm) =>
  vary(form, { prefill: { sources: { selfCheck: { JYRQ: { always: getNowFormatDate } } } }, saving: { copies: true } })

const forms = { DJ: region, DJWu: region, JJ: supervision, JJWu: supervision } satisfies Region

export default forms

export const city510400 = { ...forms, DJWu: (form) => withMoreMarks(region(form)) } satisfies Region
