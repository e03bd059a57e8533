/*
 * Rewrites a record field by field, so that tests can check whether code copes with the same entry
 * spelt differently. For each field the passed-in pick chooses between the entry as it stands and
 * its rewritten forms. A field that the record lacks counts as an empty entry and is in the result
 * too.
 */
import type { choices } from '@/common/atRandom'
import type { Field, Values } from './fields'
import type { EntryForm } from './form'

/** Texts in which servers may return an entry. */
function waysToWrite(field: Field, entry: string, { pick }: Pick<ReturnType<typeof choices>, 'pick'>): string[] {
  // Plain "7" may become "07", "7 " or "7.0"; signed numbers and marks such as "/" stay as they
  // are.
  const numbers = (text: string) => (/^\d+(\.\d+)?$/.test(text) ? [`0${text}`, `${text} `, text.includes('.') ? `${text}0` : `${text}.0`] : [text])
  switch (field.kind) {
    case 'date':
      // A bare month gains its first day, "2027-12" giving "2027-12-01"; on a full date the slice
      // cuts the addition off.
      return /^\d{4}-\d\d/.test(entry) ? [' 00:00:00', 'T00:00:00.0'].map((time) => `${entry}-01`.slice(0, 10) + time) : [entry]
    case 'list':
      return [entry.split(',').map((part) => (field.ticked && part !== '1' ? pick(['', '0']) : part)).join()]
    case 'landings':
      return [entry.split(',').map((cell) => pick([cell, ...numbers(cell)])).join()]
    case 'text':
      if (!entry) return [',,,']
      if (field.twoDecimals || field.whole || (field.number && field.number !== 'tel')) return numbers(entry)
      return [field.lines ? `${entry.replace(/\r?\n/g, '\r\n')}\r\n` : ` ${entry} `]
    default:
      return [entry]
  }
}

/** For tests: a record as another server tells it, with the same in other letters. */
export const inOtherLetters = ({ fields }: Pick<EntryForm, 'fields'>, record: Values, chosen: Pick<ReturnType<typeof choices>, 'pick'>): Values => ({
  ...record,
  ...Object.fromEntries(fields.map((field) => [field.code, chosen.pick([record[field.code] ?? '', ...waysToWrite(field, record[field.code] ?? '', chosen)])])),
})
