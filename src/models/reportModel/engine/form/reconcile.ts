import { readerOf, secondInspector, type Field, type Values } from './fields'
import type { RecordForm } from './form'
import { partsOf, placesOf, recordAt, withEntry } from './places'
import { change } from './reactions'
import { arrange, namedRows } from './rows'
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
export function isSame(form: RecordForm, one: Values, other: Values): boolean {
  const [values, others] = [one, other].map((record) => ({ ...record, ...sentValues(form, readerOf(record)) })) as [Values, Values]
  return form.fields.filter(isTold).every(({ code }) => (values[code] ?? '') === (others[code] ?? ''))
}

/** A result or an entry that a person can set, and so decide on. */
const isSettable = (field?: Field) => field !== undefined && isTold(field) && !(field.kind === 'mark' && field.hidden)

const enter = (form: RecordForm, record: Values, place: string, entry: string): Values => {
  const [[code, value]] = Object.entries(withEntry(form, record, place, entry)) as [[string, string]]
  return { ...record, ...change(form, record, code, value) }
}

/** The fields that differ, and those that follow from them, in the order in which one follows from another. */
function inOrder(form: RecordForm, begun: Values, record: Values): string[] {
  const ordered = new Set<string>()
  const seen = new Set<string>()
  function visit(code: string) {
    if (seen.has(code)) return
    seen.add(code)
    Object.keys(change(form, { ...record, [code]: begun[code] ?? '' }, code, record[code] ?? '')).forEach(visit)
    ordered.add(code)
  }
  for (const { code } of form.fields) if ((begun[code] ?? '') !== (record[code] ?? '')) visit(code)
  return [...ordered].reverse()
}

/** What was entered between two states of a record, by place: whatever doesn't follow when that is entered again, one after the other. */
function entered(form: RecordForm, begun: Values, record: Values): Values {
  const entries: Values = {}
  const turns = new Map(inOrder(form, begun, record).map((code, turn) => [code, turn]))
  const turnOf = (place: string) => turns.get(partsOf(place)[0]) ?? -1
  let now = begun
  let places = placesOf(form, now)
  for (const [place, entry] of Object.entries(placesOf(form, record)).filter(([place]) => turnOf(place) >= 0).sort(([one], [other]) => turnOf(one) - turnOf(other))) {
    if (entry === places[place]) continue
    entries[place] = entry
    now = enter(form, now, place, entry)
    places = placesOf(form, now)
  }
  return entries
}

type Reconciled = Pick<Entries, 'values' | 'contested'>

/** Nothing is left to decide where both say the same. */
function reconciled(form: RecordForm, values: Values, contested: Values): Reconciled {
  const places = placesOf(form, values)
  return { values, contested: Object.fromEntries(Object.entries(contested).filter(([place, entry]) => places[place] !== entry && isSettable(form.byCode.get(partsOf(place)[0])))) }
}

/**
 * The record as it stands now, with what a person has entered in one that he had read before. All that is entered there again,
 * so that the same follows from it as from taps. Where others have entered something else, that stands, and his own beside it.
 */
export function reconcile(form: RecordForm, { values, known, contested }: Entries, other: Values): Reconciled {
  if (known.some((record) => isSame(form, record, other))) return reconciled(form, { ...other, ...values }, contested)

  const isInRow = new Set(namedRows(form).flat())
  const [begun] = known as [Values]
  const theirs = entered(form, begun, other)
  const results = Object.entries(entered(form, begun, { ...begun, ...values })).filter(([place]) => !isInRow.has(place))

  // What waits for a decision is still his own, and nobody has agreed to either.
  const undecided = Object.fromEntries(Object.keys(contested).map((place) => [place, '\0']))
  const own = { ...placesOf(form, { ...begun, ...values }), ...contested }
  const before = known.map((record) => ({ ...placesOf(form, record), ...undecided }))
  const others = placesOf(form, other)
  const open = arrange(form, own, before, others, contested)
  const rows = Object.entries(entered(form, recordAt(form, before[0]!), recordAt(form, own))).filter(([place]) => isInRow.has(place))
  const isNew = (place: string, record: Values) => before.some((one) => one[place] !== record[place])

  /** The record with an entry of his beside all that others have entered; undefined where that can't stand together. */
  function together(record: Values, place: string, entry: string): Values | undefined {
    const lacking = () => {
      const places = placesOf(form, record)
      return Object.entries({ ...theirs, [place]: entry }).filter(([at, value]) => value && places[at] !== value)
    }
    record = enter(form, record, place, entry)
    for (const [at, value] of lacking()) record = enter(form, record, at, value)
    return lacking().length ? undefined : record
  }

  let merged = other
  for (const [place, entry] of [...rows, ...results, ...Object.entries(contested).filter(([place]) => !isInRow.has(place))]) {
    const isContested = place in theirs || isNew(place, others)
    if (entry === others[place] || (isContested && !entry)) continue
    const next = isContested && others[place] ? undefined : together(merged, place, entry)
    if (next) merged = next
    // He may have gone on with a note while another one of his waited there.
    else open[place] = open[place] ? `${open[place]}\n${entry}` : entry
  }
  // What others have set by hand may differ from what follows from his entries.
  for (const place of Object.keys(theirs)) {
    const isResult = ['mark', 'options'].includes(form.byCode.get(place)?.kind ?? '')
    if (isResult && own[place] && isNew(place, own)) open[place] = own[place]
  }
  return reconciled(form, merged, open)
}
