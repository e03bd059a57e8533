/*
 * Ties the window addresses of the task pages to three components. The list addresses have to
 * match `page` in `taskLists`, and the last part of a sheet's address its key in `taskSheets`.
 */
import type { Pages } from '@/host/windows'
import TaskList from './TaskList.vue'
import TaskSheet from './TaskSheet.vue'
import TemplatePicker from './TemplatePicker.vue'

const list = { component: TaskList }
/**
 * Shared by six addresses, so a change here reaches editable and read-only sheets alike.
 */
const sheet = { component: TaskSheet }
const picker = { component: TemplatePicker }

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
