import type { Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import type { Entries } from '../form/reconcile'
import { accepted } from '../form/stored'

/** What only the drafts of earlier versions need. The next version can do without it. */

/** The last version kept a table of landings as the server had sent it. */
export function withOpenTables(form: RecordForm, record: Values): Values {
  const tables = form.fields.filter(({ kind, code }) => kind === 'landings' && code in record)
  return { ...record, ...Object.fromEntries(tables.map((field) => [field.code, accepted(field, record[field.code]!, (code) => record[code] ?? '')])) }
}

/**
 * Those before it kept which fields a person had changed, the first ones not even that, and nothing of what he began from:
 * that is taken for the record as it stands. Only a × in it doesn't go without a question.
 */
export function withoutOrigin({ byCode }: RecordForm, values: Values, entered: unknown, standing: Values): Entries {
  const isEntered = ([code, value]: [string, string]) => (typeof entered === 'string' ? entered.split(',').includes(code) : value !== '')
  const begun = (code: string) => (byCode.get(code)?.kind === 'mark' && standing[code] === '2' ? '' : (standing[code] ?? ''))
  return { values, known: [Object.fromEntries(Object.entries(values).map((entry) => [entry[0], isEntered(entry) ? begun(entry[0]) : entry[1]]))], contested: {} }
}

export type KeptLetter = Entries | { entered: Values }

/** Of a letter they kept the entries alone. */
export const letterIn = (left: KeptLetter): Entries => ('entered' in left ? { values: left.entered, known: [{}], contested: {} } : left)
