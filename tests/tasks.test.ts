/*
 * Checks the inspector's task list and task sheet, above all how they work with the copies kept on
 * the device when the network or the server fails. Before each test a fresh page is signed in and
 * put into the shared `page`, on which the helpers here act. The server's side outlives the tests,
 * so they count calls from a starting figure or look at the last one. Failures come from three
 * sides: `practice` makes the server refuse or fail, routes in the browser change or withhold
 * answers, and `goOffline` cuts the network.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp, tellOtherwise } from './app'
import { answer, as, back, cards, choosePerson, field, front, goOffline, lifts, openQueued, openRecord, openTask, says, tap, taskCard, turn } from './road'

const taskList = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList'
/**
 * Several questions go to this address. The tests tell them apart by the fields they carry:
 * `tastState` marks the sheet's own question, and `tinfoId` alone the renewal of a copy.
 */
const taskInfo = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById'
const taskUpdate = '/hqlx/mobvrmo/VqMtaskInfo/updateVqMobMtaskInfo'
const register = '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByTinfoId'

const app = await startApp()
/**
 * Some things only happen on a server that answers otherwise. It is started beside the first so
 * that its answers don't disturb the other tests.
 */
const other = await startApp({ otherwise: true })
afterAll(() => Promise.all([app.close(), other.close()]))

let page: Page
beforeEach(async () => void (page = await as(app, 'jianyan', { landscape: false })))

const tapTask = (task: string, name: string) => taskCard(page, task).getByRole('button', { name }).click()

/**
 * Starts from the home page and leaves the task list open, so a caller can go on to a card or has
 * to step back itself.
 */
async function download(task: string) {
  await tap(page, '我的任务')
  await tapTask(task, '下载')
  await says(page, '任务下载成功')
}

test('a downloaded task is at hand without a network, until the server no longer lists it', async () => {
  await download('003')
  await screenshot(page, 'task-downloaded')
  await back(page)

  await goOffline(page)
  await tap(page, '我的任务')
  // The list without a network consists of the downloaded task alone.
  await expect.poll(() => front(page).locator('.task-card').count()).toBe(1)
  await tapTask('003', '处理')
  await expect.poll(() => lifts(page).count()).toBe(9)
  const unit = await front(page).locator('[name=userName]').inputValue()
  expect(unit).not.toBe('')
  await lifts(page).first().scrollIntoViewIfNeeded()
  await screenshot(page, 'task-offline')
  await back(page)
  await back(page)

  await page.context().setOffline(false)
  // The answer is the server's own, less the one task, with `total` lowered to match the rows that
  // are left.
  await page.route(`**${taskList}`, async (route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as { data: { rows: { taskCode: string }[] } }
    const rows = reply.data.rows.filter(({ taskCode }) => !taskCode.endsWith('003'))
    await route.fulfill({ response, json: { ...reply, data: { rows, total: rows.length } } })
  })
  // The list is asked for more than once, and the request with the huge page size is the one that
  // fetches it whole to drop old copies. The wait for it has to be set up before the tap, or a
  // quick answer would be missed.
  const cleaned = page.waitForResponse((response) => response.url().endsWith(taskList) && !!response.request().postData()?.includes('pageSize=1000000'))
  await tap(page, '我的任务')
  await cleaned
  await taskCard(page, '001').waitFor()
  await back(page)
  // Waits for handlers still at work, so that none is caught halfway when the network goes.
  await page.unrouteAll({ behavior: 'wait' })
  await goOffline(page)
  await tap(page, '我的任务')
  await front(page).getByText('加载失败，点此重新加载').waitFor()
  // With its copy gone, nothing is left to list, and the offer to load again takes the place of
  // the cards.
  expect(await front(page).locator('.task-card').count()).toBe(0)
})

test('a task that the server lists late stays on the device', async () => {
  // This page belongs to the second server and replaces the one that was made before the test.
  page = await as(other, 'jianyan', { landscape: false })
  // Opening the task is enough to put a copy on the device; it is not downloaded here.
  await openTask(page, '016')
  await back(page)
  await back(page)
  // The next look at the list drops the copies of what the server has no more.
  const cleanUps = async () => (await calls(other, taskList)).filter(({ fields }) => !('parameter' in fields)).length
  // The count has to rise before the network is cut. Otherwise the task could still be there
  // merely because the clean-up had not yet run.
  const before = await cleanUps()
  await tap(page, '我的任务')
  await expect.poll(cleanUps).toBeGreaterThan(before)
  await taskCard(page, '001').waitFor()
  await back(page)
  await goOffline(page)
  await tap(page, '我的任务')
  await taskCard(page, '016').getByRole('button', { name: '处理' }).waitFor()
})

