import { signatureFile } from '../pictures.ts'
import { agencyOf, inRegion36 } from './agencies.ts'
import { failedEntry, judgedItems, type Inspection } from './items.ts'
import { formPage } from './kinds.ts'
import type { Lift } from './lifts.ts'
import { day } from './pick.ts'
import { firmReport, installerReport } from './selfCheck.ts'

const remark = '使用单位在使用过程中应当加强对该设备的管理和维护，对达到报废标准的钢丝绳等易损部件须及时更换。'
const varieties: Record<string, Record<string, string>> = { 1: { 1: '曳引驱动乘客电梯', 2: '曳引驱动载货电梯' }, 2: { 1: '自动扶梯', 2: '自动人行道' } }
const controls: Record<string, string> = { 1: '集选控制', 2: '并联控制', 3: '群控', 4: '信号控制', 5: '按钮控制', 6: '手柄开关操纵', 7: '手柄开关操纵' }
const works: Record<string, string> = { 1: '安装', 2: '改造', 3: '重大修理', 4: '移装' }

const firmOnly = ['staffId', 'ZJJL', 'ZJRQ', 'EDITOR', 'EDITDATE', 'SHR', 'SHRQ']

/** How many cells the table of landings has, where a form has one; it stays empty unless something failed. */
const landingCells: Record<string, number> = { DJ1: 120, DJ3: 80, JJ3: 100 }

/** A finished record as an inspector would have uploaded it; a supervision record also says what was built. */
export function finishedRecord(lift: Lift, inspection: Inspection, constType: string, failed: string[] = []): Record<string, string> {
  const entries = failed.map((code) => failedEntry(lift, inspection, code))
  const keyFailures = entries.filter((entry) => entry.endsWith('B')).length
  const reported = inspection === 'JJ' ? installerReport(lift, constType) : firmReport(lift, inspection)
  const record: Record<string, string> = Object.assign(reported, judgedItems(lift, inspection, failed), {
    REPORTTYPE: inspection === 'JJ' ? '5' : '3',
    MODEURL: formPage(lift, `liftRecord${inspection}`),
    XCJYRQ: day(0, 12),
    BNUM: String(keyFailures),
    CNUM: String(failed.length - keyFailures),
    JYJL: keyFailures || failed.length > 4 ? '2' : '1',
    UNQUALIFIED: entries.join('、'),
    GJX: inRegion36(lift) ? '1' : '12',
    REMARK: remark,
    F1_1: '1,3,5',
    F1_2: '1,3,5',
    F1_3: '1,3,5',
    F1_5: '1,3,5',
    F4: '',
  })
  record.F2 ??= ','.repeat((landingCells[inspection + lift.kind.deviceType] ?? 1) - 1)
  for (const field of firmOnly) delete record[field]
  // Region 360000's periodic forms name a toolbox in the place of instruments.
  if (inRegion36(lift) && inspection === 'DJ') return record
  for (let n = 1; n <= 17; n++) {
    Object.assign(record, { [`YQSB${n}_1`]: n <= 8 ? '1' : n <= 13 ? '3' : '', [`YQSB${n}_2`]: '', ...(n > 13 && { [`YQSB${n}`]: '' }) })
  }
  return record
}

/** What region 360000 finds at the doors, row by row. Under supervision the documents have spared the gaps. */
const doors: Record<string, string> = { DJ1: '4444√√√√√√√78', JJ1: '/////√√√√√√√//', DJ3: '444√√√√' }

/** The region's table of landings: the numbers of up to 40, then row by row what was found at the car door and at each of them. */
function doorTable({ floors }: Lift, rows: string) {
  const row = (cell: (landing: number) => string | number) => Array.from({ length: 41 }, (_, landing) => (landing > floors ? '/' : cell(landing)))
  return [row((landing) => landing).slice(1), ...[...rows].map((cell) => row(() => cell))].join(',')
}

