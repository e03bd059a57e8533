import type { Read } from '../engine/form/fields'
import type { Item } from '../engine/form/sections'

/** What a passed result below an item is called: by which of the two it was found to conform. */
function passed(result: string, documents: string, site: string): string {
  if (result === '2') return '符合'
  if (result !== '1' || (documents === '3' && site === '3')) return '无此项'
  return documents === '1' ? '资料确认符合' : '符合'
}

/** The report's words for an item and for what stands below it. */
export function wording({ fields: [own] }: Item, read: Read) {
  const pair = own?.kind === 'mark' ? own.pair : undefined
  const result = read(own!.code)
  const pass = passed(result, pair ? read(pair.documents) : '', pair ? read(pair.site) : '')
  return {
    own: result === '2' ? '不合格' : pass === '无此项' ? '—' : '合格',
    sub: (code: string) => (code === '1' ? pass : code === '2' ? '不符合' : '无此项'),
  }
}
