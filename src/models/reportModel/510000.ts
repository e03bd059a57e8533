import { liftRecordDJWu } from './140000/periodicMachineRoomless'
import { liftRecordDJ } from './140000/periodicTraction'
import { vary, type RecordForm } from './engine/form/form'
import type { RegionForms } from './pages'

const region = (form: RecordForm) =>
  vary(form, {
    drop: ['P6_9_1_1', 'P6_9_2_1'],
    prefill: { selfCheck: { fixed: {}, slashed: form.currents.map((field) => field.code) } },
  })

/** Every result may also be "△" or "○"; where "Δ" stands under 4, it stays. */
const withMoreMarks = (form: RecordForm) => {
  const marks = form.fields.filter((field) => field.kind === 'mark')
  const change = marks.map(({ code, offers }) => [code, offers.includes('4') ? { offers: `${offers}5` } : { offers: `${offers}45`, signs: { 4: '△' } }])
  return vary(form, { change: Object.fromEntries(change) })
}

const forms = { YYYJF: region(liftRecordDJ), YYWJF: region(liftRecordDJWu) } satisfies RegionForms

export default forms

export const city510400 = { ...forms, YYWJF: withMoreMarks(forms.YYWJF) } satisfies RegionForms
