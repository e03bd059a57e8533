/*
 * Tests the server over real HTTP: one instance serves a temporary app folder, and the practice
 * data is reset before each test. person logs an account in and returns helpers bound to its
 * token; with them the tests play the people who take a lift from record to approved report,
 * letters and re-inspection. Row ids such as 1400101001 are written out, so they hold only while
 * the seeding keeps its order. A refusal shows as flag '0', a missing session as HTTP status 401.
 */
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
// Late answers try the app, not the server.
const server = await startServer({ dist, late: 0 })
// The server closes before the folder it serves is removed; recursive is needed because the folder
// still holds two files.
afterAll(async () => {
  await server.close()
  await rm(dist, { recursive: true })
})
// The promise is returned so that the test waits for the reset. Without the reset a changed
// password would outlast its test, and person could not log in again.
beforeEach(() => control('/practice/reset'))

/**
 * Fields travel as a form, so a number arrives as text: stastState 3 is sent as '3'. Without a
 * token the header is still sent, but empty.
 */
const post = (path: string, fields: Record<string, string | number> = {}, token = '') =>
  fetch(server.url + path, {
    method: 'POST',
    headers: { 'X-Token': token },
    body: new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)])),
  })

/**
 * Practice calls carry JSON and no token. For a reset body is undefined, JSON.stringify returns
 * undefined too, and the request goes out without a body.
 */
const control = (path: string, body?: Mishap) => fetch(server.url + path, { method: 'POST', body: JSON.stringify(body) })

const template = '/hqlx/vrmo/VqTestReportTemplate/'
const login = '/hqlx/login/Logins/staffsLogin'
const dictionary = '/hqlx/sys/QlxDictPart/queryQlxDictPart'

/**
 * Works only while the account still has the practice password. A refused login has data null, so
 * reading staffId throws here and not in some later check.
 */
async function person(account: string) {
  const { data } = (await (await post(login, { loginame: account, passwd: sha1(practicePassword) })).json()) as Reply
  const call = async (path: string, fields?: Record<string, string | number>) => (await (await post(path, fields, data.token)).json()) as Reply
  return {
    staffId: data.staffId as string,
    call,
    send: async (path: string, body: FormData) => (await (await fetch(server.url + path, { method: 'POST', headers: { 'X-Token': data.token }, body })).json()) as Reply,
    async queue(stastState: number) {
      const { data } = await call('/hqlx/vrmo/vqMtaskInfo/queryReportCodeIsCheck', { stastState, testProp: 1, pageSize: 100 })
      return data.rows.map((row: { sinfoId: string }) => row.sinfoId) as string[]
    },
    // The last three digits number the lift within its task, so 1400101001 is looked up through
    // task 1400101. Both lists are searched because the same helper reads re-inspected lifts;
    // undefined means that neither has the row.
    async row(sinfoId: string) {
      const { data } = await call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById', { tinfoId: sinfoId.slice(0, -3) })
      return [...data.vqStaskInfoList, ...data.vqStaskRepeatList].find((row: { sinfoId: string }) => row.sinfoId === sinfoId)
    },
    step: (sinfoId: string, reportCode: string, staskState: number, afterState: number, more = {}) =>
      call('/hqlx/vrmo/vqMtaskInfo/checkReport', { sinfoId, reportCode, staskState, afterState, ...more }),
  }
}

type Person = Awaited<ReturnType<typeof person>>

/** The inspector, the verifier, the auditor and the approver of a region. */
const people = (region = '') => Promise.all(['jianyan', 'jiaohe', 'shenhe', 'pizhun'].map((account) => person(account + region))) as Promise<[Person, Person, Person, Person]>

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
  // 23 entries in pages of 10 make 10, 10 and 3. The 23 distinct ids then show that no entry
  // stands on two pages.
  expect(pages.map(({ data }) => data.rows.length)).toEqual([10, 10, 3])
  expect(new Set(pages.flatMap(({ data }) => data.rows.map((row: { receiverId: string }) => row.receiverId))).size).toBe(23)
  expect((await list({ page: 1, search: '井道' })).data.total).toBe(2)
})

