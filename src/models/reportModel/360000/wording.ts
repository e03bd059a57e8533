import type { Wording } from '../engine/form/results'

/** What a passed result below an item is called: by which of the two it was found to conform. */
function passed(result: string, documents: string, site: string): string {
  if (result === '2') return '符合'
  if (result !== '1' || (documents === '3' && site === '3')) return '无此项'
  return documents === '1' ? '资料确认符合' : '符合'
}

/** The report's words for an item and for what stands below it. */
export const wording: Wording = ({ fields: [own] }, read) => {
  const pair = own?.kind === 'mark' ? own.pair : undefined
  const result = read(own!.code)
  const pass = passed(result, pair ? read(pair.documents) : '', pair ? read(pair.site) : '')
  return {
    own: result === '2' ? '不合格' : pass === '无此项' ? '—' : '合格',
    sub: (code) => (code === '1' ? pass : code === '2' ? '不符合' : '无此项'),
  }
}

/** Reports of supervisions and of dumbwaiters call a passed item so even where there was nothing to see. */
export const plainWording: Wording = (item, read) => {
  const words = wording(item, read)
  return read(item.code) === '1' ? { ...words, own: '合格' } : words
}
