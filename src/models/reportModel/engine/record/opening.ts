import type { RecordForm } from '../form/form'
import { offerDraft } from './drafts'
import { startRecord } from './loading'
import { openRecord, type RecordState } from './recordState'
import { useUnsaved } from './unsaved'

/** The record of a page that opens: it fills, and then offers what the device holds of it. */
export function useOpenedRecord(form: RecordForm): RecordState {
  const record = openRecord(form)
  const offerUnsaved = useUnsaved(record)
  async function start() {
    await startRecord(record)
    if (!(await offerUnsaved())) await offerDraft(record)
  }
  void start()
  return record
}
