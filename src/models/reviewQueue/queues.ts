import type { Params } from '@/host/windows'
import type { reviews } from '../reportModel/engine/record/workflow'

/** A record or report that waits for the user, as the server lists it. */
export type QueueRow = Partial<
  Record<
    'reportCode' | 'origlCode' | 'modeurl' | 'cirdNum' | 'tinfoId' | 'sinfoId' | 'jyrq' | 'jhrq' | 'liftName' | 'userName' | 'liftCode',
    string | null
  >
>

export interface ReviewQueue {
  page: string
  /** The queues of one title are the tabs of one group. */
  title: '校核记录' | '审核报告' | '批准报告'
  tab: string
  stastState: 3 | 4 | 5
  /** 1 periodic, 2 supervision, 3 repeated inspection. */
  testProp: 1 | 2 | 3
  /** The search field's hint; a queue without one has no search. */
  search?: string
  /** Which code stands on the card. */
  code: 'reportCode' | 'origlCode'
  /** Marks the rows that have a date of verification. */
  marksVerified?: true
  params: (row: QueueRow) => Params & { reportFalg?: keyof typeof reviews }
}

const byUnit = '请输入使用单位名称'
const byUnitOrLift = '请输入使用单位名称或电梯注册代码'

const place = ({ tinfoId, sinfoId }: QueueRow) => ({ tinfoId, sinfoId })
export const verifiedMark = ({ jhrq }: QueueRow) => (jhrq ? '已校核' : '')

/** Nine lists in three groups of tabs: records to verify open their form, reports to audit or approve their view. */
export const reviewQueues: ReviewQueue[] = [
  {
    page: 'models/liftRecordJH/liftRecordJH', title: '校核记录', tab: '检验记录', stastState: 3, testProp: 1, search: byUnitOrLift,
    code: 'origlCode', marksVerified: true,
    params: (row) => ({ ...place(row), origlCode: row.origlCode, reportUrl: row.modeurl, recordFalg: 2 }),
  },
  {
    page: 'models/liftRecordJH/fjRecordJH', title: '校核记录', tab: '复检记录', stastState: 3, testProp: 3,
    code: 'reportCode',
    params: (row) => ({
      ...place(row), repeatCode: row.reportCode, origlCode: row.origlCode, recordUrl: row.cirdNum, reportUrl: row.modeurl, fjRecordFalg: 2,
    }),
  },
  {
    page: 'models/liftRecordJH/jjRecordJH', title: '校核记录', tab: '监检记录', stastState: 3, testProp: 2, search: byUnitOrLift,
    code: 'reportCode', marksVerified: true,
    params: (row) => ({ ...place(row), inspectRecord: row.reportCode, reportUrl: row.modeurl, recordFalg: 2, jhResult: verifiedMark(row) }),
  },
  {
    page: 'models/liftReportCHECK/liftReportCHECK', title: '审核报告', tab: '定检报告', stastState: 4, testProp: 1, search: byUnit,
    code: 'reportCode',
    params: (row) => ({ ...place(row), reportCode: row.reportCode, reportFalg: 2 }),
  },
  {
    page: 'models/liftReportCHECK/fjReportCHECK', title: '审核报告', tab: '复检报告', stastState: 4, testProp: 3,
    code: 'reportCode',
    params: (row) => ({ ...place(row), reportCode: row.reportCode, reportFalg: 2, fatherUrl: 'fjReportCHECK' }),
  },
  {
    page: 'models/liftReportCHECK/jjReportCHECK', title: '审核报告', tab: '监检报告', stastState: 4, testProp: 2, search: byUnit,
    code: 'reportCode',
    params: (row) => ({ ...place(row), inspectCode: row.reportCode, reportFalg: 2 }),
  },
  {
    page: 'models/liftReportAPPROVE/liftReportAPPROVE', title: '批准报告', tab: '定检报告', stastState: 5, testProp: 1, search: byUnit,
    code: 'reportCode',
    params: (row) => ({ ...place(row), reportCode: row.reportCode, reportFalg: 3 }),
  },
  {
    page: 'models/liftReportAPPROVE/fjReportAPPROVE', title: '批准报告', tab: '复检报告', stastState: 5, testProp: 3, search: byUnit,
    code: 'reportCode',
    params: (row) => ({ ...place(row), reportCode: row.reportCode, reportFalg: 3, fatherUrl: 'fjReportAPPROVE' }),
  },
  {
    page: 'models/liftReportAPPROVE/jjReportAPPROVE', title: '批准报告', tab: '监检报告', stastState: 5, testProp: 2, search: byUnit,
    code: 'reportCode',
    params: (row) => ({ ...place(row), inspectCode: row.reportCode, reportFalg: 3 }),
  },
]
