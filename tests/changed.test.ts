/*
 * Tests what becomes of records and reports when several phones work on them and answers get lost
 * on the way. One phone saves first, and the other's page, stale by then, has to merge or ask
 * before it sends anything. Many checks read the server's log of calls, because the screen can't
 * show whether a step has arrived twice. Each test works on a task of its own, but the servers and
 * their logs last for the whole file, so checks that count calls of a whole server depend on the
 * order of the tests.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp, tellOtherwise, typeLogin } from './app'
import { addPaper, answer, approve, as, back, chooseNextDate, choosePerson, field, front, goOffline, isUncovered, judge, lifts, openQueued, openRecord, openTask, passRest, saveRecord, says, submitRecord, tap, typeCell } from './road'

const templates = '/hqlx/vrmo/VqTestReportTemplate'
const update = `${templates}/updateVqTestReportTemplate`
const step = '/hqlx/vrmo/vqMtaskInfo/checkReport'

const app = await startApp()
const other = await startApp({ otherwise: true })
afterAll(() => Promise.all([app.close(), other.close()]))

const servers = [['this server', app], ['another server', other]] as const

/** The server does what it is asked next, and the phone never learns of it. */
const loseAnswer = (page: Page, path: string) =>
  page.route(`**${path}`, async (route) => {
    // The request goes through first, so the server has carried it out by the time the page sees
    // the connection break. `times: 1` is used up by that, and the next attempt gets its answer.
    await route.fetch()
    await route.abort()
  }, { times: 1 })

/** Taps a button again as soon as its page slides away. */
const tapAgain = (page: Page, name: string) =>
  front(page).getByRole('button', { name, exact: true }).evaluate((button) => {
    // The place is measured while the button still stands where it is tapped. It slides away with
    // its page, but an impatient finger hits the same spot again.
    const { x, y, width, height } = button.getBoundingClientRect()
    const observer = new MutationObserver(() => {
      if (!button.closest('.window-leave-active')) return
      observer.disconnect()
      ;(document.elementFromPoint(x + width / 2, y + height / 2) as HTMLElement).click()
    })
    // `evaluate` returns once this is set up, so `tapAgain` has to be called before the tap that
    // it repeats. Its own click comes from a script and isn't trusted, so `noteMessages` doesn't
    // clear the messages on it.
    observer.observe(document.querySelector('.stack')!, { subtree: true, attributes: true, attributeFilter: ['class'] })
  })

test('of two phones on one record, the later save replaces nothing unasked', async () => {
  const [first, second] = await Promise.all([as(app, 'jianyan'), as(app, 'jianyan')])
  await openTask(first, '001')
  await openRecord(first)
  await chooseNextDate(first)
  await tapAgain(first, '上传记录')
  await tap(first, '上传记录')
  await says(first, '原始记录新增成功!')
  await openRecord(first)
  await openTask(second, '001')
  await openRecord(second)
  // One new record, though the button was tapped twice. The log isn't filtered by lift, so this
  // test has to run before the others that add or change records on this server.
  expect(await calls(app, addPaper)).toHaveLength(1)
  expect(await calls(app, update)).toEqual([])

  await field(second, 'F4').fill('二号手机的备注')
  await typeCell(second, '层站', ['5'])
  await tap(second, '修改记录')
  await says(second, '报告修改成功!')

  await judge(first, 'P2_8_4', 2)
  await typeCell(first, '层站', ['3'])
  await tap(first, '修改记录')
  await screenshot(first, 'record-changed')
  await answer(first, '确定')
  // What was entered is added to the record as it is now.
  expect(await field(first, 'F4').inputValue()).toBe('二号手机的备注')
  // The answer has only merged the two states on the page; this second tap sends the result. F2
  // then begins with 5,3: the 5 of the second phone and the 3 of the first stand side by side in
  // one field.
  await tap(first, '修改记录')
  await says(first, '报告修改成功!')
  expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ P2_8_4: '2', F4: '二号手机的备注', F2: expect.stringMatching(/^5,3,,/) })

  await field(second, 'F4').fill('制动器已调整')
  await tap(second, '修改记录')
  await answer(second, '确定')
  await tap(second, '修改记录')
  await says(second, '报告修改成功!')
  expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ P2_8_4: '2', F4: '制动器已调整' })

  // A draft that differs by now leads there at once.
  await field(first, 'F4').fill('一号手机的备注')
  await tap(first, '本地记录存储')
  await says(first, '报告存储成功')
  await back(first)
  await openRecord(first)
  await answer(first, '获取')
  await expect.poll(() => isUncovered(field(first, 'F4'))).toBe(true)
})

