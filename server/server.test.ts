import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, describe, expect, test } from 'vitest'
import { startServer } from './main.ts'
import type { Mishap } from './practice.ts'
import { practicePassword, sha1 } from './seed/staff.ts'

interface Reply {
  flag: string
  message: string
  data: any
}

const dist = await mkdtemp(join(tmpdir(), 'dist-'))
await writeFile(join(dist, 'index.html'), 'the app')
await writeFile(join(dist, 'sqlite.wasm'), '')
const server = await startServer({ dist })
afterAll(async () => {
  await server.close()
  await rm(dist, { recursive: true })
})
beforeEach(() => control('/practice/reset'))

const post = (path: string, fields: Record<string, string | number> = {}, token = '') =>
  fetch(server.url + path, {
    method: 'POST',
    headers: { 'X-Token': token },
    body: new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)])),
  })

const control = (path: string, body?: Mishap) => fetch(server.url + path, { method: 'POST', body: JSON.stringify(body) })

const template = '/hqlx/vrmo/VqTestReportTemplate/'
const login = '/hqlx/login/Logins/staffsLogin'
const dictionary = '/hqlx/sys/QlxDictPart/queryQlxDictPart'

async function person(account: string) {
  const { data } = (await (await post(login, { loginame: account, passwd: sha1(practicePassword) })).json()) as Reply
  const call = async (path: string, fields?: Record<string, string | number>) => (await (await post(path, fields, data.token)).json()) as Reply
  return {
    staffId: data.staffId as string,
    call,
    async queue(stastState: number) {
      const { data } = await call('/hqlx/vrmo/vqMtaskInfo/queryReportCodeIsCheck', { stastState, testProp: 1, pageSize: 100 })
      return data.rows.map((row: { sinfoId: string }) => row.sinfoId) as string[]
    },
    async row(sinfoId: string) {
      const { data } = await call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById', { tinfoId: sinfoId.slice(0, -3) })
      return data.vqStaskInfoList.find((row: { sinfoId: string }) => row.sinfoId === sinfoId)
    },
    step: (sinfoId: string, reportCode: string, staskState: number, afterState: number, more = {}) =>
      call('/hqlx/vrmo/vqMtaskInfo/checkReport', { sinfoId, reportCode, staskState, afterState, ...more }),
  }
}

test('only a right password opens a session, and only a session opens the rest', async () => {
  const refused = (await (await post(login, { loginame: 'jianyan', passwd: sha1('wrong') })).json()) as Reply
  expect(refused).toMatchObject({ flag: '0', data: null })
  expect((await post(dictionary)).status).toBe(401)
  expect((await post(dictionary, {}, 'made up')).status).toBe(401)

  const inspector = await person('jianyan')
  const { data } = await inspector.call(dictionary)
  expect(data).toContainEqual({ dCode: 'liftName', dKey: '1', dValue: '曳引式乘客电梯' })
})

test('a list comes in pages, narrowed by a search', async () => {
  const inspector = await person('jianyan')
  const list = (fields: object) => inspector.call('/hqlx/jcbm/JcbmQlxUnit/getReleaseList', { pageSize: 10, ...fields })
  const pages = await Promise.all([1, 2, 3].map((page) => list({ page })))
  expect(pages.map(({ data }) => data.rows.length)).toEqual([10, 10, 3])
  expect(new Set(pages.flatMap(({ data }) => data.rows.map((row: { receiverId: string }) => row.receiverId))).size).toBe(23)
  expect((await list({ page: 1, search: '井道' })).data.total).toBe(2)
})

test('a new password replaces the old one, which must be known', async () => {
  const inspector = await person('jianyan')
  const change = (oldPasswd: string) =>
    inspector.call('/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffBySysId', { oldPasswd: sha1(oldPasswd), newPasswd: sha1('another1') })
  expect((await change('wrong')).flag).toBe('0')
  expect((await change(practicePassword)).flag).toBe('1')
  expect(((await (await post(login, { loginame: 'jianyan', passwd: sha1('another1') })).json()) as Reply).flag).toBe('1')
})

