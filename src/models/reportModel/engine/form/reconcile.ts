import { readerOf, secondInspector, type Field, type LandingField, type Values } from './fields'
import type { RecordForm } from './form'
import { cellsOf, isStoredTable, withCell } from './landings'
import { pairResult } from './pairs'
import { sentValues } from './sent'

/** What a person has entered into something that others may change too. */
export interface Entries {
  values: Values
  /** What he began from, and whatever he has sent without an answer since: the server may hold any of it. */
  known: Values[]
  /** By place, what he had entered where somebody else's entry stands now, until he has dealt with it. */
  contested: Values
}

/** Whose entry stands at a place. What only one has changed stays as he left it, and an empty one contests nothing. */
export function whoseStands(own: string, other: string, known: string[]): 'own' | 'other' | 'contested' {
  if (own === other || known.every((value) => value === other)) return 'own'
  if (known.every((value) => value === own) || !own) return 'other'
  return other ? 'contested' : 'own'
}

/** A cell of a table has a place of its own: its code, a blank and its number. */
export const placeOf = (table: LandingField, cell: number) => `${table.code} ${cell}`

export const partsOf = (place: string) => place.split(' ') as [code: string, cell?: string]

/** The fields in which these places lie. */
export const codesAt = (places: Values) => new Set(Object.keys(places).map((place) => partsOf(place)[0]))

function entryAt(form: RecordForm, values: Values, place: string): string {
  const [code, cell] = partsOf(place)
  return (cell ? cellsOf(form.byCode.get(code) as LandingField, values[code] ?? '')[Number(cell)] : values[code]) ?? ''
}

/** The field of a place, with another entry there. */
export function withEntry(form: RecordForm, values: Values, place: string, entry: string): Values {
  const [code, cell] = partsOf(place)
  return { [code]: cell ? withCell(form.byCode.get(code) as LandingField, values[code] ?? '', Number(cell), entry) : entry }
}

/** What a record says at each place, as the server would tell it again. */
function placesOf(form: RecordForm, values: Values): Values {
  const places = { ...values, ...sentValues(form, readerOf(values)) }
  for (const field of form.fields) {
    const table = values[field.code] ?? ''
    if (field.kind !== 'landings' || isStoredTable(table)) continue
    cellsOf(field, table).forEach((cell, index) => (places[placeOf(field, index)] = cell))
    delete places[field.code]
  }
  return places
}

/** What others read of a record. The rest follows from it, or is the page's own. */
const isTold = (field: Field) => (field.kind === 'kept' ? field.code === secondInspector : !(field.kind === 'text' && field.readonly))

/** Whether two records say the same. */
export function isSame(form: RecordForm, one: Values, other: Values): boolean {
  const [places, others] = [placesOf(form, one), placesOf(form, other)]
  const codes = new Set(form.fields.filter(isTold).map(({ code }) => code))
  return [...new Set([...Object.keys(places), ...Object.keys(others)])].every(
    (place) => !codes.has(partsOf(place)[0]) || (places[place] ?? '') === (others[place] ?? ''),
  )
}

/** A result or an entry that a person can set, and so decide on. */
const isSettable = (field?: Field) => field !== undefined && isTold(field) && !(field.kind === 'mark' && field.hidden)

const quietly = () => undefined

/** Reaction by reaction, the results that follow from what was entered since. What a person has set otherwise doesn't. */
function following(form: RecordForm, values: Values, known: Values[]): string[][] {
  const isNew = (code: string) => known.some((before) => (before[code] ?? '') !== (values[code] ?? ''))
  return form.reactions.map(({ of, sets }) => {
    const results = of.some(isNew) ? Object.entries(sets(readerOf(values), readerOf(known[0]!), quietly)) : []
    return results.flatMap(([code, result]) => (result === (values[code] ?? '') && form.byCode.get(code)?.kind !== 'landings' ? code : []))
  })
}

type Reconciled = Pick<Entries, 'values' | 'contested'>

/** Nothing is left to decide where both say the same. */
const reconciled = (form: RecordForm, values: Values, contested: Values): Reconciled => ({
  values,
  contested: Object.fromEntries(Object.entries(contested).filter(([place, entry]) => entryAt(form, values, place) !== entry)),
})

/**
 * The record as it stands now, with what a person has entered in one that he had read before. What had followed from his
 * entries follows from both.
 */
export function reconcile(form: RecordForm, { values: own, known, contested }: Entries, other: Values): Reconciled {
  if (known.some((record) => isSame(form, record, other))) return reconciled(form, { ...other, ...own }, contested)

  const values = { ...other }
  const open = { ...contested }
  const follows = following(form, own, known)
  const [ownResults, otherResults] = [follows, following(form, other, known)].map((codes) => new Set(codes.flat())) as [Set<string>, Set<string>]
  const canDecide = (code: string) => isSettable(form.byCode.get(code))
  /** Another person has set this result by hand. */
  const isOverruled = (code: string) => canDecide(code) && other[code] && !otherResults.has(code) && known.every((record) => record[code] !== other[code])

  const [places, others, ...before] = [own, other, ...known].map((record) => placesOf(form, record)) as [Values, Values, ...Values[]]
  for (const [place, entry] of Object.entries(places)) {
    const [code, cell] = partsOf(place)
    if (!(code in own) || (ownResults.has(code) && !isOverruled(code)) || (cell && entry === others[place])) continue
    const whose = whoseStands(entry, others[place] ?? '', before.map((record) => record[place] ?? ''))
    // What is sent may leave out some of what stands on the page.
    const entered = entryAt(form, own, place)
    if (whose === 'own') Object.assign(values, withEntry(form, values, place, entered))
    else if (whose === 'contested' && canDecide(code)) open[place] = entered
  }

  /** With what follows from both. */
  function follow(): [values: Values, open: Values] {
    const [all, left] = [{ ...values }, { ...open }]
    form.reactions.forEach(({ of, sets }, index) => {
      if (!of.some((code) => all[code] !== other[code])) return
      for (const [code, result] of Object.entries(sets(readerOf(all), readerOf(other), quietly))) {
        if (!follows[index]!.includes(code)) continue
        if (isOverruled(code) && result !== other[code]) left[code] = result
        else all[code] = result
      }
    })
    return [all, left]
  }

  // Where one's result of the documents can't stand beside the other's on site, the item stays as one of them left it.
  const [merged] = follow()
  for (const { fields: [judged, ...below] } of form.items) {
    const pair = judged?.kind === 'mark' && judged.pair
    const clashes = (record: Values) => pair && pairResult(record[pair.documents] ?? '', record[pair.site] ?? '', pair.starred) === undefined
    if (!judged || !clashes(merged) || clashes(other)) continue
    for (const { code } of [judged, ...below]) {
      const entry = own[code]
      if (entry && !ownResults.has(code) && canDecide(code) && known.every((record) => record[code] !== entry)) open[code] = entry
      values[code] = other[code] ?? ''
    }
  }
  return reconciled(form, ...follow())
}
