import { regionForm } from '@/common/pageAddress'
import type { Params } from '@/host/windows'
import type { Lift } from './lifts'
import type { Task } from './taskFields'

interface CorrespondenceSheet {
  text: string
  /** The server's number of this kind of sheet, also as the state of a lift whose report has one. */
  type: string
  page: string
  /** The parameter that tells the form of a sheet that exists. */
  existing: string
  /** What a tap says where the lift has no such sheet to read. */
  none: string
}

export const correspondenceSheets: CorrespondenceSheet[] = [
  { text: '工作联络单', type: '2', page: 'liftContactSheet', existing: 'lldType', none: '该电梯没有检验工作联络单!' },
  { text: '意见通知书', type: '3', page: 'liftOpinionNotice', existing: 'tzsType', none: '该电梯没有工作意见通知书!' },
  { text: '结论通知单', type: '1', page: 'liftNoticeSheet', existing: 'tzdType', none: '该电梯没有初步结论通知单!' },
]

/** A report has one sheet at most: the existing one can be opened, or any when there is none. */
export const isOpen = ({ type }: CorrespondenceSheet, lift: Lift) => lift.type === '0' || lift.type === type

export function sheetForm(sheet: CorrespondenceSheet, lift: Lift, task: Task, exists: boolean): { form: string; params: Params } {
  const { liftId, liftName, liftCode, reportCode, sinfoId } = lift
  const form = regionForm(`JYJL/${sheet.page}`)
  return {
    form,
    params: {
      url: form, liftId, SBPZ: liftName, liftCode, reportCode, sinfoId, [sheet.existing]: exists || '',
      userName: task.userName, orgName: task.unitName,
    },
  }
}
