import type { Values } from './fields'
import type { EntryForm } from './form'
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
  known: Partial<Values>[]
  /** The one that others have changed since. */
  others: Values
}

/** Where somebody's entries belong in the record of others. What waited for a decision comes along, and rows for which there is no room wait, too. */
export function moved({ sections }: EntryForm, entries: Values, contested: Values, { own, known, others }: Records): { moving: Moving[]; waiting: Values } {
  const lists = sections.map(rowsIn)
  const names = new Set(lists.flat().map(([name]) => name))
  const waiting = Object.fromEntries(Object.entries(contested).filter(([place]) => names.has(place)))
  const undecided = Object.entries(contested).filter(([place]) => !names.has(place))

  // Nobody has agreed yet to what stands there.
  const before = known.map((record) => ({ ...record, ...Object.fromEntries(undecided.map(([place]) => [place, undefined])) }))
  const inRows = new Set(lists.flat(2))
  const single = [...Object.entries(entries), ...undecided].filter(([place]) => !inRows.has(place))
  const moving = single.map(([place, entry]) => ({ place, entry, isNews: before.some((record) => record[place] !== others[place]) }))

  const records = { own: { ...own, ...Object.fromEntries(undecided) }, known: before, others }
  const his = new Set([...Object.keys(entries), ...undecided.map(([place]) => place)])
  for (const rows of lists) {
    const list = movedRows(rows, his, records)
    moving.unshift(...list.moving)
    for (const row of list.left) {
      const [name] = [row, ...rows].find(([name]) => !(name! in waiting)) ?? row
      waiting[name!] = [waiting[name!] ?? [], row.map((place) => records.own[place])].flat().join('\n')
    }
  }
  return { moving, waiting }
}

/** The same for the rows of a list, which are found by their names. Where others have begun another row in the same place, his moves to a free one. */
function movedRows(rows: string[][], his: Set<string>, { own, known, others }: Records) {
  const moving: Moving[] = []
  const taken = new Set<string[]>()
  const isEmpty = (row: string[], record: Values) => row.every((place) => !record[place])
  const nameOf = ([name]: string[], record: Partial<Values>) => record[name!]
  const find = (home: string[], isIt: (row: string[]) => boolean) => [home, ...rows].find((row) => !taken.has(row) && isIt(row))

  /** A row that is new to others comes with all that stands in it. */
  function move(from: string[], to: string[], isNew = false) {
    taken.add(to)
    from.forEach((source, nth) => {
      const place = to[nth]!
      const isOld = known.every((record) => record[source] === own[source])
      if (!his.has(source) && !(isNew && isOld)) return
      moving.push({ place, entry: own[source]!, isNews: known.some((record) => (isNew ? '' : record[source]) !== others[place]) })
    })
  }

  /** Whether it has found its place. */
  function settles(row: string[]): boolean {
    const name = nameOf(row, own)
    const namesake = name && find(row, (other) => nameOf(other, others) === name && (other === row || nameOf(other, own) !== name))
    const isUntouched = !taken.has(row) && known.some((record) => row.every((place) => [undefined, others[place]].includes(record[place])))
    if (namesake) move(row, namesake, known.every((record) => nameOf(row, record) !== name))
    else if (isUntouched) move(row, row)
    return Boolean(namesake) || isUntouched || isEmpty(row, own)
  }

  function findsRoom(row: string[]): boolean {
    const free = find(row, (other) => isEmpty(other, others))
    if (free) move(row, free, true)
    return Boolean(free)
  }

  const touched = rows.filter((row) => row.some((place) => his.has(place)))
  const homeless = touched.filter((row) => !settles(row))
  return { moving, left: homeless.filter((row) => !findsRoom(row)) }
}
