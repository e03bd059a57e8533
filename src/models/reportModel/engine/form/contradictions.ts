import { failuresOf } from './failedItems'
import type { LandingField, Read } from './fields'
import type { RecordForm } from './form'
import { noCross, rowsJudge } from './landingReactions'
import { sentTable } from './landings'
import { nameOf } from './repeatedItems'

/** Where a person has concluded otherwise than what was found leads to, by the names of the items. */
export interface Contradictions {
  /** What failed, where the results fail the lift and a person lets it pass. */
  conclusion: string[]
  /** Items that haven't failed, though something below them has, or at a landing where it is only noted. */
  items: string[]
}

/** The results and items that fail by what is only noted at the landings. */
function failedAtLandings(table: LandingField, read: Read): string[] {
  const { rows, judges, noted = {} } = table
  // Landings that the lift doesn't have say nothing.
  const told: Read = (code) => (code === table.code ? sentTable(table, read) : read(code))
  const concerned = new Set(rows.flatMap((row) => (row.judges && !judges[row.judges] ? row.judges : [])))
  return [...concerned].filter((code) => rowsJudge(table, code, noted[code] ?? noCross).finds(told) === '2')
}

/** What contradicts the conclusion and the results of a record. */
export function contradictions(form: RecordForm, read: Read): Contradictions {
  const atLandings = form.fields.flatMap((field) => (field.kind === 'landings' ? failedAtLandings(field, read) : []))
  const failed = form.items.filter((item) => failuresOf(item, read).length)
  const doubtful = form.items.filter((item) => failed.includes(item) || item.fields.some(({ code }) => atLandings.includes(code)))
  const isOverruled = read('JYJL') === '1' && form.conclusion(form, read).JYJL === '2'
  const names = (items: typeof failed) => items.map((item) => nameOf(item, read))
  return { conclusion: isOverruled ? names(failed) : [], items: names(doubtful.filter(({ code }) => !['', '2'].includes(read(code)))) }
}
