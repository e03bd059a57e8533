import type { Kind } from './kinds.ts'
import { registerData, type Lift } from './lifts.ts'
import { between, day } from './pick.ts'

/** The register counts control modes, door directions and drives differently from the forms. */
const formCodes: Record<string, Record<string, string>> = {
  KZFS: { 6: '5', 7: '6', 8: '6' },
  KMFX: { 3: '2', 4: '3' },
  TDFS: { 4: '5', 5: '4' },
}

/** What many lifts don't have: safety windows, well doors, compensation, working platforms. */
const optional = new Set(['3_4', '3_5', '4_3', '4_6', '5_3', '5_5', '6_4', '8_5', '8_12', '7_1', '7_2', '7_3', '7_4'])

/** Every item and sub-item judged, as many forms need it: code → result. */
export function judgedItems(kind: Kind, seed: number, failed: string[] = []) {
  const [items = '', measured = ''] = kind.items.split('|')
  const results: Record<string, string> = {}
  for (const entry of items.split(' ')) {
    const [item, subs = ''] = entry.split(':') as [string, string?]
    const none = kind.deviceType === '1' && optional.has(item) && between(0, 3, seed + Number(item.replace('_', ''))) > 0
    const codes = subs.split(',').map((sub) => `P${item}_${sub}`)
    for (const code of codes) results[code] = failed.includes(code) ? '2' : none ? '3' : '1'
    const values = codes.map((code) => results[code])
    results[`P${item}`] = values.includes('2') ? '2' : none ? '3' : '1'
  }
  for (const entry of measured.split(' ').filter(Boolean)) {
    const [code, value = ''] = entry.split('=')
    results[`P${code}`] = value
  }
  return results
}

/** Twelve values for each landing: gaps, locks and sills measured, the doors seen to work. */
function landings(floors: number, seed: number) {
  return Array.from({ length: floors }, (_, floor) => [
    between(3, 5, seed + floor), between(3, 5, seed + floor * 3), between(4, 6, seed + floor * 5), between(22, 29, seed + floor),
    between(7, 9, seed + floor * 2), between(6, 9, seed + floor * 7), between(6, 9, seed + floor * 11), floor + 1, '√', '√', '√', '√',
  ].join(',')).join(',')
}

/** Currents at 30 to 60 % load, up and down, that cross near 45 %. */
function currents(seed: number) {
  const middle = between(95, 125, seed) / 10
  const values: Record<string, string> = {}
  for (const [index, load] of [30, 40, 45, 50, 60].entries()) {
    const slope = (load - 45) * 0.22
    values[`F3_${index * 2 + 1}`] = (middle + slope).toFixed(1)
    values[`F3_${index * 2 + 2}`] = (middle - slope).toFixed(1)
  }
  return values
}

/** The maintenance firm's yearly report on a lift. */
export function selfCheckReport(lift: Lift): Record<string, string> {
  const seed = Number(lift.liftId)
  const [checker, reviewer] = lift.firm.staff
  // Lists begin with the latest: those are of traction lifts, which most people come to see.
  const checkedOn = day(-between(10, 30, seed) - (lift.kind.deviceType === '1' ? 0 : 21))
  // Hundreds of fields: assigned one source after another, which is far faster than spreading them.
  const report: Record<string, string> = Object.assign({}, judgedItems(lift.kind, seed), currents(seed), registerData(lift), {
    SBLB: lift.kind.selfType === '3' ? '自动扶梯与自动人行道' : '曳引与强制驱动电梯',
    selfType: lift.kind.selfType,
    GZRQ: '/',
    GZDWMC: '/',
    GLRYZH: `T${between(100000, 999999, seed)}`,
    CZRYZH: `T${between(100000, 999999, seed + 1)}`,
    WBZRR: lift.firm.linkman,
    ZDJYCZZZ: lift.floors > 12 ? '1' : '2',
    NLHKJNZZ: '2',
    ICKXT: lift.floors > 16 ? '1' : '2',
    UCMPYXYDJL: '0.8',
    XSQXCQRRQ: day(-between(40, 300, seed)),
    ZDSYRQ: day(-between(20, 40, seed)),
    JYJL: '1',
    ZJJL: '1',
    ZJRQ: checkedOn,
    ZJRY: checker!.staffId,
    SHR: reviewer!.staffId,
    SHRQ: day(-9),
    ZJDWYJ: lift.firm.unitName,
    REMARK: '各项功能正常，按计划维护保养。',
    F4: '自检时更换轿厢照明灯一只。',
    F5: landings(lift.floors, seed),
  })
  for (const [field, codes] of Object.entries(formCodes)) report[field] = codes[report[field]!] ?? report[field]!
  for (let n = 1; n <= 5; n++) report[`JCTJ${n}`] = '1'
  for (let n = 1; n <= 13; n++) report[`YQSB${n}`] = n <= 9 ? '1' : '0'
  // Some firms write down a new safety manager before the register knows of it.
  if (seed % 3 === 0) Object.assign(report, { AQGLRY: '周晓东', YHLXDH: '13900000000' })
  return report
}
