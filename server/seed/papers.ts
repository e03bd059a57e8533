import type { Agency } from './agencies.ts'
import { formPage } from './kinds.ts'
import type { Lift } from './lifts.ts'
import { day } from './pick.ts'
import { judgedItems, selfCheckReport } from './selfCheck.ts'

/** A failed sub-item with its entry in the list of failed items. */
export type Failure = [code: string, entry: string]

const remark = '使用单位在使用过程中应当加强对该设备的管理和维护，对达到报废标准的钢丝绳等易损部件须及时更换。'
const varieties: Record<string, string> = { 1: '曳引驱动乘客电梯', 2: '曳引驱动载货电梯' }
const controls: Record<string, string> = { 1: '集选控制', 2: '并联控制', 3: '群控', 4: '信号控制', 5: '按钮控制', 6: '手柄开关操纵' }

const selfCheckOnly = ['F5', 'ZJJL', 'ZJRQ', 'ZJRY', 'SHR', 'SHRQ', 'ZJDWYJ']

/** A finished record as an inspector would have uploaded it. */
export function finishedRecord(agency: Agency, lift: Lift, supervision: boolean, failures: Failure[] = []): Record<string, string> {
  const keyFailures = failures.filter(([, entry]) => entry.endsWith('B')).length
  const items = judgedItems(lift.kind, Number(lift.liftId), failures.map(([code]) => code))
  const record: Record<string, string> = Object.assign(selfCheckReport(lift), items, {
    REPORTTYPE: supervision ? '5' : '3',
    MODEURL: formPage(agency.regionCode, lift.kind, supervision ? 'liftRecordJJ' : 'liftRecordDJ'),
    XCJYRQ: day(0, 12),
    BNUM: String(keyFailures),
    CNUM: String(failures.length - keyFailures),
    JYJL: keyFailures || failures.length > 4 ? '2' : '1',
    UNQUALIFIED: failures.map(([, entry]) => entry).join('、'),
    GJX: '12',
    REMARK: remark,
    F1_1: '1,3,5',
    F1_2: '1,3,5',
    F1_3: '1,3,5',
    F1_5: '1,3,5',
    F2: ','.repeat(119),
    F4: '',
    ...(supervision && { SGLB: '1', SGDWMC: lift.firm.unitName, SGDWXKZBH: lift.firm.maintnLic }),
  })
  for (const field of selfCheckOnly) delete record[field]
  for (let n = 1; n <= 17; n++) {
    delete record[`YQSB${n}`]
    Object.assign(record, { [`YQSB${n}_1`]: n <= 8 ? '1' : n <= 13 ? '3' : '', [`YQSB${n}_2`]: '', ...(n > 13 && { [`YQSB${n}`]: '' }) })
  }
  return record
}

/** The report that a verifier generates from a record: codes become texts, the agency signs. */
export function finishedReport(agency: Agency, record: Record<string, string>): Record<string, string> {
  const supervision = record.REPORTTYPE === '5'
  return Object.assign({}, record, {
    REPORTTYPE: supervision ? '4' : '2',
    MODEURL: record.MODEURL!.replace('liftRecord', 'liftReport'),
    SBPZ: varieties[record.SBPZ!] ?? '',
    KZFS: controls[record.KZFS!] ?? '',
    JYJGMC: agency.unitName,
    JYJGDZ: agency.unitAddr,
    JYJGYZBM: agency.unitZip,
    JYJGLXDH: agency.unitTel,
  })
}

/** The record of a re-inspection: the failed items again, now put right. Its form writes small letters. */
export function repeatedRecord(agency: Agency, lift: Lift, report: Record<string, string | undefined>): Record<string, string> {
  const items = (report.UNQUALIFIED ?? '').split('、').filter(Boolean).map((entry) => {
    const [p1, p0] = entry.split(':')
    return { p0, p1, p2: '已整改，符合要求', p3: '1', p4: '1' }
  })
  return {
    REPORTTYPE: '7',
    MODEURL: `../reportModel/${agency.regionCode}/liftRecordFJ.html`,
    SBDM: lift.liftCode,
    SYDWMC: lift.site.userName,
    SBPZ: report.SBPZ ?? '',
    SYDJZBH: report.SYDJZBH ?? '',
    DWNBH: lift.liftAlias,
    SBSYDD: lift.fixAddr,
    XCJYRQ: report.XCJYRQ ?? '',
    YQSB: '温湿度计、万用表或钳型电流表、绝缘电阻仪、便携式照明灯。',
    XCJYTJ: '1',
    JYJL: '1',
    VQFAILPROJECTMODELIST: JSON.stringify(items),
  }
}

const sheetPages = { 1: 'liftNoticeSheet', 2: 'liftContactSheet', 3: 'liftOpinionNotice' }

/** The correspondence sheet of a report: a notice when the lift passed, else what is to be put right. */
export function correspondence(agency: Agency, lift: Lift, type: '1' | '2' | '3', report: Record<string, string | undefined>) {
  const problems = (report.UNQUALIFIED ?? '').replace(/[BC:]/g, '')
  return {
    LIFTID: lift.liftId,
    MODEURL: `../reportModel/${agency.regionCode.slice(0, 2)}0000/JYJL/${sheetPages[type]}.html`,
    BJDWMC: lift.firm.unitName,
    SBNUM: '1',
    SBPZ: lift.liftName === '2' ? '曳引式载货电梯' : '曳引式乘客电梯',
    SBDM: lift.liftCode,
    JYRY: report.JYRY ?? '',
    ZGRQ: day(10),
    ...(type === '1' ? { CNOTEIDD: lift.liftId, SBBZ: '' } : { SCENE: '1', PUTPROBLEM: `该报告${problems}项存在问题`, PUTSTATE: '1', JYRQ: report.JYRQ ?? '' }),
  }
}
