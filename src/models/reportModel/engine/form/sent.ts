import type { Read, Values } from './fields'
import type { EntryForm } from './form'
import { countHidden, sentTable } from './landings'
import type { ShownField } from './views'

/** What fields hold as they stand. */
export const fieldValues = (fields: ShownField[], read: Read): Values =>
  Object.fromEntries(fields.map((field) => [field.code, field.kind === 'text' && field.trimmed ? read(field.code).trim() : read(field.code)]))

/** How many entries stand at landings that the lift doesn't have by now. */
export const hiddenEntries = ({ fields }: EntryForm, read: Read) =>
  fields.reduce((count, field) => count + (field.kind === 'landings' ? countHidden(field, read) : 0), 0)

/** What the server takes of a record: a free instrument row counts only with a name, a landing only where the lift has it. */
export function sentValues(form: EntryForm, read: Read): Values {
  const values = fieldValues(form.fields, read)
  for (const { whenSent, sets } of form.reactions) if (whenSent) Object.assign(values, sets(read, read, () => undefined))
  for (const field of form.fields) {
    if (field.kind === 'landings') values[field.code] = sentTable(field, read)
    if (field.kind === 'kept') delete values[field.code]
    if (field.kind === 'text' && !read(field.code)) for (const named of field.names ?? []) values[named] = ''
  }
  return values
}
