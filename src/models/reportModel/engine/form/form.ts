import type { Regulation } from '../../clauses/clauses'
import type { conclusionRules } from './conclusions'
import { varyPrefill, type Prefill, type PrefillChanges } from './prefill'
import type { Field, Grade, LandingField, MarkField, OptionsField, TextField, TickField, Values } from './fields'
import { namedFields, varyViews, type ViewChanges, type Views } from './views'

export interface Item {
  /** As the regulation counts it, such as "2.8". */
  number: string
  code: string
  grade: Grade
  /** The item's own result, then its sub-items and measured values in the order of the record. */
  fields: (MarkField | TextField)[]
}

export interface Instrument {
  /** The printed name; the rows without one have a field for it. */
  name: string
  fields: (TextField | MarkField)[]
}

type Omits = Record<'add' | 'update' | 'report', string[]>

interface FormParts {
  title: string
  subtitle: string
  /** The equipment category that the form prints. */
  category: string
  basis: string
  reportType: number
  selfType: number
  regulation: Regulation
  conclusion: keyof typeof conclusionRules
  header: Field[]
  toolbox: TextField
  conditions: TickField[]
  instruments: Instrument[]
  equipment: Field[]
  items: Item[]
  /** Appendix 1: the landings chosen for the spot check. */
  sampling: TextField[]
  landings: LandingField
  /** Appendix 3: the motor currents, up and down in turn for each load. */
  currents: TextField[]
  notes: TextField
  prefill: Prefill
  /** The file name of the page that shows the report made from this record. */
  reportPage: string
  /** What the buttons call the record that the device keeps. */
  draftName: '记录' | '报告'
  /** Keys that the requests of this form do not carry. Where none is for a code, no year is asked for one. */
  omits: Omits
  /** A verification date that the record already has stays when the verifier submits it. */
  stampsOnlyWhenEmpty?: boolean
  /** The inspector's submission of an existing record reads as a save, and leaves the page open. */
  staysAfterSubmission?: boolean
  /** What its read-only pages print otherwise. */
  views: Views
}

export interface RecordForm extends FormParts {
  /** Every field in the order of the record. */
  fields: Field[]
  byCode: Map<string, Field>
  /** The sub-items that each item's result is rolled up from. */
  groups: Map<string, string[]>
}

export function recordForm(parts: FormParts): RecordForm {
  const fields: Field[] = [
    ...parts.header,
    parts.toolbox,
    ...parts.conditions,
    ...parts.instruments.flatMap((instrument) => instrument.fields),
    ...parts.equipment,
    ...parts.items.flatMap((item) => item.fields),
    ...parts.sampling,
    parts.landings,
    ...parts.currents,
    parts.notes,
  ]
  const byCode = new Map(fields.map((field) => [field.code, field]))
  if (byCode.size < fields.length) throw new Error(`${parts.title}: a field stands twice`)
  const groups = new Map<string, string[]>()
  for (const field of fields) {
    if (field.kind !== 'mark') continue
    for (const group of field.groups ?? []) groups.set(group, [...(groups.get(group) ?? []), field.code])
  }
  return { ...parts, fields, byCode, groups }
}

/** The items under the chapters of their regulation; a chapter without any is left out. `titles` are other names, by number. */
export const chaptersOf = ({ regulation, items }: RecordForm, titles: Values = {}) =>
  Object.entries(regulation.chapters)
    .map(([number, title]) => ({ number, title: titles[number] ?? title, items: items.filter((item) => item.number.startsWith(`${number}.`)) }))
    .filter((chapter) => chapter.items.length)

type Part = number | ((item: { code: string; offers: string }) => MarkField | TextField)

/** An item of the regulation with its sub-items by number; a general item's sub-items also offer "Δ". */
export function item(number: string, grade: Grade, parts: Part[]): Item {
  const code = `P${number.replace('.', '_')}`
  const offers = grade === 'C' ? '1234' : '123'
  const own: MarkField = { kind: 'mark', code, label: number, offers: '123', grade }
  const sub = (n: number): MarkField => ({ kind: 'mark', code: `${code}_${n}`, label: `${number}(${n})`, offers, groups: [code] })
  return { number, code, grade, fields: [own, ...parts.map((part) => (typeof part === 'number' ? sub(part) : part({ code, offers })))] }
}

/** A sub-item without a control: its measured value judges it. */
export const judgedOnly =
  (n: number): Part =>
  ({ code, offers }) => ({ kind: 'mark', code: `${code}_${n}`, label: '', offers, groups: [code], hidden: true })

/** A measured value of an item, beside the result of the sub-item that it belongs to. */
export const measured =
  (ending: string, sub: number, label: string, unit: string, extra: Partial<TextField> = {}): Part =>
  ({ code }) => ({ kind: 'text', code: `${code}_${ending}`, label, unit, length: 20, required: true, number: true, beside: `${code}_${sub}`, ...extra })

type Change<F extends Field> = Partial<Omit<F, 'kind'>>

interface Variation extends Partial<Omit<FormParts, 'views' | 'prefill' | 'omits' | 'items'>> {
  /** What the read-only pages print otherwise than those of the base. */
  views?: ViewChanges
  /** What its sources give otherwise. */
  prefill?: PrefillChanges
  /** Keys that its requests lack besides those that the base's lack. */
  omits?: Partial<Omits>
  /** Items that the base lacks or has otherwise. */
  items?: Item[]
  /** Fields that this form lacks, with all that stands in their entries. */
  drop?: string[]
  /** What is different about a field. */
  change?: Record<string, Change<OptionsField> | Change<TextField> | Change<MarkField> | Change<LandingField>>
}

/** The items with others put in their place, in the order of the regulation. */
function varyItems(items: Item[], others: Item[]): Item[] {
  const kept = items.filter((entry) => !others.some((other) => other.number === entry.number))
  return [...kept, ...others].sort((a, b) => a.number.localeCompare(b.number, 'en', { numeric: true }))
}

/** Another form, told by what differs from this one. A name that the form does not know fails at once. */
export function vary(base: RecordForm, { drop = [], change = {}, views = {}, prefill = {}, omits = {}, items = [], ...parts }: Variation): RecordForm {
  const form: FormParts = {
    ...base,
    ...parts,
    items: varyItems(base.items, items),
    prefill: varyPrefill(base.prefill, prefill),
    omits: {
      add: [...base.omits.add, ...(omits.add ?? [])],
      update: [...base.omits.update, ...(omits.update ?? [])],
      report: [...base.omits.report, ...(omits.report ?? [])],
    },
    views: varyViews(base.views, views),
  }
  const known = new Set(recordForm(form).fields.map((field) => field.code))
  const unknown = [...drop, ...Object.keys(change), ...namedFields(views)].filter((code) => !known.has(code))
  if (unknown.length) throw new Error(`${form.title}: no field ${unknown.join(', ')}`)

  const one = <F extends Field>(field: F): F => ({ ...field, ...change[field.code] }) as F
  const each = <F extends Field>(fields: F[]): F[] => fields.filter((field) => !drop.includes(field.code)).map(one)
  return recordForm({
    ...form,
    header: each(form.header),
    toolbox: one(form.toolbox),
    conditions: each(form.conditions),
    instruments: form.instruments.map((instrument) => ({ ...instrument, fields: each(instrument.fields) })),
    equipment: each(form.equipment),
    items: form.items.map((entry) => ({ ...entry, fields: each(entry.fields) })).filter((entry) => entry.fields.length),
    sampling: each(form.sampling),
    landings: one(form.landings),
    currents: each(form.currents),
    notes: one(form.notes),
  })
}
