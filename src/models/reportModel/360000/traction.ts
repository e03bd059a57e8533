import { tractionSupervision } from '../clauses/traction'
import { text, type MarkField, type TextField } from '../engine/form/fields'
import { inTwoColumns } from '../engine/form/pairs'
import { withPoints } from '../engine/form/points'
import { appendix, type Item } from '../engine/form/sections'

/** One that other programs number like a sub-item. */
const numbered = <F extends { code: string }>(field: F): F => (field.code === 'P3_11_1_1_2' ? { ...field, code: 'P3_11_2' } : field)

/** The region's item, with what is measured there. `point` is what its check points have in common. */
export function finer(entry: Item, measured: TextField[] = [], point: Partial<MarkField> = {}): Item {
  const { fields, ...item } = inTwoColumns(withPoints(entry, tractionSupervision, point))
  return { ...item, fields: [...fields.map(numbered), ...measured] }
}

export const loads = ['30%', '40%', '45%', '50%', '60%']
export const current = (place: number, label: string) => text(`F3_${place}`, label, { length: 20, number: true, recordOnly: true })

/** The motor currents of the balance test: those up come first. */
export const currents = appendix('currents', '平衡系数测试记录表', {
  fine: true,
  fields: loads.flatMap((load, index) => [current(index + 1, `${load} 上行`), current(index + 6, `${load} 下行`)]),
})
