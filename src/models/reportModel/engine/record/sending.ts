import type { Answer } from '@/common/postAjax'
import { waiting } from '@/host/dialogs'

let underWay = false

/**
 * Asks the server to take a record or a report a step further. One step at a time: a second tap may come before the
 * waiting dialog is there. Every refusal has words.
 */
export async function sendStep(send: () => Promise<Answer<unknown>>): Promise<Answer<unknown>> {
  if (underWay) return { ok: false, why: 'stopped', data: undefined, message: '' }
  underWay = true
  try {
    const answer = await waiting(send)
    return !answer.ok && answer.why === 'refused' ? { ...answer, message: answer.message || '服务器没有接受，也没有说明原因' } : answer
  } finally {
    underWay = false
  }
}
