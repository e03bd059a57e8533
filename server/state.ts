import { agencies, type Agency } from './seed/agencies.ts'
import { seedNotices, type Notice } from './seed/notices.ts'
import { seedStaff, type Staff } from './seed/staff.ts'

export type { Agency, Notice, Staff }

/** Everything the server knows. It lives in memory: a fresh start is a fresh day. */
export interface State {
  agencies: Agency[]
  staff: Staff[]
  notices: Notice[]
  /** Session token → staff id. */
  sessions: Map<string, string>
}

export function createState(): State {
  return {
    agencies,
    staff: agencies.flatMap(seedStaff),
    notices: agencies.flatMap(seedNotices),
    sessions: new Map(),
  }
}

export const agencyOf = (state: State, unitId: string) => state.agencies.find((agency) => agency.unitId === unitId)!
