import { createIndex, createTable, type Columns } from '../reportTables'

const owner = 'unitIdVq staffIdVq tinfoId'

/** What the forms read of a lift is kept whole, whatever fields it has. */
const papers: Columns = [
  ['int(11)', 'unitId staffId REPORTTYPE selfType tinfoId liftId sinfoId'],
  ['text', 'fields'],
]

/** The copies of server data that let an inspector work without a network. */
const taskTables = {
  /** One row for each task that is completely on the device. */
  VQTask: [
    ['int(11)', owner],
    ['text', 'unitName userName tastState taskCode'],
    ['int(11)', 'sum'],
    ['text', 'regionName'],
    ['int(11)', 'deviceType testProp'],
  ],
  VqTaskDetail: [
    ['int(11)', owner],
    [
      'text',
      `taskCode tastState userName mangDept userLinkman userCode regionName userAddr unitName starGrade rescTel constType maintnLic
      unitTel unitLinkman totalLift totalPrice applDate totalFee actualCost invoiceNum payDate acceptDate leaderView fileUrl examDate
      deviceType testProp orgName rtestDate staffName distrMan distrManName distrDate resvDate checkedLift uncheckedNumber unreason
      finishDate`,
    ],
  ],
  /** The form templates of the user's unit. */
  reportModal: [
    ['int(11)', 'unitIdVq modeId'],
    ['text', 'modeName'],
    ['int(11)', 'modeType'],
    ['text', 'modeUrl'],
    ['int(11)', 'regionCode'],
    ['text', 'remarks insertTime updateTime'],
  ],
  /** The lifts of a task. */
  facilityInfo: [
    ['int(11)', owner],
    [
      'text',
      `sdcfNum secondCode liftCode sdciNum limitTest origlCode rirdNum testDate testResult rinrNum staffName liftName fixAddr testFee
      sdcwNum staffId spirNum stestCode liftId cinrNum cirdNum sinfoId spinrNum sinrNum testCode liftType reportCode stastState isCheck
      factyCode liftAlias nextDate`,
    ],
  ],
  /** The firms' self-check reports of a task's lifts. */
  taskZjReport: papers,
  /** What the register knows of a task's lifts, by the field codes of the forms. */
  liftBasicInfo: papers,
} satisfies Record<string, Columns>

/** Creates the tables that are not there yet. */
export async function createTaskTables() {
  const tables = Object.entries(taskTables) as [keyof typeof taskTables, Columns][]
  await Promise.all(tables.map(([table, columns]) => createTable(table, columns)))
  // Papers are long: a look for those of one lift, or of one task, must not read all others.
  await Promise.all((['taskZjReport', 'liftBasicInfo'] as const).map((table) => createIndex(table, 'unitId, staffId, liftId, tinfoId')))
}
