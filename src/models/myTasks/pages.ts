import type { Pages } from '@/host/windows'

const list = { load: () => import('./TaskList.vue') }
const sheet = { load: () => import('./TaskSheet.vue') }
const picker = { load: () => import('./TemplatePicker.vue') }

/** The inspector's tasks: lists, a task's sheet, and the templates for a new record. */
export const taskPages: Pages = {
  'models/myTasks/vqDeptUntreated': list,
  'models/myTasks/vqDeptProcessed': list,
  'models/myTasks/vqDeptAll': list,
  'models/myTasks/taskManage': sheet,
  'models/myTasks/taskManageChakan': sheet,
  'models/myTasks/taskManageJJ': sheet,
  'models/myTasks/taskManageJJChakan': sheet,
  'models/myTasks/taskManageFj': sheet,
  'models/myTasks/taskManageFjChakan': sheet,
  'models/myTasks/vqReportModal': picker,
  'models/myTasks/jjReportModal': picker,
}
