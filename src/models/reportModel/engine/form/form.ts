import type { Conclusion } from './conclusions'
import type { Field, LandingField, MarkField, OptionsField, TextField, Values } from './fields'
import { varyPrefill, type Prefill, type PrefillChanges } from './prefill'
import { reactionsOf, type Reaction } from './reactions'
import type { Regulation } from './regulation'
import { varySaving, type Saving, type SavingChanges } from './saving'
import { fieldsIn, withFields, type Item, type Section } from './sections'
import { namedFields, varyViews, type ViewChanges, type Views } from './views'

/** What people fill in, and what follows from it. */
interface EntryParts {
  sections: Section[]
  conclusion: Conclusion
  /** What follows from entries beside what the fields themselves say. */
  rules?: Reaction[]
}

export interface EntryForm extends EntryParts {
  /** Every field in the order of the record. */
  fields: Field[]
  byCode: Map<string, Field>
  items: Item[]
  reactions: Reaction[]
}

interface FormParts extends EntryParts {
  title: string
  subtitle: string
  /** The equipment category that the form prints. */
  category: string
  reportType: number
  selfType: number
  regulation: Regulation
  prefill: Prefill
  saving: Saving
  /** What its read-only pages print otherwise. */
  views: Views
  /** The form whose failed items this one judges again. */
  repeats?: RecordForm
}

export interface RecordForm extends FormParts, EntryForm {}

export function assembled<Parts extends EntryParts>(parts: Parts): Parts & EntryForm {
  const fields = parts.sections.flatMap(fieldsIn)
  const byCode = new Map(fields.map((field) => [field.code, field]))
  const form = { ...parts, fields, byCode, items: parts.sections.flatMap((section) => (section.kind === 'items' ? section.items : [])) }
  return { ...form, reactions: reactionsOf(form) }
}

/** A name that nothing stands behind is a mistake in the form. */
function refuse(title: string, unknown: string[]) {
  if (unknown.length) throw new Error(`${title}: there is no ${unknown.join(', ')}`)
}

export function recordForm(parts: FormParts): RecordForm {
  const form = assembled(parts)
  const { title, fields, byCode, items, regulation } = form
  if (byCode.size < fields.length) throw new Error(`${title}: a field stands twice`)
  const results = fields.flatMap((field) => (field.kind === 'mark' && field.above) || (field.kind === 'text' && field.beside) || [])
  const strayItems = items.filter(({ number }) => !(number.split('.')[0]! in regulation.chapters))
  refuse(title, [...results.filter((code) => !byCode.has(code)), ...strayItems.map(({ number }) => `chapter for ${number}`)])
  return form
}

/** The items under the chapters of their regulation; a chapter without any is left out. `titles` are other names, by number. */
export const chaptersOf = ({ regulation, items }: RecordForm, titles: Values = {}) =>
  Object.entries(regulation.chapters)
    .map(([number, title]) => ({ number, title: titles[number] ?? title, items: items.filter((item) => item.number.startsWith(`${number}.`)) }))
    .filter((chapter) => chapter.items.length)

type Change<F extends Field> = Partial<Omit<F, 'kind'>>

interface Variation extends Partial<Omit<FormParts, 'views' | 'prefill' | 'saving' | 'sections'>> {
  /** What the read-only pages print otherwise than those of the base. */
  views?: ViewChanges
  /** What its sources give otherwise. */
  prefill?: PrefillChanges
  /** What its requests do otherwise. */
  saving?: SavingChanges
  /** Sections that the base has otherwise, each in the place of the one that has its name. */
  sections?: Section[]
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

/** The form with the items that a record names, whatever these are. */
export const withItems = (form: RecordForm, items: Item[]) =>
  assembled({ ...form, sections: form.sections.map((section) => (section.kind === 'items' ? { ...section, items } : section)) })

/** Another form, told by what differs from this one. A name that the form does not know fails at once. */
export function vary(
  base: RecordForm,
  { drop = [], change = {}, views = {}, prefill = {}, saving = {}, items = [], sections = [], ...parts }: Variation,
): RecordForm {
  const names = base.sections.map((section) => section.name)
  const strange = sections.map((section) => section.name).filter((name) => !names.includes(name))
  const varied = base.sections
    .map((section) => sections.find((other) => other.name === section.name) ?? section)
    .map((section) => (section.kind === 'items' && items.length ? { ...section, items: varyItems(section.items, items) } : section))
  const known = new Set(varied.flatMap(fieldsIn).map((field) => field.code))
  refuse(parts.title ?? base.title, [...strange, ...[...drop, ...Object.keys(change), ...namedFields(views)].filter((code) => !known.has(code))])

  const each = <F extends Field>(fields: F[]): F[] =>
    fields.filter((field) => !drop.includes(field.code)).map((field) => ({ ...field, ...change[field.code] }))
  return recordForm({
    ...base,
    ...parts,
    sections: varied.map((section) => withFields(section, each)),
    prefill: varyPrefill(base.prefill, prefill),
    saving: varySaving(base.saving, saving),
    views: varyViews(base.views, views),
  })
}
