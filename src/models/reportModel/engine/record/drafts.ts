import { createTable, deleteRows, firstRow, replaceRows } from '@/common/reportTables'
import { session } from '@/common/session'
import { confirmDialog, toast, waiting } from '@/host/dialogs'
import type { RecordForm } from '../form/form'
import { entriesOf, hasArrived, showEntries } from './putAside'
import { mayDiscard, type RecordState } from './recordState'
import { contestedNote } from './sending'

const table = 'liftAllReport'

/** A draft belongs to its user, the kind of record and the lift row of the task. */
export const draftKey = ({ form, page }: RecordState) => ({
  unitId: session('unitIdVq'),
  staffId: session('staffIdVq'),
  REPORTTYPE: String(form.reportType),
  selfType: String(form.selfType),
  sinfoId: page.param('sinfoId'),
})

/** The one table of all forms gets the columns that this form has and no other before it had. */
function websqlCreatTable(form: RecordForm) {
  const codes = new Set(['JYRQ', 'origin', ...form.fields.map((field) => field.code)])
  return createTable(table, [
    ['int(11)', 'unitId staffId REPORTTYPE selfType tinfoId sinfoId'],
    ['text', [...codes].join(' ')],
  ])
}

/** The database may be busy. What is entered while it looks would go out unchecked, and nothing in the name of somebody who has logged in meanwhile. */
const findDraft = (state: RecordState) =>
  waiting(async () => {
    await websqlCreatTable(state.form)
    return firstRow(table, draftKey(state))
  }, { page: state.page })

export async function storeDraft(state: RecordState) {
  // An empty form must not take the place of the draft, nor later of the record.
  if (state.loading === 'failed') return toast('记录尚未加载成功，不能存储')
  // Somebody has logged out in another tab.
  if (!session('staffIdVq')) return toast('当前没有人登录，请登录后再存储')
  const key = draftKey(state)
  const entries = entriesOf(state)
  if (!(await mayDropDraft(state, '替换'))) return
  try {
    await waiting(async () => {
      await websqlCreatTable(state.form)
      await replaceRows(table, key, [{ ...key, tinfoId: state.page.param('tinfoId'), ...entries }])
    }, { page: state.page })
    state.showsDraft = true
    // What was entered while the row was on its way is not in it.
    state.unsaved = JSON.stringify(entriesOf(state)) !== JSON.stringify(entries)
    toast('报告存储成功')
  } catch (error) {
    console.error(error)
    toast('报告存储失败')
  }
}

export async function fetchDraft(state: RecordState) {
  try {
    const draft = await findDraft(state)
    if (!draft) return toast(state.form.saving.draftMissing ?? '本地尚无报告')
    if (!(await mayDiscard(state, '本页填写的内容会被本机存储的记录替换，确定获取吗？', '获取'))) return
    showEntries(state, draft)
    Object.assign(state, { showsDraft: true, unsaved: false })
    toast('报告获取成功')
    toast(contestedNote(state))
  } catch (error) {
    console.error(error)
    toast('报告获取失败')
  }
}

/** Nobody may remember a draft when the record opens filled by the server. */
export async function offerDraft(state: RecordState) {
  const draft = await findDraft(state).catch(console.error)
  if (!draft) return
  if (await hasArrived(state, draft)) return deleteDraft(state)
  if (await confirmDialog('本机存有这台电梯的记录，尚未上传。现在获取吗？', '本地记录', ['暂不获取', '获取'], state.page)) await fetchDraft(state)
}

/** Whether the draft on the device may go. One that the page doesn't show may hold what the inspector has forgotten, so he is asked. */
export async function mayDropDraft(state: RecordState, action: '上传' | '替换'): Promise<boolean> {
  if (state.showsDraft || !(await findDraft(state).catch(console.error))) return true
  return confirmDialog(`本机存有这台电梯的记录，本页没有获取过。${action}后它将不再保留，仍要${action}吗？`, '本地记录', ['取消', action], state.page)
}

/** The server holds the record now. A draft that can't be removed does no harm, so this stays silent. */
export async function deleteDraft(state: RecordState) {
  await websqlCreatTable(state.form)
    .then(() => deleteRows(table, draftKey(state)))
    .catch(console.error)
}
