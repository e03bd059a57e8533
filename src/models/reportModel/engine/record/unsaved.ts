import { onBeforeUnmount, watch } from 'vue'
import { confirmDialog } from '@/host/dialogs'
import { appStorage } from '@/host/storage'
import type { Values } from '../form/fields'
import { draftKey, entriesOf, showEntries } from './drafts'
import type { RecordState } from './recordState'

interface Left {
  entries: Values
  showsDraft: boolean
}

/**
 * Keeps unsaved entries on the device, apart from the draft, whenever the phone may end the app without a word.
 * Returns what offers them when the record opens again: true when the page then shows them.
 */
export function useUnsaved(state: RecordState): () => Promise<boolean> {
  // By the time the page goes, somebody else may have logged in beside it.
  const name = ['unsaved', ...Object.values(draftKey(state))].join('.')

  /** A hidden page may never run again, so this takes the storage that has written when the call returns. */
  function keep() {
    if (!state.unsaved || !['done', 'draft'].includes(state.loading)) return
    const left: Left = { entries: entriesOf(state), showsDraft: state.showsDraft }
    appStorage.set(name, JSON.stringify(left))
  }

  const closed = new AbortController()
  document.addEventListener('visibilitychange', keep, closed)
  addEventListener('pagehide', keep, closed)
  // A logout, or another person's login, closes the page from outside.
  onBeforeUnmount(() => {
    keep()
    closed.abort()
  })
  // Saved, stored or left for good.
  watch(() => state.unsaved, (unsaved) => unsaved || appStorage.remove(name), { flush: 'sync' })

  return async () => {
    const text = appStorage.get(name)
    if (!text) return false
    const title = '未保存的内容'
    // A stray tap or the back key must not cost an hour's work.
    const goesOn =
      (await confirmDialog('上次填写的内容没有上传，也没有存储。继续填写吗？', title, ['放弃', '继续填写'])) ||
      !(await confirmDialog('放弃后不能恢复，确定放弃吗？', title, ['继续填写', '放弃']))
    if (goesOn) {
      const { entries, showsDraft } = JSON.parse(text) as Left
      showEntries(state, entries)
      Object.assign(state, { showsDraft, unsaved: true })
    } else appStorage.remove(name)
    return goesOn
  }
}
