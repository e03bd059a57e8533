import type { Read } from './fields'
import type { RecordForm } from './form'

/** The failed sub-items as the correspondence sheets and the re-inspection read them: "2.8（4）:B、3.11（1）:C". */
export function failedItems({ items }: RecordForm, read: Read): string {
  return items
    .flatMap(({ grade, fields }) => {
      const above = new Set(fields.map((field) => field.kind === 'mark' && field.above))
      // Of a result and those below it, only the lowest is told.
      const failed = fields.filter((field) => field.kind === 'mark' && field.above && !above.has(field.code) && read(field.code) === '2')
      return failed.map(({ code }) => {
        const numbers = code.slice(1).split('_')
        const last = numbers.pop()
        return `${numbers.join('.')}（${last}）:${grade === 'C' ? 'C' : 'B'}`
      })
    })
    .join('、')
}
