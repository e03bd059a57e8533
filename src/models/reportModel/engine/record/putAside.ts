import { toRaw } from 'vue'
import { session } from '@/common/session'
import { textOf } from '@/host/text'
import { lacksName } from '../form/check'
import { readerOf, secondInspector, type Values } from '../form/fields'
import { fieldValues, hiddenEntries } from '../form/sent'
import { isHeld, type Entries } from '../form/reconcile'
import { broughtBack } from '../form/refill'
import { draftValues, isPrinted } from '../form/stored'
import { withOpenTables, withoutOrigin } from './earlierDrafts'
import { drawCurrents, reader, type RecordState } from './recordState'
import { confirmations } from './staff'

/** Every entry as it stands, and nothing of what the form prints itself. */
export const valuesOf = (state: RecordState): Values => fieldValues(state.form.fields.filter((field) => !isPrinted(field)), reader(state))

/** What the device keeps of a page: with its entries stands what they began from, when the lift was inspected, and the year of the record's number. */
export const entriesOf = (state: RecordState): Values => {
  const { values: { JYRQ = '' }, known, contested, year } = state
  return { JYRQ, ...valuesOf(state), origin: JSON.stringify({ known, contested, year }) }
}

type Kept = Entries & Partial<Pick<RecordState, 'year'>>

/** What the device has kept of a page, as a draft or for its next opening. */
function readEntries({ form, known: [standing] }: RecordState, kept: Record<string, unknown>): Kept {
  const values = draftValues(form, kept)
  const origin = textOf(kept.origin)
  if (!origin) return withoutOrigin(form, values, kept.entered, standing!)
  const { known, ...others } = JSON.parse(origin) as Omit<Kept, 'values'>
  return { values, known: known.map((record) => withOpenTables(form, record)), ...others }
}

/** The page's record with what the device has kept. A new record holds nobody else's entries. */
function withKept(state: RecordState, kept: Record<string, unknown>): Kept {
  const { form, code, known, inspector } = toRaw(state)
  const entries = readEntries(state, kept)
  // Somebody may have chosen a colleague who has begun the record himself, and is its first inspector.
  for (const chosen of [entries.values, entries.contested]) if (chosen[secondInspector] === inspector) delete chosen[secondInspector]
  // Nobody else signs for a verifier: what stands there is no entry beside the signature that he has drawn.
  const drawn = confirmations(state).filter(({ code }) => entries.values[code] !== entries.known[0]?.[code])
  for (const place of drawn.flatMap(({ code, picture }) => [code, picture])) for (const record of entries.known) record[place] = known[0]![place]!
  const shown = broughtBack(form, entries, known, code !== '')
  // Such a colleague may have named this person beside himself. Whoever has filled in the record stays on it.
  if (shown.values[secondInspector] === session('staffIdVq')) delete shown.contested[secondInspector]
  return { ...entries, ...shown }
}

/** Whether the server's record says all of this already: an upload without an answer has arrived. What no server is told never does. */
export function hasArrived(state: RecordState, kept: Record<string, unknown>): boolean {
  const { form, code, loading, known } = state
  if (!code || loading !== 'done') return false
  const { values, contested } = withKept(state, kept)
  const read = readerOf(values)
  const isUntold = hiddenEntries(form, read) > 0 || form.fields.some((field) => lacksName(form, field, read))
  return !isUntold && !Object.keys(contested).length && isHeld(form, values, known[0]!)
}

export function showEntries(state: RecordState, kept: Record<string, unknown>) {
  const loaded = state.loading === 'done'
  // Where no record has loaded, the page goes on from the one that the entries began from.
  const { values, year = '', ...origin } = loaded ? withKept(state, kept) : readEntries(state, kept)
  Object.assign(state.values, !loaded && { JYRQ: textOf(kept.JYRQ) }, values)
  Object.assign(state, origin, !loaded && { loading: 'draft' })
  // The year that somebody has chosen on the page stands.
  state.year ||= year
  drawCurrents(state)
}
