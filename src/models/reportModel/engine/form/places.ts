import { readerOf, type LandingField, type Values } from './fields'
import type { EntryForm } from './form'
import { cellsOf, isStoredTable, withCell } from './landings'

/** A cell of a table has a place of its own: its code, a blank and its number. Other fields have one. */
export const placeOf = (table: LandingField, cell: number) => `${table.code} ${cell}`

export const codeAndCell = (place: string) => place.split(' ') as [code: string, cell?: string]

/** The fields in which these places lie. */
export const codesAt = (places: Values) => new Set(Object.keys(places).map((place) => codeAndCell(place)[0]))

/** The field of a place, with another entry there. */
export function withEntry(form: EntryForm, values: Values, place: string, entry: string): Values {
  const [code, cell] = codeAndCell(place)
  return { [code]: cell ? withCell(form.byCode.get(code) as LandingField, values[code] ?? '', Number(cell), entry) : entry }
}

/** What a record says at each place. */
export function placesOf({ fields }: Pick<EntryForm, 'fields'>, values: Values): Values {
  const places: Values = {}
  const read = readerOf(values)
  for (const field of fields) {
    const value = read(field.code)
    if (field.kind === 'landings' && !isStoredTable(value)) cellsOf(field, value).forEach((cell, index) => (places[placeOf(field, index)] = cell))
    else places[field.code] = field.kind === 'text' && field.trimmed ? value.trim() : value
  }
  return places
}

/** What it says at one of them. */
export const entryAt = ({ byCode }: EntryForm, values: Values, place: string) => placesOf({ fields: [byCode.get(codeAndCell(place)[0])!] }, values)[place] ?? ''
