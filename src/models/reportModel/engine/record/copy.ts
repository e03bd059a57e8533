import { session } from '@/common/session'
import { mayLose, toast, waiting } from '@/host/dialogs'
import { pageStorage } from '@/host/storage'
import type { RecordForm } from '../form/form'
import { pastedValues } from '../form/pasting'
import type { Saving } from '../form/saving'
import type { Stored } from './archive'
import { valuesOf } from './putAside'
import { drawCurrents, type RecordState } from './recordState'
import { fetchRecord } from './standing'

interface Way {
  /** What the names begin with under which the device remembers the one copy. */
  key: string
  /** Lifts of one kind can be copied to one another. */
  kindOf: (form: RecordForm) => string
  /** What is remembered of a record; '' while there is nothing to copy. */
  text: (state: RecordState) => string
  /** The sections that a paste takes, where that isn't all. */
  takes?: string[]
  words: Record<'nothing' | 'copied' | 'failed' | 'none' | 'other' | 'pasted', string>
}

const asItStands = {
  kindOf: ({ category }: RecordForm) => category,
  text: (state: RecordState) => (state.loading === 'failed' ? '' : JSON.stringify(valuesOf(state))),
}
const words = { nothing: '记录尚未加载成功，不能复制', copied: '报告复制成功', other: '电梯类型不匹配!' }

const ways: Record<NonNullable<Saving['copies']>, Way> = {
  code: {
    key: 'copy',
    kindOf: ({ selfType }) => String(selfType),
    text: ({ code, loading }) => (loading === 'done' ? code : ''),
    words: {
      nothing: '该报告尚未提交原始记录，请提交后再试！', copied: '复制成功！', failed: '报告存储失败',
      none: '您还没有复制记录！', other: '复制记录电梯类型与当前电梯类型不一致！', pasted: '获取复制记录成功！',
    },
  },
  entries: { ...asItStands, key: 'copy', words: { ...words, failed: '报告存储失败', none: '尚无本地数据', pasted: '获取复制记录成功' } },
  results: {
    ...asItStands,
    key: 'copyReport',
    takes: ['items'],
    words: { ...words, failed: '报告复制失败!', none: '本地尚无复制记录', pasted: '获取复制记录成功!' },
  },
}

/** "复制记录": the device remembers the record until the next copy. */
export function copyRecord(state: RecordState) {
  const { key, kindOf, text, words } = ways[state.form.saving.copies!]
  const copy = text(state)
  if (!copy) return toast(words.nothing)
  try {
    pageStorage.set(`${key}Record`, copy)
    pageStorage.set(`${key}Type`, kindOf(state.form))
    pageStorage.set(`${key}UnitId`, session('unitIdVq'))
    toast(words.copied)
  } catch (error) {
    console.error(error)
    toast(words.failed)
  }
}

/** "粘贴记录": takes over what the copied record says. It stays this lift's record, with its own data and people. */
export async function pasteRecord(state: RecordState) {
  const { form } = state
  const { key, kindOf, takes, words } = ways[form.saving.copies!]
  const [kind, copy, unitId] = ['Type', 'Record', 'UnitId'].map((name) => pageStorage.get(key + name)) as [string, string, string]
  if (!kind) return toast(words.none)
  if (kind !== kindOf(form)) return toast(words.other)
  const question = takes ? '检验结果会被复制的记录替换，其他内容不变。确定粘贴吗？' : '填写的内容会被复制的记录替换，确定粘贴吗？'
  // What a new page has filled in is nobody's work yet.
  const isBegun = state.code || state.showsDraft || state.unsaved
  if (isBegun && !(await mayLose(question, '粘贴', state.page))) return
  const copied = form.saving.copies === 'code' ? await fetchCopied(state, copy, unitId) : (JSON.parse(copy) as Stored)
  if (!copied) return
  Object.assign(state.values, pastedValues(form, state.values, copied, takes))
  Object.assign(state, { unsaved: true, selfChecked: false })
  drawCurrents(state)
  toast(words.pasted)
}

async function fetchCopied(state: RecordState, code: string, unitId: string): Promise<Stored | undefined> {
  const answer = await waiting(() => fetchRecord(state, code, unitId))
  if (!answer.data) toast(answer.ok ? '没有找到复制的记录！' : answer.message)
  return answer.data ?? undefined
}
