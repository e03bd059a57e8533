import type { Fields } from './operation.ts'
import type { Stage } from './road.ts'
import { agencies } from './seed/agencies.ts'
import type { Firm, Lift, Site } from './seed/lifts.ts'
import { seedNotices, type Notice } from './seed/notices.ts'
import { seedStaff, type Duty, type Staff } from './seed/staff.ts'
import { seedWork } from './seed/tasks.ts'

export type { Duty, Firm, Lift, Notice, Staff }

export interface Task {
  tinfoId: string
  /** 1 periodic, 2 supervision, 3 re-inspection. */
  testProp: '1' | '2' | '3'
  unitId: string
  /** The inspector it was given to. */
  staffId: string
  /** What the task sheet shows, by the names of its fields. */
  info: Record<string, string>
}

/** A lift within a task, and how far its inspection has come. */
export interface LiftRow {
  sinfoId: string
  task: Task
  lift: Lift
  stage: Stage
  /** The self-check report: 1 approved, 0 under review, 2 withdrawn, 3 void, 4 returned, empty for none. */
  isCheck: '' | '0' | '1' | '2' | '3' | '4'
  testCode: string
  selfCheckPage: string
  recordPage: string
  recordCode: string
  reportPage: string
  reportCode: string
  /** Who wrote the record, the first in charge of it. */
  inspectors: string[]
  verifier: string
  auditor: string
  approver: string
  testDate: string
  testResult: string
  nextDate: string
  /** The correspondence sheet that was issued: 1 notice, 2 contact sheet, 3 opinion notice. */
  sheet: '' | '1' | '2' | '3'
  /** The failed inspection that this one repeats. */
  original?: LiftRow
}

/** A record or a report as it was sent, by field codes. */
export interface StoredDocument {
  id: string
  code: string
  type: string
  sinfoId: string
  lift: Lift
  /** The form page that shows it. */
  page: string
  date: string
  fields: Fields
}

/** A correspondence sheet of a report. */
export interface Sheet {
  type: '1' | '2' | '3'
  reportCode: string
  unitId: string
  fields: Fields
}

/** Everything the server knows. It lives in memory: a fresh start is a fresh day. */
export interface State {
  staff: Staff[]
  firms: Firm[]
  sites: Site[]
  notices: Notice[]
  lifts: Lift[]
  tasks: Task[]
  rows: LiftRow[]
  documents: StoredDocument[]
  sheets: Sheet[]
  /** Uploaded images by their path. */
  files: Map<string, Buffer>
  /** The last number given out, for documents and for each beginning of a code. */
  numbers: Map<string, number>
  /** Session token → staff id. */
  sessions: Map<string, string>
}

export function createState(): State {
  const state: State = {
    staff: agencies.flatMap(seedStaff),
    firms: [],
    sites: [],
    notices: agencies.flatMap(seedNotices),
    lifts: [],
    tasks: [],
    rows: [],
    documents: [],
    sheets: [],
    files: new Map(),
    numbers: new Map(),
    sessions: new Map(),
  }
  for (const agency of agencies) seedWork(state, agency)
  return state
}
