import type { Wording } from '../engine/form/results'

/** What a passed result below an item is called: by which of the two it was found to conform. */
function passed(result: string, documents: string, site: string): string {
  if (result === '3' || (documents === '3' && site === '3')) return '无此项'
  return result === '1' && documents === '1' ? '资料确认符合' : '符合'
}

/** The report's words for an item and for what stands below it. What nobody has judged says nothing. */
export const wording: Wording = ({ fields: [own] }, read) => {
  const pair = own?.kind === 'mark' ? own.pair : undefined
  const result = read(own!.code)
  const documents = pair ? read(pair.documents) : ''
  const pass = passed(result, documents, pair ? read(pair.site) : '')
  const conclusions: Record<string, string> = { 1: pass === '无此项' ? '—' : '合格', 2: '不合格', 3: '—', 4: '合格' }
  // What the documents lack conforms on site.
  const results: Record<string, string> = { 1: pass, 2: documents === '2' && result === '1' ? pass : '不符合', 3: '无此项', 4: '资料确认符合' }
  return { own: conclusions[result] ?? '', sub: (code) => results[code] ?? '' }
}

/** Reports of supervisions and of dumbwaiters call a passed item so even where there was nothing to see. */
export const plainWording: Wording = (item, read) => {
  const words = wording(item, read)
  return read(item.code) === '1' ? { ...words, own: '合格' } : words
}
