import type { MarkField, TextField } from './fields'
import type { ClauseItem, Regulation } from './regulation'
import type { Item } from './sections'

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

/** The sub-item whose result judges this one: itself, or another where the item has no result for it. */
export const judgedWith = (item: Item | undefined, subs: ClauseItem['subs'], sub: string) =>
  (!item?.fields.some((field) => field.kind === 'mark' && field.clause === sub) && subs[sub]!.within) || sub

/** What the regulation says beside a result. Where check points are judged below it, their words stand there, and it keeps its title. */
export function wordsFor({ items }: Regulation, item: Item, result: MarkField) {
  const { clause = '' } = result
  const { subs = {} } = items[item.number] ?? {}
  const { mark = '', title = '', common = '' } = subs[clause] ?? {}
  const texts = Object.keys(subs).filter((sub) => judgedWith(item, subs, sub) === clause).map((sub) => subs[sub]!.text)
  const text = hasPoints(item, result) ? common || (title ? '' : '以下各点综合判定') : texts.join('')
  return { mark, title, text }
}