test('a download that fails says so and is offered again', async () => {
  await practice(app, { path: register, how: 'fail' })
  await tap(page, '我的任务')
  await tapTask('001', '下载')
  await says(page, '任务下载失败')
  // The failure is used up by the first attempt, so the same button now succeeds.
  await tapTask('001', '下载')
  await says(page, '任务下载成功')
})

test('a lift leads to its papers', async () => {
  await openTask(page, '003')
  // Counted from 0, so `lift(6)` is the seventh card.
  const lift = (number: number) => lifts(page).nth(number)

  await lift(0).getByRole('button', { name: '检验报告' }).click()
  await says(page, '该电梯定检报告未生成!')
  await lift(1).getByRole('button', { name: '原始记录' }).click()
  await page.getByText('该电梯对应的自检报告正在审核中，是否还继续新增原始记录？').waitFor()
  await answer(page, '取消')
  // After 取消 no record may have been opened behind the question.
  expect(await page.locator('[id^=window-liftRecordDJ]').count()).toBe(0)

  await lift(6).getByRole('button', { name: '原始记录' }).click()
  await front(page).getByText('电梯报告模板页面').waitFor()
  await front(page).getByText(/^内部编号：.+梯$/).waitFor()
  // Of the templates, exactly one is marked as agreeing with the lift's own report, and it is the
  // one for 有机房.
  await expect.poll(() => cards(page, '与自检报告相符').allInnerTexts()).toEqual([expect.stringContaining('有机房')])
  await front(page).getByPlaceholder('请输入模名称').fill('无机房')
  await expect.poll(() => cards(page).count()).toBe(1)
  await screenshot(page, 'template-picker')
  // A refusal leaves the copies on the device, which no search narrows down.
  await practice(app, { path: '/hqlx/vrmo/VqTestReportTemplate/queryModelList', how: 'refuse' })
  await front(page).getByPlaceholder('请输入模名称').fill('无机房曳引')
  // The new words would narrow the list further, but the search is refused. Four cards instead of
  // one show that the device's copies are listed whole.
  await expect.poll(() => cards(page).count()).toBe(4)
  await cards(page).filter({ hasText: '无机房' }).click()
  await page.locator('[id^=window-liftRecordDJ]').waitFor()

  // What waits on the device is found again, by its lift and by its template.
  await tap(page, '本地报告存储')
  await says(page, '报告存储成功')
  await back(page)
  await expect.poll(() => cards(page, '未上传').allInnerTexts()).toEqual([expect.stringContaining('无机房')])
  await back(page)
  // The mark 未上传 appears on one lift only, and the next line makes sure that it is the one whose
  // record was stored.
  await expect.poll(() => lifts(page).getByRole('button', { name: '未上传' }).count()).toBe(1)
  await lift(6).getByRole('button', { name: '未上传' }).waitFor()
})

test('an open sheet finds the report that a lift has got meanwhile', async () => {
  await openTask(page, '004')
  const lift = lifts(page).nth(2)
  // The code is taken from the open sheet, which then stays as it is while the verifier finishes
  // the record on another page.
  const code = /\d{20}/.exec(await lift.innerText())![0]
  const verifier = await as(app, 'jiaohe')
  await openQueued(verifier, '校核记录', code)
  await field(verifier, 'SBDM').waitFor()
  await choosePerson(verifier, '选择审核人')
  await tap(verifier, '提交审核')
  await says(verifier, '提交审核成功!')

  // The sheet was loaded before the report existed, so the tap has to ask the server anew and not
  // rely on what the sheet knows. On the way back the card itself must have caught up.
  await lift.getByRole('button', { name: '检验报告' }).click()
  await front(page).locator('[data-field=P1_4]').first().waitFor()
  await back(page)
  await expect.poll(() => lift.innerText()).toContain('已检')
})

