import { firstRow, type Match, type Table } from '@/common/reportTables'
import { session } from '@/common/session'

type Row = Record<string, unknown>

/** The two tables that the forms read name the user's ids as the forms do. */
export const formOwner = () => ({ unitId: session('unitIdVq'), staffId: session('staffIdVq') })

/** A paper of which the device keeps a copy. An earlier version of the app gave each field a column of its own. */
async function storedPaper(table: Table, match: Match): Promise<Row | undefined> {
  const row = await firstRow(table, { ...formOwner(), ...match })
  return row && { ...row, ...(JSON.parse(String(row.fields ?? '{}')) as Row) }
}

/** The firm's self-check report of a lift; `selfType` is the kind of lift that the form is for. */
export const storedSelfCheck = (liftId: string, selfType: number) => storedPaper('taskZjReport', { liftId, selfType })

/** The lift's register data. */
export const storedLift = (liftId: string) => storedPaper('liftBasicInfo', { liftId })
