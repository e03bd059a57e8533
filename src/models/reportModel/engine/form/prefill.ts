import { textOf } from '@/host/text'
import type { Field, Values } from './fields'
import type { RecordForm } from './form'
import { fieldsIn } from './sections'
import { accepted, isPrinted } from './stored'

/** What a field takes from a source that says something else, or says it otherwise. */
interface Taking {
  /** The field keeps what the form shows. */
  kept?: boolean
  /** The source's own name of the field. */
  as?: string
  /** The form's code for each of the source's own codes. */
  codes?: Values | ((code: string) => string)
  /** The text for a source that says nothing. */
  orElse?: string
  /** The text whatever the source says. */
  always?: string | (() => string)
  /** A source that says nothing leaves what the form shows. */
  onlyTold?: boolean
}

export interface Source {
  /** The sections and single fields that it knows. */
  takes: string[]
  fields: Record<string, Taking>
  /** Whatever it doesn't tell stays as the form shows it. */
  onlyTold?: boolean
  /** It says whose record this is, in place of the task. */
  namesLift?: boolean
  /** Asked as well where one before it has answered. */
  besides?: boolean
}

/** Fields that take something in the same way. */
export const alike = (codes: string[], taking: Taking): Source['fields'] => Object.fromEntries(codes.map((code) => [code, taking]))

/** Where a new record may take data about its lift from: the server's papers, or the device's copies of them. */
export type SourceName = 'selfCheck' | 'register' | 'task' | 'storedSelfCheck' | 'storedRegister'

/** The sources, asked in this order until one answers, and what a new record shows before any of them. */
export interface Prefill {
  presets: Values
  /** Those of the sources that are asked, where that isn't all. */
  asks?: SourceName[]
  sources: Partial<Record<SourceName, Source>>
  /** What to say of a lift that a source doesn't know. */
  unknown?: string
  /** The sources besides are asked of such a lift, too. */
  asksOn?: boolean
}

export interface PrefillChanges extends Partial<Omit<Prefill, 'sources'>> {
  /** What fields take otherwise, source by source. */
  sources?: Partial<Record<SourceName, Source['fields']>>
}

/** The sources of another form, told by what differs. */
export const varyPrefill = ({ sources, ...prefill }: Prefill, { sources: changed, ...changes }: PrefillChanges): Prefill => ({
  ...prefill,
  ...changes,
  sources: Object.fromEntries(
    Object.entries(sources).map(([name, source]) => [name, { ...source, fields: { ...source.fields, ...changed?.[name as SourceName] } }]),
  ),
})

/** The sources that a new record asks, in their order. */
export const askedSources = ({ sources, asks }: Prefill) =>
  (Object.entries(sources) as [SourceName, Source][]).filter(([name]) => !asks || asks.includes(name))

/** Where a source says nothing, a choice stays as the form shows it, and so does an item that the presets have judged. */
const staysUntold = (field: Field) => field.kind === 'options' || (field.kind === 'mark' && field.grade !== undefined)

const translated = (codes: Taking['codes'], code: string) => (typeof codes === 'function' ? codes(code) : (codes?.[code] ?? code))

/** What the form presets stays, but not below an item that the source finds failed or missing. */
const staysPreset = ({ prefill }: RecordForm, field: Field, values: Values) =>
  field.code in prefill.presets && !(field.kind === 'mark' && ['2', '3'].includes(values[field.above ?? ''] ?? ''))

/** The values that a source gives to a new record. It judges nothing: that follows once, at the end. */
export function prefillValues(form: RecordForm, source: Source, data: Record<string, unknown>): Values {
  const values: Values = {}
  for (const field of form.sections.flatMap((section) => fieldsIn(section).filter(({ code }) => [section.name, code].some((name) => source.takes.includes(name))))) {
    const { kept, as = field.code, codes, orElse = '', always, onlyTold = source.onlyTold || staysUntold(field) }: Taking = source.fields[field.code] ?? {}
    if (kept || isPrinted(field) || staysPreset(form, field, values)) continue
    const told = translated(codes, textOf(data[as]))
    // A table that the source lacks is not an empty one.
    const taken = told || field.kind === 'tick' ? accepted(field, told, (code) => textOf(data[code])) : ''
    const value = always === undefined ? taken || orElse : typeof always === 'function' ? always() : always
    if (value || !onlyTold) values[field.code] = value
  }
  return values
}
