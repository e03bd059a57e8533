import type { Params } from '@/host/windows'

/** A listed record or report. Papers of repeated inspections name their fields differently. */
export type ReportRow = Partial<
  Record<
    | 'reportCode' | 'modeurl' | 'editdate' | 'wbdwmc' | 'sydwmc'
    | 'repeatCode' | 'secondCode' | 'rirdNum' | 'rinrNum' | 'testDate' | 'unitName' | 'userName'
    | 'liftCode',
    string | null
  >
>
type Column = keyof ReportRow

/** What a list asks for, which columns its cards show, and with which parameters a row's view opens. */
export interface ReportList {
  path: string
  date: Column
  code: Column
  firm: Column
  user: Column
  form: Column
  params: (row: ReportRow) => Params
}

export interface ReportQuery extends ReportList {
  page: string
  /** The queries of one title are the tabs of one group. */
  title: string
  tab: string
  reportType: number
  testProp: 1 | 2 | 3
  /** The report type whose picture the cards show, where it isn't the list's own. */
  picture?: number
}

const single = {
  path: '/hqlx/vrmo/VqTestReportTemplate/queryReportList',
  date: 'editdate', code: 'reportCode', firm: 'wbdwmc', user: 'sydwmc', form: 'modeurl',
} as const

const repeated = {
  path: '/hqlx/vrmo/VqReviewReportMode/queryVqReviewReportModeList',
  date: 'testDate', code: 'repeatCode', firm: 'unitName', user: 'userName', form: 'rirdNum',
} as const

/** The views find their code by `fatherUrl`, which isn't always the list that opens them. */
export const reportQueries: ReportQuery[] = [
  {
    ...single, page: 'models/reportQuery/inspectionRecord', title: '原始记录', tab: '检验记录', reportType: 3, testProp: 1,
    params: ({ reportCode }) => ({ reportCode, liftId: '', fatherUrl: 'inspectionRecord', reportFalg: 1 }),
  },
  {
    ...repeated, page: 'models/reportQuery/reinspectionRecord', title: '原始记录', tab: '复检记录', reportType: 7, testProp: 3,
    params: ({ repeatCode }) => ({ repeatCode, liftId: '', fatherUrl: 'reinspectionRecord', reportFalg: 1 }),
  },
  {
    ...single, page: 'models/reportQuery/supervisionRecord', title: '原始记录', tab: '监检记录', reportType: 5, testProp: 2, picture: 3,
    params: ({ reportCode }) => ({ reportCode, liftId: '', fatherUrl: 'inspectionRecord', reportFalg: 1 }),
  },
  {
    ...single, page: 'models/reportQuery/reviewReport', title: '检验报告', tab: '定检报告', reportType: 2, testProp: 1,
    params: ({ reportCode }) => ({ reportCode, liftId: '', fatherUrl: 'reviewReport', reportFalg: 1 }),
  },
  {
    ...repeated, page: 'models/reportQuery/reinspectionReport', title: '检验报告', tab: '复检报告', reportType: 6, testProp: 3,
    code: 'secondCode', form: 'rinrNum',
    params: ({ secondCode }) => ({ reportCode: secondCode, fatherUrl: 'reinspectionReport', reportFalg: 1 }),
  },
  {
    ...single, page: 'models/reportQuery/supervisionReport', title: '检验报告', tab: '监检报告', reportType: 4, testProp: 2, picture: 2,
    params: ({ reportCode }) => ({ inspectCode: reportCode, liftId: '', fatherUrl: 'reviewReport', reportFalg: 1 }),
  },
]

/** The reports of one type, without tabs: the type and its title come with the window. */
export const reportsOfType: ReportList = {
  ...single,
  params: ({ reportCode }) => ({ reportCode, liftId: '', fatherUrl: 'equipmentReport', reportFalg: 1 }),
}

export const typeTitles: Record<string, string> = { 1: '自检报告查询', 2: '检验报告查询', 3: '原始记录查询' }

/** The papers of one lift's repeated inspections. */
export const repeatedOfLift = {
  reports: {
    ...repeated, form: 'rinrNum',
    params: ({ secondCode, repeatCode }) => ({ reportCode: secondCode, secondCode, repeatCode, reportFalg: 1 }),
  },
  records: {
    ...repeated,
    params: ({ secondCode, repeatCode }) => ({ secondCode, repeatCode, reportFalg: 1 }),
  },
} satisfies Record<string, ReportList>
