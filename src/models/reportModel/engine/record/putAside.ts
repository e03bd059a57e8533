import { toRaw } from 'vue'
import { textOf } from '@/host/text'
import { readerOf, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { hidesEntries } from '../form/landings'
import { isSame, reconcile, type Entries } from '../form/reconcile'
import { refilled } from '../form/refill'
import { fieldValues } from '../form/sent'
import { blankValues, draftValues, isPrinted } from '../form/stored'
import { drawCurrents, reader, type RecordState } from './recordState'

/** Every entry as it stands, and nothing of what the form prints itself. */
export const valuesOf = (state: RecordState): Values => fieldValues(state.form.fields.filter((field) => !isPrinted(field)), reader(state))

/** What the device keeps of a page: with its entries stands what they began from. */
export const entriesOf = (state: RecordState): Values => ({ ...valuesOf(state), origin: JSON.stringify({ known: state.known, contested: state.contested }) })

/** What the device has kept of a page, as a draft or for its next opening. */
function readEntries(form: RecordForm, kept: Record<string, unknown>): Entries {
  const values = draftValues(form, kept)
  const origin = textOf(kept.origin)
  if (origin) return { values, ...(JSON.parse(origin) as Omit<Entries, 'values'>) }
  // Earlier versions of the app noted what a person had entered, the first ones not even that.
  const entered = typeof kept.entered === 'string' ? kept.entered.split(',') : Object.keys(values)
  const untouched = Object.entries(values).filter(([code]) => !entered.includes(code))
  return { values, known: [{ ...blankValues(form), ...Object.fromEntries(untouched) }], contested: {} }
}

/** The page's record with what the device has kept. A new record holds nobody else's entries. */
function withKept(state: RecordState, kept: Record<string, unknown>): Entries {
  const { form, code, known } = toRaw(state)
  const entries = readEntries(form, kept)
  if (code) return { ...reconcile(form, entries, known[0]!), known }
  const { values, known: [begun, ...sent] } = refilled(form, entries, known[0]!)
  // A new page has yet to see whether what was sent without an answer has arrived.
  return { values, known: [begun!, ...sent, ...known.slice(1)], contested: {} }
}

/** Whether the server's record says all of this already: an upload without an answer has arrived. */
export function hasArrived(state: RecordState, kept: Record<string, unknown>): boolean {
  if (!state.code || state.loading !== 'done') return false
  const { values, contested } = withKept(state, kept)
  const hides = state.form.fields.some((field) => field.kind === 'landings' && hidesEntries(field, readerOf(values)))
  return !hides && !Object.keys(contested).length && isSame(state.form, values, state.known[0]!)
}

export function showEntries(state: RecordState, kept: Record<string, unknown>) {
  const loaded = state.loading === 'done'
  // Where no record has loaded, the page goes on from the one that the entries began from.
  const { values, ...origin } = loaded ? withKept(state, kept) : readEntries(state.form, kept)
  Object.assign(state.values, values)
  Object.assign(state, origin, !loaded && { loading: 'draft' })
  drawCurrents(state)
}
