import { textOf } from '@/host/text'

/** A task as the lists show it; `onDevice` once its copy is on the device or on its way there. */
export interface TaskRow extends Partial<Record<(typeof taskRowFields)[number], string | number | null>> {
  onDevice?: boolean
}
export const taskRowFields = [
  'tinfoId', 'unitName', 'userName', 'tastState', 'taskCode', 'sum', 'regionName', 'deviceType', 'testProp',
] as const

export interface TaskList {
  page: string
  label: string
  icon: string
  /** Which tasks the server lists: 1 those to be handled, 2 the handled ones, 3 all. */
  tastState: 1 | 2 | 3
}

export const taskLists: TaskList[] = [
  { page: 'models/myTasks/vqDeptUntreated', label: '未处理', icon: 'clock-o', tastState: 1 },
  { page: 'models/myTasks/vqDeptProcessed', label: '已处理', icon: 'passed', tastState: 2 },
  { page: 'models/myTasks/vqDeptAll', label: '全部任务', icon: 'bars', tastState: 3 },
]

/** The task sheet of each kind of inspection. */
const sheets: Record<string, string> = { 1: 'taskManage', 2: 'taskManageJJ', 3: 'taskManageFj' }

export type TaskAction = '处理' | '下载' | '查看'

/** What a task's card offers on a list; nothing when the task has no card there. */
export function taskAction({ tastState }: TaskList, task: TaskRow): TaskAction | undefined {
  const state = textOf(task.tastState)
  if (tastState === 2 || (tastState === 3 && state === '8')) return '查看'
  if (tastState === 3 && state !== '7') return undefined
  const kind = textOf(task.testProp)
  if (!sheets[kind]) return undefined
  return kind === '3' || task.onDevice ? '处理' : '下载'
}

/** The window that a card's button opens. */
export function sheetWindow(action: TaskAction, task: TaskRow) {
  const sheet = sheets[textOf(task.testProp)]
  if (!sheet) return undefined
  const tinfoId = textOf(task.tinfoId)
  return action === '查看' ? { id: `${sheet}Chakan`, params: { tinfoId } } : { id: sheet, params: { tinfoId, tastState: 1 } }
}
