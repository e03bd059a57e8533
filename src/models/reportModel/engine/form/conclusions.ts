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

/** Under supervision nothing is concluded before something has been judged. */
const onceJudged =
  (conclude: Conclusion): Conclusion =>
  (form, read) =>
    form.items.some((item) => item.fields.some((field) => field.kind === 'mark' && read(field.code))) ? conclude(form, read) : { JYJL: '' }

export const supervisionConclusion = onceJudged(periodicConclusion)

/** Any failed result of the table fails the lift. */
export const dumbwaiterConclusion = onceJudged(({ items }, read) => ({
  JYJL: items.some((item) => item.fields.some((field) => field.kind === 'mark' && read(field.code) === '2')) ? failed : passed,
}))

/** Any failed item fails the escalator. */
export const escalatorConclusion = onceJudged(({ items }, read) => ({ JYJL: items.some((item) => read(item.code) === '2') ? failed : passed }))
