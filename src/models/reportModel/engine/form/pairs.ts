import type { MarkField, Pair, Read } from './fields'
import type { RecordForm } from './form'
import type { Reaction } from './reactions'
import type { Item } from './sections'

/** By the result of the documents, then that on site; what is missing can't be. */
const results: Record<string, Record<string, string>> = { 1: { 3: '1' }, 2: { 1: '1', 2: '2' }, 3: { 3: '3' } }
const starredResults: Record<string, Record<string, string>> = { 1: { 1: '1', 2: '2', 3: '1' }, 2: { 1: '1', 2: '2' }, 3: {} }

/** An item's result from the two it was judged by: '' until both are there, undefined where they can't stand together. */
export function pairResult(documents: string, site: string, starred = false): string | undefined {
  const row = (starred ? starredResults : results)[documents]
  return row && site ? row[site] : ''
}

/** What can be chosen now: on site only what can stand beside the result of the documents. What the record holds is always there. */
export function choicesOf({ code, offers, siteOf }: MarkField, read: Read): string[] {
  const fitting = [...offers].filter((choice) => !siteOf || pairResult(read(siteOf.documents), choice, siteOf.starred) !== undefined)
  return [...new Set([...fitting, ...read(code)])]
}

/** Results that can't stand together leave the one on site to be chosen anew. */
export const pairReaction = (code: string, { documents, site, starred }: Pair): Reaction => ({
  of: [documents, site],
  sets(read, _, say) {
    const result = pairResult(read(documents), read(site), starred)
    if (result !== undefined) return { [code]: result }
    say('请重新选择!')
    return { [code]: '', [site]: '' }
  },
})

/** A general item judged twice: what stands below it tells the result of the documents. */
export function inTwoColumns(item: Item): Item {
  const [own, ...below] = item.fields
  if (item.grade !== 'C' || own?.kind !== 'mark') return item
  const numbers = own.code.slice(1)
  const pair = { documents: `Z${numbers}`, site: `X${numbers}` }
  return {
    ...item,
    fields: [
      { ...own, pair },
      { kind: 'mark', code: pair.documents, label: '资料确认', offers: '123' },
      { kind: 'mark', code: pair.site, label: '现场检验', offers: '123', siteOf: pair },
      ...below.map((field) => (field.kind === 'mark' && field.above === own.code ? { ...field, above: pair.documents, offers: '123' } : field)),
    ],
  }
}

/** An item's own result, behind the two from which it follows where it was judged twice. */
export function verdictsOf({ byCode }: RecordForm, { fields }: Item): { label: string; field: MarkField }[] {
  const own = fields[0] as MarkField
  const column = (label: string, code: string) => ({ label, field: byCode.get(code) as MarkField })
  return [...(own.pair ? [column('资料', own.pair.documents), column('现场', own.pair.site)] : []), { label: '结论', field: own }]
}
