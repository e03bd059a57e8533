import { deleteRows, firstRow, replaceRows, websqlCreatTable } from '@/common/reportTables'
import { session } from '@/common/session'
import { toast } from '@/host/dialogs'
import { drawCurrents, reader, type RecordState } from './recordState'
import { fieldValues } from './requests'
import { draftValues, isPrinted } from '../form/stored'

const table = 'liftAllReport'

/** A draft belongs to its user, the kind of record and the lift row of the task. */
const draftKey = ({ form, page }: RecordState) => ({
  unitId: session('unitIdVq'),
  staffId: session('staffIdVq'),
  REPORTTYPE: String(form.reportType),
  selfType: String(form.selfType),
  sinfoId: page.param('sinfoId'),
})

export async function storeDraft(state: RecordState) {
  const { form, page } = state
  // An empty form must not take the place of the draft, nor later of the record.
  if (state.loading === 'failed') return toast('记录尚未加载成功，不能存储')
  const values = fieldValues(form, reader(state))
  for (const field of form.fields.filter(isPrinted)) delete values[field.code]
  const key = draftKey(state)
  // What is entered while the row is being written is not in it.
  state.unsaved = false
  try {
    await websqlCreatTable(table)
    await replaceRows(table, key, [{ ...key, tinfoId: page.param('tinfoId'), JYRQ: state.inspectedOn, ...values }])
    toast('报告存储成功')
  } catch (error) {
    console.error(error)
    state.unsaved = true
    toast('报告存储失败')
  }
}

export async function fetchDraft(state: RecordState) {
  try {
    await websqlCreatTable(table)
    const row = await firstRow(table, draftKey(state))
    if (!row) return toast('本地尚无报告')
    Object.assign(state.values, draftValues(state.form, row))
    drawCurrents(state)
    state.unsaved = false
    if (state.loading === 'failed') state.loading = 'draft'
    toast('报告获取成功')
  } catch (error) {
    console.error(error)
    toast('报告获取失败')
  }
}

/** The server holds the record now. A draft that can't be removed does no harm, so this stays silent. */
export async function deleteDraft(state: RecordState) {
  await websqlCreatTable(table)
    .then(() => deleteRows(table, draftKey(state)))
    .catch(console.error)
}
