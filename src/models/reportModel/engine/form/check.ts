import type { Read } from './fields'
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
  const ending = conclusionMissing(read, verifier, '请选择校核人!')
  return {
    missing: [...inputs, ...choices, ...ending.missing, ...results],
    stop: inputs.length ? '请将输出框填写完整!' : choices.length ? '请将单选框选择完整!' : ending.stop,
  }
}

/** The conditions of every submission: a conclusion, the next handler, mostly a next inspection date. */
export function conclusionMissing(read: Read, handler: string | undefined, handlerMissing: string, needed = ['JYJL', 'XCJYRQ']): Check {
  const missing = needed.filter((code) => !read(code))
  if (!read('JYJL')) return { missing, stop: '请选择检验结论!' }
  if (handler === '') return { missing: ['handler', ...missing], stop: handlerMissing }
  return { missing, stop: missing.length ? '请选择下次检验日期!' : '' }
}
