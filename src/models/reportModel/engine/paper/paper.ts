import { inject, onMounted, provide, shallowReactive, type InjectionKey } from 'vue'
import { postAjax, type Fields } from '@/common/postAjax'
import { toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { useWindow } from '@/host/windows'
import type { Read, Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { otherText } from './cells'
import type { ShownField } from '../form/views'

/** A stored record or report that a page shows and nobody can change. */
interface Paper {
  form: RecordForm
  /** The number under which the server holds it. */
  code: string
  stored: Record<string, unknown>
  /** Why there is nothing to show, or ''. */
  failure: string
  read: Read
  load: () => Promise<void>
  /** The fields that differ from another source, with what that one says. */
  others: Values
}

const paperKey: InjectionKey<Paper> = Symbol('paper')

/** The paper around a cell. */
export const usePaper = () => inject(paperKey)!

/** Opens what the server holds under a code. `codes` translates those that its author writes otherwise. */
export function openPaper(form: RecordForm, request: Fields & { REPORTCODE: string }, codes: Record<string, Values> = {}): Paper {
  const paper: Paper = shallowReactive({
    form,
    code: request.REPORTCODE,
    stored: {},
    failure: '',
    read(code: string) {
      const value = textOf(paper.stored[code])
      return codes[code]?.[value] ?? value
    },
    async load() {
      paper.failure = ''
      const answer = await waiting(() => postAjax<Record<string, unknown> | null>('/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap', request))
      if (answer.data) {
        paper.stored = answer.data
        return
      }
      if (!answer.ok && answer.why === 'failed') toast(answer.message)
      paper.failure = answer.ok ? '没有找到对应的内容。' : answer.message || '内容没有加载成功。'
    },
    others: {},
  })
  provide(paperKey, paper)
  useWindow().landscape()
  onMounted(paper.load)
  return paper
}

/** Tells a cell's field, and what another source says where that differs: a tap on the cell shows it. */
export function cellMarks(paper: Paper, field: ShownField) {
  const other = paper.others[field.code]
  return { 'data-field': field.code, 'data-other': other === undefined ? undefined : otherText(field, other) }
}
