import { regionForm } from '@/common/pageAddress'
import type { Params } from '@/host/windows'
import type { Letter } from '../reportModel/letters/letters'
import type { Lift } from './lifts'
import type { Task } from './taskFields'

/** A report has one letter at most: the existing one can be opened or, when there is none, any that doesn't contradict the lift's conclusion. */
export const isOpen = ({ type, concludes }: Letter, lift: Lift) =>
  lift.type === type || (lift.type === '0' && (!concludes || !lift.testResult || concludes === lift.testResult))

export function letterForm(letter: Letter, lift: Lift, task: Task, exists: boolean): { form: string; params: Params } {
  const { liftId, liftName, liftCode, reportCode, sinfoId } = lift
  const form = regionForm(`JYJL/${letter.page}`)
  return {
    form,
    params: {
      url: form, liftId, SBPZ: liftName, liftCode, reportCode, sinfoId, [letter.existing]: exists || '',
      userName: task.userName, orgName: task.unitName,
    },
  }
}
