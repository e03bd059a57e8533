import { expect, it, vi } from 'vitest'
import type { AppWindow } from '@/host/windows'
import { letters } from './letters'
import { letterRequest } from './requests'

vi.mock('@/common/session', () => ({ session: () => '7' }))

const problem = 'BJDWMC SBNUM SCENE SBPZ SBDM PUTPROBLEM PUTSTATE JYRY JYRQ GETSTATE SJDWJSR SJRQ CLRESULT SJDWZGFZR CLRQ'
const notice = 'BJDWMC SBPZ ZGRQ SBDM SBBZ SBNUM BJDWJSR JYRY JSRQ'

it.each([
  ['liftContactSheet', 'VqVRMOTestLiaison', `${problem} ZGRQ OTHERSTATE`, ''],
  ['liftOpinionNotice', 'VqVRMOTestNotice', problem, ''],
  ['liftNoticeSheet', 'VqVRMOTestCnotice', notice, ' CNOTEIDD'],
])('%s is stored with all that stands in it, and changed under its own key', (page, resource, fields, key) => {
  const letter = letters.find((one) => one.page === page)!
  const stored = { CNOTEIDD: '501', BJDWMC: '甲', CLRQ: '2026-01-02', PUTSTATE: '2', PUTPROBLEM: ' 门锁 ', other: 'x' }
  const requests = [false, true].map((exists) => letterRequest(letter, { param: (name: string) => name } as AppWindow, stored, exists))
  expect(requests.map(([path]) => path)).toEqual([`/hqlx/vrmo/${resource}/add${resource}`, `/hqlx/vrmo/${resource}/update${resource}`])
  expect(requests.map(([, body]) => Object.keys(body).sort().join(' '))).toEqual(
    [`unitId PREPORTCODE LIFTID sinfoId MODEURL ${fields}`, `unitId PREPORTCODE ${fields}${key}`].map((keys) => keys.split(' ').sort().join(' ')),
  )
  expect(requests[1]![1]).toMatchObject(key ? { CNOTEIDD: '501' } : { PUTPROBLEM: '门锁', PUTSTATE: '2', CLRQ: '2026-01-02' })
})
