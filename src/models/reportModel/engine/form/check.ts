import { isNumber } from '@/common/validators'
import type { Field, Read } from './fields'
import type { RecordForm } from './form'

export interface Check {
  /** Every field that the page highlights, and "handler" for the choice of a person; those that stop the save come first. */
  missing: string[]
  /** Why the save stops, or ''. */
  stop: string
}

/** What a save still lacks. Empty results are shown, but only required entries, the conclusion and the next date stop it. */
export function requiredFieldsYz(form: RecordForm, read: Read, verifier?: string): Check {
  const empty = form.fields.filter((field) => !read(field.code))
  const codes = (fields: typeof empty) => fields.map((field) => field.code)
  const isChoice = (field: (typeof empty)[number]) => field.kind === 'options' || field.kind === 'tick'
  const required = empty.filter((field) => field.required)
  const inputs = codes(required.filter((field) => !isChoice(field)))
  const choices = codes(required.filter(isChoice))
  const results = codes(empty.filter((field) => field.kind === 'mark' && !field.optional && !field.hidden))
  const ending = conclusionMissing(form, read, verifier, '请选择校核人!')
  return {
    missing: [...inputs, ...choices, ...ending.missing, ...results],
    stop: inputs.length ? '请将输出框填写完整!' : choices.length ? '请将单选框选择完整!' : ending.stop,
  }
}

/** Whether an entry is one that no save takes. */
export const isWrong = (field: Field, entry: string) => field.kind === 'text' && field.whole === true && entry !== '' && !isNumber(entry)

/** The conditions of every submission: a conclusion, the next handler, mostly a next inspection date, and numbers as the form wants them. */
export function conclusionMissing(form: RecordForm, read: Read, handler: string | undefined, handlerMissing: string, needed = ['JYJL', 'XCJYRQ']): Check {
  const empty = needed.filter((code) => !read(code))
  const wrong = form.fields.filter((field) => isWrong(field, read(field.code))).map((field) => field.code)
  const missing = [...empty, ...wrong]
  if (!read('JYJL')) return { missing, stop: '请选择检验结论!' }
  if (handler === '') return { missing: ['handler', ...missing], stop: handlerMissing }
  return { missing, stop: empty.length ? '请选择下次检验日期!' : wrong.length ? '设备技术参数请填写整数!' : '' }
}
