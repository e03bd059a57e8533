import { createHash } from 'node:crypto'
import type { Agency } from './agencies.ts'
import { mobile, personName } from './pick.ts'

export type Duty = '检验' | '校核' | '审核' | '批准'

export interface Staff {
  staffId: string
  staffName: string
  staffMob: string
  orgName: string
  postName: string
  unitId: string
  duty: Duty
  /** Only the people who try the app have an account: one of each duty, and a verifier who can be second inspector. */
  account?: string
  /** The password as the protocol sends it: its SHA-1 digest. */
  digest?: string
}

/** The password of every sample account. */
export const practicePassword = 'lift2026'

export const sha1 = (text: string) => createHash('sha1').update(text).digest('hex')

const duties: { duty: Duty; orgName: string; postName: string }[] = [
  { duty: '检验', orgName: '检验一部', postName: '检验员' },
  { duty: '校核', orgName: '检验一部', postName: '检验师' },
  { duty: '审核', orgName: '质量管理部', postName: '质量负责人' },
  { duty: '批准', orgName: '所领导', postName: '技术负责人' },
]

const accounts: Record<number, string> = { 0: 'jianyan', 1: 'jiaohe', 2: 'shenhe', 3: 'pizhun', 18: 'tongjian' }

/** One of each duty first, then colleagues for the lists and the directory. */
export function seedStaff(agency: Agency): Staff[] {
  const seed = Number(agency.regionCode) / 100
  return Array.from({ length: 26 }, (_, index) => {
    const role = duties[index < 4 ? index : index < 16 ? 0 : 1 + (index % 3)]!
    return {
      staffId: `${agency.regionCode.slice(0, 4)}${String(index + 1).padStart(3, '0')}`,
      staffName: personName(seed + index),
      staffMob: mobile(seed + index),
      orgName: index >= 10 && role.orgName === '检验一部' ? '检验二部' : role.orgName,
      postName: role.postName,
      unitId: agency.unitId,
      duty: role.duty,
      ...(index in accounts && { account: accounts[index] + agency.short, digest: sha1(practicePassword) }),
    }
  })
}
