import { withoutTime, type DateKind } from '@/common/dates'
import { textOf } from '@/host/text'
import type { Field, Read, Values } from './fields'
import type { RecordForm } from './form'
import { isStoredTable, openedTable } from './landings'
import { change } from './reactions'
import { jyResult } from './results'

/** Fields that hold a date, be it picked, typed or only shown; that of a verification also tells the time. */
const isDated = (code: string) => /(RQ|DATE)$/i.test(code) && code !== 'JHRQ'

/** What a field says as it was stored. Commas alone join empty entries. */
export function told(code: string, value: string, kind?: DateKind): string {
  if (/^,+$/.test(value)) return ''
  return isDated(code) ? withoutTime(value, kind) : value
}

/** What a source tells of a field as the form can show it: a code that it does not offer is none. */
export function accepted(field: Field, value: string, read: Read): string {
  switch (field.kind) {
    case 'options':
      return field.options.some((option) => option.code === value) ? value : ''
    case 'mark':
      return value.length === 1 && field.offers.includes(value) ? value : ''
    case 'tick':
      return value === '1' ? '1' : '0'
    case 'landings':
      return isStoredTable(value) ? value : openedTable(field, value, read)
    case 'date':
      return told(field.code, value, field.picker)
    case 'text':
      return told(field.code, value)
    default:
      return value
  }
}

/**
 * What a record itself holds of its fields. A code that the form does not offer stays as it was stored until somebody chooses
 * anew, but a result that is combined with another one has to be one that it offers.
 */
function held(form: RecordForm, fields: Field[], read: Read): Values {
  const combined = form.fields.flatMap((field) => (field.kind === 'mark' && field.pair ? [field.pair.documents, field.pair.site] : []))
  const stays = ({ kind, code }: Field) => kind === 'options' || (kind === 'mark' && jyResult(read(code)) && !combined.includes(code))
  return Object.fromEntries(fields.map((field) => [field.code, stays(field) ? read(field.code) : accepted(field, read(field.code), read)]))
}

export const presetOf = ({ preset = '' }: Field) => (typeof preset === 'function' ? preset() : preset)

/** The form as it stands on a new record, before anything is known of the lift. What it presets judges items as taps do, but concludes nothing. */
export function blankValues(form: RecordForm): Values {
  const presets = Object.entries(form.prefill.presets).filter(([code]) => form.byCode.has(code))
  const values: Values = Object.fromEntries([...form.fields.map((field) => [field.code, presetOf(field)]), ...presets])
  for (const [code, preset] of presets) {
    const followed = change(form, { ...values, [code]: '' }, code, preset)
    for (const item of form.items) values[item.code] = followed[item.code] ?? values[item.code]!
  }
  return values
}

/** A record whose conditions on site come as the one entry of a list, with all its fields side by side as it was sent. */
export function flatRecord({ safetySituations, ...record }: Record<string, unknown>): Record<string, unknown> {
  const [conditions] = Array.isArray(safetySituations) ? (safetySituations as (Record<string, unknown> | null)[]) : []
  // Nobody has signed where the file of a signature has no picture.
  const unsigned = Object.keys(conditions ?? {}).filter((name) => name.endsWith('Man') && !textOf(conditions![`${name}Img`]))
  return { ...record, ...conditions, ...Object.fromEntries(unsigned.map((name) => [name, ''])) }
}

/** A record of the server, empty values included. What the form prints itself stays. */
export function loadedValues(form: RecordForm, stored: Record<string, unknown>): Values {
  const read: Read = (code) => textOf(stored[code])
  return held(form, form.fields.filter((field) => !isPrinted(field)), read)
}

/** A draft of the device: fields that the storing form did not have stay as they are. */
export function draftValues(form: RecordForm, row: Record<string, unknown>): Values {
  const columns = new Map(Object.entries(row).map(([name, value]) => [name.toLowerCase(), value]))
  const read: Read = (code) => textOf(columns.get(code.toLowerCase()))
  const stored = form.fields.filter((field) => !isPrinted(field) && (columns.get(field.code.toLowerCase()) ?? null) !== null)
  return held(form, stored, read)
}

/** A text that belongs to the form, not to the record. */
export const isPrinted = (field: Field) => field.kind === 'text' && field.printed === true
