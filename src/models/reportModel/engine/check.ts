import type { Read } from './fields'
import type { RecordForm } from './form'

export interface Check {
  /** Every field that the page highlights. */
  missing: string[]
  /** Why the save stops, or ''. */
  stop: string
}

/** What a save still lacks. Empty results are shown, but only required entries and the conclusion stop a save. */
export function requiredFieldsYz(form: RecordForm, read: Read, verifier?: string): Check {
  const empty = form.fields.filter((field) => !read(field.code))
  const required = empty.filter((field) => field.required)
  const inputs = required.some((field) => field.kind !== 'options' && field.kind !== 'tick')
  const choices = required.some((field) => field.kind === 'options' || field.kind === 'tick')
  const results = empty.filter((field) => field.kind === 'mark' && !field.optional && !field.hidden)
  const stop = inputs ? '请将输出框填写完整!' : choices ? '请将单选框选择完整!' : conclusionMissing(read, verifier, '请选择校核人!')
  return { missing: [...required, ...results].map((field) => field.code), stop }
}

/** The conditions of every submission: a conclusion, the next handler, a next inspection date. */
export function conclusionMissing(read: Read, handler: string | undefined, handlerMissing: string): string {
  if (!read('JYJL')) return '请选择检验结论!'
  if (handler === '') return handlerMissing
  return read('XCJYRQ') ? '' : '请选择下次检验日期!'
}
