import { session } from '@/common/session'
import { toast, waiting } from '@/host/dialogs'
import { pageStorage } from '@/host/storage'
import type { Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { alike, prefillValues } from '../form/prefill'
import { codesIn } from '../form/sections'
import { draftValues } from '../form/stored'
import { entriesOf } from './drafts'
import { fetchRecord } from './loading'
import { drawCurrents, mayDiscard, type RecordState } from './recordState'

/** The numbers that tell one lift from another. */
const ownNumbers = ['SBDM', 'CPBH', 'SYDJZBH', 'DWNBH']

/** Which lifts can't be copied to one another in each way, and what to say of them or without a copy. */
const ways = {
  code: { kindOf: ({ selfType }: RecordForm) => String(selfType), none: '您还没有复制记录！', other: '复制记录电梯类型与当前电梯类型不一致！' },
  entries: { kindOf: ({ category }: RecordForm) => category, none: '尚无本地数据', other: '电梯类型不匹配!' },
}

/** "复制记录": the device remembers the record until the next copy, or only which one of the server it was. */
export const copyRecord = (state: RecordState) => (state.form.saving.copies === 'entries' ? copyEntries(state) : copyCode(state))

function copyCode({ form, code, loading }: RecordState) {
  if (!code || loading !== 'done') return toast('该报告尚未提交原始记录，请提交后再试！')
  pageStorage.set('copyType', ways.code.kindOf(form))
  pageStorage.set('copyRecord', code)
  pageStorage.set('copyUnitId', session('unitIdVq'))
  toast('复制成功！')
}

/** Whoever was there when this lift was inspected has signed for no other. */
function copyEntries(state: RecordState) {
  const { form } = state
  if (state.loading === 'failed') return toast('记录尚未加载成功，不能复制')
  const signed = form.fields.filter(({ kind }) => kind === 'drawing' || kind === 'kept').map((field) => field.code)
  const entries = Object.entries(entriesOf(state)).filter(([code]) => !signed.includes(code))
  try {
    pageStorage.set('copyRecord', JSON.stringify(Object.fromEntries(entries)))
    pageStorage.set('copyType', ways.entries.kindOf(form))
    toast('报告复制成功')
  } catch (error) {
    console.error(error)
    toast('报告存储失败')
  }
}

/** "粘贴记录": takes over what the copied record says. It stays this lift's record, with its own numbers and people. */
export async function pasteRecord(state: RecordState) {
  const { form } = state
  const way = form.saving.copies ?? 'code'
  const { kindOf, none, other } = ways[way]
  const kind = pageStorage.get('copyType')
  if (!kind) return toast(none)
  if (kind !== kindOf(form)) return toast(other)
  if (!(await mayDiscard(state, '填写的内容会被复制的记录替换，确定粘贴吗？', '粘贴'))) return
  const copied = way === 'entries' ? draftValues(form, JSON.parse(pageStorage.get('copyRecord')) as Values) : await fetchCopied(state)
  if (!copied) return
  for (const code of ownNumbers) delete copied[code]
  Object.assign(state.values, copied)
  state.unsaved = true
  drawCurrents(state)
  toast('获取复制记录成功！')
}

async function fetchCopied(state: RecordState): Promise<Values | undefined> {
  const { form } = state
  const answer = await waiting(() => fetchRecord(state, pageStorage.get('copyRecord'), pageStorage.get('copyUnitId')))
  // The copied conclusion belongs to its results, the missing ones included.
  const fields = alike(codesIn(form, 'items'), { onlyTold: false })
  if (answer.data) return prefillValues(form, { takes: form.sections.map((section) => section.name), fields, onlyTold: true }, answer.data)
  toast(answer.ok ? '没有找到复制的记录！' : answer.message)
  return undefined
}
