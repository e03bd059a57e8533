import { textOf } from '@/host/text'
import type { MarkField, Read } from './fields'
import type { RecordForm } from './form'
import type { Item } from './sections'

/**
 * The failed results that explain why an item failed. One without a control stands for those below it; what was measured
 * there counts only as long as a person doesn't conclude otherwise.
 */
function failedBelow(results: MarkField[], code: string, read: Read): MarkField[] {
  return results
    .filter((field) => field.above === code)
    .flatMap((field) => {
      const lower = field.hidden ? failedBelow(results, field.code, read) : []
      const fails = read(field.code) === '2' && (!field.hidden || ['', '2'].includes(read(code)))
      return lower.length || !fails ? lower : field
    })
}

/** What has failed of an item, as papers number it: its sub-items, or the item itself where none of them explains it. */
export function failuresOf({ number, fields }: Item, read: Read): string[] {
  const results = fields.filter((field): field is MarkField => field.kind === 'mark')
  const { code, pair } = results[0]!
  const failed = read(code) === '2'
  // What the papers leave open may have been found in order on site.
  const below = pair && !failed ? [] : failedBelow(results, pair?.documents ?? code, read)
  if (failed && !below.length) return [number]
  return below.map((field) => {
    const numbers = field.code.slice(1).split('_')
    const last = numbers.pop()
    return `${numbers.join('.')}（${last}）`
  })
}

/** What failed, as letters and re-inspections read it: "2.8（4）:B、3.11（1）:C", and "2.8:B" for an item that failed by itself. */
export const failedItems = ({ items }: Pick<RecordForm, 'items'>, read: Read): string =>
  items.flatMap((item) => failuresOf(item, read).map((failure) => `${failure}:${item.grade === 'C' ? 'C' : 'B'}`)).join('、')

/**
 * What had failed by a report: its list as it stands, and behind it each failed item of which that names nothing. Earlier
 * programs list no item that failed as a whole. Where the form isn't known, the list is all there is.
 */
export function reportedFailures(report: Record<string, unknown>, form?: RecordForm): string {
  const list = textOf(report.UNQUALIFIED)
  const entries = list.split('、')
  const isListed = ({ number }: Item) => entries.some((entry) => entry.startsWith(number) && !/^\d/.test(entry.slice(number.length)))
  const others = (form?.items ?? []).filter((item) => !isListed(item))
  return [list, failedItems({ items: others }, (code) => textOf(report[code]))].filter(Boolean).join('、')
}
