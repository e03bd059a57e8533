import type { Values } from './fields'
import type { EntryForm } from './form'
import { inNumbers, inWords } from './meanings'
import { codeAndCell, placeOf } from './places'
import { signOf } from './results'
import type { Section } from './sections'

/** Landings, instruments and repeated items that people name themselves. Each row tells its places, that of its name first. */
function rowsIn(section: Section): string[][] {
  switch (section.kind) {
    case 'landings': {
      const [table] = section.fields
      // Where the lift tells how many landings there are, each has its place.
      const columns = table.floors ? 0 : table.columns
      return Array.from({ length: columns }, (_, column) => [0, ...table.rows].map((_, row) => placeOf(table, row * columns + column)))
    }
    case 'instruments':
      return section.rows.filter(({ name }) => !name).map(({ fields }) => fields.map(({ code }) => code))
    case 'items':
      return section.items.filter(({ number }) => !number).map(({ fields }) => [...fields.slice(-1), ...fields.slice(0, -1)].map(({ code }) => code))
    default:
      return []
  }
}

/** What waits at a place, entry by entry. A row waits for a decision as a whole, at the place of a name; others may follow it there. */
export function entriesIn({ sections }: EntryForm, place: string, entry: string): [place: string, entry: string][] {
  const row = sections.flatMap(rowsIn).find(([name]) => name === place)
  return row ? entry.split('\n').map((part, index) => [row[index % row.length]!, part]) : [[place, entry]]
}

/** A waiting row in words; '' for other entries. */
export function rowText(form: EntryForm, place: string, entry: string): string {
  const parts = entriesIn(form, place, entry)
  const words = parts.flatMap(([at, part]) => {
    const [code, cell] = codeAndCell(at)
    const field = form.byCode.get(code)!
    if (!part || at === place) return part || []
    if (field.kind === 'landings') return `${field.rows[Math.floor(Number(cell) / field.columns) - 1]!.label} ${part}`
    return (field.kind === 'mark' && signOf(field, part)) || part
  })
  return parts.length > 1 ? words.join('，') : ''
}

/** Of repeated items a server keeps those with a name, one after the other. */
export function withoutGaps({ sections }: EntryForm, values: Values): Values {
  const rows = sections.flatMap((section) => (section.kind === 'items' ? rowsIn(section) : []))
  const named = rows.filter(([name]) => values[name!])
  const kept = rows.flatMap((row, index) => row.map((place, nth) => [place, values[named[index]?.[nth] ?? ''] ?? '']))
  return { ...values, ...Object.fromEntries(kept) }
}

/** An entry on its way into another record: where it belongs there, and whether others have changed that since it was made. */
interface Moving {
  place: string
  entry: string
  isNews: boolean
}

/** What records say at their places. */
interface Records {
  /** The one in which somebody has entered something. */
  own: Values
  /** Those that he may have begun from. */
  known: Values[]
  /** The one that others have changed since. */
  others: Values
}

/** Where somebody's entries belong in the record of others. What waited for a decision comes along, and rows for which there is no room wait, too. */
export function moved({ sections }: EntryForm, entries: Values, contested: Values, records: Records): { moving: Moving[]; waiting: Values } {
  const lists = sections.map((section) => ({ rows: rowsIn(section), closesGaps: section.kind === 'items' }))
  const inRows = new Set(lists.flatMap(({ rows }) => rows.flat()))
  const names = new Set(lists.flatMap(({ rows }) => rows.map(([name]) => name)))
  // A row waits as a whole at the place of a name, with a line for each of its places.
  const isRow = ([place, entry]: [string, string]) => names.has(place) && entry.includes('\n')
  const waiting = Object.fromEntries(Object.entries(contested).filter(isRow))
  const undecided = Object.entries(contested).filter((one) => !isRow(one))
  const open = Object.fromEntries(undecided)
  /** Whether others have changed that since, or nobody has agreed yet to what stands there. */
  const isNews = (place: string) => place in open || records.known.some((record) => record[place] !== records.others[place])

  const single = [...Object.entries(entries), ...undecided].filter(([place]) => !inRows.has(place))
  const moving = single.map(([place, entry]) => ({ place, entry, isNews: isNews(place) }))
  const own = { ...records.own, ...open }
  for (const { rows, closesGaps } of lists) {
    const list = movedRows(rows, closesGaps, { ...entries, ...open }, isNews, { ...records, own })
    moving.unshift(...list.moving)
    for (const row of list.left) {
      const [name] = [row, ...rows].find(([name]) => !(name! in waiting)) ?? row
      waiting[name!] = [waiting[name!] ?? [], row.map((place) => own[place])].flat().join('\n')
    }
  }
  return { moving, waiting }
}

