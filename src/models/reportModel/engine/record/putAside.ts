import { toRaw } from 'vue'
import { textOf } from '@/host/text'
import { readerOf, type Values } from '../form/fields'
import { fieldValues, hiddenEntries } from '../form/sent'
import { isSame, reconcile, type Entries } from '../form/reconcile'
import { refilled } from '../form/refill'
import { draftValues, isPrinted } from '../form/stored'
import { withOpenTables, withoutOrigin } from './earlierDrafts'
import { drawCurrents, reader, type RecordState } from './recordState'

/** Every entry as it stands, and nothing of what the form prints itself. */
export const valuesOf = (state: RecordState): Values => fieldValues(state.form.fields.filter((field) => !isPrinted(field)), reader(state))

/** What the device keeps of a page: with its entries stands what they began from. */
export const entriesOf = (state: RecordState): Values => ({ ...valuesOf(state), origin: JSON.stringify({ known: state.known, contested: state.contested }) })

/** What the device has kept of a page, as a draft or for its next opening. */
function readEntries({ form, known: [standing] }: RecordState, kept: Record<string, unknown>): Entries {
  const values = draftValues(form, kept)
  const origin = textOf(kept.origin)
  if (!origin) return withoutOrigin(form, values, kept.entered, standing!)
  const { known, contested } = JSON.parse(origin) as Omit<Entries, 'values'>
  return { values, known: known.map((record) => withOpenTables(form, record)), contested }
}

/** The page's record with what the device has kept. A new record holds nobody else's entries. */
function withKept(state: RecordState, kept: Record<string, unknown>): Entries {
  const { form, code, known } = toRaw(state)
  const entries = readEntries(state, kept)
  if (code) return { ...reconcile(form, entries, known[0]!), known }
  const { values, known: [begun, ...sent] } = refilled(form, entries, known[0]!)
  // A new page has yet to see whether what was sent without an answer has arrived.
  return { values, known: [begun!, ...sent, ...known.slice(1)], contested: {} }
}

/** Whether the server's record says all of this already: an upload without an answer has arrived. */
export function hasArrived(state: RecordState, kept: Record<string, unknown>): boolean {
  if (!state.code || state.loading !== 'done') return false
  const { values, contested } = withKept(state, kept)
  return !hiddenEntries(state.form, readerOf(values)) && !Object.keys(contested).length && isSame(state.form, values, state.known[0]!)
}

export function showEntries(state: RecordState, kept: Record<string, unknown>) {
  const loaded = state.loading === 'done'
  // Where no record has loaded, the page goes on from the one that the entries began from.
  const { values, ...origin } = loaded ? withKept(state, kept) : readEntries(state, kept)
  Object.assign(state.values, values)
  Object.assign(state, origin, !loaded && { loading: 'draft' })
  drawCurrents(state)
}