test.each(servers)('a verifier reports what the inspector has corrected since, from an old page too, on %s', async (_, app) => {
  const [inspector, verifier] = await Promise.all([as(app, 'jianyan'), as(app, 'jiaohe')])
  await openTask(inspector, '002')
  await openRecord(inspector)
  const lift = await field(inspector, 'SBDM').inputValue()
  await chooseNextDate(inspector)
  await submitRecord(inspector)

  await openQueued(verifier, '校核记录', lift)
  await expect.poll(() => field(verifier, 'SBDM').inputValue()).toBe(lift)
  // He takes the brake for one that there isn't, and doubts it.
  await judge(verifier, 'P2_8_4', 3)
  await loseAnswer(verifier, step)
  await tap(verifier, '记录退回')
  await answer(verifier, '退回')
  await verifier.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(verifier, '网络连接异常!')
  await verifier.locator('.sheet .van-popup__close-icon').click()
  await choosePerson(verifier, '选择审核人')
  // The return did take effect, only its answer was lost. The record is no longer with him, so his
  // submission is refused.
  await tap(verifier, '提交审核')
  await says(verifier, '该记录已不由您校核')

  await back(inspector)
  await back(inspector)
  await openTask(inspector, '002')
  await openRecord(inspector)
  await judge(inspector, 'P2_8_4', 2)
  await choosePerson(inspector, '选择校核人')
  await tap(inspector, '提交校核')
  await says(inspector, '提交校核成功!')

  // The record is with him again, but his page still has his own 3 at P2_8_4, where the inspector
  // has entered 2 since. That is the one difference. Agreeing brings the 2 onto the page and notes
  // his entry beside it.
  await tap(verifier, '提交审核')
  await verifier.getByText('有 1 处与服务器上的不同').waitFor()
  await answer(verifier, '确定')
  await expect.poll(() => field(verifier, 'P2_8_4').locator('[aria-pressed=true]').getAttribute('value')).toBe('2')
  const own = front(verifier).locator('.own-entry')
  // The page leads there.
  await expect.poll(() => own.evaluate((notice) => notice.getBoundingClientRect().top < innerHeight)).toBe(true)
  await tap(verifier, '提交审核')
  await says(verifier, '请先核对标出的内容：服务器上的与您填写的不同!')
  expect(await own.innerText()).toMatch(/您填写的：\s*\//)
  await screenshot(verifier, 'own-entry')
  await own.getByRole('button', { name: '保留现在的 2.8(4)' }).click()
  await tapAgain(verifier, '提交审核')
  await tap(verifier, '提交审核')
  await says(verifier, '提交审核成功!')
  // The inspector's record goes through the same operation, hence the filter for REPORTTYPE 2. A
  // single pair shows that the double tap has made one report, with the inspector's 2 and not the
  // verifier's 3.
  const reports = (await calls(app, addPaper)).filter(({ fields }) => fields.REPORTTYPE === '2')
  expect(reports.map(({ fields }) => [fields.P2_8_4, fields.JYJL])).toEqual([['2', '2']])
})

test.each(servers)('a draft of a morning that knew nothing of the lift empties nothing in the evening, on %s', async (_, app) => {
  const page = await as(app, 'jianyan')
  // The device has no copies of the lift's papers.
  await page.route(/query(Report|TestReportInfo)ByTinfoId/, (route) => route.fulfill({ json: { flag: '1', data: { rows: [], total: 0 } } }))
  await openTask(page, '003')
  await goOffline(page)
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  // This draft is begun with empty fields where the server would have supplied values. Taking it
  // over later must bring back only what was entered, or its empty SYDWMC would wipe the one that
  // the server has given by then.
  await judge(page, 'P2_8_4', 2)
  expect(await field(page, 'SYDWMC').inputValue()).toBe('')
  await field(page, 'F4').fill('制动器有异响')
  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
  await back(page)
  await page.context().setOffline(false)

  await openRecord(page)
  const known = { SBDM: await field(page, 'SBDM').inputValue(), SYDWMC: await field(page, 'SYDWMC').inputValue() }
  await answer(page, '获取')
  await says(page, '报告获取成功')
  await chooseNextDate(page)
  await loseAnswer(page, addPaper)
  await tap(page, '上传记录')
  await says(page, '网络连接异常!')
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
  const sent = (await calls(app, addPaper)).at(-1)!.fields
  expect(sent).toMatchObject({ ...known, P2_8_4: '2', P2_8: '2', JYJL: '2', F4: '制动器有异响', P3_4_3: '1' })
  expect(Object.values(known)).not.toContain('')

  // The draft that has arrived is offered no more, nor one whose later state has arrived when the phone ends the app.
  await openRecord(page)
  await judge(page, 'P2_8_4', 1)
  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
  await field(page, 'F4').fill('制动器已调整')
  // The server gets the later state and the phone doesn't hear of it, so the stored draft is now
  // older than the record. If it were still offered after the reload, it could put the former F4
  // back.
  await loseAnswer(page, update)
  await tap(page, '修改记录')
  await says(page, '网络连接异常!')
  await page.reload()
  await openTask(page, '003')
  await openRecord(page)
  await tap(page, '获取本地记录')
  await says(page, '本地尚无报告')
})

test('of what two people have found at one item, only the slip is taken back', async () => {
  const [first, second] = await Promise.all([as(app, 'jianyan'), as(app, 'jianyan')])
  await openTask(first, '004')
  await openRecord(first)
  const lift = await field(first, 'SBDM').inputValue()
  await saveRecord(first)
  await openRecord(first)
  await openTask(second, '004')
  await openRecord(second)
  await judge(second, 'P2_8_2', 2)
  await tap(second, '修改记录')
  await says(second, '报告修改成功!')

  await judge(first, 'P2_8_4', 2)
  await tap(first, '修改记录')
  await answer(first, '确定')
  // P2_8 sums up its items. The first phone takes back its own 2 at P2_8_4, but the merge has
  // brought the colleague's 2 at P2_8_2, so the group has to stay 不合格 up to the approver's page.
  await judge(first, 'P2_8_4', 1)
  await choosePerson(first, '选择校核人')
  await tap(first, '提交校核')
  await says(first, '提交校核成功!')
  await approve(app, lift, {
    sees: { pizhun: async (page) => expect(await front(page).locator('[data-field=P2_8]').innerText()).toBe('不合格') },
  })
})

test('corrected landings and a pass by hand outlive the corrections of a colleague, but the pass no worse value', async () => {
  const [first, second] = await Promise.all([as(app, 'jianyan'), as(app, 'jianyan')])
  await openTask(first, '014')
  await openRecord(first)
  const lift = await field(first, 'SBDM').inputValue()
  await chooseNextDate(first)
  await passRest(first)
  const type = async (row: string, ...cells: string[]) => {
    for (const [index, key] of cells.entries()) await typeCell(first, row, ['C', key], index + 1)
  }
  await type('层站', '2', '3')
  await type('门刀与层门地坎间隙', '4', '1')
  await tap(first, '上传记录')
  await says(first, '原始记录新增成功!')
  await openRecord(first)
  await openTask(second, '014')
  await openRecord(second)
  await field(second, 'XH').fill('TKJ1000')
  await tap(second, '修改记录')
  await says(second, '报告修改成功!')

  await type('层站', '3', '4')
  // The distance conforms by its condition.
  await field(first, 'P3_7_1_1').fill('0.18')
  await field(first, 'P3_7').selectOption('1')
  await tap(first, '修改记录')
  await answer(first, '确定')
  expect([await field(first, 'P3_7').inputValue(), await field(first, 'XH').inputValue()]).toEqual(['1', 'TKJ1000'])
  await choosePerson(first, '选择校核人')
  await tap(first, '提交校核')
  await says(first, '提交校核成功!')
  expect((await calls(app, update)).at(-1)!.fields.F2!.split(',').filter(Boolean)).toEqual(['3', '4', '4', '1'])
  await approve(app, lift, {
    sees: {
      // The pass by hand was given for 0.18. The verifier raises the value to 0.45, and P3_7 has
      // to fail again although nobody touches the choice itself.
      jiaohe: (page) => field(page, 'P3_7_1_1').fill('0.45'),
      pizhun: async (page) => expect(await front(page).locator('[data-field=P3_7]').innerText()).toBe('不合格'),
    },
  })
})

test('an old page returns and passes on nothing that has not been read there, and no step is taken twice', async () => {
  const app = other
  const [inspector, verifier, auditor, old] = await Promise.all(['jianyan', 'jiaohe', 'shenhe', 'shenhe'].map((account) => as(app, account)))
  await openTask(inspector!, '015')
  await openRecord(inspector!)
  const lift = await field(inspector!, 'SBDM').inputValue()
  await chooseNextDate(inspector!)
  await submitRecord(inspector!)

  // The return has arrived, and its verifier doesn't know.
  await openQueued(verifier!, '校核记录', lift)
  await expect.poll(() => field(verifier!, 'SBDM').inputValue()).toBe(lift)
  await loseAnswer(verifier!, step)
  await tap(verifier!, '记录退回')
  const returns = verifier!.locator('.sheet').getByRole('button', { name: '退回' })
  await returns.click()
  await says(verifier!, '网络连接异常!')
  await openRecord(inspector!)
  await judge(inspector!, 'P2_8_4', 2)
  await choosePerson(inspector!, '选择校核人')
  // It never reaches the server, whose record may still name its verifier.
  await practice(app, { path: update, how: 'fail' })
  for (const message of ['网络连接异常!', '提交校核成功!']) {
    await tap(inspector!, '提交校核')
    await says(inspector!, message)
  }
  // His sheet is still open from the return whose answer was lost. A plain repeat would send back
  // the corrected record unread, so the tap must lead to a question and then to the new P2_8_4,
  // with no further step sent.
  await returns.click()
  await screenshot(verifier!, 'return-unread')
  await answer(verifier!, '确定')
  await expect.poll(() => field(verifier!, 'P2_8_4').locator('[aria-pressed=true]').getAttribute('value')).toBe('2')
  // The steps of this one record in the order of the log, each by the state that it asks for: 2 is
  // the verifier's return, 3 the auditor's return and 5 the auditor's submission for approval.
  const steps = async () => (await calls(app, step)).filter(({ fields }) => fields.tinfoId === '1400115').map(({ fields }) => fields.afterState)
  expect(await steps()).toEqual(['2'])

  // Taps twice for one report, as the first answer is lost after the server has taken it. The
  // second tap has to end in success without adding another, which the count of 1 checks.
  const report = async () => {
    await choosePerson(verifier!, '选择审核人')
    await loseAnswer(verifier!, addPaper)
    await tap(verifier!, '提交审核')
    await says(verifier!, '网络连接异常!')
    await tap(verifier!, '提交审核')
    await says(verifier!, '提交审核成功!')
  }
  const reports = async () => (await calls(app, addPaper)).filter(({ fields }) => fields.SBDM === lift && fields.REPORTTYPE === '2').length
  await report()
  expect(await reports()).toBe(1)

  const opened = (page: Page) => front(page).locator('[data-field=P2_8]', { hasText: '不合格' }).waitFor()
  await openQueued(old!, '审核报告', lift)
  await opened(old!)
  await openQueued(auditor!, '审核报告', lift)
  await opened(auditor!)
  await tap(auditor!, '退回')
  await auditor!.locator('.sheet textarea').fill('结论有误')
  await auditor!.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(auditor!, '报告退回成功!')
  await back(verifier!)
  await openQueued(verifier!, '校核记录', lift)
  await expect.poll(() => field(verifier!, 'SBDM').inputValue()).toBe(lift)
  await report()

  // This phone still shows the first report, which the auditor has returned from another phone and
  // the verifier has replaced since. Passing it on would skip the new one.
  await choosePerson(old!, '选择批准人')
  await tap(old!, '提交批准')
  await says(old!, '这份报告已经撤回或重新生成，请返回列表查看')
  // The list that he comes back to may still show the report that has gone.
  await back(old!)
  await back(old!)
  await openQueued(old!, '审核报告', lift)
  await opened(old!)
  await choosePerson(old!, '选择批准人')
  await loseAnswer(old!, step)
  await tap(old!, '提交批准')
  await says(old!, '网络连接异常!')
  await tap(old!, '提交批准')
  await says(old!, '提交批准成功!')
  // A single 5, though this phone has tapped 提交批准 three times: neither the refused tap nor the
  // repeat after the lost answer has added a step.
  expect(await steps()).toEqual(['2', '3', '5'])
})

/** A record that has come back still names its verifier. */
const nameVerifier = (page: Page, JHRY: string) => tellOtherwise(page, '/queryVqTestReportTemplateByMap', { JHRY })

test('a record goes to nobody whom its page does not name', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '016')
  await openRecord(page)
  await saveRecord(page)
  // It has come back from somebody who verifies no more.
  await nameVerifier(page, '1400099')
  await openRecord(page)
  await tap(page, '提交校核')
  await says(page, '请选择校核人!')
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '提交校核成功!')
  expect((await calls(app, update)).map(({ fields }) => fields.JHRY)).not.toContain('1400099')
})

test('whoever logs in next hears nothing of a submission that has waited for the names of verifiers', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '017')
  await openRecord(page)
  await saveRecord(page)
  await nameVerifier(page, '1400002')
  const people = '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission'
  await practice(app, { path: people, how: 'fail' })
  await openRecord(page)
  await practice(app, { path: '/hqlx/login/Logins/staffsLogin', how: 'refuse' })
  // Queued only now, because opening the record has used up the failure above and left the page
  // without names. The submission asks for them again and finds the session expired. The app's own
  // attempt to log in is refused, so a login page comes up while the submission still waits.
  await practice(app, { path: people, how: 'expire' })
  await tap(page, '提交校核')
  await says(page, '账号或者密码错误！')
  await typeLogin(front(page), 'jiaohe')
  await says(page, '登录成功!')
  await expect.poll(() => page.locator('.van-toast:visible').count()).toBe(0)
  // `said` keeps toasts that have come and gone since the last trusted tap, so a message that only
  // flashed up after the login would be found too.
  expect(await page.evaluate(() => (globalThis as unknown as { said: string[] }).said)).toEqual([])
})
