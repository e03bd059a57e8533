import { textOf } from '@/host/text'
import type { Field, Values } from './fields'
import type { RecordForm } from './form'
import { accepted } from './stored'

type Section = 'identity' | 'conditions' | 'instruments' | 'equipment' | 'items' | 'currents' | 'notes'

/** What a new record takes over from one source of data about its lift. */
export interface Source {
  takes: Section[]
  /** Fields of those sections that keep what the form shows. */
  leaves?: string[]
  /** Fields that read "/" when the source says nothing. */
  slashed?: string[]
  /** Fields that take this text whatever the source says. */
  fixed?: Values
  /** The form's code for each of the source's own codes. */
  codes?: Record<string, Values | ((code: string) => string)>
}

/** The four sources in the order in which they are asked, and what stands before any of them. */
export interface Prefill {
  presets: Values
  selfCheck: Source
  register: Source
  storedSelfCheck: Source
  storedRegister: Source
}

export type PrefillChanges = { [Name in keyof Prefill]?: Name extends 'presets' ? Values : Partial<Source> }

/** The sources of another form, told by what differs. */
export const varyPrefill = (prefill: Prefill, changes: PrefillChanges): Prefill => ({
  presets: changes.presets ?? prefill.presets,
  selfCheck: { ...prefill.selfCheck, ...changes.selfCheck },
  register: { ...prefill.register, ...changes.register },
  storedSelfCheck: { ...prefill.storedSelfCheck, ...changes.storedSelfCheck },
  storedRegister: { ...prefill.storedRegister, ...changes.storedRegister },
})

const identity = ['SBDM', 'SYDWMC']

function translated(codes: NonNullable<Source['codes']>[string] | undefined, code: string): string {
  return typeof codes === 'function' ? codes(code) : (codes?.[code] ?? code)
}

function sectionFields(form: RecordForm, section: Section): Field[] {
  switch (section) {
    case 'identity':
      return form.header.filter((field) => identity.includes(field.code))
    case 'items':
      return form.items.flatMap((item) => item.fields)
    case 'instruments':
      return form.instruments.filter((row) => row.name).map((row) => row.fields[0]!)
    case 'notes':
      return [form.notes]
    default:
      return form[section]
  }
}

/** The values that a source gives to a new record. It judges nothing: that follows once, at the end. */
export function prefillValues(form: RecordForm, source: Source, data: Record<string, unknown>): Values {
  const kept = new Set([...(source.leaves ?? []), ...Object.keys(form.prefill.presets)])
  const values: Values = {}
  for (const section of source.takes) {
    for (const field of sectionFields(form, section)) {
      const { code } = field
      if (kept.has(code)) continue
      if (section === 'instruments') {
        // The source tells the use of instrument 1 as YQSB1, and only that it was used.
        if (textOf(data[code.replace(/_1$/, '')]) === '1') values[code] = '1'
        continue
      }
      const value = accepted(field, translated(source.codes?.[code], textOf(data[code])))
      if (field.kind === 'options' && !value) continue
      values[code] = value || (source.slashed?.includes(code) ? '/' : '')
    }
  }
  return { ...values, ...source.fixed }
}
