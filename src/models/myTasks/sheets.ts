import {
  periodicActions, periodicViewActions, reinspectionActions, reinspectionViewActions, supervisionActions, supervisionViewActions,
  type LiftAction,
} from './liftActions'
import type { Lift } from './lifts'
import type { Edits } from './taskFields'

export interface TaskSheet {
  /** What "修改" may change; a sheet without it only shows. */
  edits?: Edits
  /** Names the user in its requests. */
  namesStaff?: true
  /** How the lifts come: all of them, those without a conclusion unless the user wants all, or together with the task. */
  lifts: 'all' | 'open' | 'with the task'
  /** Shows the device's copies without a network, and keeps the lifts' copies fresh. */
  copies?: 'periodic' | 'supervision'
  repeated?: true
  assigner?: string
  /** The code that a lift has once it is inspected. */
  inspected: keyof Lift
  nextDate?: true
  actions: LiftAction[]
}

/** The six task sheets by their window's id. */
export const taskSheets: Record<string, TaskSheet> = {
  taskManage: {
    edits: 'texts and dates', namesStaff: true, lifts: 'open', copies: 'periodic',
    inspected: 'reportCode', nextDate: true, actions: periodicActions,
  },
  taskManageChakan: {
    namesStaff: true, lifts: 'all', assigner: '任务分配:',
    inspected: 'reportCode', nextDate: true, actions: periodicViewActions,
  },
  taskManageJJ: {
    edits: 'texts and dates', namesStaff: true, lifts: 'with the task', copies: 'supervision',
    inspected: 'inspectCode', actions: supervisionActions,
  },
  taskManageJJChakan: {
    lifts: 'all', assigner: '任务分配:',
    inspected: 'inspectCode', actions: supervisionViewActions,
  },
  taskManageFj: {
    edits: 'dates', lifts: 'all', repeated: true,
    inspected: 'secondCode', actions: reinspectionActions,
  },
  taskManageFjChakan: {
    lifts: 'all', repeated: true,
    inspected: 'secondCode', actions: reinspectionViewActions,
  },
}
