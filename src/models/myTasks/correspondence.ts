import { regionForm } from '@/common/pageAddress'
import type { Params } from '@/host/windows'
import { letters, type Letter } from '../reportModel/letters/letters'
import type { Lift } from './lifts'
import type { Task } from './taskFields'

const fits = ({ concludes }: Letter, { testResult }: Lift) => !concludes || !testResult || concludes === testResult

/** A report has one letter at most. Where there is none, or one that the report has outgrown, any can be written that fits the lift's conclusion. */
export function mayWrite(letter: Letter, lift: Lift): boolean {
  const existing = letters.find(({ type }) => type === lift.type)
  return letter === existing || (fits(letter, lift) && (existing ? !fits(existing, lift) : lift.type === '0'))
}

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