describe('the road of a lift', () => {
  const sinfoId = '1400101001'
  const record = { sinfoId, REPORTTYPE: 3, MODEURL: '../reportModel/140000/YYYJF/liftRecordDJ.html', JYJL: 1, XCJYRQ: '2027-12-01' }
  const report = { ...record, REPORTTYPE: 2, MODEURL: '../reportModel/140000/YYYJF/liftReportDJ.html' }

  test('goes through four people, back twice, and each sees it only when it is their turn', async () => {
    const [inspector, verifier, auditor, approver] = await Promise.all(['jianyan', 'jiaohe', 'shenhe', 'pizhun'].map(person)) as [Person, Person, Person, Person]
    const waitsFor = async () => {
      const [three, four, five] = await Promise.all([verifier.queue(3), auditor.queue(4), approver.queue(5)])
      return [three, four, five].map((queue) => queue.includes(sinfoId))
    }

    await inspector.call(`${template}addVqTestReportTemplate`, { ...record, REPORTCODE: 2025 })
    let row = await inspector.row(sinfoId)
    expect(row).toMatchObject({ stastState: '2', jhry: '', origlCode: expect.stringContaining('2025') })
    const code = row.origlCode
    const save = (who: Person, fields: object) => who.call(`${template}updateVqTestReportTemplate`, { ...record, REPORTCODE: code, ...fields })
    expect(await waitsFor()).toEqual([false, false, false])

    await save(inspector, { JHRY: verifier.staffId, XH: 'TKJ' })
    expect(await waitsFor()).toEqual([true, false, false])
    expect((await save(inspector, { XH: 'changed' })).flag).toBe('0')
    const stored = await verifier.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: code, REPORTTYPE: 3 })
    expect(stored.data).toMatchObject({ XH: 'TKJ', LIFTID: row.liftId, JHRY: verifier.staffId })

    await verifier.step(sinfoId, code, 3, 2)
    expect(await inspector.row(sinfoId)).toMatchObject({ stastState: '2', jhry: '' })
    await save(inspector, { JHRY: verifier.staffId })

    const generate = () => verifier.call(`${template}addVqTestReportTemplate`, { ...report, CHECKER: auditor.staffId })
    await generate()
    const first = (await inspector.row(sinfoId)).reportCode
    expect(await waitsFor()).toEqual([false, true, false])
    expect((await auditor.step(sinfoId, first, 4, 3)).flag).toBe('0')
    await auditor.step(sinfoId, first, 4, 3, { staskDeal: '测量值漏填' })
    expect(await waitsFor()).toEqual([true, false, false])

    await generate()
    row = await inspector.row(sinfoId)
    expect(row).toMatchObject({ stastState: '4', testResult: '1', nextDate: '2027-12-01' })
    const reports = await inspector.call(`${template}queryReportList`, { reportType: 2, liftId: row.liftId })
    expect(reports.data.rows.map(({ reportCode }: { reportCode: string }) => reportCode)).toEqual([row.reportCode])

    expect((await approver.step(sinfoId, row.reportCode, 4, 5, { staffId: approver.staffId })).flag).toBe('0')
    expect((await auditor.step(sinfoId, row.reportCode, 4, 5, { staffId: inspector.staffId })).flag).toBe('0')
    await auditor.step(sinfoId, row.reportCode, 4, 5, { staffId: approver.staffId })
    expect(await waitsFor()).toEqual([false, false, true])
    await approver.step(sinfoId, row.reportCode, 5, 6)
    expect(await waitsFor()).toEqual([false, false, false])

    // Its only lift is approved, so the task is filed.
    const untreated = await inspector.call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList', { tastState: 1, pageSize: 1000 })
    expect(untreated.data.rows.some(({ tinfoId }: { tinfoId: string }) => tinfoId === '1400101')).toBe(false)
  })

  test('is closed to another agency', async () => {
    const stranger = await person('jianyan32')
    expect((await stranger.call(`${template}addVqTestReportTemplate`, record)).flag).toBe('0')
    expect((await stranger.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: '1400ZJ101001', REPORTTYPE: 1 })).data).toBeNull()
  })

  type Person = Awaited<ReturnType<typeof person>>
})

test('a mishap meets as many calls as arranged, then the operation works again', async () => {
  const inspector = await person('jianyan')
  const arrange = (mishap: Omit<Mishap, 'path'>) => control('/practice/next', { path: dictionary, ...mishap })

  await arrange({ how: 'refuse', message: '稍后再试', times: 2 })
  for (const flag of ['0', '0', '1']) expect((await inspector.call(dictionary)).flag).toBe(flag)
  await arrange({ how: 'fail' })
  await expect(inspector.call(dictionary)).rejects.toThrow()
  await arrange({ how: 'expire' })
  expect((await post(dictionary)).status).toBe(401)
  expect((await inspector.call(dictionary)).flag).toBe('1')

  const calls = await (await fetch(`${server.url}/practice/calls?path=${login}`)).json()
  expect(calls).toEqual([{ path: login, fields: { loginame: 'jianyan' } }])
})

test('files come from the app folder alone, with their types', async () => {
  const page = await fetch(server.url)
  expect([await page.text(), page.headers.get('cache-control')]).toEqual(['the app', 'no-cache'])
  expect((await fetch(`${server.url}/sqlite.wasm`)).headers.get('content-type')).toBe('application/wasm')
  // fetch would tidy the path up before sending it.
  const status = await new Promise((resolve) => request(`${server.url}`, { path: '/..%2f..%2f..%2fetc/passwd' }, ({ statusCode }) => resolve(statusCode)).end())
  expect(status).toBe(404)
})
