import { send, type Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { getUuid } from './getUuid'
import type { RecordState } from './recordState'

/** A signature that the server doesn't have yet stands in the record as its picture. */
export const isDrawn = (value = '') => value.startsWith('data:')

export async function uploadDrawing(drawing: string, timeout?: number): Promise<Answer<{ fileUrl: string; fileUuid: string }>> {
  const body = new FormData()
  body.append('xxx', await (await fetch(drawing)).blob(), 'sign.png')
  body.append('userId', session('staffIdVq'))
  body.append('uuid', getUuid())
  return send('/hqlx/file/uploadBusiFile', body, {}, timeout)
}

/** Uploads what was drawn without a network, and names the files in its place. Returns the answer that ends a save. */
export async function uploadDrawings({ form, values }: RecordState): Promise<Answer<unknown> | undefined> {
  for (const field of form.fields) {
    if (field.kind !== 'drawing' || !isDrawn(values[field.code])) continue
    const answer = await uploadDrawing(values[field.code]!)
    if (!answer.ok) return answer
    Object.assign(values, { [field.code]: answer.data.fileUuid, [field.picture]: answer.data.fileUrl })
  }
  return undefined
}
