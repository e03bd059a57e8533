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
  /** An inspector has one, and everybody who can be chosen to take a record further. */
  account?: string
  /** The password as the protocol sends it: its SHA-1 digest. */
  digest?: string
}

/** The password of every sample account. */
export const practicePassword = 'lift2026'

export const sha1 = (text: string) => createHash('sha1').update(text).digest('hex')

interface Role {
  duty: Duty
  orgName: string
  postName: string
  account?: string
}

/** Of two verifiers, one can be second inspector. */
const roles: Role[] = [
  { duty: '检验', orgName: '检验一部', postName: '检验员', account: 'jianyan' },
  { duty: '校核', orgName: '检验一部', postName: '检验师', account: 'jiaohe' },
  { duty: '审核', orgName: '质量管理部', postName: '质量负责人', account: 'shenhe' },
  { duty: '批准', orgName: '所领导', postName: '技术负责人', account: 'pizhun' },
  { duty: '校核', orgName: '检验二部', postName: '检验师', account: 'tongjian' },
]
const colleague: Role = { duty: '检验', orgName: '检验二部', postName: '检验员' }

/** Those who try the app first, then colleagues for the directory. */
export function seedStaff(agency: Agency): Staff[] {
  const seed = Number(agency.regionCode) / 100
  return Array.from({ length: 26 }, (_, index) => {
    const { account, ...role } = roles[index] ?? colleague
    return {
      staffId: `${agency.regionCode.slice(0, 4)}${String(index + 1).padStart(3, '0')}`,
      staffName: personName(seed + index),
      staffMob: mobile(seed + index),
      ...role,
      unitId: agency.unitId,
      ...(account && { account: account + agency.short, digest: sha1(practicePassword) }),
    }
  })
}
