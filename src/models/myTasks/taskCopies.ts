import { postAjax, type Fields } from '@/common/postAjax'
import { findRows, replaceRows, type Match, type Table } from '@/common/reportTables'
import { session } from '@/common/session'
import { formOwner } from '@/common/taskStore'
import { pageSize as listPage } from '@/common/usePagedList'
import { database, type Row, type Value } from '@/host/database'
import { textOf } from '@/host/text'
import type { TaskRow } from './lists'

export const taskListPath = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList'
export const taskPath = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById'
export const templatePath = '/hqlx/vrmo/VqTestReportTemplate/queryModelList'

/** A task as the server sends it. */
export interface ServerTask extends Partial<Record<'userMob' | 'totalLift' | 'checkedLift', Value>> {
  vqStaskInfoList?: Row[] | null
  vqStaskRepeatList?: Row[] | null
}

export type Rows = { rows?: Row[] | null; total?: Value } | null

export const owner = () => ({ unitIdVq: session('unitIdVq'), staffIdVq: session('staffIdVq') })

/** What the device holds; a table that can't be read holds nothing. */
const stored = <T = Row>(table: Table, match: Match) =>
  findRows<T>(table, match).catch((error: unknown): T[] => {
    console.error(error)
    return []
  })

/** The tasks that are completely on the device; rejects where the browser gives no database. */
export const storedTasks = () => findRows<TaskRow>('VQTask', owner())

export async function storedTask(tinfoId: string): Promise<Row | undefined> {
  const [task] = await stored('VqTaskDetail', { tinfoId, staffIdVq: session('staffIdVq') })
  return task && { ...task, userMob: task.userLinkman ?? '' }
}

export const storedLifts = (tinfoId: string) => stored('facilityInfo', { tinfoId, staffIdVq: session('staffIdVq') })
export const storedTemplates = (modeType: string) => stored('reportModal', { unitIdVq: session('unitIdVq'), modeType })

export function replaceTask(tinfoId: string, { vqStaskInfoList, vqStaskRepeatList, ...task }: ServerTask) {
  const key = { ...owner(), tinfoId }
  const unchecked = parseInt(textOf(task.totalLift)) - parseInt(textOf(task.checkedLift))
  const uncheckedNumber = Number.isNaN(unchecked) ? null : unchecked
  return replaceRows('VqTaskDetail', key, [{ ...task, ...key, userLinkman: task.userMob, uncheckedNumber }])
}

/** A supervision's record and report codes stand where those of a periodic inspection do. */
export function replaceLifts(tinfoId: string, { vqStaskInfoList }: ServerTask, supervision: boolean) {
  const key = { ...owner(), tinfoId }
  const rows = (vqStaskInfoList ?? []).map((lift) => ({
    ...lift,
    ...(supervision && { origlCode: lift.inspectRecord, reportCode: lift.inspectCode, testCode: null }),
    ...key,
  }))
  return replaceRows('facilityInfo', key, rows)
}

/** The whole of a list, asked for at once. A server may give fewer rows at a time; undefined where some may not have come. */
async function allRows(path: string, id: 'tinfoId' | 'modeId', fields: Fields, pageSize: number): Promise<Row[] | undefined> {
  const all: Row[] = []
  let total = ''
  for (let page = 1; ; page++) {
    const answer = await postAjax<Rows>(path, { ...fields, ...(page > 1 && { page }), pageSize })
    // The first page may have been all. Behind further full ones, a refusal tells nothing.
    const mayEnd = page === 2 || all.length < (page - 1) * pageSize
    const isEmpty = page > 1 && (answer.ok ? !answer.data?.rows : mayEnd && answer.why === 'refused')
    const rows = isEmpty ? [] : answer.ok && answer.data?.rows
    if (!rows) return undefined
    const known = new Set(all.map((row) => textOf(row[id])))
    const others = rows.filter((row) => !known.has(textOf(row[id])))
    all.push(...others)
    total ||= textOf(answer.data?.total)
    // Without a total, the list goes on until a page brings nothing.
    if (total ? all.length >= Number(total) : !rows.length) return all
    // Whoever gives the same rows, whatever the page, may hold back others once they fill one.
    if (!others.length) return !total && all.length < listPage ? all : undefined
    if (page === 1) pageSize = Math.max(rows.length, listPage)
  }
}

/** Keeps the form templates that the user's unit may use now. */
export async function reportModalDownload() {
  const unit = { unitIdVq: session('unitIdVq') }
  const templates = await allRows(templatePath, 'modeId', { entpId: unit.unitIdVq }, 100_000)
  if (templates) await replaceRows('reportModal', unit, templates.map((template) => ({ ...template, ...unit }))).catch(console.error)
}

const copies: [table: Table, unit: string, staff: string][] = [
  ['VQTask', 'unitIdVq', 'staffIdVq'],
  ['VqTaskDetail', 'unitIdVq', 'staffIdVq'],
  ['facilityInfo', 'unitIdVq', 'staffIdVq'],
  ['taskZjReport', 'unitId', 'staffId'],
  ['liftBasicInfo', 'unitId', 'staffId'],
]

/** Removes the copies of the user's tasks that are no longer to be handled. */
export async function removeStaleTasks() {
  const { unitId, staffId } = formOwner()
  const tasks = await allRows(taskListPath, 'tinfoId', { unitId, staffId, tastState: 1 }, 1_000_000)
  if (!tasks) return
  // All ids go in one parameter, as a statement takes only so many.
  const kept = JSON.stringify(tasks.map(({ tinfoId }) => textOf(tinfoId)))
  const stale = 'cast(tinfoId as text) not in (select value from json_each(?))'
  const remove = ([table, unit, staff]: (typeof copies)[number]) =>
    database('liftReportSql').run(`delete from ${table} where ${unit} = ? and ${staff} = ? and ${stale}`, [unitId, staffId, kept])
  await Promise.all(copies.map((copy) => remove(copy).catch(console.error)))
}
