import { textOf } from '@/host/text'
import type { Values } from '../form/fields'
import { merge } from '../form/reactions'
import { draftValues, isPrinted } from '../form/stored'
import { drawCurrents, reader, type RecordState } from './recordState'
import { fieldValues } from './requests'
import { knows, type Knowing } from './sending'
import { recordTrace } from './standing'

/** What a page has put aside of its entries: as a draft, for its next opening, or for another lift. */
type Entries = Record<string, unknown>

/** Every entry as it stands, and nothing of what the form prints itself. With it stands what a person has changed, and of which record. */
export function entriesOf(state: RecordState): Values {
  const values = fieldValues(state.form.fields, reader(state))
  for (const field of state.form.fields.filter(isPrinted)) delete values[field.code]
  const entered = Object.keys(values).filter((code) => state.values[code] !== state.began[code])
  return { ...values, entered: entered.join(), known: state.known }
}

/** Earlier versions of the app did not note it. */
const isEntered = ({ entered }: Entries, code: string) => typeof entered !== 'string' || entered.split(',').includes(code)

/** The record that a page or its entries began from; '' for a new one. */
const originOf = ({ known }: Entries | Knowing) => textOf(known).split(' ')[0]!

/** Whether somebody has changed the server's record since these entries were put aside. */
export const isOutdated = (state: RecordState, entries: Entries) => !knows({ known: textOf(entries.known) }, originOf(state))

/** Another's changes stay where nothing was entered, and what a new record could not know stays as the page shows it. */
function withEntries(state: RecordState, entries: Entries): Values {
  const draft = draftValues(state.form, entries)
  const outdated = isOutdated(state, entries)
  const tells = (code: string) => isEntered(entries, code) || (!outdated && Boolean(draft[code] || originOf(entries)))
  return merge(state.form, state.values, draft, Object.keys(draft).filter(tells))
}

/** Whether the server's record says all of this already: an upload without an answer has arrived. */
export async function hasArrived(state: RecordState, entries: Entries): Promise<boolean> {
  const { form, code, loading, values } = state
  return Boolean(code) && loading === 'done' && (await recordTrace(form, withEntries(state, entries))) === (await recordTrace(form, values))
}

export function showEntries(state: RecordState, entries: Entries) {
  Object.assign(state.values, withEntries(state, entries))
  if (!state.known && entries.known) {
    // No record has loaded: the page goes on from the one that the entries began from.
    state.known = textOf(entries.known)
    state.began = Object.fromEntries(Object.entries(state.values).filter(([code]) => !isEntered(entries, code)))
  }
  drawCurrents(state)
  if (state.loading === 'failed') state.loading = 'draft'
}