test('a new password replaces the old one, which must be known', async () => {
  const inspector = await person('jianyan')
  const change = (oldPasswd: string) =>
    inspector.call('/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffBySysId', { oldPasswd: sha1(oldPasswd), newPasswd: sha1('another1') })
  // The refused change must leave the password as it was, or the next one, which gives the
  // practice password as the old one, would fail.
  expect((await change('wrong')).flag).toBe('0')
  expect((await change(practicePassword)).flag).toBe('1')
  expect(((await (await post(login, { loginame: 'jianyan', passwd: sha1('another1') })).json()) as Reply).flag).toBe('1')
})

describe('the road of a lift', () => {
  // The first lift of the first task that the seeding gives the agency of region 140000.
  const sinfoId = '1400101001'
  // REPORTTYPE 3 is a record, 2 the report made from it. JYJL 1 is a pass: it ends as testResult
  // '1' in the row, and XCJYRQ ends as its nextDate.
  const record = { sinfoId, REPORTTYPE: 3, MODEURL: '../reportModel/140000/YYYJF/liftRecordDJ.html', JYJL: 1, XCJYRQ: '2027-12-01' }
  const report = { ...record, REPORTTYPE: 2, MODEURL: '../reportModel/140000/YYYJF/liftReportDJ.html' }

  test('goes through four people, back twice, and each sees it only when it is their turn', async () => {
    const [inspector, verifier, auditor, approver] = await people()
    // Answers in the order verifier, auditor, approver, so [false, true, false] means that the
    // lift waits for the auditor alone.
    const waitsFor = async () => {
      const [three, four, five] = await Promise.all([verifier.queue(3), auditor.queue(4), approver.queue(5)])
      return [three, four, five].map((queue) => queue.includes(sinfoId))
    }

    // The year sent as REPORTCODE only has to appear in the code that the server makes. No
    // verifier is named yet, so the lift waits for nobody.
    await inspector.call(`${template}addVqTestReportTemplate`, { ...record, REPORTCODE: 2025 })
    let row = await inspector.row(sinfoId)
    expect(row).toMatchObject({ stastState: '2', jhry: '', origlCode: expect.stringContaining('2025') })
    const code = row.origlCode
    const save = (who: Person, fields: object) => who.call(`${template}updateVqTestReportTemplate`, { ...record, REPORTCODE: code, ...fields })
    expect(await waitsFor()).toEqual([false, false, false])

    // Naming a verifier hands the record over; from then on the inspector's own save is refused.
    await save(inspector, { JHRY: verifier.staffId, XH: 'TKJ' })
    expect(await waitsFor()).toEqual([true, false, false])
    expect((await save(inspector, { XH: 'changed' })).flag).toBe('0')
    // XH is still TKJ, so the refused save has changed nothing. LIFTID was never sent and is
    // filled in by the server.
    const stored = await verifier.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: code, REPORTTYPE: 3 })
    expect(stored.data).toMatchObject({ XH: 'TKJ', LIFTID: row.liftId, JHRY: verifier.staffId })

    // Sending the record back clears its verifier, so the inspector has to name one again to hand
    // it over.
    await verifier.step(sinfoId, code, 3, 2)
    expect(await inspector.row(sinfoId)).toMatchObject({ stastState: '2', jhry: '' })
    await save(inspector, { JHRY: verifier.staffId })

    const generate = () => verifier.call(`${template}addVqTestReportTemplate`, { ...report, CHECKER: auditor.staffId })
    await generate()
    const first = (await inspector.row(sinfoId)).reportCode
    expect(await waitsFor()).toEqual([false, true, false])
    // Without a reason in staskDeal a report cannot be sent back; the same step with one goes
    // through.
    expect((await auditor.step(sinfoId, first, 4, 3)).flag).toBe('0')
    await auditor.step(sinfoId, first, 4, 3, { staskDeal: '测量值漏填' })
    expect(await waitsFor()).toEqual([true, false, false])

    await generate()
    row = await inspector.row(sinfoId)
    expect(row).toMatchObject({ stastState: '4', testResult: '1', nextDate: '2027-12-01' })
    // Two reports were generated for the lift, yet only the one named in its row is listed.
    const reports = await inspector.call(`${template}queryReportList`, { reportType: 2, liftId: row.liftId })
    expect(reports.data.rows.map(({ reportCode }: { reportCode: string }) => reportCode)).toEqual([row.reportCode])

    // Stage 4 belongs to the auditor, so the approver may not take this step, and the auditor may
    // not pass the report on to an inspector. Both refusals must leave the lift at stage 4 for the
    // step that follows.
    expect((await approver.step(sinfoId, row.reportCode, 4, 5, { staffId: approver.staffId })).flag).toBe('0')
    expect((await auditor.step(sinfoId, row.reportCode, 4, 5, { staffId: inspector.staffId })).flag).toBe('0')
    await auditor.step(sinfoId, row.reportCode, 4, 5, { staffId: approver.staffId })
    expect(await waitsFor()).toEqual([false, false, true])
    await approver.step(sinfoId, row.reportCode, 5, 6)
    expect(await waitsFor()).toEqual([false, false, false])

    // The lift may run for another year, and the task stays open for a letter about it.
    expect((await inspector.call('/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftInfo', { liftId: row.liftId })).data.nextDate).toBe('2027-12-01')
    const untreated = await inspector.call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList', { tastState: 1, pageSize: 1000 })
    expect(untreated.data.rows.some(({ tinfoId }: { tinfoId: string }) => tinfoId === '1400101')).toBe(true)
  })

  test('keeps the day of the inspection where the record names it', async () => {
    const inspector = await person('jianyan51')
    const own = { ...record, sinfoId: '5100108001', REPORTTYPE: 5, JYRQ: '2026-02-28' }
    await inspector.call(`${template}addVqTestReportTemplate`, own)
    expect((await inspector.row(own.sinfoId)).testDate).toBe(own.JYRQ)
  })

  test('leads to nobody without an account', async () => {
    const inspector = await person('jianyan')
    for (const permission of ['', 'checkPermission', 'approvePermission']) {
      const { data } = await inspector.call('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission', { [permission]: 1 })
      // Each person offered as the next in line must be among the accounts, while the accounts may
      // hold more people than the reply.
      expect(server.accounts.map(({ staffId }) => staffId)).toEqual(expect.arrayContaining(data.map(({ staffId }: { staffId: string }) => staffId)))
    }
  })

  test('lets an inspector correct what he has submitted until its verifier has saved, where his page stays open', async () => {
    const [inspector, verifier] = await people('32')
    const own = { ...record, sinfoId: '3200101001', JYRY: inspector.staffId, JHRY: verifier.staffId }
    await inspector.call(`${template}addVqTestReportTemplate`, own)
    const { origlCode } = await inspector.row(own.sinfoId)
    const save = async (who: Person) => (await who.call(`${template}updateVqTestReportTemplate`, { ...own, REPORTCODE: origlCode })).flag
    // The awaits in the array run from left to right, and the result depends on that: the
    // inspector may save until the verifier has. In region 140000 the same save is refused as soon
    // as a verifier is named.
    expect([await save(inspector), await save(verifier), await save(inspector)]).toEqual(['1', '1', '0'])
  })

  test('is closed to another agency', async () => {
    const stranger = await person('jianyan32')
    expect((await stranger.call(`${template}addVqTestReportTemplate`, record)).flag).toBe('0')
    // The code is the one addSelfCheck gives to lift 1400101001. A document of another agency
    // comes back as null data.
    expect((await stranger.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: '1400ZJ101001', REPORTTYPE: 1 })).data).toBeNull()
  })
})

