import { text, type Read, type Values } from './fields'
import type { RecordForm } from './form'
import type { Item } from './sections'

/** An item that a re-inspection repeats, as the server keeps it. */
export interface RepeatedItem {
  /** Its class, B or C. */
  p0: string
  /** Its number with that of the sub-item, such as "2.8（4）". */
  p1: string
  /** What was found this time. */
  p2: string
  /** The result, and the conclusion that follows from it. */
  p3: string
  p4: string
}

/** The items of a report's list of failures. What doesn't read like one stands as it is; no list at all leaves one blank row. */
export const repeatedItems = (list: string): RepeatedItem[] =>
  list.split('、').map((entry) => {
    const [, p1 = entry, p0 = ''] = /^(.+):([BC])$/.exec(entry) ?? []
    return { p0, p1, p2: '', p3: '', p4: '' }
  })

/** The item as a form has it, by its place in the list: its conclusion, its result and what was found. */
export function formItem({ p0, p1 }: RepeatedItem, index: number): Item {
  const code = `P${index + 1}`
  // An item of unknown class must not pass as one that may fail.
  const grade = p0 === 'C' ? 'C' : 'B'
  // From a blank row nothing follows: the inspector concludes himself.
  const judges = p1 !== ''
  return {
    number: p1,
    code,
    grade,
    printedGrade: grade,
    fields: [
      { kind: 'mark', code, label: '结论', offers: '123', ...(judges && { grade }) },
      { kind: 'mark', code: `${code}_1`, label: '复检结果', offers: grade === 'C' ? '1234' : '123', ...(judges && { above: code }) },
      text(`${code}_2`, '复检情况', { length: 100 }),
    ],
  }
}

export const itemValues = (items: RepeatedItem[]): Values =>
  Object.assign({}, ...items.map(({ p2, p3, p4 }, index) => ({ [`P${index + 1}`]: p4, [`P${index + 1}_1`]: p3, [`P${index + 1}_2`]: p2 })))

/** The items as the server keeps them, in the order of the list. */
export const sentItems = ({ items }: RecordForm, read: Read): RepeatedItem[] =>
  items.map(({ code, number, grade }) => ({ p0: number && grade, p1: number, p2: read(`${code}_2`), p3: read(`${code}_1`), p4: read(code) }))
