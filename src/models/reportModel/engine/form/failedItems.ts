import type { Read } from './fields'
import type { RecordForm } from './form'

/** The failed sub-items as the correspondence sheets and the re-inspection read them: "2.8（4）:B、3.11（1）:C". */
export function failedItems(form: RecordForm, read: Read): string {
  return form.fields
    .filter((field) => field.kind === 'mark' && field.groups && read(field.code) === '2')
    .map((field) => {
      const numbers = field.code.slice(1).split('_')
      const last = numbers.pop()
      const general = field.kind === 'mark' && field.offers.includes('4') && !field.signs?.[4]
      return `${numbers.join('.')}（${last}）:${general ? 'C' : 'B'}`
    })
    .join('、')
}