test.each([
  ['a corrected record', '004', '原始记录'],
  ['a supervision\'s record', '008', '监督记录'],
])('%s that waits on the device opens without a network', async (_, task, record) => {
  await openTask(page, task)
  // The second lift's record of the first task is with its inspector, the other task's has yet to be written.
  await lifts(page).nth(1).getByRole('button', { name: record }).click()
  // A filled code shows that the record has arrived. Text typed sooner could be overwritten by it.
  await expect.poll(() => field(page, 'SBDM').inputValue()).not.toBe('')
  await field(page, 'SYDWMC').fill('和平物业')
  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
  await back(page)

  await goOffline(page)
  await lifts(page).getByRole('button', { name: '未上传' }).click()
  await answer(page, '获取')
  await expect.poll(() => field(page, 'SYDWMC').inputValue()).toBe('和平物业')
})

test('while the server is silent the device\'s copies serve, and an old one leads to no second record', async () => {
  await download('003')
  // Only the question before a record gets its answer, and at once: nobody waits long for a silent server.
  let reply: Promise<{ data: { vqStaskInfoList: { origlCode: string }[] } }>
  await page.route(`**${taskInfo}`, async (route) => {
    const fields = new URLSearchParams(route.request().postData() ?? '')
    // The promise is kept before it is awaited, so a question that comes meanwhile can wait for
    // the same answer. The sheet's own request is fetched here but falls through to the return
    // below and never gets a reply.
    if (fields.has('tastState')) await (reply = route.fetch().then((response) => response.json()))
    if (!fields.has('staffId') || fields.has('tastState') || fields.has('testResult')) return
    const json = await reply
    // The first lift now seems to have a record that the device's copy knows nothing of. The
    // button 修改记录 at the end shows that this answer won over the copy: the record is opened for
    // changes, not begun a second time.
    json.data.vqStaskInfoList[0]!.origlCode = 'JL1'
    await route.fulfill({ json })
  })
  await tapTask('003', '处理')
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  await front(page).getByRole('button', { name: '修改记录' }).waitFor()
})

