import { reactive } from 'vue'
import { postAjax, postQuietly, type Answer } from '@/common/postAjax'
import { deleteRows, findRows, replaceRows } from '@/common/reportTables'
import { formOwner } from '@/common/taskStore'
import { createTaskTables } from '@/common/taskStore/tables'
import { toast } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { taskRowFields, type TaskRow } from './lists'
import { owner, replaceLifts, replaceTask, storedTasks, taskPath, type Rows, type ServerTask } from './taskCopies'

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

type Copied = (ServerTask & Rows) | null

/** What the server is asked: the task's record with its lifts, their register data and, for a periodic inspection, the firms' reports. */
const questions = (supervision: boolean) => [taskPath, registerPath, ...(supervision ? [] : [selfCheckPath])]

/** A lift's papers are read alone, so a few lifts at a time get theirs anew: what a person waits for comes in between. */
async function replacePapers(table: 'taskZjReport' | 'liftBasicInfo', tinfoId: string, answer: Answer<Copied>) {
  const key = { ...formOwner(), tinfoId }
  const papers = (answer.data?.rows ?? []).map((row) => ({ ...key, REPORTTYPE: 1, selfType: row.selfType, liftId: row.LIFTID, sinfoId: row.sinfoId, fields: JSON.stringify(row) }))
  const lifts = [...new Set(papers.map((paper) => textOf(paper.liftId)))]
  const old = await findRows<{ rowid: number }>(table, key, 'rowid')
  for (let next = 0; next < lifts.length; next += 20) {
    const liftId = lifts.slice(next, next + 20)
    await replaceRows(table, { ...key, liftId }, papers.filter((paper) => liftId.includes(textOf(paper.liftId))))
  }
  // What is left of the old ones is of lifts that have none any more.
  await deleteRows(table, { rowid: old.map(({ rowid }) => rowid) })
}

async function storeCopies(tinfoId: string, supervision: boolean, [task, register, selfChecks]: Answer<Copied>[]) {
  await replaceTask(tinfoId, task!.data!)
  await replaceLifts(tinfoId, task!.data!, supervision)
  if (selfChecks) await replacePapers('taskZjReport', tinfoId, selfChecks)
  await replacePapers('liftBasicInfo', tinfoId, register!)
}

const ended = (why: 'failed' | 'stopped') => (answer: Answer<unknown>) => !answer.ok && answer.why === why

/** Returns what to tell the user. Nothing on the device changes before everything has been fetched. */
async function fetchAndStore(tinfoId: string, card: TaskRow): Promise<string> {
  const supervision = textOf(card.testProp) === '2'
  const paths = questions(supervision)
  let come = 0
  const answers = await Promise.all(
    paths.map(async (path) => {
      const answer = await postAjax<Copied>(path, { tinfoId })
      // Storing them is the last step.
      downloads.set(tinfoId, Math.round((++come / (paths.length + 1)) * 100))
      return answer
    }),
  )
  const stopped = answers.find(ended('stopped'))
  if (stopped) return stopped.message
  if (!answers[0]!.data || answers.some(ended('failed'))) return '任务下载失败'

  // The list may show before the database is there.
  const trouble = await createTaskTables().then(() => '', (error: Error) => error.message)
  if (trouble) return trouble
  await storeCopies(tinfoId, supervision, answers)
  // Last, as the task counts as downloaded from here on.
  const marker = { ...owner(), tinfoId }
  const values = Object.fromEntries(taskRowFields.map((name) => [name, card[name]]))
  await replaceRows('VQTask', marker, [{ ...values, ...marker }])
  return '任务下载成功'
}

/**
 * Renews what the device holds of a task, without a word: the whole of a downloaded one, once every answer has come, or else its
 * lifts. True when the server has answered for the whole.
 */
export async function renewCopies(tinfoId: string, supervision: boolean, whole: boolean): Promise<boolean> {
  const isDownloaded = whole && (await storedTasks().catch(() => [])).some((task) => textOf(task.tinfoId) === tinfoId)
  const paths = isDownloaded ? questions(supervision) : [taskPath]
  const answers = await Promise.all(paths.map((path) => postQuietly<Copied>(path, { tinfoId })))
  const task = answers[0]!.data
  if (!task) return false
  const isWhole = isDownloaded && answers.every(({ ok }) => ok)
  await (isWhole ? storeCopies(tinfoId, supervision, answers) : replaceLifts(tinfoId, task, supervision)).catch(console.error)
  return isDownloaded && !answers.some(ended('failed'))
}
