import { decidedBy, enter, entered } from './entered'
import { readerOf, secondInspector, type Field, type Values } from './fields'
import type { EntryForm } from './form'
import { inFirstDays, inOneHand, saysSame } from './meanings'
import { codeAndCell, entryAt, placesOf } from './places'
import { moved, withoutGaps } from './rows'
import { sentValues } from './sent'

/** What a person has entered into something that others may change too. */
export interface Entries {
  values: Values
  /** What he began from, and whatever he has sent without an answer since: the server may hold any of it. */
  known: Values[]
  /** By place, what he had entered where somebody else's entry stands now, until he has dealt with it. */
  contested: Values
}

/** What others read of a record. The rest follows from it, or is the page's own. */
const isTold = (field: Field) => (field.kind === 'kept' ? field.code === secondInspector : !(field.kind === 'text' && field.readonly))

/** Whether two records say the same, once they are sent. */
export function isSame(form: EntryForm, one: Values, other: Values): boolean {
  const [values, others] = [one, other].map((record) => withoutGaps(form, { ...record, ...sentValues(form, readerOf(record)) })) as [Values, Values]
  return form.fields.filter(isTold).every((field) => saysSame(field, values[field.code], others[field.code]))
}

/** Whether the server holds what it was sent. The first day of a month may be what it has made of that month. */
export const isHeld = (form: EntryForm, sent: Values, stored: Values) => isSame(form, sent, stored) || isSame(form, inFirstDays(form, sent), stored)

/** Whether a person knows what the server holds. He has begun from the first of these records, where a day in place of a month is somebody's choice, and sent the others. */
export const isKnown = (form: EntryForm, [read = {}, ...sent]: Values[], stored: Values) => isSame(form, read, stored) || sent.some((record) => isHeld(form, record, stored))

/** A result or an entry that a person can set, and so decide on. */
const isSettable = (field?: Field) => field !== undefined && isTold(field) && !(field.kind === 'mark' && field.hidden)

const isResult = ({ byCode }: EntryForm, place: string) => ['mark', 'options'].includes(byCode.get(place)?.kind ?? '')

/** Whether an entry decides between those of two people: the first letter of a note doesn't. */
export const decides = (field?: Field) => !(field?.kind === 'text' && field.lines)

type Reconciled = Pick<Entries, 'values' | 'contested'>

/** Whether two entries at a place say the same. */
const isSameAt = ({ byCode }: EntryForm, place: string, one = '', other = '') => saysSame(byCode.get(codeAndCell(place)[0])!, one, other)

/** Nothing is left to decide where both say the same. */
function reconciled(form: EntryForm, values: Values, contested: Values): Reconciled {
  const places = placesOf(form, values)
  return { values, contested: Object.fromEntries(Object.entries(contested).filter(([place, entry]) => isSettable(form.byCode.get(codeAndCell(place)[0])) && !isSameAt(form, place, places[place], entry))) }
}

/** The record with an entry beside all that others have entered; undefined where that can't stand together. */
function together(form: EntryForm, record: Values, theirs: Values, place: string, entry: string): Values | undefined {
  let next = enter(form, record, place, entry)
  const lacking = () => {
    const places = placesOf(form, next)
    return Object.entries({ ...theirs, [place]: entry }).filter(([at, value]) => value && !isSameAt(form, at, places[at], value))
  }
  // Twice: a result that is entered again concludes anew, and somebody has concluded otherwise.
  for (const _ of [1, 2]) for (const [at, value] of lacking()) next = enter(form, next, at, value)
  return lacking().length ? undefined : next
}

/** What somebody has entered, and the record to which it has led. */
interface Work {
  entries: Values
  record: Values
}

/**
 * What somebody has decided: his entries, and what they have made of the results that another has set by hand. That is what has
 * changed, and each × that they give once more: nobody's pass covers a failure that he hasn't seen.
 */
function decisions(form: EntryForm, known: Values[], { entries, record }: Work, other: Work): Values {
  const decided = decidedBy(form, known[0]!, entries)
  const isDecided = (place: string) => known.some((before) => before[place] !== record[place]) || (record[place] === '2' && decided.has(place))
  const results = Object.keys(other.entries).filter((place) => isResult(form, place) && isDecided(place))
  return { ...entries, ...Object.fromEntries(results.map((place) => [place, record[place]!])) }
}

/**
 * The record as it stands now, with what a person has entered in one that he had read before. All that is entered there again,
 * so that the same follows from it as from taps. Where others have entered something else, that stands, and his own beside it.
 */
export function reconcile(form: EntryForm, { values, known: begun, contested }: Entries, standing: Values): Reconciled {
  if (isKnown(form, begun, standing)) return reconciled(form, { ...standing, ...values }, contested)

  const [record, other, ...known] = inOneHand(form, [{ ...begun[0], ...values }, standing, ...begun]) as [Values, Values, ...Values[]]
  const [own, foreign] = [record, other].map((record) => ({ record, entries: entered(form, known[0]!, record) })) as [Work, Work]
  const [mine, theirs] = [decisions(form, known, own, foreign), decisions(form, known, foreign, own)]
  // A × that they have only given once more goes where he has corrected what had given it.
  const isCorrected = (place: string) => !(place in foreign.entries) && record[place] !== other[place] && known.every((before) => before[place] === other[place])
  const lasting = Object.fromEntries(Object.entries(theirs).filter(([place]) => !isCorrected(place)))
  const others = placesOf(form, other)
  const { moving, waiting: open } = moved(form, mine, contested, { own: placesOf(form, record), known: known.map((before) => placesOf(form, before)), others })
  let merged = other
  for (const { place, entry, isNews } of moving) {
    const isContested = isNews || place in theirs
    // An earlier entry of his may have changed what both had left alike.
    if (isSameAt(form, place, entry, entryAt(form, merged, place)) || (isContested && !entry)) continue
    const next = isContested && others[place] ? undefined : together(form, merged, lasting, place, entry)
    if (next) merged = next
    // He may have gone on with a note while another one of his waited there.
    else open[place] = open[place] ? `${open[place]}\n${entry}` : entry
  }
  return reconciled(form, merged, open)
}
