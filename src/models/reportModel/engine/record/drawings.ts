import { send, type Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import type { RecordState } from './recordState'

/** A signature that the server doesn't have yet stands in the record as its picture. */
export const isDrawn = (value = '') => value.startsWith('data:')

/** The number of an upload: 32 random hexadecimal digits, of which the 15th is always 4 and the 20th from 8 to b. */
function getUuid(): string {
  const digits = [...crypto.getRandomValues(new Uint8Array(32))].map((byte) => byte & 15)
  digits[14] = 4
  digits[19] = 8 | (digits[19]! & 3)
  return digits.map((digit) => digit.toString(16)).join('')
}

export function uploadDrawing(drawing: string, timeout?: number): Promise<Answer<{ fileUrl: string; fileUuid: string }>> {
  // Where a server's policy limits requests, the picture can't be fetched from its own address.
  const bytes = Uint8Array.from(atob(drawing.slice(drawing.indexOf(',') + 1)), (letter) => letter.charCodeAt(0))
  const body = new FormData()
  body.append('xxx', new Blob([bytes], { type: 'image/png' }), 'sign.png')
  body.append('userId', session('staffIdVq'))
  body.append('uuid', getUuid())
  return send('/hqlx/file/uploadBusiFile', body, {}, timeout)
}

/** Uploads what was drawn without a network, and names the files in its place. Returns the answer that ends a save. */
export async function uploadDrawings({ form, values }: RecordState): Promise<Answer<never> | undefined> {
  for (const field of form.fields) {
    if (field.kind !== 'drawing' || !isDrawn(values[field.code])) continue
    const answer = await uploadDrawing(values[field.code]!)
    if (!answer.ok) return { ...answer, data: undefined }
    Object.assign(values, { [field.code]: answer.data.fileUuid, [field.picture]: answer.data.fileUrl })
  }
  return undefined
}
