import type { MarkField, TextField } from './fields'
import type { Regulation } from './regulation'
import { clauseNumber, type Item } from './sections'

/** The result of a check point below a sub-item. */
export const pointBelow = (result: string, clause: string | number, point: number, extra: Partial<MarkField> = {}): MarkField => ({
  kind: 'mark', code: `${result}_1_${point}`, label: '', offers: '123', above: result, clause: `${clause}.${point}`, ...extra,
})

const hasPoints = (item: Item, result: MarkField) => item.fields.some((field) => field.kind === 'mark' && field.above === result.code)

/** The item with the check points that the regulation tells below its sub-items: each has a result, and they roll up. */
export const withPoints = (item: Item, { items }: Regulation, extra: Partial<MarkField> = {}): Item => ({
  ...item,
  fields: item.fields.flatMap<MarkField | TextField>((field) => {
    if (field.kind !== 'mark' || !field.clause || hasPoints(item, field)) return field
    const told = Object.keys(items[item.number]!.subs).filter((clause) => clause.startsWith(`${field.clause}.`))
    return [field, ...told.map((_, index) => pointBelow(field.code, field.clause!, index + 1, extra))]
  }),
})

/** What the regulation says beside a result. Where check points are judged below it, their words stand there, and it keeps its title. */
export function wordsFor({ items }: Regulation, item: Item, result: MarkField) {
  const { mark = '', title = '', text = '', common = '' } = items[item.number]?.subs[result.clause ?? ''] ?? {}
  const words = hasPoints(item, result) ? common : text
  return { mark, title: title || (words ? '' : clauseNumber(result.clause)), text: words }
}
