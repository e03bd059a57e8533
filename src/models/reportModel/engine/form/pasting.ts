import { textOf } from '@/host/text'
import { readerOf, type Field, type Values } from './fields'
import type { RecordForm } from './form'
import { isStoredTable } from './landings'
import { alike, prefillValues } from './prefill'
import { change } from './reactions'
import { codesIn } from './sections'

/** What a lift is, and who was there and when; the remark on it goes with the results. */
const factsOf = (form: RecordForm) => ['cover', 'facts', 'site'].flatMap((name) => codesIn(form, name)).filter((code) => code !== 'REMARK')

/** Whose a lift is and where it stands, the numbers that tell it from others, and the conclusion, which follows from the results. */
const neverCopied = ['SYDWMC', 'SYDWDZ', 'SYDWDM', 'AQGLRY', 'YHLXDH', 'SBSYDD', 'SBDM', 'CPBH', 'SYDJZBH', 'DWNBH', 'JYJL']

/** Nobody has signed for another lift, and what can't be typed follows from this one. */
const isOwn = (field: Field) =>
  neverCopied.includes(field.code) || field.kind === 'drawing' || field.kind === 'kept' || (field.kind === 'text' && field.readonly === true)

/**
 * A lift's record with what the copy of another one says. The facts that it has stay, and so do items that the copy hasn't
 * judged. `takes` names the sections that are copied, where not all are.
 */
export function pastedValues(form: RecordForm, shown: Values, copy: Record<string, unknown>, takes = form.sections.map(({ name }) => name)): Values {
  const tables = form.fields.filter((field) => field.kind === 'landings')
  const judged = form.items.filter(({ fields }) => fields.some(({ kind, code }) => kind === 'mark' && textOf(copy[code])))
  const fields = {
    // An item's result belongs to those below it, the missing ones included.
    ...alike(judged.flatMap((item) => item.fields.map(({ code }) => code)), { onlyTold: false }),
    ...alike(form.fields.filter(isOwn).map(({ code }) => code), { kept: true }),
    // A table that was stored as markup can't be corrected here, and stays out.
    ...alike(tables.map(({ code }) => code).filter((code) => isStoredTable(textOf(copy[code]))), { kept: true }),
  }
  const record = { ...shown, ...prefillValues(form, { takes, fields, onlyTold: true }, copy) }
  const own = Object.fromEntries(factsOf(form).filter((code) => shown[code]).map((code) => [code, shown[code]!]))
  // What followed from the other lift's data follows from this one's.
  const others = Object.keys(own).filter((code) => own[code] !== textOf(copy[code]))
  for (const code of others) Object.assign(record, change(form, record, code, own[code]!))
  // Landings that stay judge the copied results, which know nothing of them. The table itself stays as it is.
  for (const { code } of tables) {
    Object.assign(record, change(form, { ...record, [code]: textOf(copy[code]) }, code, record[code]!), { [code]: record[code] })
  }
  Object.assign(record, own)
  return judged.length ? { ...record, ...form.conclusion(form, readerOf(record)) } : record
}