/** What region 360000 also writes down of the site, with the signatures of those who were there. */
export const siteConditions = (lift: Lift, inspection: Inspection, inspector: string, verifier: string) => ({
  F2: doorTable(lift, doors[inspection + lift.kind.deviceType] ?? ''),
  CHECK_REMARK: '0,0,0',
  checkDate: day(),
  confirmDate: day(),
  temperature: '22',
  humidity: '45',
  voltage: '380',
  weather: '1',
  confirmResult: '1',
  cooperateMan: fileId(lift.firm.staff[0]!.staffId),
  checkMan: fileId(inspector),
  confirmMan: verifier && fileId(verifier),
})

const fileId = (staffId: string) => signatureFile(staffId).replace('files/', '')

/** The report that a verifier generates from a record: codes become texts, the agency signs. */
export function finishedReport(lift: Lift, record: Record<string, string>): Record<string, string> {
  const { unitName, unitAddr, unitZip, unitTel } = agencyOf(lift.unitId)
  return Object.assign({}, record, {
    REPORTTYPE: record.REPORTTYPE === '5' ? '4' : '2',
    MODEURL: record.MODEURL!.replace('liftRecord', 'liftReport'),
    SBPZ: varieties[lift.kind.deviceType]?.[record.SBPZ!] ?? '杂物电梯',
    KZFS: lift.kind.deviceType === '3' ? '按钮控制' : (controls[record.KZFS!] ?? ''),
    ...(record.SGLB && { SGLB: works[record.SGLB] }),
    JYJGMC: unitName,
    JYJGDZ: unitAddr,
    JYJGYZBM: unitZip,
    JYJGLXDH: unitTel,
    // Older reports of region 360000 don't list what failed.
    ...(inRegion36(lift) && { UNQUALIFIED: '' }),
  })
}

/** Re-inspections have one form for every kind of lift. */
export const repeatPage = (lift: Lift) => `../reportModel/${lift.unitId.slice(0, 6)}/liftRecordFJ.html`

/** The record of a re-inspection: the failed items again, now put right. Its form writes small letters. */
export function repeatedRecord(lift: Lift, report: Record<string, string | undefined>): Record<string, string> {
  // Where the report doesn't list them, the inspector writes them down.
  const items = (report.UNQUALIFIED || '2.8（4）:B').split('、').map((entry) => {
    const [p1, p0] = entry.split(':')
    return { p0, p1, p2: '已整改，符合要求', p3: '1', p4: '1' }
  })
  return {
    REPORTTYPE: '7',
    MODEURL: repeatPage(lift),
    SBDM: lift.liftCode,
    SYDWMC: lift.site.userName,
    SBPZ: report.SBPZ ?? '',
    SYDJZBH: report.SYDJZBH ?? '',
    DWNBH: lift.liftAlias,
    SBSYDD: lift.fixAddr,
    XCJYRQ: report.XCJYRQ ?? '',
    YQSB: inRegion36(lift) ? '工具箱01。' : '温湿度计、万用表或钳型电流表、绝缘电阻仪、便携式照明灯。',
    XCJYTJ: '1',
    JYJL: '1',
    VQFAILPROJECTMODELIST: JSON.stringify(items),
  }
}

const sheetPages = { 1: 'liftNoticeSheet', 2: 'liftContactSheet', 3: 'liftOpinionNotice' }

/** The correspondence sheet of a report: a notice when the lift passed, else what is to be put right. */
export function correspondence(lift: Lift, type: '1' | '2' | '3', report: Record<string, string | undefined>) {
  const problems = (report.UNQUALIFIED ?? '').replace(/[BC:]/g, '')
  return {
    LIFTID: lift.liftId,
    MODEURL: `../reportModel/${lift.unitId.slice(0, 2)}0000/JYJL/${sheetPages[type]}.html`,
    BJDWMC: lift.firm.unitName,
    SBNUM: '1',
    SBPZ: lift.liftName === '2' ? '曳引式载货电梯' : '曳引式乘客电梯',
    SBDM: lift.liftCode,
    JYRY: report.JYRY ?? '',
    ZGRQ: day(10),
    ...(type === '1' ? { CNOTEIDD: lift.liftId, SBBZ: '' } : { SCENE: '1', PUTPROBLEM: `该报告${problems}项存在问题`, PUTSTATE: '1', JYRQ: report.JYRQ ?? '' }),
  }
}
