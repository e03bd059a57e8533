import { text, type Read, type Values } from './fields'
import type { RecordForm } from './form'
import { judgedWith } from './points'
import type { ClauseItem } from './regulation'
import type { Item } from './sections'

/** An item that a re-inspection repeats, as the server keeps it. */
export interface RepeatedItem {
  /** Its class, B or C; '' where neither a report nor a program has told it. */
  p0: string
  /** Its number with that of the sub-item, such as "2.8（4）". */
  p1: string
  /** What was found this time. */
  p2: string
  /** The result, and the conclusion that follows from it. */
  p3: string
  p4: string
}

const notJudged = (p1 = '', p0 = ''): RepeatedItem => ({ p0, p1, p2: '', p3: '', p4: '' })

/** The items of a report's list of failures. What doesn't read like one stands as it is. */
export const repeatedItems = (list: string): RepeatedItem[] =>
  list.split('、').filter(Boolean).map((entry) => {
    const [, name = entry, grade] = /^(.+):([BC])$/.exec(entry) ?? []
    return notJudged(name, grade)
  })

const codeAt = (index: number) => `P${index + 1}`
const nameCode = (code: string) => `${code}_3`

/** What a repeated item is called; '' for one that the inspector has not named. */
export const nameOf = ({ number, code }: Item, read: Read) => number || read(nameCode(code))

/** The numbers in an item's name: its own, and that of the sub-item. */
const numbersIn = (name: string) => /^(\d+\.\d+)(?:[（(](\d+)[)）])?$/.exec(name)?.slice(1) ?? []

/** What is listed as a key item stays one. Another program lists some of them as "C", as their results offer "Δ": there the failed form knows better. */
const classOf = ({ p0, p1 }: RepeatedItem, repeats?: RecordForm) =>
  p0 === 'B' ? p0 : (repeats?.items.find(({ number }) => number === numbersIn(p1)[0])?.grade ?? p0)

/** The item as a form has it, by its place in the list: its conclusion, its result and what was found. People name what no report has. */
function formItem({ p0, p1, p3 }: RepeatedItem, index: number, isReported: boolean): Item {
  const code = codeAt(index)
  // An item of unknown class must not pass as one that may fail.
  const grade = p0 === 'C' ? 'C' : 'B'
  // A "Δ" that another program has stored at a key item stays to be seen.
  const offers = grade === 'C' || p3 === '4' ? '1234' : '123'
  const name = text(nameCode(code), '复检项目', {
    placeholder: '如 2.8（4）',
    required: index === 0,
    names: [code, `${code}_1`],
    // Another item is to be judged anew.
    opens: [code, `${code}_1`],
  })
  return {
    number: isReported ? p1 : '',
    code,
    grade,
    printedGrade: grade,
    fields: [
      { kind: 'mark', code, label: '结论', offers: '123', grade },
      { kind: 'mark', code: `${code}_1`, label: '复检结果', offers, above: code },
      text(`${code}_2`, '复检情况', { length: 100 }),
      ...(isReported ? [] : [name]),
    ],
  }
}

/** Room for what the inspector names himself. */
const unnamed = Array.from({ length: 20 }, () => notJudged())

const isBlank = ({ p0, p1 }: RepeatedItem) => !p0 && !p1

/** The items of a record. Where no report tells what had failed, which a blank row says, there is room for more. */
export function formItems(items: RepeatedItem[], repeats?: RecordForm): Item[] {
  const areReported = items.some(({ p0 }) => p0) && !items.some(isBlank)
  if (!areReported) return [...items, ...unnamed].map((item, index) => formItem(item, index, false))
  return items.map((item, index) => formItem({ ...item, p0: classOf(item, repeats) }, index, item.p0 !== ''))
}

/** The items with their names. Where the inspector names them, one more stands ready, also between those in which something stands. */
export function shownItems({ items }: RecordForm, read: Read) {
  const named = items.map((item) => ({ ...item, name: nameOf(item, read) }))
  const next = named.find(({ name }) => !name)
  return named.filter((item) => item.name || item === next || item.fields.some(({ code }) => read(code)))
}

export const itemValues = (items: RepeatedItem[]): Values =>
  Object.fromEntries(
    items.flatMap(({ p1, p2, p3, p4 }, index) => {
      const code = codeAt(index)
      return [[code, p4], [`${code}_1`, p3], [`${code}_2`, p2], [nameCode(code), p1]]
    }),
  )

/**
 * The items as the server keeps them, in the order of the list. Behind those that people have named stands a blank row, as
 * earlier programs send one where a report lists nothing.
 */
export function sentItems({ items }: RecordForm, read: Read): RepeatedItem[] {
  const named = items
    .map((item) => ({ p0: item.grade, p1: nameOf(item, read), p2: read(`${item.code}_2`), p3: read(`${item.code}_1`), p4: read(item.code) }))
    .filter(({ p1 }) => p1)
  return items.some(({ number }) => number) ? named : [...named, notJudged()]
}

/** What the regulation says of a repeated item: of a whole one, what it says of each sub-item that the form has. */
export function clauseOf({ regulation, items }: RecordForm, name: string): ClauseItem | undefined {
  const [number = '', only] = numbersIn(name)
  const clause = regulation.items[number]
  if (!clause) return undefined
  const item = items.find((one) => one.number === number)
  const judged = item?.fields.flatMap((field) => (field.kind === 'mark' && field.clause) || [])
  const isMeant = (sub: string) => (only ? sub === only : judged?.includes(sub) && !sub.includes('.'))
  return { ...clause, subs: Object.fromEntries(Object.entries(clause.subs).filter(([sub]) => isMeant(judgedWith(item, clause.subs, sub)))) }
}
