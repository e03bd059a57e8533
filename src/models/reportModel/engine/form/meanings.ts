import { dateLengths } from '@/common/dates'
import type { Field, Values } from './fields'
import type { EntryForm } from './form'
import { cellsOf, isStoredTable } from './landings'
import { partsOf } from './lists'
import { numberOf } from './results'

/** A text without the blanks around it, its lines ending as they do here. */
export const inWords = (entry: string) => entry.replace(/\r\n?/g, '\n').trim()

/** "1.50" is 1.5, and what is no number stays a text. */
export function inNumbers(entry: string): string {
  const text = inWords(entry)
  const number = numberOf(text)
  return text && !Number.isNaN(number) ? String(number) : text
}

/** What an entry says, whatever its letters: servers write dates with a time, numbers without their last zeros, and lines with other ends. */
function meaningOf(field: Field, entry: string): string {
  switch (field.kind) {
    case 'date':
      return entry.trim().slice(0, dateLengths[field.picker])
    case 'list':
      return partsOf(field, entry).map((part) => (field.ticked && part !== '1' ? '' : inWords(part))).join()
    case 'landings':
      return isStoredTable(entry) ? inWords(entry) : cellsOf(field, entry).map(inNumbers).join()
    case 'text':
      return (field.number && field.number !== 'tel') || field.twoDecimals || field.whole ? inNumbers(entry) : inWords(entry)
    default:
      return entry
  }
}

/** A record with the first day of each month, as some servers hold those that stand in place of a day. */
export const inFirstDays = ({ fields }: Pick<EntryForm, 'fields'>, record: Values): Values => ({
  ...record,
  ...Object.fromEntries(fields.flatMap(({ kind, code }) => (kind === 'date' && /^\d{4}-\d\d$/.test(record[code] ?? '') ? [[code, `${record[code]}-01`]] : []))),
})

/** Whether two records say the same in a field. */
export const saysSame = (field: Field, one = '', other = '') => one === other || meaningOf(field, one) === meaningOf(field, other)

/** The records as if one hand had written them: what says the same at a place reads the same, as in the first of them. */
export function inOneHand({ fields }: Pick<EntryForm, 'fields'>, records: Values[]): Values[] {
  const copies = records.map((record) => ({ ...record }))
  for (const field of fields) {
    const { code } = field
    const written = new Map<string, string>()
    const write = (meaning: string, entry: string) => written.get(meaning) ?? (written.set(meaning, entry), entry)
    if (new Set(records.map((record) => record[code])).size < 2) continue
    for (const copy of copies) {
      const entry = copy[code]
      if (entry === undefined) continue
      copy[code] = field.kind === 'landings' && !isStoredTable(entry)
        ? cellsOf(field, entry).map((cell, place) => write(`${place} ${inNumbers(cell)}`, cell)).join()
        : write(meaningOf(field, entry), entry)
    }
  }
  return copies
}
