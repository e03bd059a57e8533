import { address } from '../140000/blocks'
import { liftRecordDJ } from '../140000/periodicTraction'
import { periodicConclusion, type Conclusion } from '../engine/form/conclusions'
import { day, options, text, tick, type Values } from '../engine/form/fields'
import { recordForm, vary, type RecordForm } from '../engine/form/form'
import { nameOf } from '../engine/form/repeatedItems'
import type { Reaction } from '../engine/form/reactions'
import type { SavingChanges } from '../engine/form/saving'
import { section } from '../engine/form/sections'

/** Whose lift it is, and which. */
export const identityFields = [text('SYDWMC', '使用单位名称'), text('DWNBH', '单位内编号')]

export const liftFields = [
  text('SBDM', '设备代码'),
  text('SBPZ', '设备品种'),
  text('SYDJZBH', '使用登记证编号'),
  address('SBSYDD', '设备使用地点'),
  text('YQSB', '主要检验仪器设备', { length: 500, lines: true }),
]

export const endingFields = [options('JYJL', '复检结论', [[1, '复检合格'], [2, '复检不合格']]), day('XCJYRQ', '下次检验日期', { yearAhead: true })]

export const siteConditions = tick('XCJYTJ', '现场检验条件符合要求')

/** What had failed doesn't pass before all of it has been judged again. */
const repeated: Conclusion = (form, read) => {
  const items = form.items.filter((item) => nameOf(item, read))
  const { JYJL = '' } = periodicConclusion({ items }, read)
  return { JYJL: JYJL === '1' && !(items.length && items.every(({ code }) => read(code))) ? '' : JYJL }
}

/** The report of a lift that had failed may name no next inspection. One that passes has one, and is asked for it. */
const nextInspection: Reaction = {
  of: ['JYJL', 'XCJYRQ'],
  sets: (read): Values => (read('JYJL') === '1' && read('XCJYRQ') === '/' ? { XCJYRQ: '' } : {}),
}

const dateMissing = '请选择下次检验日期！'
const asked = ['请选择复检结论！', dateMissing]

/** The record of a re-inspection: a periodic one of any kind of lift, with little else than the items that had failed. */
const liftRecordFJ = recordForm({
  ...liftRecordDJ,
  title: '电梯复检原始记录',
  subtitle: '',
  reportType: 7,
  conclusion: repeated,
  rules: [nextInspection],
  sections: [
    section('entries', '', { fields: [...identityFields, ...liftFields, ...endingFields, siteConditions] }),
    section('items', '', { items: [] }),
  ],
  saving: { numbered: [], auditAsks: 'everything', wide: { new: asked, changed: [dateMissing] }, omits: { add: [], update: [], report: [] } },
})

const regions: Record<string, SavingChanges> = {
  320000: { savesAlone: ['new', 'inspector'] },
  // Every save of the inspector names the verifier.
  360000: { savesAlone: [], staysAfterSubmission: true, ownTypes: true, wide: { new: [...asked, '请选择校核人！'], changed: [] } },
}

/** `repeats` is the form of the inspection that the lift has failed. */
export const reinspectionForm = (region: string, repeats?: RecordForm) => vary(liftRecordFJ, { saving: regions[region], repeats })