test('a lift that failed is written about, comes back, and is judged anew', async () => {
  const [inspector, verifier, auditor, approver] = await people('65')
  const record = { sinfoId: '6500101001', REPORTTYPE: 3, MODEURL: '../reportModel/650000/YYYJF/liftRecordDJ.html', JYJL: 2 }
  await inspector.call(`${template}addVqTestReportTemplate`, { ...record, JYRY: inspector.staffId, JHRY: verifier.staffId })
  const generate = () => verifier.call(`${template}addVqTestReportTemplate`, { ...record, REPORTTYPE: 2, CHECKER: auditor.staffId, UNQUALIFIED: '2.8（4）:B' })
  await generate()
  let { reportCode } = await inspector.row(record.sinfoId)

  const letter = { PREPORTCODE: reportCode, PUTPROBLEM: '该报告2.8（4）项存在问题' }
  const letters = '/hqlx/vrmo/VqVRMOTest'
  // A letter must exist before it can be updated. A report takes one letter of whatever kind, so
  // once the Liaison is there the Notice is refused.
  expect((await inspector.call(`${letters}Liaison/updateVqVRMOTestLiaison`, letter)).flag).toBe('0')
  expect((await inspector.call(`${letters}Liaison/addVqVRMOTestLiaison`, letter)).flag).toBe('1')
  expect((await inspector.call(`${letters}Notice/addVqVRMOTestNotice`, letter)).flag).toBe('0')
  expect(await inspector.row(record.sinfoId)).toMatchObject({ type: '2', nextDate: expect.stringMatching(/^\d{4}-/) })
  expect((await inspector.call(`${letters}Notice/queryVqNoticeByReportCode`, { pReportCode: reportCode, type: 2 })).data).toMatchObject(letter)

  // A report that is made anew has no letter yet.
  await auditor.step(record.sinfoId, reportCode, 4, 3, { staskDeal: '测量值漏填' })
  await generate()
  reportCode = (await inspector.row(record.sinfoId)).reportCode
  expect((await inspector.call(`${letters}Notice/addVqVRMOTestNotice`, { ...letter, PREPORTCODE: reportCode })).flag).toBe('1')

  await auditor.step(record.sinfoId, reportCode, 4, 5, { staffId: approver.staffId })
  await approver.step(record.sinfoId, reportCode, 5, 6)
  // Takes the last task of the list as the newest, and 001 as its first lift. The page of 100 must
  // hold the whole list for this to work.
  const newest = async () => `${(await inspector.call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList', { tastState: 1, pageSize: 100 })).data.rows.at(-1).tinfoId}001`
  const sinfoId = await newest()
  // The new row still carries the failed report's code; repeatCode stays empty until a
  // re-inspection record is made.
  expect(await inspector.row(sinfoId)).toMatchObject({ reportCode, rirdNum: '../reportModel/650000/liftRecordFJ.html', repeatCode: '' })

  const review = '/hqlx/vrmo/VqReviewReportMode/'
  // The failed items travel as JSON text in a form field and come back as a list in the stored
  // report.
  const repeated = { sinfoId, reportType: 7, modeurl: '../reportModel/650000/liftRecordFJ.html', jyjl: '2', vqFailProjectModeList: '[{"p0":"B","p1":"2.8（4）","p4":"2"}]' }
  // A re-inspection row refuses the ordinary record and takes one only through its own operations.
  expect((await inspector.call(`${template}addVqTestReportTemplate`, { ...record, sinfoId })).flag).toBe('0')
  await inspector.call(`${review}addVqReviewReportMode`, repeated)
  const { repeatCode } = await inspector.row(sinfoId)
  await inspector.call(`${review}updateVqReviewReportMode`, { ...repeated, reportCode: repeatCode, jhry: verifier.staffId })
  expect((await inspector.call(`${review}updateVqReviewReportMode`, { ...repeated, reportCode: repeatCode })).flag).toBe('0')
  await verifier.call(`${review}addVqReviewReportMode`, { ...repeated, reportCode: repeatCode, reportType: 6, jyjl: '复检不合格', checker: auditor.staffId })
  const { secondCode } = await inspector.row(sinfoId)
  await auditor.step(sinfoId, secondCode, 4, 5, { staffId: approver.staffId })
  await approver.step(sinfoId, secondCode, 5, 6)
  const stored = await approver.call(`${review}queryVqReviewReportModeById`, { reportCode: secondCode, reportType: 6 })
  expect(stored.data).toMatchObject({
    jyjl: '复检不合格', jyry: inspector.staffId, jhry: verifier.staffId, checker: auditor.staffId, approver: approver.staffId,
    vqFailProjectModeList: [{ p0: 'B', p1: '2.8（4）', p4: '2' }],
  })
  expect(await inspector.row(sinfoId)).toMatchObject({ stastState: '6', testResult: '2' })
  const next = await newest()
  // Failing again opens yet another task. Its reportCode is still that of the first inspection, in
  // line with addReinspection, which follows original back to the start.
  expect([next === sinfoId, await inspector.row(next)]).toEqual([false, expect.objectContaining({ reportCode, repeatCode: '' })])
})

