import { createTable, type Columns } from '../reportTables'
import { selfCheckColumns } from './selfCheckColumns'

const owner = 'unitIdVq staffIdVq tinfoId'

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
      factyCode liftAlias`,
    ],
  ],
  taskZjReport: selfCheckColumns,
  /** What the register knows of a task's lifts, by the field codes of the forms. */
  liftBasicInfo: [
    ['int(11)', 'unitId staffId REPORTTYPE tinfoId liftId'],
    [
      'text',
      `DZZDYXYCJL WBDWLXR CZMS1 CZMS2 CZMS3 WBLXDH XH XGZZGG AQQXS YHLXDH YJJYDH EDZZL CPBH SYDWDZ SBDM WBDWMC XGZZSL SYDWDM SYDWMC
      WBHTBH HCQXS SBPZ KMFS AQGLRY SBSYDD ZZRQ SYDJZBH KZFS EDSD TDFS PP ZZDWMC DWNBH KMFX`,
    ],
  ],
} satisfies Record<string, Columns>

/** Creates the tables that are not there yet. */
export async function createTaskTables() {
  const tables = Object.entries(taskTables) as [keyof typeof taskTables, Columns][]
  await Promise.all(tables.map(([table, columns]) => createTable(table, columns)))
}
