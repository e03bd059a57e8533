import type { Agency } from './agencies.ts'
import { kinds, type Kind, type KindName } from './kinds.ts'
import { between, day, mobile, personName, pick } from './pick.ts'

/** A maintenance firm. Two of its people sign self-check reports. */
export interface Firm {
  unitId: string
  unitName: string
  unitTel: string
  linkman: string
  maintnLic: string
  starGrade: string
  staff: { staffId: string; staffName: string }[]
}

/** A user unit with the place where its lifts stand. */
export interface Site {
  /** The agency in whose region it lies. */
  unitId: string
  userName: string
  userAddr: string
  userCode: string
  linkman: string
  userMob: string
  regionName: string
  lng: number
  lat: number
}

export interface Lift {
  liftId: string
  liftCode: string
  liftAlias: string
  liftName: string
  factyCode: string
  fixAddr: string
  /** The agency in whose region it stands. */
  unitId: string
  kind: Kind
  site: Site
  firm: Firm
  maker: string
  model: string
  brand: string
  floors: number
  load: number
  speed: string
  /** When it was made, as "2016-04". */
  made: string
  nextDate: string
}

const firmNames = ['松果电梯工程有限公司', '纸鹤机电设备有限公司', '萤火电梯维保有限公司', '蒲公英电梯服务有限公司', '小雨点升降设备有限公司', '风铃机电安装有限公司']
const makers = ['月芽电梯制造有限公司', '竹影电梯股份有限公司', '麦穗电梯有限公司', '石榴电梯厂', '橘灯电梯有限公司', '木棉电梯有限公司', '苔花电梯有限公司', '鹿鸣电梯有限公司']
const estates = '锦绣 阳光 滨河 和平 汇芳 金枫 华庭 盛夏 银杏 万柳 北苑 长安 东湖 翠苑 明珠 丽景 文华 云顶 恒春 新城 桃园 龙湾 凤凰 紫荆 香榭 御景 天河 清水 朝阳 红旗 海棠 兴隆'.split(' ')
const places = '花园 大厦 医院 广场 中学 公寓 酒店 家园 商厦 小区 科技园 写字楼 购物中心 会展中心 图书馆 物流园'.split(' ')
const owners = ['物业服务有限公司', '后勤服务中心', '资产管理有限公司', '管理处']

export const seedFirms = (agency: Agency): Firm[] =>
  firmNames.map((name, index) => {
    const seed = Number(agency.regionCode) + index * 17
    return {
      unitId: `${agency.regionCode}${20 + index}`,
      unitName: agency.city.replace(/市$/, '') + name,
      unitTel: mobile(seed),
      linkman: personName(seed),
      maintnLic: `TS33${agency.regionCode.slice(0, 2)}${between(1000, 9999, seed)}-2028`,
      starGrade: String(between(2, 5, seed)),
      staff: [1, 2].map((person) => ({ staffId: `9${agency.regionCode.slice(0, 4)}${index}${person}`, staffName: personName(seed + person * 5) })),
    }
  })

export function makeSite(agency: Agency, index: number): Site {
  const seed = Number(agency.regionCode) / 10 + index
  const regionName = agency.districts[index % agency.districts.length]!
  const place = estates[index % estates.length]! + places[(index + Math.floor(index / estates.length)) % places.length]!
  return {
    unitId: agency.unitId,
    userName: place + pick(owners, seed),
    userAddr: `${agency.city}${regionName}${pick(['建设', '解放', '长江', '学府', '文化', '迎宾'], seed)}路${between(1, 380, seed)}号${place}`,
    userCode: `91${agency.regionCode}MA${between(100000, 999999, seed)}${between(10, 99, seed + 1)}`,
    linkman: personName(seed + 3),
    userMob: mobile(seed + 3),
    regionName,
    lng: Number((agency.lng + (between(0, 100, seed) - 50) / 1000).toFixed(3)),
    lat: Number((agency.lat + (between(0, 100, seed + 7) - 50) / 1000).toFixed(3)),
  }
}

/** Escalators and dumbwaiters don't differ as cars do. */
const machines: Partial<Record<KindName, Partial<Lift>>> = {
  escalator: { floors: 2, speed: '0.5', model: 'FT1000-30' },
  dumbwaiter: { floors: 3, load: 200, speed: '0.4', model: 'TWJ200/0.4' },
}

export function makeLift(agency: Agency, site: Site, firm: Firm, kindName: KindName, serial: number): Lift {
  const seed = Number(agency.regionCode) + serial
  const kind: Kind = kinds[kindName]
  const goods = serial % 6 === 5
  const liftName = kind.names[goods ? kind.names.length - 1 : 0]!
  const made = `${between(2009, 2022, seed)}-${String(between(1, 12, seed + 1)).padStart(2, '0')}`
  const block = (Math.floor((serial - 1) / 2) % 60) + 1
  return {
    liftId: `${agency.regionCode.slice(0, 4)}${String(serial).padStart(5, '0')}`,
    liftCode: `3${kind.selfType}10${agency.regionCode}${made.replace('-', '')}${String(serial).padStart(4, '0')}`,
    liftAlias: `${block}号楼${((serial - 1) % 2) + 1}号梯`,
    liftName,
    factyCode: `${pick(['G', 'K', 'T', 'X'], seed)}${made.slice(2, 4)}${between(10000, 99999, seed)}`,
    fixAddr: `${site.userAddr}${block}号楼`,
    unitId: agency.unitId,
    kind,
    site,
    firm,
    maker: makers[serial % makers.length]!,
    model: pick(['TKJ1000/1.75-JXW', 'TWJ800/1.0-VVVF', 'YY-300', 'ZY-1050', 'MRL-900'], seed),
    brand: String((serial % makers.length) + 1),
    floors: goods ? between(3, 8, seed) : between(6, 33, seed),
    load: goods ? 2000 : pick([630, 800, 1000, 1050], seed),
    speed: goods ? '0.5' : pick(['1.0', '1.5', '1.75', '2.0'], seed + 2),
    made,
    nextDate: day(between(-5, 40, seed)),
    ...machines[kindName],
  }
}