test('the letters of every region name what failed', async () => {
  // regions is declared further down, which works because this callback runs only after the whole
  // module has been evaluated.
  for (const [regionCode, short] of regions) {
    const inspector = await person(`jianyan${short}`)
    // For 140000 this is 1400107004, the fourth lift of the seventh task, so the plans must give a
    // sheet to that lift.
    const { reportCode, type } = await inspector.row(`${regionCode.slice(0, 4)}107004`)
    const { data } = await inspector.call('/hqlx/vrmo/VqVRMOTestNotice/queryVqNoticeByReportCode', { pReportCode: reportCode, type })
    expect(data.PUTPROBLEM).toBe('该报告2.8（4）、3.12（1）项存在问题')
  }
})

test('a record of two inspectors keeps the conditions on site with the signatures drawn there', async () => {
  const [first, second, verifier] = await Promise.all(['jianyan36', 'tongjian36', 'jiaohe36'].map(person)) as [Person, Person, Person]
  const drawing = new FormData()
  // latin1 keeps the first character a single byte; as UTF-8 it would become two, and the data
  // would no longer begin like a PNG.
  drawing.append('xxx', new Blob([Buffer.from('\x89PNG', 'latin1')]), 'sign.png')
  const { data: file } = await first.send('/hqlx/file/uploadBusiFile', drawing)

  const record = { sinfoId: '3600101001', REPORTTYPE: 3, JYRY: `${first.staffId},${second.staffId}`, checkDate: '2026-12-01', weather: 2 }
  const add = (fields: object) => first.call(`${template}addVqTestReportTemplate`, { ...record, ...fields })
  expect((await add({ checkMan: 'made up' })).message).toBe('签名文件不存在')
  expect((await add({ checkMan: file.fileUuid })).flag).toBe('1')

  const { data: tasks } = await second.call('/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList', { tastState: 1, pageSize: 100 })
  expect(tasks.rows.map(({ tinfoId }: { tinfoId: string }) => tinfoId)).toContain('3600101')
  const { origlCode } = await second.row(record.sinfoId)
  const { data } = await second.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: origlCode, REPORTTYPE: 3 })
  // The conditions were sent flat but come back as one entry of safetySituations, with weather as
  // text and the picture's path added. They no longer stand on the record itself.
  expect(data).toMatchObject({ JYRY: record.JYRY, safetySituations: [{ checkDate: '2026-12-01', weather: '2', checkMan: file.fileUuid, checkManImg: file.fileUrl }] })
  expect(data.weather).toBeUndefined()
  expect((await fetch(server.url + file.fileUrl)).headers.get('content-type')).toBe('image/png')

  const save = (who: Person, fields = {}) => who.call(`${template}updateVqTestReportTemplate`, { ...record, REPORTCODE: origlCode, ...fields })
  // The second inspector may change the record but not hand it to a verifier; that is left to the
  // first one in JYRY.
  expect((await save(second, { weather: 3 })).flag).toBe('1')
  expect((await save(second, { JHRY: verifier.staffId })).flag).toBe('0')
  expect((await save(first, { JHRY: verifier.staffId })).flag).toBe('1')
})

