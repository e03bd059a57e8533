import type { Answer } from '@/common/postAjax'
import { sha1 } from '@/common/sha1'
import { confirmDialog, waiting } from '@/host/dialogs'
import { openWindow, type AppWindow, type Params } from '@/host/windows'

const stopped = { ok: false, why: 'stopped', data: undefined, message: '' } as const

export const refused = (message: string) => ({ ok: false, why: 'refused', data: undefined, message }) as const

let underWay = false

/**
 * Asks the server to take a record or a report a step further. One step at a time: a second tap may come before the
 * waiting dialog is there. Every refusal has words.
 */
export async function sendStep(send: () => Promise<Answer<unknown>>): Promise<Answer<unknown>> {
  if (underWay) return stopped
  underWay = true
  try {
    const answer = await waiting(send)
    return !answer.ok && answer.why === 'refused' ? { ...answer, message: answer.message || '服务器没有接受，也没有说明原因' } : answer
  } finally {
    underWay = false
  }
}

/** A few characters that tell one content from another. */
export const traceOf = (content: object) => sha1(JSON.stringify(content))

/** What a page, or its draft, knows of its record on the server: the traces of what it has read there, and has sent since. */
export interface Knowing {
  known: string
}

/** Whether the server's record is one that nobody else has changed since. Without a record its trace is ''. */
export const knows = ({ known }: Knowing, trace: string) => known.includes(trace)

/** Adds what the page has sent, or what may be replaced. The record that it began from stays the first. */
export const learn = (page: Knowing, trace: string) => void (page.known += ` ${trace}`)

interface Replacement {
  /** The trace of what the server holds now. */
  find: () => Promise<Answer<string>>
  save: () => Promise<Answer<unknown>>
  /** Tells the person that it has changed. True when it is to be replaced nonetheless. */
  mayReplace: () => Promise<boolean>
}

/** Sends what takes the place of something on the server, which somebody else may have changed since the page has read it. */
export async function replaceStored(page: Knowing, { find, save, mayReplace }: Replacement): Promise<Answer<unknown>> {
  let other = ''
  const answer = await sendStep(async () => {
    const standing = await find()
    if (!standing.ok) return standing
    if (knows(page, standing.data)) return save()
    other = standing.data
    return stopped
  })
  if (!other || !(await mayReplace())) return answer
  learn(page, other)
  return replaceStored(page, { find, save, mayReplace })
}

/** The choice of whoever is about to replace what somebody else has changed; without a yes the page is to start anew. */
export const insists = () =>
  confirmDialog('服务器上的内容在本页打开后有改动。重新加载后，可以在其上继续填写；仍要保存，那些改动就会被本页的内容替换。', '内容有改动', ['重新加载', '仍要保存'])

/** Opens a page anew, with what has changed about it. What was entered there stays on the device, and is offered again. */
export function startAnew(page: AppWindow, changed: Params) {
  page.close()
  openWindow(page.address, { ...page.params, ...changed }, { id: page.id })
}
