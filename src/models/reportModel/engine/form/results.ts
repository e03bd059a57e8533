import type { MarkField, Read } from './fields'
import type { Item } from './sections'

/** Item result codes as the record, the report and the report's conclusions read them. */
const marks: Record<string, string> = { 1: '√', 2: '×', 3: '/', 4: 'Δ', 5: '○' }
const reportResults: Record<string, string> = { 1: '符合', 2: '不符合', 3: '无此项', 4: '资料确认符合', 5: '○' }
const reportConclusions: Record<string, string> = { 1: '合格', 2: '不合格', 3: '一', 4: 'Δ', 5: '○' }

/** The sign that a control offers for a code. */
export const signOf = (field: MarkField, code: string) => field.signs?.[code] ?? marks[code]

/** What a tap makes of a box with one mark: the marks in turn, then none. */
export const nextMark = ({ offers }: MarkField, code: string) => (code ? (offers[offers.indexOf(code) + 1] ?? '') : offers[0]!)

export const jyResult = (code: string) => marks[code] ?? ''
export const jyReportResult = (code: string) => reportResults[code] ?? ''
export const jyReportConclusion = (code: string) => reportConclusions[code] ?? ''

/** How papers say of an item, or of a part of it, that it failed. */
export const failures = ['×', '不符合', '不合格']

/** What a report says of an item, and of each result below it. */
export type Wording = (item: Item, read: Read) => { own: string; sub: (code: string) => string }

export const inWords: Wording = ({ code }, read) => ({ own: jyReportConclusion(read(code)), sub: jyReportResult })
export const inMarks: Wording = ({ code }, read) => ({ own: jyResult(read(code)), sub: jyResult })

/** An item's result from those of its sub-items; undefined when they leave it as it is. */
export function resultRollUp(values: string[]): string | undefined {
  if (values.every((value) => value === '1')) return '1'
  if (values.every((value) => value === '3')) return '3'
  if (values.includes('2')) return '2'
  if (values.every((value) => value === '1' || value === '3' || value === '4')) return '1'
  if (values.includes('')) return ''
  return undefined
}

/** What people read of a measured value: some programs store the largest of no numbers. */
export const toldMeasure = (stored: string) => (stored.endsWith('Infinity') ? '/' : stored)

/** The first number in an entry, with at most two decimals. */
export const withTwoDecimals = (entry: string) => /\d+(\.\d{0,2})?/.exec(entry)?.[0] ?? ''

/** The number that a text stands for: nothing is 0, and what is no number compares with none. */
export function numberOf(text: string): number {
  const entry = text.trim()
  if (!entry) return 0
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(entry) ? Number(entry) : NaN
}