/**
 * Each region code with the ending of its accounts: '51' leads to jianyan51, '5104' to
 * jianyan5104. The first four digits of the code also begin the ids of the region's tasks.
 */
const regions = [['140000', ''], ['320000', '32'], ['360000', '36'], ['510000', '51'], ['510400', '5104'], ['513400', '5134'], ['650000', '65']] as const

test('every region supervises lifts of all kinds', async () => {
  for (const [regionCode, short] of regions) {
    const inspector = await person(`jianyan${short}`)
    const start = regionCode.slice(0, 4)
    const lifts = [
      { sinfoId: `${start}108001`, page: 'YYYJF/liftRecordJJ.html', items: 73 },
      { sinfoId: `${start}108002`, page: 'YYWJF/liftRecordJJWu.html', items: 76 },
      { sinfoId: `${start}111001`, page: 'ZDFT/liftRecordJJZd.html', items: 55 },
      { sinfoId: `${start}111002`, page: 'ZWDT/liftRecordJJZW.html', items: 52 },
    ]
    for (const { sinfoId, page, items } of lifts) {
      const { spirNum, testCode, liftId } = await inspector.row(sinfoId)
      expect(spirNum).toBe(`../reportModel/${regionCode}/${page}`)
      const { data: report } = await inspector.call(`${template}queryVqTestReportTemplateByMap`, { REPORTCODE: testCode, REPORTTYPE: 10, unitId: '' })
      // Counts the fields named like P2_13; a name such as SBDM does not match.
      expect(Object.keys(report).filter((code) => /^P\d+_\d+$/.test(code))).toHaveLength(items)
      const { data: registered } = await inspector.call(`${template}queryTestReportInfoByLiftId`, { liftId })
      expect(registered.SBDM).toBe(report.SBDM)
    }
    for (const modeType of [5, 9]) {
      const { data } = await inspector.call(`${template}queryModelList`, { modeType })
      expect(data.rows.map((one: { modeUrl: string }) => one.modeUrl)).toEqual(lifts.map(({ page }) => `../reportModel/${regionCode}/${page}`))
    }
  }
})

