import type { Grade, Read, Values } from './fields'
import type { RecordForm } from './form'

const passed = '1'
const failed = '2'

const failures = (form: RecordForm, read: Read, grade: Grade) => form.items.filter((item) => item.grade === grade && read(item.code) === '2').length

/** Key items may not fail; of the general items up to four may. */
export const periodicConclusion = (keyFailures: number, generalFailures: number) => (keyFailures > 0 || generalFailures > 4 ? failed : passed)

/** How a form's conclusion follows from its results. */
export const conclusionRules = {
  periodic(form, read) {
    const key = failures(form, read, 'B')
    const general = failures(form, read, 'C')
    return { JYJL: periodicConclusion(key, general), BNUM: String(key), CNUM: String(general) }
  },

  /** Any failed result of the table fails the lift; an untouched table has no conclusion. */
  supervision(form, read) {
    const results = form.items.flatMap((item) => item.fields.filter((field) => field.kind === 'mark').map((field) => read(field.code)))
    return { JYJL: results.includes('2') ? failed : results.some(Boolean) ? passed : '' }
  },

  escalatorSupervision(form, read) {
    return { JYJL: form.items.some((item) => read(item.code) === '2') ? failed : passed }
  },

  /** The periodic thresholds without counts, where a general item's result is derived from two columns. */
  dualColumn(form, read) {
    return { JYJL: periodicConclusion(failures(form, read, 'B'), failures(form, read, 'C')) }
  },
} satisfies Record<string, (form: RecordForm, read: Read) => Values>

export const conclude = (form: RecordForm, read: Read): Values => conclusionRules[form.conclusion](form, read)
