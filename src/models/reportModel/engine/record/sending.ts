import { toRaw } from 'vue'
import type { Answer } from '@/common/postAjax'
import { alertDialog, waiting } from '@/host/dialogs'
import type { AppWindow } from '@/host/windows'
import type { Entries } from '../form/reconcile'

/** Nothing was sent, and the person learns of it in another way. */
export const stopped = { ok: false, why: 'stopped', data: undefined, message: '' } as const

export const refused = (message: string) => ({ ok: false, why: 'refused', data: undefined, message }) as const

/** The pages that wait for the server. Whoever logs in meanwhile has others, and doesn't wait for these. */
const underWay = new WeakSet<AppWindow>()

/**
 * Asks the server to take a record or a report a step further. One step at a time: a second tap may come before the
 * waiting dialog is there. Every refusal has words.
 */
export async function sendStep(page: AppWindow, send: () => Promise<Answer<unknown>>, text?: string): Promise<Answer<unknown>> {
  if (underWay.has(page)) return stopped
  underWay.add(page)
  try {
    const answer = await waiting(send, { text, page })
    return !answer.ok && answer.why === 'refused' ? { ...answer, message: answer.message || '服务器没有接受，也没有说明原因' } : answer
  } finally {
    underWay.delete(page)
  }
}

/** Why nothing is sent yet. */
export const contestedFirst = '请先核对标出的内容：服务器上的与您填写的不同!'

/** Where the person finds his own entries beside another's, or ''. */
export function contestedNote({ contested }: Entries): string {
  const count = Object.keys(contested).length
  return count ? `有 ${count} 处与服务器上的不同，已经标出，请核对。` : ''
}

/** How a page finds out whether it still shows what the server holds. */
export interface Shown<Stored> {
  /** What the server holds now. */
  find: () => Promise<Answer<Stored | null>>
  /** Whether the page has read it, or sent it. */
  isKnown: (stored: Stored) => boolean
  /** Shows it in place of what the page began from, with what was entered there. */
  takeOver: (stored: Stored) => void
  /** What the person learns of it then. */
  note: () => string
}

/**
 * Takes a step with what the page shows. Where somebody else has changed that in the meantime, the page shows it, and the
 * person goes on when he has seen it.
 */
export async function sendSeen<Stored>(page: AppWindow, { find, isKnown, takeOver, note }: Shown<Stored>, send: () => Promise<Answer<unknown>>, text?: string): Promise<Answer<unknown>> {
  let changed: Stored | undefined
  const answer = await sendStep(page, async () => {
    const standing = await find()
    if (!standing.ok) return standing
    if (!standing.data || isKnown(standing.data)) return send()
    changed = standing.data
    return stopped
  }, text)
  if (changed) {
    takeOver(changed)
    await alertDialog(`别人改动了这份内容。本页现在显示改动后的内容${note()}`, '内容有改动', page)
  }
  return answer
}

/** What the person learns where his own entries stand beside those of others. */
export const entriesNote = (entries: Entries) => `，也保留了您填写的。${contestedNote(entries) || '请核对后再继续。'}`

/** Sends what takes the place of something on the server. */
export const replaceStored = <Stored>(state: Entries & { page: AppWindow; unsaved: boolean }, { save, ...shown }: Omit<Shown<Stored>, 'note'> & { save: () => Promise<Answer<unknown>> }, text?: string) =>
  sendSeen(state.page, { ...shown, note: () => entriesNote(state) }, async () => {
    const { known, values } = toRaw(state)
    const sent = { ...values }
    state.known = [...known, sent]
    const answer = await save()
    if (answer.ok) Object.assign(state, { known: [sent], unsaved: false })
    else if (answer.why === 'refused') state.known = known
    return answer
  }, text)
