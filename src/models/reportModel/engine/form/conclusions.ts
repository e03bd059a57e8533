import type { Read, Values } from './fields'
import type { RecordForm } from './form'

/** How a form's conclusion follows from its results. */
export type Conclusion = (form: Pick<RecordForm, 'items'>, read: Read) => Values

const passed = '1'
const failed = '2'

/** Key items, those of class A among them, may not fail; of the general items up to four may. */
export const periodicConclusion: Conclusion = ({ items }, read) => {
  const failures = items.filter((item) => read(item.code) === '2')
  const general = failures.filter((item) => item.grade === 'C').length
  const key = failures.length - general
  return { JYJL: key > 0 || general > 4 ? failed : passed, BNUM: String(key), CNUM: String(general) }
}

/** Any failed result of the table fails the lift; an untouched table has no conclusion. */
export const supervisionConclusion: Conclusion = ({ items }, read) => {
  const results = items.flatMap((item) => item.fields.filter((field) => field.kind === 'mark').map((field) => read(field.code)))
  return { JYJL: results.includes('2') ? failed : results.some(Boolean) ? passed : '' }
}

export const escalatorConclusion: Conclusion = ({ items }, read) => ({ JYJL: items.some((item) => read(item.code) === '2') ? failed : passed })
