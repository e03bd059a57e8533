import { failuresOf } from './failedItems'
import type { Field, LandingField, Read } from './fields'
import type { RecordForm } from './form'
import { noCross, rowsJudge } from './landingReactions'
import { sentTable } from './landings'
import { nameOf } from './repeatedItems'
import { numberOf } from './results'
import type { Item } from './sections'

/** Where a person has concluded otherwise than what was found leads to, by the names of the items. */
interface Contradictions {
  /** What failed in a lift that a person lets pass. */
  conclusion: string[]
  /** Items that haven't failed, though something below them has, or what was measured there or found at a landing. */
  items: string[]
}

/** The results and items that fail by what is noted at the landings. */
function failedAtLandings(table: LandingField, read: Read): string[] {
  const { rows, judges, noted = {} } = table
  // Landings that the lift doesn't have say nothing.
  const told: Read = (code) => (code === table.code ? sentTable(table, read) : read(code))
  const concerned = new Set(rows.flatMap((row) => row.about ?? []))
  return [...concerned].filter((code) => rowsJudge(table, code, judges[code] ?? noted[code] ?? noCross).finds(told) === '2')
}

/** What fails by an entry, whatever a person has made of it. */
function failedBy(field: Field, read: Read): string[] {
  if (field.kind === 'landings') return failedAtLandings(field, read)
  if (field.kind !== 'text' || !field.beside || !read(field.code)) return []
  const { beside, least = -Infinity, most = Infinity } = field
  const measured = numberOf(read(field.code))
  return measured < least || measured > most ? [beside] : []
}

const namesOf = (items: Item[], read: Read) => items.map((item) => nameOf(item, read))

/** What failed, where the results fail the lift and a person lets it pass. The page asks this at each tap. */
export function passedOver(form: RecordForm, read: Read): string[] {
  const isOverruled = read('JYJL') === '1' && form.conclusion(form, read).JYJL === '2'
  return isOverruled ? namesOf(form.items.filter((item) => failuresOf(item, read).length), read) : []
}

/** What contradicts the conclusion and the results of a record. */
export function contradictions(form: RecordForm, read: Read): Contradictions {
  const witnessed = form.fields.flatMap((field) => failedBy(field, read))
  const isDoubtful = (item: Item) =>
    !['', '2'].includes(read(item.code)) && (failuresOf(item, read).length > 0 || item.fields.some(({ code }) => witnessed.includes(code)))
  return { conclusion: passedOver(form, read), items: namesOf(form.items.filter(isDoubtful), read) }
}
