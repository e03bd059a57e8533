import type { MarkField, TextField } from './fields'
import type { Regulation } from './regulation'
import { clauseNumber, type Item } from './sections'

const pointsBelow = (item: Item, result: MarkField) => item.fields.some((field) => field.kind === 'mark' && field.above === result.code)

/** The item with the check points that the regulation tells below its sub-items: each has a result, and they roll up. */
export const withPoints = (item: Item, { items }: Regulation, extra: Partial<MarkField> = {}): Item => ({
  ...item,
  fields: item.fields.flatMap<MarkField | TextField>((field) => {
    if (field.kind !== 'mark' || !field.clause || pointsBelow(item, field)) return field
    const clauses = Object.keys(items[item.number]!.subs).filter((clause) => clause.startsWith(`${field.clause}.`))
    const points = clauses.map((clause, index): MarkField => ({
      kind: 'mark', code: `${field.code}_1_${index + 1}`, label: '', offers: '123', above: field.code, clause, ...extra,
    }))
    return [field, ...points]
  }),
})

/** What the regulation says beside a result. Where check points are judged below it, their words stand there, and it keeps its title. */
export function wordsFor({ items }: Regulation, item: Item, result: MarkField) {
  const { mark = '', title = '', text = '', common = '' } = items[item.number]?.subs[result.clause ?? ''] ?? {}
  const words = pointsBelow(item, result) ? common : text
  return { mark, title: title || (words ? '' : clauseNumber(result.clause)), text: words }
}