test('a mishap meets as many calls as arranged, then the operation works again', async () => {
  const inspector = await person('jianyan')
  const arrange = (mishap: Omit<Mishap, 'path'>) => control('/practice/next', { path: dictionary, ...mishap })

  await arrange({ how: 'refuse', message: '稍后再试', times: 2 })
  // The mishap is spent on the first two calls, so the third gets '1' again.
  for (const flag of ['0', '0', '1']) expect((await inspector.call(dictionary)).flag).toBe(flag)
  await arrange({ how: 'fail' })
  await expect(inspector.call(dictionary)).rejects.toThrow()
  await arrange({ how: 'expire' })
  expect((await post(dictionary)).status).toBe(401)
  // The expiry met the one call before this and ended no session: the inspector's token still
  // works.
  expect((await inspector.call(dictionary)).flag).toBe('1')

  // One login is listed, because the reset before the test has emptied the list. The password
  // digest is left out of the fields.
  const calls = await (await fetch(`${server.url}/practice/calls?path=${login}`)).json()
  expect(calls).toEqual([{ path: login, fields: { loginame: 'jianyan' } }])
  for (const [origin, status] of [['https://another.example', 403], [server.url, 200]] as const) {
    expect((await fetch(`${server.url}/practice/reset`, { method: 'POST', headers: { origin } })).status).toBe(status)
  }
})

test('files come from the app folder alone, with their types', async () => {
  const page = await fetch(server.url)
  expect([await page.text(), page.headers.get('cache-control')]).toEqual(['the app', 'no-cache'])
  const { headers } = await fetch(`${server.url}/sqlite.wasm`)
  expect([headers.get('content-type'), headers.get('content-encoding')]).toEqual(['application/wasm', 'gzip'])
  // fetch would tidy the path up before sending it.
  const status = await new Promise((resolve) => request(`${server.url}`, { path: '/..%2f..%2f..%2fetc/passwd' }, ({ statusCode }) => resolve(statusCode)).end())
  // With %2f decoded the path would climb out of the app folder, so it must be answered like a
  // missing file.
  expect(status).toBe(404)
})
