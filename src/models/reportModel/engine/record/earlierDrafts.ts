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
 * Drafts of earlier ones don't tell what a person began from: that is taken to be the record as it stands now, but a × in it is
 * not replaced without a question. `entered` names the fields that he had changed; the first drafts lack that, too.
 */
export function withoutOrigin({ byCode }: RecordForm, values: Values, entered: unknown, standing: Values): Entries {
  const changed = typeof entered === 'string' ? entered.split(',') : Object.keys(values).filter((code) => values[code])
  const begun = (code: string) => (byCode.get(code)?.kind === 'mark' && standing[code] === '2' ? '' : (standing[code] ?? ''))
  return { values, known: [{ ...values, ...Object.fromEntries(changed.map((code) => [code, begun(code)])) }], contested: {} }
}

export type KeptLetter = Entries | { entered: Values }

/** Of a letter they kept the entries alone. */
export const letterIn = (left: KeptLetter): Entries => ('entered' in left ? { values: left.entered, known: [{}], contested: {} } : left)
