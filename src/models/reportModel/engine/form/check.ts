import { getNowFormatDate } from '@/common/dates'
import { isNumber } from '@/common/validators'
import { secondInspector, type Field, type Read } from './fields'
import type { RecordForm } from './form'
import { lacksCells } from './landings'
import type { Mode } from './saving'

export interface Check {
  /** Every field that the page highlights, and "handler" for the choice of a person; those that stop the save come first. */
  missing: string[]
  /** Why the save stops, or ''. */
  stop: string
}

/** Whether a field, or a cell of it that a save asks for, has no value. A stored code that it doesn't offer chooses nothing. */
export const isEmpty = (field: Field, read: Read) =>
  !read(field.code) ||
  (field.kind === 'landings' && lacksCells(field, read)) ||
  (field.kind === 'options' && !field.options.some(({ code }) => code === read(field.code)))

const isUnnamed = ({ fields }: RecordForm, { code }: Field, read: Read) =>
  fields.some((field) => field.kind === 'text' && field.names?.includes(code) && !read(field.code))

/** Whether a save asks for this result. One that follows from others, or that its item got without it, may stay empty. */
function isAsked(form: RecordForm, field: Field, read: Read): boolean {
  if (field.kind !== 'mark' || field.optional || field.hidden || field.pair || isUnnamed(form, field, read)) return false
  const above = form.byCode.get(field.above ?? '')
  return !(field.clause?.includes('.') && above?.kind === 'mark' && !above.hidden && read(above.code))
}

/** Whether a name is missing beside what it names; "/" says nothing, be it typed or a mark. */
export const lacksName = ({ byCode }: RecordForm, field: Field, read: Read) =>
  field.kind === 'text' && field.names?.some((code) => !['', byCode.get(code)?.kind === 'mark' ? '3' : '/'].includes(read(code)))

export const resultsMissing = '请将检验项选择完整!'

const missingResults = (form: RecordForm, read: Read) => form.fields.filter((field) => isEmpty(field, read) && isAsked(form, field, read)).map((field) => field.code)

const entriesMissing = '请将输出框填写完整!'
const choicesMissing = '请将单选框选择完整!'

/** What tells which lift it is, and whose. */
const identity = ['SBDM', 'SYDWMC']

/**
 * The check of a submission. It says which lift it is about, and a lift passes only when it was inspected. One that fails may have
 * been left at a grave fault, but not where every save asks for all results.
 */
function submitted(form: RecordForm, read: Read, { missing, stop }: Check): Check {
  const unnamed = identity.some(read) ? [] : identity.filter((code) => form.byCode.has(code))
  const choices = form.fields.filter((field) => field.kind === 'options' && field.required && isEmpty(field, read)).map(({ code }) => code)
  const results = read('JYJL') === '1' || form.saving.resultsMissing ? missingResults(form, read) : []
  return {
    missing: [...new Set([...unnamed, ...missing, ...choices, ...results])],
    stop: [unnamed.length && entriesMissing, stop, choices.length && choicesMissing, results.length && resultsMissing].find(Boolean) || '',
  }
}

/**
 * What a save still lacks. Empty results are shown, but only required entries, the conclusion and the next date stop it,
 * and results where the form has a message for them.
 */
export function requiredFieldsYz(form: RecordForm, read: Read, verifier?: string, stopsAtResults = ''): Check {
  const empty = form.fields.filter((field) => isEmpty(field, read))
  const codes = (fields: typeof empty) => fields.map((field) => field.code)
  const isChoice = ({ kind }: Field) => kind === 'options' || kind === 'tick' || kind === 'landings'
  const required = empty.filter((field) => field.required || lacksName(form, field, read))
  const inputs = codes(required.filter((field) => !isChoice(field) && field.kind !== 'drawing'))
  const choices = codes(required.filter(isChoice))
  const drawings = codes(required.filter((field) => field.kind === 'drawing'))
  const results = missingResults(form, read)
  const ending = conclusionMissing(form, read, verifier, '请选择校核人!')
  return {
    missing: [...inputs, ...choices, ...drawings, ...ending.missing, ...results],
    stop: [
      inputs.length && entriesMissing,
      choices.length && choicesMissing,
      drawings.length && '请将签名选择完整!',
      ending.stop,
      results.length && stopsAtResults,
    ].find(Boolean) || '',
  }
}

/**
 * What a record says, and that it is inspected today where it doesn't tell its date. The next inspection that a stored one
 * had before may have gone by since.
 */
export const dated = (read: Read, before?: string): Read =>
  (code) => read(code) || (code === 'JYRQ' && read('XCJYRQ') !== before ? getNowFormatDate() : '')

/** Why no save takes what a field holds, or ''. */
export function objection(field: Field, read: Read): string {
  const entry = read(field.code)
  if (field.kind === 'text' && field.whole && entry && !isNumber(entry) && !(field.whole === 'orZero' && entry === '0')) return '设备技术参数请填写整数!'
  // "/" is no date.
  if (field.code === 'XCJYRQ' && /^\d{4}-/.test(entry) && entry <= read('JYRQ')) return '下次检验日期应晚于检验日期!'
  return ''
}

/** The conditions of every submission: a conclusion, the next handler, mostly a next inspection date, and numbers as the form wants them. */
export function conclusionMissing(form: RecordForm, read: Read, handler: string | undefined, handlerMissing: string, needed = ['JYJL', 'XCJYRQ']): Check {
  const empty = needed.filter((code) => form.byCode.has(code) && isEmpty(form.byCode.get(code)!, read))
  const wrong = form.fields.filter((field) => objection(field, read))
  const missing = [...(handler === '' ? ['handler'] : []), ...empty, ...wrong.map((field) => field.code)]
  if (empty.includes('JYJL')) return { missing, stop: `请选择${form.byCode.get('JYJL')!.label}!` }
  if (handler === '') return { missing, stop: handlerMissing }
  return { missing, stop: empty.length ? '请选择下次检验日期!' : wrong[0] ? objection(wrong[0], read) : '' }
}

/** The check of a record that is saved; `verifier` is '' when a submission names none, and absent where nothing is submitted. */
export function checkRecord(form: RecordForm, read: Read, mode: Mode, verifier?: string): Check {
  const { verifierMissing, resultsMissing, wide } = form.saving
  const state = mode === 'new' ? 'new' : 'changed'
  const check = requiredFieldsYz(form, read, verifier, resultsMissing?.[state])
  const { missing, stop } = verifier === undefined ? check : submitted(form, read, check)
  const alone = mode === 'new' && form.byCode.has(secondInspector) && !read(secondInspector)
  return {
    missing: alone ? [secondInspector, ...missing] : missing,
    stop: (verifier === '' && verifierMissing) || (alone && '请选择检验人员!') || wide?.[state].find((words) => words.normalize('NFKC') === stop) || stop,
  }
}

/** The check of a record that its verifier passes on. */
export function checkForAudit(form: RecordForm, read: Read, auditor: string): Check {
  const { auditAsks } = form.saving
  if (auditAsks === 'everything' && auditor) return checkRecord(form, read, 'verifier', auditor)
  return submitted(form, read, conclusionMissing(form, read, auditor, '请选择审核人!', auditAsks === 'conclusion' ? ['JYJL'] : undefined))
}
