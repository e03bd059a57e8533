/*
 * Answers the queries about lifts, their maintenance visits and the photos of those. The lifts
 * come from the state; the visits are not stored but worked out anew from the lift's id on each
 * call. A visit's id is the lift's id with two digits behind it, so the operations on a visit cut
 * these off to find the lift. Lookups by id go through `liftOf`, which keeps staff to the lifts of
 * their own unit.
 */
import { matches, paged, refuse, type Operations } from './operation.ts'
import { photoFile } from './pictures.ts'
import type { Lift } from './seed/lifts.ts'
import { between, day } from './seed/pick.ts'
import type { Staff, State } from './state.ts'

/**
 * A lift of another unit gets the same refusal as an unknown id. `refuse` throws, so callers can
 * count on a lift.
 */
const liftOf = (state: State, staff: Staff, liftId?: string): Lift =>
  state.lifts.find((lift) => lift.liftId === liftId && lift.unitId === staff.unitId) ?? refuse('没有这台电梯')

function details(lift: Lift) {
  // The sample figures are drawn with the id as their seed, so a lift's id has to read as a
  // number.
  const seed = Number(lift.liftId)
  const { liftId, liftCode, liftAlias, liftName, fixAddr, site, firm, brand, model, floors } = lift
  return {
    liftId, liftCode, liftAlias, liftName, fixAddr,
    liftIdentify: String(between(100000, 999999, seed)),
    userName: site.userName,
    unitName: firm.unitName,
    fixUnit: firm.unitName,
    fixNum: firm.maintnLic,
    rescueCall: '0351-0000110',
    liftType: { 1: '1', 2: '1', 3: '3', 4: '4' }[lift.kind.selfType],
    liftBrand: brand,
    liftModel: model,
    liftLimit: String(lift.load),
    speed: lift.speed,
    liftFloor: String(floors), liftStation: String(floors), liftDoor: String(floors),
    manufFacty: lift.maker,
    linkman: site.linkman,
    userMob: site.userMob,
    lastRunTimes: String(between(20000, 90000, seed)),
    runTimes: String(between(90000, 180000, seed)),
    fixDate: `${lift.made}-18`,
    regDate: `${lift.made}-28`,
    nextDate: lift.nextDate,
    maintnBegin: day(-200),
    maintnEnd: day(165),
    lastPlanDate: day(-between(1, 14, seed)),
    longitude: String(site.lng),
    latitude: String(site.lat),
  }
}

/** What a maintenance visit looks at, by the part of the lift: 1 machine room, 2 shaft, 3 car, 4 pit. */
const maintenanceItems: [partType: string, itemValue: string, itemRemark: string][] = [
  ['1', '机房环境', '清洁，门窗完好，照明正常'],
  ['1', '制动器间隙', '打开时制动衬与制动轮不发生摩擦'],
  ['1', '限速器各销轴部位', '润滑，转动灵活；电气开关正常'],
  ['2', '层门地坎', '清洁'],
  ['2', '层门自动关门装置', '正常'],
  ['2', '井道照明', '齐全、正常'],
  ['3', '轿厢检修开关、急停开关', '工作正常'],
  ['3', '轿内报警装置、对讲系统', '工作正常'],
  ['3', '轿门防撞击保护装置', '安全触板、光幕功能有效'],
  ['4', '底坑环境', '清洁，无渗水、积水，照明正常'],
  ['4', '底坑急停开关', '工作正常'],
]

/**
 * Visits lie 15 days apart, the newest first. With the index counted from 0, visits 5 and 17 get
 * cycle "2", 11 gets "3" and 23 gets "4"; the longest cycle is tested first, because 23 would fit
 * the shorter ones too.
 */
const visits = (lift: Lift) =>
  Array.from({ length: 24 }, (_, index) => ({
    maintcId: `${lift.liftId}${String(index + 1).padStart(2, '0')}`,
    testDate: day(-4 - index * 15),
    maintcCode: `WB${day(-4 - index * 15).replaceAll('-', '')}${lift.liftId.slice(-4)}`,
    maintcCycle: index % 24 === 23 ? '4' : index % 12 === 11 ? '3' : index % 6 === 5 ? '2' : '1',
  }))

export const lifts: Operations = {
  '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftList': (fields, staff, state) =>
    paged(
      state.lifts
        .filter(({ unitId, site }) => unitId === staff.unitId && matches(fields.userName, site.userName))
        .map(({ liftId, liftCode, liftAlias, liftName, site }) => ({ liftId, liftCode, liftAlias, liftName, userName: site.userName })),
      fields,
    ),

  '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftInfo'({ liftId }, staff, state) {
    const lift = liftOf(state, staff, liftId)
    // Compares the lift objects themselves, so a document must hold the very object from
    // `state.lifts`: a copy would count as none.
    const count = (wanted: string) => String(state.documents.filter((one) => one.lift === lift && one.type === wanted).length)
    return { ...details(lift), zjReport: count('1'), djRecord: count('3'), djReport: count('2'), fjRecord: count('7'), fjReport: count('6') }
  },

  '/hqlx/mobjcbm/JcbmMobQlxLift/queryJcbmMobLiftByLiftId': ({ liftId }, staff, state) => details(liftOf(state, staff, liftId)),

  '/hqlx/mobvrmo/MobVrmoLift/queryMobMaintcList': (fields, staff, state) => paged(visits(liftOf(state, staff, fields.liftId)), fields),

  '/hqlx/mob/QlxMobLiftMaintc/queryQlxLiftMaintcMob'({ maintcId = '' }, staff, state) {
    // For the visit "123407" this looks up the lift "1234".
    const lift = liftOf(state, staff, maintcId.slice(0, -2))
    // The lift may exist while the number behind it does not: only 01 to 24 are found.
    const visit = visits(lift).find((one) => one.maintcId === maintcId) ?? refuse('没有这次维保')
    // The nine entries to pick from weight the outcome: six of them are 1. Visit id and index
    // together are the seed, so the items of one visit can differ.
    const rows = maintenanceItems.map(([partType, itemValue, itemRemark], index) => ({
      itemId: `${maintcId}${index}`, partType, itemValue, itemRemark, modelValue: String([1, 1, 1, 1, 3, 1, 2, 1, 4][between(0, 8, Number(maintcId) + index)]),
    }))
    return { rows, maintcCycle: visit.maintcCycle, runTimes: details(lift).runTimes, maintcSum: '层门门锁触点已清洁，运行正常。' }
  },

  '/hqlx/mob/QlxMobLiftMaintc/queryQlxMaintcPhotoMob'({ maintcId = '' }, staff, state) {
    // Called for its refusal alone; the lift itself isn't needed.
    liftOf(state, staff, maintcId.slice(0, -2))
    const rows = [1, 2, 3].map((number) => ({ uuid: `${maintcId}${number}`, filePath: photoFile(`${maintcId}${number}`) }))
    return { rows, total: rows.length }
  },
}
