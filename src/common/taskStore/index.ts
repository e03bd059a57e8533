import { firstRow } from '@/common/reportTables'
import { session } from '@/common/session'

type Row = Record<string, unknown>

/** The two tables that the forms read name the user's ids as the forms do. */
export const formOwner = () => ({ unitId: session('unitIdVq'), staffId: session('staffIdVq') })

/** The firm's self-check report of a lift that the device holds; `selfType` is the kind of lift that the form is for. */
export const storedSelfCheck = (liftId: string, selfType: number): Promise<Row | undefined> =>
  firstRow('taskZjReport', { ...formOwner(), liftId, selfType })

/** What the device holds of the lift's register data. */
export const storedLift = (liftId: string): Promise<Row | undefined> => firstRow('liftBasicInfo', { ...formOwner(), liftId })
