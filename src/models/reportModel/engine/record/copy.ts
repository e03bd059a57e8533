import { session } from '@/common/session'
import { toast, waiting } from '@/host/dialogs'
import { pageStorage } from '@/host/storage'
import { prefillValues } from '../form/prefill'
import { fetchRecord } from './loading'
import { drawCurrents, mayDiscard, type RecordState } from './recordState'

/** "复制记录": the device remembers which record of the server it was, until the next copy. */
export function copyRecord({ form, code, loading }: RecordState) {
  if (!code || loading !== 'done') return toast('该报告尚未提交原始记录，请提交后再试！')
  pageStorage.set('copyType', String(form.selfType))
  pageStorage.set('copyRecord', code)
  pageStorage.set('copyUnitId', session('unitIdVq'))
  toast('复制成功！')
}

/** "粘贴记录": takes over what the copied record says. It stays this lift's record, with its own people. */
export async function pasteRecord(state: RecordState) {
  const { form } = state
  const kind = pageStorage.get('copyType')
  if (!kind) return toast('您还没有复制记录！')
  if (kind !== String(form.selfType)) return toast('复制记录电梯类型与当前电梯类型不一致！')
  if (!(await mayDiscard(state, '填写的内容会被复制的记录替换，确定粘贴吗？', '粘贴'))) return
  const answer = await waiting(() => fetchRecord(state, pageStorage.get('copyRecord'), pageStorage.get('copyUnitId')))
  if (!answer.data) return toast(answer.ok ? '没有找到复制的记录！' : answer.message)
  Object.assign(state.values, prefillValues(form, { takes: form.sections.map((section) => section.name), fields: {}, onlyTold: true }, answer.data))
  state.unsaved = true
  drawCurrents(state)
  toast('获取复制记录成功！')
}
