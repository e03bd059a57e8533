import type { Values } from './fields'
import type { EntryForm } from './form'
import { saysSame } from './meanings'
import { codeAndCell, placesOf, withEntry } from './places'
import { change, type Say } from './reactions'

/** An entry at a place, and all that follows from it. */
function changeAt(form: EntryForm, record: Values, place: string, entry: string, say?: Say): Values {
  const [code] = codeAndCell(place)
  return change(form, record, code, withEntry(form, record, place, entry)[code]!, say)
}

/** The record with another entry at a place. */
export const enter = (form: EntryForm, record: Values, place: string, entry: string, say?: Say): Values => ({ ...record, ...changeAt(form, record, place, entry, say) })

/** What entries decide anew, be it as it was before. */
export const decidedBy = (form: EntryForm, begun: Values, entries: Values) =>
  new Set(Object.entries(entries).flatMap(([place, entry]) => Object.keys(changeAt(form, begun, place, entry))))

/** The fields that differ, and those that follow from them, in the order in which one follows from another. */
function inOrder(form: EntryForm, begun: Values, record: Values): string[] {
  const ordered: string[] = []
  const seen = new Set<string>()
  function visit(code: string) {
    if (seen.has(code)) return
    seen.add(code)
    Object.keys(change(form, { ...record, [code]: begun[code] ?? '' }, code, record[code] ?? '')).forEach(visit)
    ordered.unshift(code)
  }
  for (const { code } of form.fields) if ((begun[code] ?? '') !== (record[code] ?? '')) visit(code)
  return ordered
}

/** The entries that lead from one state of a record to another, by place. What follows from them is not among them. */
export function entered(form: EntryForm, begun: Values, record: Values): Values {
  const entries: Values = {}
  let now = begun
  const codes = inOrder(form, begun, record)
  // Twice: what an entry behind it rules out at first, as the documents may a result on site, was entered after that.
  for (const code of [...codes, ...codes]) {
    const field = { fields: form.fields.filter((field) => field.code === code) }
    let places = placesOf(field, now)
    for (const [place, entry] of Object.entries(placesOf(field, record))) {
      if (saysSame(form.byCode.get(code)!, entry, places[place])) continue
      delete entries[place]
      entries[place] = entry
      now = enter(form, now, place, entry)
      places = placesOf(field, now)
    }
  }
  return entries
}