test('a record leads back to its lift, on the sheet as it was left', async () => {
  await openTask(page, '003')
  const section = front(page).getByRole('button', { name: '检验申请及受理信息' })
  // The section is closed by hand, and at the end it must still be closed although the sheet has
  // been loaded again.
  await section.click()
  const lift = lifts(page).nth(4)
  await lift.getByRole('button', { name: '原始记录' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // The record has the screen on its side.
  await turn(page, 844, 390)
  // Loading again could move the cards, so the place of the lift is judged after the answer has
  // come and the phone is upright again.
  const reloaded = page.waitForResponse((response) => response.url().endsWith(taskInfo) && !!response.request().postData()?.includes('tastState'))
  await tap(page, '返回')
  await reloaded
  await turn(page, 390, 844)
  // The whole card has to lie within the window, from its top edge to its bottom edge.
  await expect.poll(() => lift.evaluate((card) => {
    const { top, bottom } = card.getBoundingClientRect()
    return top > 0 && bottom <= innerHeight
  })).toBe(true)
  expect(await section.getAttribute('aria-expanded')).toBe('false')
  await screenshot(page, 'way-back')
})

test('a task\'s copies are renewed when its sheet opens, and on each way back from a record its lifts alone', async () => {
  // A sheet asks with more fields than what renews the copies.
  const renewals = async () => (await calls(app, taskInfo)).filter(({ fields }) => Object.keys(fields).join() === 'tinfoId').length
  const whole = async () => (await calls(app, register)).length
  // Within this test `lifts` is a number and hides the helper of that name. Both figures are taken
  // before the sheet opens, as earlier tests have already made such calls.
  const [lifts, papers] = [await renewals(), await whole()]
  await openTask(page, '006')
  // Opening the sheet adds two calls of each kind. Each return from a record then adds one
  // renewal, giving 3 and 4, while the register stays at 2. The return in the last round is not
  // counted any more.
  for (const times of [2, 3, 4]) {
    await expect.poll(renewals).toBe(lifts + times)
    await expect.poll(whole).toBe(papers + 2)
    await openRecord(page)
    await back(page)
  }
})

test('on every phone a field shows a long name whole, and a tap on it magnifies nothing', async () => {
  await openTask(page, '001')
  await lifts(page).first().waitFor()
  const unit = front(page).locator('[name=userName]')
  // Not every browser lets a field grow by itself.
  await unit.evaluate((name) => name.style.setProperty('field-sizing', 'fixed'))
  await unit.fill('单'.repeat(60))
  // Nothing is left to scroll, so the sixty characters are visible in full even with the browser's
  // own growing switched off.
  expect(await unit.evaluate((name) => name.scrollHeight - name.clientHeight)).toBe(0)
  await openRecord(page)
  // An iPhone magnifies the page where letters are smaller.
  const letters = await page.locator('input, select, textarea').evaluateAll((fields) => fields.map((one) => parseFloat(getComputedStyle(one).fontSize)))
  expect(Math.min(...letters)).toBe(16)
})

test('corrections of a task reach the server, cut to its lengths', async () => {
  await openTask(page, '001')
  await lifts(page).first().waitFor()
  await front(page).locator('[name=userName]').fill('单'.repeat(60))
  // A record on the way back loads the sheet anew.
  const reloaded = page.waitForResponse((response) => response.url().endsWith(taskInfo) && !!response.request().postData()?.includes('tastState'))
  // The name has not been saved when the record opens. It has to survive the new loading of the
  // sheet, and the question on leaving shows that the sheet still counts it as unsaved.
  await openRecord(page)
  await front(page).getByRole('button', { name: '返回' }).click()
  await reloaded
  await back(page)
  await page.getByRole('dialog').getByRole('button', { name: '继续填写' }).click()
  await front(page).getByRole('button', { name: '修改' }).click()
  await says(page, '任务单修改成功!')
  // Takes the first update this app has received, so no earlier test may save a task.
  const { fields } = (await calls(app, taskUpdate))[0]!
  // Sixty characters were typed and fifty are sent. The list of names below is exact: a further
  // field would fail the test as much as a missing one.
  expect(fields.userName).toBe('单'.repeat(50))
  expect(Object.keys(fields).sort()).toEqual(['mangDept', 'resvDate', 'rtestDate', 'tinfoId', 'userAddr', 'userCode', 'userMob', 'userName'])
})

test('a correction made without a network leaves what the office has corrected meanwhile', async () => {
  await download('003')
  await goOffline(page)
  await tapTask('003', '处理')
  await expect.poll(() => lifts(page).count()).toBe(9)
  // This change is made on the device's copy, and the attempt to save it fails for want of a
  // network. It has to remain in the field for the second attempt.
  await front(page).locator('[name=userMob]').fill('王工 13900001234')
  await tap(page, '修改')
  await says(page, '网络连接异常!')

  await page.context().setOffline(false)
  // Meanwhile the server has another department than the copy. The save must combine the phone
  // number typed here with that newer department, and not send back the old one from the copy.
  await tellOtherwise(page, taskInfo, { mangDept: '安全保卫部' })
  await tap(page, '修改')
  await says(page, '任务单修改成功!')
  expect((await calls(app, taskUpdate)).at(-1)!.fields).toMatchObject({ userMob: '王工 13900001234', mangDept: '安全保卫部' })
})

test('a task that did not load can not be overwritten', async () => {
  await download('001')
  // Although the task is on the device, a refusal is not treated like a missing network: the sheet
  // stays unloaded and can't be saved. Both refusals are used up before 重新加载, which therefore
  // succeeds.
  await practice(app, { path: taskInfo, how: 'refuse', times: 2 })
  await tapTask('001', '处理')
  await front(page).getByText('设备信息没有加载成功').waitFor()
  expect(await front(page).getByRole('button', { name: '修改' }).isDisabled()).toBe(true)
  await front(page).getByRole('button', { name: '重新加载' }).click()
  await lifts(page).first().waitFor()
  expect(await front(page).getByRole('button', { name: '修改' }).isDisabled()).toBe(false)
})

test('a button stands still once it is in view', async () => {
  await page.setViewportSize({ width: 844, height: 390 })
  await openTask(page, '003')
  await expect.poll(() => lifts(page).count()).toBe(9)
  // Goes through the cards one after another, since each scroll moves the rest. A button's place
  // is measured right after the scroll and again five frames later; anything that takes its true
  // height late would show as a difference other than 0.
  const moves = await lifts(page).locator('button:first-child').evaluateAll(async (buttons) => {
    const found: number[] = []
    for (const button of buttons) {
      button.scrollIntoView({ block: 'center' })
      const { top } = button.getBoundingClientRect()
      for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame)
      found.push(Math.round(button.getBoundingClientRect().top - top))
    }
    return found
  })
  expect(moves).toEqual(Array(9).fill(0))
})
