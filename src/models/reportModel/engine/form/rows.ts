import type { Values } from './fields'
import type { RecordForm } from './form'
import { partsOf, placeOf } from './places'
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

export const namedRows = ({ sections }: RecordForm) => sections.flatMap(rowsIn)

/** A row that waits for a decision does so as a whole, at the place of a name. */
const partsOfRow = (entry: string) => entry.split('\n')

/** What waits at a place, entry by entry. */
export function entriesIn(form: RecordForm, place: string, entry: string): [place: string, entry: string][] {
  const row = namedRows(form).find(([name]) => name === place)
  return row ? partsOfRow(entry).map((part, index) => [row[index]!, part]) : [[place, entry]]
}

/** A waiting row in words; '' for other entries. */
export function rowText(form: RecordForm, place: string, entry: string): string {
  const parts = entriesIn(form, place, entry)
  const words = parts.flatMap(([at, part], index) => {
    const field = form.byCode.get(partsOf(at)[0])!
    if (!part || !index) return part || []
    if (field.kind === 'landings') return `${field.rows[index - 1]!.label} ${part}`
    return (field.kind === 'mark' && signOf(field, part)) || part
  })
  return parts.length > 1 ? words.join('，') : ''
}

/** The entries of a row, its name first. */
type Row = string[]

const isEmpty = (row: Row) => row.every((entry) => !entry)
const isSame = (one: Row, other: Row) => String(one) === String(other)
const emptied = (row: Row) => row.map(() => '')

/**
 * One person's rows, and those he began from, in the places that they have beside another's: they are found by their names.
 * Where others have begun another row in the place of one's own, that moves whole to a free one, or waits until there is one.
 * Rows in which he has entered nothing stand as the others have left them.
 */
function arranged(own: Row[], known: Row[][], other: Row[], waiting: (Row | undefined)[]) {
  const beside = { own: [...other], known: known.map(() => [...other]), waiting: other.map((): Row | undefined => undefined) }
  const put = (place: number, row: Row, before: Row[]) => {
    beside.own[place] = row
    beside.known.forEach((rows, nth) => (rows[place] = before[nth]!))
  }
  const isOpen = (place: number) => beside.own[place] === other[place]
  const find = (home: number, isIt: (place: number) => boolean) => [home, ...other.keys()].find((place) => isOpen(place) && isIt(place))

  const entered = own.map((row, home) => ({ row, home, before: known.map((rows) => rows[home]!) })).filter(({ row, before }) => before.some((one) => !isSame(one, row)))
  const waited = waiting.flatMap((row, home) => (row ? { row, home, before: known.map(() => emptied(row)) } : []))
  const moving = [...entered, ...waited].filter(({ row, home, before }) => {
    const [name] = row
    const isUntouched = isOpen(home) && before.some((one) => isSame(one, other[home]!))
    const namesake = name ? find(home, (place) => other[place]![0] === name && (place === home || own[place]![0] !== name)) : undefined
    if (isUntouched && namesake === undefined) put(home, row, before)
    // Who has renamed a row has left none behind.
    else if (isUntouched && !isEmpty(other[home]!)) put(home, emptied(row), before)
    if (namesake !== undefined) put(namesake, row, before.map((one) => (one[0] === name ? one : emptied(one))))
    return !isUntouched && namesake === undefined && !isEmpty(row)
  })
  for (const { row, home } of moving) {
    const free = find(home, (place) => isEmpty(other[place]!))
    if (free === undefined) beside.waiting[[home, ...other.keys()].find((place) => !beside.waiting[place])!] = row
    else put(free, row, known.map(() => emptied(row)))
  }
  return beside
}

/** The same for all lists of a form, place by place. Returns the rows that wait. */
export function arrange({ sections }: RecordForm, own: Values, known: Values[], other: Values, contested: Values): Values {
  const waiting: Values = {}
  for (const rows of sections.map(rowsIn)) {
    const rowsOf = (record: Values) => rows.map((places) => places.map((place) => record[place] ?? ''))
    const beside = arranged(rowsOf(own), known.map(rowsOf), rowsOf(other), rows.map(([name]) => (name! in contested ? partsOfRow(contested[name!]!) : undefined)))
    rows.forEach((places, index) => {
      const row = beside.waiting[index]
      if (row) waiting[places[0]!] = row.join('\n')
      places.forEach((place, nth) => {
        own[place] = beside.own[index]![nth]!
        known.forEach((record, which) => (record[place] = beside.known[which]![index]![nth]!))
      })
    })
  }
  return waiting
}
