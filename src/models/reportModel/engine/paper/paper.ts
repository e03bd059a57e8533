import { inject, onMounted, provide, shallowReactive, type InjectionKey } from 'vue'
import type { DateKind } from '@/common/dates'
import type { Answer, Fields } from '@/common/postAjax'
import { toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { useWindow } from '@/host/windows'
import type { Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { told } from '../form/stored'
import type { ShownField } from '../form/views'
import { findTemplate, type Stored } from '../record/archive'
import { otherText } from './cells'

/** What the server holds, on a page that shows it. */
interface Paper {
  stored: Stored
  /** Why there is nothing to show, or ''. */
  failure: string
  read: (code: string, kind?: DateKind) => string
  load: () => Promise<void>
  find: () => Promise<Answer<Stored | null>>
  /** The fields that differ from another source, with what that one says. */
  others: Values
}

/** A stored record or report, which nobody can change. */
interface FormPaper extends Paper {
  form: RecordForm
  /** The number under which the server holds it. */
  code: string
}

const paperKey: InjectionKey<Paper> = Symbol('paper')

/** The paper around a cell. */
export const usePaper = () => inject(paperKey)!
export const useFormPaper = () => usePaper() as FormPaper

/** Shows what `find` brings. `codes` translates those that its author writes otherwise. */
export function showPaper(find: () => Promise<Answer<Stored | null>>, codes: Record<string, Values> = {}): Paper {
  const paper: Paper = shallowReactive({
    stored: {},
    failure: '',
    read(code: string, kind?: DateKind) {
      const value = told(code, textOf(paper.stored[code]), kind)
      return codes[code]?.[value] ?? value
    },
    async load() {
      paper.failure = ''
      const answer = await waiting(find)
      if (answer.data) {
        paper.stored = answer.data
        return
      }
      if (!answer.ok && answer.why === 'failed') toast(answer.message)
      paper.failure = answer.ok ? '没有找到对应的内容。' : answer.message || '内容没有加载成功。'
    },
    find,
    others: {},
  })
  provide(paperKey, paper)
  useWindow().landscape()
  onMounted(paper.load)
  return paper
}

/** Opens the record or report that the server holds under a code. */
export const openPaper = (form: RecordForm, request: Fields & { REPORTCODE: string }, codes?: Record<string, Values>): FormPaper =>
  Object.assign(showPaper(() => findTemplate(request), codes), { form, code: request.REPORTCODE })

/** Tells a cell's field, and what another source says where that differs: a tap on the cell shows it. */
export function cellMarks(paper: Paper, field: ShownField) {
  const other = paper.others[field.code]
  return { 'data-field': field.code, 'data-other': other === undefined ? undefined : otherText(field, other) }
}
