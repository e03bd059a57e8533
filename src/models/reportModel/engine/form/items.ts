import type { Grade, MarkField, TextField } from './fields'
import { pointBelow } from './points'
import type { Item } from './sections'

type Part = (item: { code: string; offers: string }) => MarkField | TextField

/** A sub-item by its number. */
const subItem =
  (n: number, extra: Partial<MarkField> = {}): Part =>
  ({ code, offers }) => ({ kind: 'mark', code: `${code}_${n}`, label: '', offers, above: code, clause: String(n), ...extra })

/** An item of the regulation with its sub-items by number; a general item's sub-items also offer "Δ". */
export function item(number: string, grade: Grade, parts: (number | Part)[], printedGrade = grade): Item {
  const code = `P${number.replace('.', '_')}`
  const offers = grade === 'C' ? '1234' : '123'
  const own: MarkField = { kind: 'mark', code, label: number, offers: '123', grade }
  return { number, code, grade, printedGrade, fields: [own, ...parts.map((part) => (typeof part === 'number' ? subItem(part) : part)({ code, offers }))] }
}

/** A sub-item of a key item that offers "Δ" nonetheless. */
export const confirmable = (n: number) => subItem(n, { offers: '1234' })

/** A sub-item without a control: its measured value or the results below it judge it. */
export const judgedOnly = (n: number) => subItem(n, { hidden: true })

/** The certificates that a sub-item asks for, each with a result; the report shows the one that follows from them. */
export const certificates = (sub: number, count: number): Part[] => [
  judgedOnly(sub),
  ...Array.from({ length: count }, (_, index): Part => ({ code }) => pointBelow(`${code}_${sub}`, sub, index + 1)),
]

/** A measured value of an item, beside the result of the sub-item that it belongs to. */
export const measured =
  (ending: string, sub: number, label: string, unit: string, extra: Partial<TextField> = {}): Part =>
  ({ code }) => ({ kind: 'text', code: `${code}_${ending}`, label, unit, length: 20, required: true, number: true, beside: `${code}_${sub}`, ...extra })
