import { readerOf, type Values } from './fields'
import type { EntryForm } from './form'
import { reconcile, type Entries } from './reconcile'
import type { Section } from './sections'

/** What is filled in together or not at all: an item with all that stands below it, an instrument, else a field. */
function wholesIn(section: Section): string[][] {
  const wholes = section.kind === 'items' ? section.items : section.kind === 'instruments' ? section.rows : section.fields.map((field) => ({ fields: [field] }))
  return wholes.map(({ fields }) => fields.map(({ code }) => code))
}

/** Blanks are no entry, and a table or a list may have none either. */
const saysNothing = (entry = '') => /^[\s,]*$/.test(entry)

/**
 * A new record as a person has left it, on a page that knows more of the lift by now, or less. What a page fills in is
 * nobody's entry: it adds only what was empty at first and has stayed so. What was concluded follows from both.
 */
export function refilled(form: EntryForm, { values, known: [begun = {}, ...sent] }: Entries, page: Values): Pick<Entries, 'values' | 'known'> {
  const isOpen = (codes: string[]) => codes.every((code) => saysNothing(values[code]) && saysNothing(begun[code]))
  const added = Object.fromEntries(form.sections.flatMap(wholesIn).filter(isOpen).flat().map((code) => [code, page[code] ?? '']))
  const record = { ...page, ...values, ...added }
  const [before, after] = [values, record].map((one) => form.conclusion(form, readerOf(one)))
  for (const [code, conclusion] of Object.entries(after!)) if (values[code] === before![code]) record[code] = conclusion
  return { values: record, known: [{ ...begun, ...added }, ...sent] }
}

/** Brings what was put aside back to a page that has opened since: into a stored record, which others may have changed, or into a new one. */
export function broughtBack(form: EntryForm, entries: Entries, page: Values[], isStored: boolean): Entries {
  const [shown = {}, ...sentSince] = page
  if (isStored) return { ...reconcile(form, entries, shown), known: page }
  const { values, known } = refilled(form, entries, shown)
  // The page has yet to see whether what was sent without an answer has arrived.
  return { values, known: [...known, ...sentSince], contested: entries.contested }
}
