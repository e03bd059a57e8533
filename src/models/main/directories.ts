import { textOf } from '@/host/text'

interface Contact {
  name: string
  number: string
}

/** A row as the server lists it; each directory names its fields differently. */
export type Row = Partial<Record<'staffName' | 'staffMob' | 'unitName' | 'unitTel' | 'userName' | 'userMob', string | number | null>>

interface Directory {
  id: string
  title: string
  subtitle: string
  icon: string
  path: string
  contact: (row: Row) => Contact
}

const contact = (name: keyof Row, number: keyof Row) => (row: Row) => ({ name: textOf(row[name]), number: textOf(row[number]) })
const base = '/hqlx/mobvrmo/VqMobQlxUnit/'

export const directories: Directory[] = [
  { id: 'vqUnit', title: '检验机构', subtitle: '电梯检验机构通讯录', icon: 'manager-o', path: `${base}queryMobVqStaffInfo`, contact: contact('staffName', 'staffMob') },
  { id: 'wbUnit', title: '维保单位', subtitle: '维保单位联系通讯录', icon: 'setting-o', path: `${base}queryMobVqWbUnitInfo`, contact: contact('unitName', 'unitTel') },
  { id: 'userUnit', title: '使用单位', subtitle: '电梯使用单位通讯录', icon: 'wap-home-o', path: `${base}queryMobVqSyUnitInfo`, contact: contact('userName', 'userMob') },
  { id: 'jcUnit', title: '监察机构', subtitle: '电梯监察机构通讯录', icon: 'shield-o', path: `${base}queryMobJcStaffInfo`, contact: contact('unitName', 'unitTel') },
]

/** What colleagues call each other by: the last two characters of the name. */
export const shortName = (name: string) => name.slice(-2)
