import { inRegion36 } from './agencies.ts'
import { judgedItems, type Inspection } from './items.ts'
import type { Lift } from './lifts.ts'
import { between, day } from './pick.ts'
import { registerData } from './register.ts'

const escalatorCodes = { SBPZ: { 7: '1', 8: '2' } }

/** What the forms of an inspection and a type of device count differently from the register. */
const formCodes: Record<string, Record<string, Record<string, string>>> = {
  DJ1: { KZFS: { 6: '5', 7: '6', 8: '6' }, KMFX: { 3: '2', 4: '3' }, TDFS: { 4: '5', 5: '4' } },
  JJ1: { KZFS: { 6: '5', 8: '7' }, KMFX: { 3: '2' }, TDFS: { 3: '4', 4: '5', 5: '3' } },
  DJ2: escalatorCodes,
  JJ2: escalatorCodes,
  DJ3: { KZFS: { 5: '1' } },
  JJ3: { KZFS: { 1: '5' }, SBPZ: { 5: '杂物电梯' } },
}

const categories = { 1: '曳引与强制驱动电梯', 2: '自动扶梯与自动人行道', 3: '其它类型电梯' }

/** Twelve values for each landing: gaps, locks and sills measured, the doors seen to work. */
function landings(floors: number, seed: number) {
  return Array.from({ length: floors }, (_, floor) => [
    between(3, 5, seed + floor), between(3, 5, seed + floor * 3), between(4, 6, seed + floor * 5), between(22, 29, seed + floor),
    between(7, 9, seed + floor * 2), between(6, 9, seed + floor * 7), between(6, 9, seed + floor * 11), floor + 1, '√', '√', '√', '√',
  ].join(',')).join(',')
}

/** Region 360000's table: number, gaps, what works and sills, from the car door, which has no number, to the last of 40 landings. */
function doors(floors: number, seed: number) {
  return Array.from({ length: 41 }, (_, landing) => {
    const gaps = [1, 3, 5, 7].map((step) => between(3, 5, seed + landing * step))
    const works = ['√', ...(landing ? ['√', '√'] : ['/', '/']), '√', '√', '√', '√']
    const cells = [...gaps, ...works, between(6, 9, seed + landing * 2), between(6, 9, seed + landing * 11)]
    return (landing ? [landing, ...cells] : cells).map((cell) => (landing > floors ? '/' : cell))
  }).join(',')
}

/** Currents at 30 to 60 % load that cross near 45 %: up and down in turns, or in region 360000 one after the other. */
function currents(seed: number, region36: boolean) {
  const middle = between(95, 125, seed) / 10
  const values: Record<string, string> = {}
  for (const [index, load] of [30, 40, 45, 50, 60].entries()) {
    const slope = (load - 45) * 0.22
    const [up, down] = region36 ? [index + 1, index + 6] : [index * 2 + 1, index * 2 + 2]
    values[`F3_${up}`] = (middle + slope).toFixed(1)
    values[`F3_${down}`] = (middle - slope).toFixed(1)
  }
  return values
}

/** What a firm reports of a lift before its inspection. */
export function firmReport(lift: Lift, inspection: Inspection): Record<string, string> {
  const seed = Number(lift.liftId)
  const { deviceType, selfType } = lift.kind
  const [checker, reviewer] = lift.firm.staff
  // Lists begin with the latest: those are of traction lifts, which most people come to see.
  const checkedOn = day(-between(10, 30, seed) - (deviceType === '1' ? 0 : 21))
  // Hundreds of fields: assigned one source after another, which is far faster than spreading them.
  const report: Record<string, string> = Object.assign({}, judgedItems(lift, inspection), registerData(lift), {
    SBLB: categories[deviceType],
    selfType,
    GZRQ: '/',
    GZDWMC: '/',
    JYJL: '1',
    ZJJL: '1',
    ZJRQ: checkedOn,
    EDITOR: checker!.staffId,
    EDITDATE: checkedOn,
    SHR: reviewer!.staffId,
    SHRQ: day(-9),
  })
  if (deviceType === '1') {
    Object.assign(report, currents(seed, inRegion36(lift)), {
      ZDJYCZZZ: lift.floors > 12 ? '1' : '2',
      NLHKJNZZ: '2',
      ICKXT: lift.floors > 16 ? '1' : '2',
      UCMPYXYDJL: '0.8',
      XSQXCQRRQ: day(-between(40, 300, seed)),
      ZDSYRQ: day(-between(20, 40, seed)),
    })
  }
  if (deviceType === '2') report.QXJD = report.QXJ!
  // Region 360000's form for dumbwaiters keeps the register's codes.
  const codes = inRegion36(lift) && inspection + deviceType === 'DJ3' ? {} : formCodes[inspection + deviceType]!
  for (const [field, code] of Object.entries(codes)) report[field] = code[report[field]!] ?? report[field]!
  for (let n = 1; n <= 5; n++) report[`JCTJ${n}`] = '1'
  return report
}

/** The maintenance firm's yearly report on a lift. */
export function selfCheckReport(lift: Lift) {
  const seed = Number(lift.liftId)
  const report = firmReport(lift, 'DJ')
  Object.assign(report, {
    GLRYZH: `T${between(100000, 999999, seed)}`,
    CZRYZH: `T${between(100000, 999999, seed + 1)}`,
    WBZRR: lift.firm.linkman,
    ZJRY: report.EDITOR,
    ZJDWYJ: lift.firm.unitName,
    REMARK: '各项功能正常，按计划维护保养。',
    F4: '自检时更换轿厢照明灯一只。',
    F5: lift.kind.deviceType === '1' ? (inRegion36(lift) ? doors : landings)(lift.floors, seed) : '',
  })
  // Its form for dumbwaiters is the inspectors' own.
  const [ending, none] = lift.kind.deviceType === '3' ? ['_1', '3'] : ['', '0']
  for (let n = 1; n <= 13; n++) report[`YQSB${n}${ending}`] = n <= 9 ? '1' : none
  // Region 360000's firms keep the register's code.
  if (inRegion36(lift) && lift.kind.deviceType === '2') report.SBPZ = lift.liftName
  // Some firms write down a new safety manager before the register knows of it.
  if (seed % 3 === 0) Object.assign(report, { AQGLRY: '周晓东', YHLXDH: '13900000000' })
  return report
}

/** The installer's report on a lift that was installed, altered or repaired. */
export function installerReport(lift: Lift, constType: string) {
  const seed = Number(lift.liftId)
  const report = firmReport(lift, 'JJ')
  Object.assign(report, { staffId: report.EDITOR, SGLB: constType, REMARK: '施工过程符合施工方案。', F3_1_1: '0.46' })
  if (lift.kind.deviceType === '1') {
    // The sill gaps at each landing; region 360000's table has the car door before them, and another order.
    const [rows, columns, sills, car] = inRegion36(lift) ? [15, 41, 1, 1] : [13, 10, 6, 0]
    const cells = Array.from({ length: rows * columns }, (_, cell) => {
      const [row, floor] = [Math.floor(cell / columns), (cell % columns) - car]
      if (floor < 0 || floor >= lift.floors) return ''
      return row === 0 ? floor + 1 : row === sills ? between(26, 34, seed + floor) : ''
    })
    // The car door has no number.
    report.F2 = cells.slice(car).join(',')
  }
  return report
}
