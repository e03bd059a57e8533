import { reactive } from 'vue'
import { postAjax, type Answer } from '@/common/postAjax'
import { replaceRows } from '@/common/reportTables'
import { formOwner } from '@/common/taskStore'
import { createTaskTables } from '@/common/taskStore/tables'
import { toast } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { taskRowFields, type TaskRow } from './lists'
import { owner, replaceLifts, replaceTask, taskPath, type Rows, type ServerTask } from './taskCopies'

const selfCheckPath = '/hqlx/vrmo/VqTestReportTemplate/queryReportByTinfoId'
const registerPath = '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByTinfoId'

/** How far each running download is, in percent, by the task's id. */
export const downloads = reactive(new Map<string, number>())

/** Brings a task to the device: its record and lifts, the firms' self-check reports and the lifts' register data. */
export async function downloadTask(card: TaskRow) {
  const tinfoId = textOf(card.tinfoId)
  if (downloads.has(tinfoId)) return
  downloads.set(tinfoId, 0)
  try {
    toast(await fetchAndStore(tinfoId, card))
  } catch (error) {
    console.error(error)
    toast('任务下载失败')
  } finally {
    downloads.delete(tinfoId)
  }
}

const ended = (why: 'failed' | 'stopped') => (answer: Answer<unknown>) => !answer.ok && answer.why === why

/** Returns what to tell the user. Nothing on the device changes before everything has been fetched. */
async function fetchAndStore(tinfoId: string, card: TaskRow): Promise<string> {
  const supervision = textOf(card.testProp) === '2'
  const steps = supervision ? 6 : 8
  let done = 0
  async function step<T>(work: Promise<T>) {
    const result = await work
    downloads.set(tinfoId, Math.round((++done / steps) * 100))
    return result
  }

  const [task, register, selfChecks] = await Promise.all([
    step(postAjax<ServerTask | null>(taskPath, { tinfoId })),
    step(postAjax<Rows>(registerPath, { tinfoId })),
    supervision ? undefined : step(postAjax<Rows>(selfCheckPath, { tinfoId })),
  ])
  const answers = [task, register, ...(selfChecks ? [selfChecks] : [])]
  // The login page has opened and said why.
  if (answers.some(ended('stopped'))) return ''
  if (!task.data || answers.some(ended('failed'))) return '任务下载失败'

  const key = { ...formOwner(), tinfoId }
  const papers = ({ data }: Answer<Rows>) =>
    (data?.rows ?? []).map((row) => ({ ...key, REPORTTYPE: 1, selfType: row.selfType, liftId: row.LIFTID, sinfoId: row.sinfoId, fields: JSON.stringify(row) }))
  // The list may show before the database is there.
  const trouble = await createTaskTables().then(() => '', (error: Error) => error.message)
  if (trouble) return trouble
  await step(replaceTask(tinfoId, task.data))
  await step(replaceLifts(tinfoId, task.data, supervision))
  if (selfChecks) await step(replaceRows('taskZjReport', key, papers(selfChecks)))
  await step(replaceRows('liftBasicInfo', key, papers(register)))
  // Last, as the task counts as downloaded from here on.
  const marker = { ...owner(), tinfoId }
  const values = Object.fromEntries(taskRowFields.map((name) => [name, card[name]]))
  await step(replaceRows('VQTask', marker, [{ ...values, ...marker }]))
  return '任务下载成功'
}