/**
 * The same for the rows of a list. Two people who have each corrected something in a row mean the same one, whatever it is called by now.
 * His goes elsewhere only where others have taken it away or begun another one, or where they have given its new name to another row since.
 */
function movedRows(rows: string[][], closesGaps: boolean, his: Values, isNews: (place: string) => boolean, { own, known, others }: Records) {
  const moving: Moving[] = []
  const taken = new Set<string[]>()
  const isEmpty = (row: string[], record: Values) => row.every((place) => !record[place])
  // A landing is called by its number, and two rows are the same in whatever letters.
  const nameOf = ([place = '']: string[], record: Values) => (codeAndCell(place)[1] ? inNumbers : inWords)(record[place] ?? '')
  const wasNamed = (row: string[], name?: string) => known.some((record) => !isEmpty(row, record) && nameOf(row, record) === name)

  /** Whether others still have it in its place. Of repeated items a server closes the gaps, so that another one may stand there. */
  function isHere(row: string[]): boolean {
    const name = nameOf(row, others)
    if (isEmpty(row, others)) return false
    return wasNamed(row, name) || (known.every((record) => !isEmpty(row, record)) && !(closesGaps && rows.some((other) => wasNamed(other, name))))
  }

  /** The row that others have called the same since, or with which they have gone on though he has taken it away. */
  function namesakeOf(row: string[]): string[] | undefined {
    const names = [own, ...(closesGaps ? known : [])].map((record) => nameOf(row, record)).filter(Boolean)
    const isSince = (other: string[]) => (isEmpty(other, own) ? other.some(isNews) : !wasNamed(other, nameOf(other, others)))
    return rows.find((other) => names.includes(nameOf(other, others)) && isSince(other))
  }

  /** Whether it stays in its place. */
  function stays(row: string[]): boolean {
    const namesake = namesakeOf(row)
    return isHere(row) && !(namesake && isEmpty(namesake, own) && !row.some(isNews))
  }

  function findsRoom(row: string[]): boolean {
    const to = namesakeOf(row) ?? [row, ...rows].find((other) => !taken.has(other) && isEmpty(other, others))
    if (!to || taken.has(to)) return false
    taken.add(to)
    if (isHere(row)) moving.push(...row.map((place) => ({ place, entry: '', isNews: false })))
    // Only who has named a row brings along what stood in it.
    const isNamer = !wasNamed(row, nameOf(row, own))
    row.forEach((source, nth) => {
      const place = to[nth]!
      if (!nth || isNamer || source in his) moving.push({ place, entry: own[source]!, isNews: Boolean(others[place]) })
    })
    return true
  }

  const staying = rows.filter(stays)
  for (const row of staying) {
    if (!isEmpty(row, own)) taken.add(row)
    row.forEach((place, nth) => {
      // A name stays as long as something of others stands below it, and none is given twice.
      const isKept = !nth && (own[place] ? namesakeOf(row) !== undefined : row.some(isNews))
      if (place in his) moving.push({ place, entry: own[place]!, isNews: isKept || isNews(place) })
    })
  }
  const leaving = rows.filter((row) => !staying.includes(row) && row.some((place) => his[place]))
  return { moving, left: leaving.filter((row) => !findsRoom(row)) }
}
