import { failuresOf } from './failedItems'
import type { Field, LandingField, MarkField, Read } from './fields'
import type { RecordForm } from './form'
import { noCross, rowsJudge } from './landingReactions'
import { sentTable } from './landings'
import { nameOf } from './repeatedItems'
import { numberOf } from './results'
import { sectionOf, type Item } from './sections'

/** Where a person has concluded otherwise than what was found leads to, by name. */
interface Contradictions {
  /** What failed in a lift that a person lets pass. */
  conclusion: string[]
  /** Items that were passed over a × below them or a measured value, and the table of landings with those that it says have failed. */
  items: string[]
  /** Items that have failed, though each of their lines conforms. */
  unexplained: string[]
  /** Where the page shows all of them. */
  places: string[]
}

const isPassed = (result: string) => !['', '2'].includes(result)

/** The results and items that fail by what is noted at the landings. */
function failedAtLandings(table: LandingField, read: Read): string[] {
  const { rows, judges, noted = {} } = table
  // Landings that the lift doesn't have say nothing.
  const told: Read = (code) => (code === table.code ? sentTable(table, read) : read(code))
  const concerned = new Set(rows.flatMap((row) => row.about ?? []))
  return [...concerned].filter((code) => rowsJudge(table, code, judges[code] ?? noted[code] ?? noCross).finds(told) === '2')
}

/** The result beside a measured value that doesn't conform. */
function failedByValue(field: Field, read: Read): string[] {
  if (field.kind !== 'text' || !field.beside || !read(field.code)) return []
  const { beside, least = -Infinity, most = Infinity } = field
  const measured = numberOf(read(field.code))
  return measured < least || measured > most ? [beside] : []
}

const resultsOf = ({ fields }: Item) => fields.filter((field) => field.kind === 'mark')

/** Whether something was passed over the × of a person below it. A result without a control leaves that to the one above it. */
function hidesCross(item: Item, read: Read): boolean {
  const results = resultsOf(item)
  const above = (result: MarkField): MarkField | undefined => {
    const next = results.find(({ code }) => code === result.above)
    return next?.hidden ? above(next) : next
  }
  return results.some((result) => !result.hidden && read(result.code) === '2' && isPassed(read(above(result)?.code ?? '')))
}

/** Whether an item has failed as a whole, over lines that all conform. A single line says the same as its item. */
function failsAsWhole(item: Item, read: Read): boolean {
  const [own, ...others] = resultsOf(item)
  const lines = others.filter(({ above }) => above === (own!.pair?.documents ?? own!.code))
  return read(item.code) === '2' && lines.filter(({ hidden }) => !hidden).length > 1 && lines.every(({ code }) => isPassed(read(code)))
}

const namesOf = (items: Item[], read: Read) => items.map((item) => nameOf(item, read))

/** What failed, where the results fail the lift and a person lets it pass. */
function overruledItems(form: RecordForm, read: Read): Item[] {
  const isOverruled = read('JYJL') === '1' && form.conclusion(form, read).JYJL === '2'
  return isOverruled ? form.items.filter((item) => failuresOf(item, read).length) : []
}

/** Their names. The page asks this at each tap. */
export const passedOver = (form: RecordForm, read: Read) => namesOf(overruledItems(form, read), read)

/** What contradicts the conclusion and the results of a record. */
export function contradictions(form: RecordForm, read: Read): Contradictions {
  const table = sectionOf(form, 'landings')?.fields[0]
  const atLandings = table ? failedAtLandings(table, read) : []
  const byValues = form.fields.flatMap((field) => failedByValue(field, read))
  const isAmong = (results: string[]) => (item: Item) => item.fields.some(({ code }) => results.includes(code))

  const passed = form.items.filter(({ code }) => isPassed(read(code)))
  const items = passed.filter((item) => hidesCross(item, read) || isAmong(byValues)(item))
  const noted = passed.filter(isAmong(atLandings))
  const unexplained = form.items.filter((item) => failsAsWhole(item, read) && !isAmong([...byValues, ...atLandings])(item))
  const overruled = overruledItems(form, read)
  return {
    conclusion: namesOf(overruled, read),
    items: [...namesOf(items, read), ...(noted.length ? [`${table!.label}（${namesOf(noted, read).join('、')}）`] : [])],
    unexplained: namesOf(unexplained, read),
    places: [...overruled, ...items, ...unexplained, ...(noted.length ? [table!] : [])].map(({ code }) => code),
  }
}
