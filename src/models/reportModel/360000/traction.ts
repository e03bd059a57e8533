import { text, type MarkField, type TextField } from '../engine/form/fields'
import { inTwoColumns, withPoints } from '../engine/form/pairs'
import { appendix, type Item } from '../engine/form/sections'

/** How many check points stand below a sub-item. */
const points: Record<string, Record<number, number>> = {
  '2.1': { 1: 5 }, '2.5': { 1: 2 }, '2.7': { 3: 2 }, '2.8': { 4: 3, 5: 4, 6: 8, 7: 2, 9: 4 },
  '3.7': { 1: 2 }, '3.11': { 1: 1 }, '3.15': { 5: 2 },
  '4.1': { 1: 5, 2: 2 }, '4.6': { 2: 3 }, '4.8': { 2: 3 }, '4.10': { 1: 2 },
  '5.1': { 1: 5 }, '5.2': { 1: 2 }, '5.6': { 1: 3 },
  '6.3': { 1: 2 }, '6.6': { 1: 2 }, '6.7': { 1: 2 }, '6.8': { 1: 2 }, '6.9': { 1: 3 }, '6.10': { 1: 2 },
  '7.1': { 4: 2 }, '7.3': { 5: 2 }, '7.4': { 2: 2 },
  '8.2': { 1: 2 }, '8.6': { 1: 2 }, '8.12': { 1: 3 },
}

/** A second check point that is numbered like a sub-item. */
const lighting: MarkField = { kind: 'mark', code: 'P3_11_2', label: '', offers: '123', above: 'P3_11_1', clause: '1.2' }

/** The region's item, with what is measured there. `point` is what its check points have in common. */
export function finer(entry: Item, measured: TextField[] = [], point: Partial<MarkField> = {}): Item {
  const { fields, ...item } = inTwoColumns(withPoints(entry, points[entry.number] ?? {}, point))
  return { ...item, fields: [...fields, ...measured, ...(item.number === '3.11' ? [{ ...lighting, ...point }] : [])] }
}

export const loads = ['30%', '40%', '45%', '50%', '60%']
export const current = (place: number, label: string) => text(`F3_${place}`, label, { length: 20, number: true, recordOnly: true })

/** The motor currents of the balance test: those up come first. */
export const currents = appendix('currents', '平衡系数测试记录表', {
  fine: true,
  fields: loads.flatMap((load, index) => [current(index + 1, `${load} 上行`), current(index + 6, `${load} 下行`)]),
})
