import type { Read, Values } from './fields'
import type { RecordForm } from './form'

type Judged = Pick<RecordForm, 'items' | 'conclusion'>

const passed = '1'
const failed = '2'

/** Key items, those of class A among them, may not fail; of the general items up to four may. */
function periodic(form: Judged, read: Read) {
  const failures = form.items.filter((item) => read(item.code) === '2')
  const general = failures.filter((item) => item.grade === 'C').length
  const key = failures.length - general
  return { JYJL: key > 0 || general > 4 ? failed : passed, BNUM: String(key), CNUM: String(general) }
}

/** How a form's conclusion follows from its results. */
export const conclusionRules = {
  periodic,

  /** Any failed result of the table fails the lift; an untouched table has no conclusion. */
  supervision(form, read) {
    const results = form.items.flatMap((item) => item.fields.filter((field) => field.kind === 'mark').map((field) => read(field.code)))
    return { JYJL: results.includes('2') ? failed : results.some(Boolean) ? passed : '' }
  },

  escalatorSupervision(form, read) {
    return { JYJL: form.items.some((item) => read(item.code) === '2') ? failed : passed }
  },

  /** What had failed doesn't pass before all of it has been judged again. */
  reinspection(form, read) {
    const { JYJL } = periodic(form, read)
    return { JYJL: JYJL === passed && form.items.some(({ number, code }) => number && !read(code)) ? '' : JYJL }
  },

  /** The periodic thresholds without counts, where a general item's result is derived from two columns. */
  dualColumn: (form, read) => ({ JYJL: periodic(form, read).JYJL }),
} satisfies Record<string, (form: Judged, read: Read) => Values>

export const conclude = (form: Judged, read: Read): Values => conclusionRules[form.conclusion](form, read)
