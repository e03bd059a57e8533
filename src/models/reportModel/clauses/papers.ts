import type { Clause, Regulation } from '../engine/form/regulation'

/** What every regulation asks for in the same words. */
export const workers = '施工现场作业人员持有特种设备作业人员证。'
export const workRecords = '有施工过程记录和自检报告，检查和试验项目齐全、内容完整，施工和验收手续齐全。'

/** What stands below a sub-item as "4.1", "4.2" and so on: a record may judge each of them, the report judges all in one. */
const points = (sub: string, texts: string[]): Record<string, Clause> =>
  Object.fromEntries(texts.map((text, index) => [`${sub}.${index + 1}`, { title: `(${sub})${String.fromCodePoint(0x2460 + index)}`, text }]))

/** The papers that 1.1(4) asks for. */
export const certificates = (papers: string[]) => points('4', papers.map((paper) => `有${paper}。`))

/** The sub-items with their check points, which bars part in the texts. What ends with a colon is said for all of them. */
export function pointed(subs: Record<string, Clause>) {
  const all: Record<string, Clause> = {}
  for (const [sub, clause] of Object.entries(subs)) {
    const parts = clause.text.split('|')
    const common = parts[0]!.endsWith('：') ? parts.shift() : ''
    all[sub] = { ...clause, text: clause.text.replaceAll('|', ''), common }
    if (parts.length > 1) Object.assign(all, points(sub, parts.map((part) => part.replace(/^[①-⑳]/, '').replace(/[，；]$/, '。'))))
  }
  return all
}

const unmarked = <Marked extends Pick<Clause, 'mark'>>({ mark, ...others }: Marked) => others

/** The items as a new installation has to meet them: nothing may be left out. */
export const inFull = (items: Regulation['items']): Regulation['items'] =>
  Object.fromEntries(
    Object.entries(items).map(([number, item]) => [
      number,
      { ...unmarked(item), subs: Object.fromEntries(Object.entries(item.subs).map(([sub, clause]) => [sub, unmarked(clause)])) },
    ]),
  )
