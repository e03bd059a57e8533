import { getNowFormatDate } from '@/common/dates'
import { vary, type RecordForm } from './engine/form/form'
import { alike } from './engine/form/prefill'
import { codesIn, sectionOf } from './engine/form/sections'
import type { Region } from './pages'

const region = (form: RecordForm) =>
  vary(form, {
    drop: ['P6_9_1_1', 'P6_9_2_1'],
    sections: [{ ...sectionOf(form, 'basis')!, recorded: undefined }],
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
  vary(form, { prefill: { sources: { selfCheck: { JYRQ: { always: getNowFormatDate } } } }, saving: { copies: 'code' } })

const others = { DJ: region, DJWu: region, JJ: supervision, JJWu: supervision, JJZd: supervision, JJZW: supervision } satisfies Region

/** The register counts a dumbwaiter's control as the form does. */
const ownControl = { KZFS: {} }

const forms = { ...others, DJZW: (form) => vary(form, { prefill: { sources: { register: ownControl, storedRegister: ownControl } } }) } satisfies Region

export default forms

export const city510400 = { ...others, DJWu: (form) => withMoreMarks(region(form)) } satisfies Region
