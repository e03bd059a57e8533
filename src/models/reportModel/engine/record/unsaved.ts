import { onBeforeUnmount, watch } from 'vue'
import { alertDialog, confirmDialog, toast } from '@/host/dialogs'
import { appStorage } from '@/host/storage'
import { useWindow } from '@/host/windows'
import type { Values } from '../form/fields'
import type { Entries } from '../form/reconcile'
import { deleteDraft, draftKey } from './drafts'
import { unsavedName } from './held'
import { entriesOf, hasArrived, showEntries } from './putAside'
import { hasItems, type RecordState } from './recordState'
import { contestedNote } from './sending'

/** What a page puts aside of its entries, and how it goes on from that. */
interface Keeping<Left> {
  keep: () => Left | undefined
  show: (left: Left) => void
  /** Whether the page says all of it already: a save without an answer has arrived. */
  hasArrived: (left: Left) => boolean | Promise<boolean>
}

/**
 * Keeps unsaved entries on the device, apart from the draft, whenever the phone may end the app without a word.
 * Returns what offers them when the page opens again: true when it then shows them.
 */
export function useKept<Left extends object>(name: string, page: Entries & { unsaved: boolean; unkept?: boolean }, { keep, show, hasArrived }: Keeping<Left>): () => Promise<boolean> {
  const window = useWindow()
  /** What this page has put there: another tab may have the same record open. */
  let own = ''
  /** The person has read that there is no room for what he enters, and has not saved or stored it since. */
  let isTold = false

  /** A hidden page may never run again, so this takes the storage that has written when the call returns. */
  function putAside() {
    const left = page.unsaved && keep()
    const text = left ? JSON.stringify(left) : own
    if (text === own) return
    try {
      appStorage.set(name, text)
      own = text
      isTold = page.unkept = false
    } catch {
      // A full storage keeps what it had, and the next time tries again.
      if (!isTold) void alertDialog('本机存储空间已满，无法暂存本页填写的内容。请尽快上传或保存，在此之前不要关闭应用。', '未能暂存', window)
      isTold = page.unkept = true
    }
  }
  function drop() {
    if (appStorage.get(name) === own) appStorage.remove(name)
    own = ''
  }

  // A phone that runs out of power doesn't hide the page first.
  const clock = setInterval(putAside, 20_000)
  const closed = new AbortController()
  document.addEventListener('visibilitychange', putAside, closed)
  addEventListener('pagehide', putAside, closed)
  // A logout, or another person's login, closes the page from outside.
  onBeforeUnmount(() => {
    putAside()
    clearInterval(clock)
    closed.abort()
  })
  // Saved, stored or left for good. A device without room says so at the first entry, once that shows.
  watch(() => page.unsaved, (unsaved) => void (unsaved ? setTimeout(putAside, 1000) : drop()), { flush: 'sync' })
  // Not at once: a record that others have changed is shown as saved, before it gets the entries that were there.
  watch(() => page.unsaved, () => (isTold = false))

  return async () => {
    own = appStorage.get(name)
    if (!own) return false
    const left = JSON.parse(own) as Left
    if (await hasArrived(left)) {
      drop()
      return false
    }
    const title = '未保存的内容'
    const question = '上次填写的内容没有上传，也没有存储。继续填写吗？'
    // A stray tap or the back key must not cost an hour's work.
    const goesOn =
      (await confirmDialog(question, title, ['放弃', '继续填写'], window)) ||
      !(await confirmDialog('放弃后不能恢复，确定放弃吗？', title, ['继续填写', '放弃'], window))
    if (goesOn) {
      show(left)
      toast(contestedNote(page))
      page.unsaved = true
    } else drop()
    return goesOn
  }
}

/** The same for a record. */
export function useUnsaved(state: RecordState): () => Promise<boolean> {
  // By the time the page goes, somebody else may have logged in beside it.
  const name = unsavedName(draftKey(state))
  const offer = useKept<{ entries: Values; showsDraft: boolean }>(name, state, {
    keep: () => (state.loading !== 'running' && hasItems(state) ? { entries: entriesOf(state), showsDraft: state.showsDraft } : undefined),
    show({ entries, showsDraft }) {
      showEntries(state, entries)
      state.showsDraft = showsDraft
    },
    async hasArrived({ entries, showsDraft }) {
      const arrived = hasArrived(state, entries)
      // They had followed from the draft, which would bring back what they have replaced.
      if (arrived && showsDraft) await deleteDraft(state)
      return arrived
    },
  })
  return async () => hasItems(state) && offer()
}
