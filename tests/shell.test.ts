/*
 * Drives the app in a browser through logins, expired sessions, logouts, full storage and the back
 * key, and checks that no typed work is lost or shown to the wrong person. One server runs for the
 * whole file, while each test gets a newly opened phone in `page` and a reset server. A test first
 * arranges a disturbance, with `practice` on the server or `page.route` in the browser, and then
 * taps. The outcome is read from four places: the stack of windows, `localStorage`, the messages,
 * and the calls that the server has recorded. Order matters throughout: an arrangement has to
 * stand before the request it is meant for.
 */
import type { Page, Route } from 'playwright-core'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import { calls, emptyStorage, fillStorage, login, logout, openPhone, phones, practice, screenshot, startApp, tellOtherwise, typeLogin } from './app'
import { addPaper, answer, as, back, cards, choosePerson, field, front, judge, lifts, openQueued, openRecord, openTask, says, tap, taskCard } from './road'

const updatePath = '/hqlx/vrmo/VqTestReportTemplate/updateVqTestReportTemplate'
const loginPath = '/hqlx/login/Logins/staffsLogin'
/**
 * A start of the app asks for this by itself, so holding it up gives a test a question that is
 * still open whenever it needs one.
 */
const noticesPath = '/hqlx/jcbm/JcbmQlxUnit/getReleaseList'
/** No page asks for it by itself. */
const liftsPath = '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftList'

/**
 * Started once and shared, so tests that look at its calls compare with what they noted beforehand
 * and not with fixed numbers.
 */
const app = await startApp()
afterAll(app.close)

let page: Page
beforeEach(async () => {
  // What a failed test has arranged is not for the next one.
  await fetch(`${app.url}/practice/reset`, { method: 'POST' })
  page = await openPhone(app)
})
// Closing the context and not just the page also takes along the tabs that a test has opened
// beside it.
afterEach(() => page.context().close())

const home = () => page.getByText('我的任务')
const account = () => page.getByPlaceholder('请输入账号')
/**
 * The function runs in the browser and can't see `key`, so it is handed over as an argument. A
 * missing entry gives null, which differs from a stored empty text.
 */
const stored = (key: string) => page.evaluate((name) => localStorage.getItem(name), key)
/**
 * Takes only direct children of the stack, from the bottom to the front, so the sections of the
 * tabs inside the main window don't count. An id such as `window-noticeList` becomes `noticeList`;
 * the login that renews a session shows up as `models/login/login`.
 */
const windows = () => page.locator('main.stack > section').evaluateAll((all) => all.map((one) => one.id.replace('window-', '')))

test('an inspector logs in, and the next start logs in by itself', async () => {
  await page.getByLabel('区域').selectOption('栎州')
  await login(page)
  await page.getByText('关于做好元旦春节期间电梯安全检查的通知').waitFor()
  expect(await stored('page.unitIdwq')).toBe(await stored('app.unitIdVq'))
  const token = await stored('page.tokenVq')

  await page.reload()
  await home().waitFor()
  // A different token proves that the start has logged in again and has not just gone on with the
  // stored session.
  expect(await stored('page.tokenVq')).not.toBe(token)
  expect(await page.getByLabel('区域').inputValue()).toBe('1')
  // Neither the password nor what stands for it lies about in the clear.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toMatch(/lift2026|7197f83a/)
  // The app keeps to the policy that administrators are told to set.
  expect(phones.get(page)!.errors).toEqual([])
})

test('a login that fails says why, and the next one works', async () => {
  const before = (await calls(app, loginPath)).length
  await page.getByRole('button', { name: '登 录' }).click()
  // This message has no exclamation mark, while the one for a wrong password ends in one. `says`
  // compares whole messages, so the two can't stand for each other.
  await says(page, '账号或者密码错误')
  // An empty form is turned down on the phone: the server has not been asked.
  expect((await calls(app, loginPath)).length).toBe(before)

  await account().fill('jianyan')
  // Seventeen characters are typed key by key, as a person would, and the field keeps the first
  // sixteen.
  await page.getByPlaceholder('请输入密码').pressSequentially('12345678901234567')
  expect(await page.getByPlaceholder('请输入密码').inputValue()).toBe('1234567890123456')
  await page.keyboard.press('Enter')
  await says(page, '账号或者密码错误！')

  // The failure is meant for one request; the login at the end has to get through without anything
  // being taken back.
  await practice(app, { path: loginPath, how: 'fail' })
  await page.getByRole('button', { name: '登 录' }).click()
  await says(page, '网络连接异常!')
  await login(page)
})

test('impatient taps log in once and forget nothing', async () => {
  const before = (await calls(app, loginPath)).length
  await account().fill('jianyan')
  await page.getByPlaceholder('请输入密码').fill('lift2026')
  // The place is measured once and tapped by coordinates. A click on the button would wait until
  // it can be pressed, and so would never be impatient.
  const button = (await page.getByRole('button', { name: '登 录' }).boundingBox())!
  for (let tap = 0; tap < 6; tap++) await page.touchscreen.tap(button.x + 9, button.y + 9)
  await home().waitFor()
  expect((await calls(app, loginPath)).length).toBe(before + 1)
  // The start has to find a complete login in the storage, so the five surplus taps must not have
  // wiped or spoiled it.
  await page.reload()
  await home().waitFor()
})

test('without a connection the last session opens what the device holds', async () => {
  await login(page)
  await practice(app, { path: loginPath, how: 'fail' })
  await page.reload()
  await says(page, '网络连接异常!')
  // A trial waits until the entry could be clicked but doesn't click, which shows that no login
  // window covers it.
  await home().click({ trial: true })
})

test('an expired session renews itself, and what it has interrupted goes on', async () => {
  await login(page)
  await practice(app, { path: liftsPath, how: 'expire' })
  await page.getByText('设备信息').click()
  await says(page, '由于您长时间未操作，请重新登录！')
  // The list arrives without a second tap, so the interrupted request was repeated after the
  // renewal.
  await page.locator('#window-elevatorList .list-card').first().waitFor()
  await page.goBack()

  await openTask(page, '003')
  // The same for a request that changes data: a single tap on the button has to end in the success
  // message.
  await practice(app, { path: '/hqlx/mobvrmo/VqMtaskInfo/updateVqMobMtaskInfo', how: 'expire' })
  await tap(page, '修改')
  await says(page, '任务单修改成功!')
})

/** Holds up the next question for notices. What is returned answers it: the session has expired. */
async function holdNotices() {
  // A promise runs its function at once, so the real resolver has replaced this placeholder before
  // the route is set up.
  let refuse = () => {}
  const refused = new Promise<void>((resolve) => (refuse = resolve))
  // The route serves one request and then lapses. The repeated question therefore reaches the
  // server and is counted there, while the held one never gets that far.
  await page.route(`**${noticesPath}`, async (route) => {
    await refused
    await route.fulfill({ status: 401 })
  }, { times: 1 })
  return refuse
}

test('a request that an old token held up is asked again, without another login', async () => {
  const count = async (path: string) => (await calls(app, path)).length
  await login(page)
  const refuse = await holdNotices()
  await page.getByText('查看更多').click()
  await expect.poll(windows).toContain('noticeList')
  // The window is left while its question is still open, so the late answer comes for something no
  // longer in front.
  await page.goBack()
  await expect.poll(windows).toEqual(['login', 'main'])

  // The expired list accounts for exactly one more login. With 5 calls before, 6 are expected
  // here, and still 6 after the held question is refused.
  const logins = (await count(loginPath)) + 1
  await practice(app, { path: liftsPath, how: 'expire' })
  await page.getByText('设备信息').click()
  await expect.poll(() => count(loginPath)).toBe(logins)
  await expect.poll(windows).toEqual(['login', 'main', 'elevatorList'])
  await page.goBack()
  await home().click()
  const asked = await count(noticesPath)
  // The refusal arrives when a newer token is already in use. It must lead to one repeated
  // question, not to another login, and the window in front must stay where it is.
  refuse()
  await expect.poll(() => count(noticesPath)).toBe(asked + 1)
  expect(await count(loginPath)).toBe(logins)
  expect((await windows()).at(-1)).toBe('vqDeptUntreated')
})

// The last column names the windows that remain above `login` and `main` once the person has
// logged in.
test.each([
  ['another person who logs in after an expiry finds nothing of the first', 'jiaohe', []],
  ['the same person finds what the expiry interrupted', 'jianyan', ['elevatorList']],
])('%s', async (_, name, left) => {
  await login(page)
  // Both arrangements are needed: the expired list sets off a login by itself, and the refusal of
  // that login brings up the window for a person.
  await practice(app, { path: loginPath, how: 'refuse' })
  await practice(app, { path: liftsPath, how: 'expire' })
  await page.getByText('设备信息').click()
  await says(page, '账号或者密码错误！')
  const renewal = page.locator('[id="window-models/login/login"]')
  await renewal.getByRole('button', { name: '登 录' }).click()
  await says(page, '账号或者密码错误')
  await typeLogin(renewal, name)
  await expect.poll(windows).toEqual(['login', 'main', ...left])
  await home().waitFor()
})

/** The server knows no session any more, and only a person can log in again. */
async function expire() {
  await fetch(`${app.url}/practice/reset`, { method: 'POST' })
  // Comes after the reset, which would clear this arrangement along with the sessions.
  await practice(app, { path: loginPath, how: 'refuse' })
}
/**
 * The id contains slashes, so it is matched as an attribute; written as `#id` they would need
 * escaping.
 */
const renewal = () => page.locator('[id="window-models/login/login"]')
async function renew(name: string) {
  await typeLogin(renewal(), name)
}
async function decline() {
  await renewal().getByText('返回').click()
  await renewal().waitFor({ state: 'detached' })
}

/** Taps a record while the signal is weak: the question before it gets no answer, an earlier one brings the login, and then the record opens. */
async function openWithoutSession() {
  // Has to stand before the reload, because it is the new start that asks for the notices.
  const refuse = await holdNotices()
  await page.reload()
  await openTask(page, '003')
  const question = '**/queryVqMobMtaskInfoById'
  // A handler that does nothing leaves the request without an answer for as long as the route
  // stands.
  await page.route(question, () => {})
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  // The sessions go before the held question is refused. The other way round, the app could renew
  // its session by itself and no login window would come.
  await expire()
  refuse()
  await expect.poll(windows).toContain('liftRecordDJ')
  await page.unroute(question)
}

// The second column is the address that the login answers with, the third the one from the staff
// query. Where they differ, the staff query wins.
test.each([
  ['the newest address of its agency', '旧街1号', '新街2号'],
  ['no address where the agency has none', '', ''],
])('a report bears %s, also after the session was renewed', async (_, atLogin, unitAddr) => {
  await tellOtherwise(page, loginPath, { unitAddr: atLogin })
  await tellOtherwise(page, '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffInfo', { unitAddr })
  await login(page, 'jiaohe')
  await expect.poll(() => stored('app.unitAddrVq')).toBe(unitAddr)
  // Once by itself, and once by whoever fills in the login.
  await practice(app, { path: liftsPath, how: 'expire' })
  await tap(page, '设备信息')
  await cards(page).first().waitFor()
  await back(page)
  await tap(page, '校核记录')
  await cards(page).first().click()
  await choosePerson(page, '选择审核人')
  // The expired save sets off a login by itself, which is refused, so a person has to fill it in.
  // That login brings the old address once more, and the report sent afterwards must still bear
  // the newer one.
  await practice(app, { path: loginPath, how: 'refuse' })
  await practice(app, { path: updatePath, how: 'expire' })
  await tap(page, '提交审核')
  await says(page, '账号或者密码错误！')
  await renewal().getByRole('button', { name: '登 录' }).click()
  await says(page, '账号或者密码错误')
  await renew('jiaohe')
  await says(page, '提交审核成功!')
  expect((await calls(app, addPaper)).at(-1)!.fields.JYJGDZ).toBe(unitAddr)
  // The next start without a network has the same data.
  expect([await stored('app.staffIdVq'), await stored('app.unitAddrVq')]).toEqual([await stored('page.staffIdVq'), unitAddr])
})

test('a login stays in front of the record that waits for it, which the device fills for whoever leaves it', async () => {
  await login(page)
  await openWithoutSession()
  await renew('jianyan')
  const filled = () => expect.poll(() => field(page, 'SBDM').inputValue()).not.toBe('')
  await filled()
  await openWithoutSession()
  await decline()
  await filled()
  await screenshot(page, 'login-left')
})

test('a colleague who logs in is not asked about what the first has left', async () => {
  await login(page)
  await openTask(page, '003')
  await openRecord(page)
  // The mark is never saved: the reload that follows leaves it behind as unfinished work of the
  // first person.
  await judge(page, 'P3_11_1', 2)
  await openWithoutSession()
  await renew('jiaohe')
  await expect.poll(windows).toEqual(['login', 'main'])
  // A question would come at once.
  await page.waitForTimeout(1000)
  expect(await page.getByRole('dialog').count()).toBe(0)
})

/** Meets the question about a task that a tap or a save asks. What a sheet asks by itself has other fields, or in another order. */
const atQuestion = (meet: (route: Route) => Promise<void>) =>
  page.route('**/queryVqMobMtaskInfoById', (route) => {
    const fields = new URLSearchParams(route.request().postData()!)
    // Compares the names of the fields in their order: `tinfoId,staffId` is met, `staffId,tinfoId`
    // goes on to the server. If the app sends its fields in another order, the tests that rely on
    // this no longer disturb anything.
    return ['tinfoId,staffId', 'tinfoId,testResult,staffId'].includes([...fields.keys()].join()) ? meet(route) : route.continue()
  })

test('a save that ends with the login of a colleague goes out in nobody\'s name, and keeps what was entered', async () => {
  await login(page)
  await openTask(page, '004')
  await openRecord(page, 2)
  const lift = await field(page, 'SBDM').inputValue()
  // It names a verifier by now, so that the save asks whether it lies with him.
  const other = await as(app, 'jianyan')
  await openTask(other, '004')
  await openRecord(other, 2)
  await choosePerson(other, '选择校核人')
  await tap(other, '提交校核')
  await says(other, '提交校核成功!')
  // Noted after the other phone has submitted, so anything beyond this list would come from the
  // save below.
  const sent = await calls(app, updatePath)

  await field(page, 'F4').fill('制动器有异响')
  // The refusal is arranged only when the question arrives, so that no earlier login uses it up.
  // The 401 then stops the save before its update is sent.
  await atQuestion(async (route) => {
    await practice(app, { path: loginPath, how: 'refuse' })
    await route.fulfill({ status: 401 })
  })
  await tap(page, '修改记录')
  await renew('jiaohe')
  await answer(page, '退出')
  await expect.poll(windows).toEqual(['login', 'main'])
  await openQueued(page, '校核记录', lift)
  await expect.poll(() => field(page, 'SBDM').inputValue()).toBe(lift)
  expect(await calls(app, updatePath)).toEqual(sent)

  // Without this, the first person's next tap on the record would run into the same 401 again.
  await page.unrouteAll()
  // The colleague hands the record back, so that its inspector can open it for editing and be
  // offered what the phone has kept.
  await tap(page, '记录退回')
  await front(page).locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(page, '记录退回成功!')
  await back(page)
  await logout(page)
  await login(page)
  await openTask(page, '004')
  await openRecord(page, 2)
  await answer(page, '继续填写')
  expect(await field(page, 'F4').inputValue()).toBe('制动器有异响')
})

test('a colleague who logs in while a save is on its way waits for nothing', async () => {
  await login(page)
  const refuse = await holdNotices()
  await page.reload()
  await openTask(page, '004')
  await openRecord(page, 2)
  await page.route(`**${updatePath}`, () => {})
  // Listening starts before the tap, since a request sent earlier than that would be missed.
  // Waiting for it makes sure that the save is really under way when the login comes.
  const sent = page.waitForRequest(`**${updatePath}`)
  await tap(page, '修改记录')
  await sent
  await practice(app, { path: loginPath, how: 'refuse' })
  refuse()
  await renew('jiaohe')
  await expect.poll(windows).toEqual(['login', 'main'])
  await tap(page, '校核记录')
  await cards(page).first().click()
  await tap(page, '记录退回')
  await front(page).locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(page, '记录退回成功!')
})

test('a date picker that stands open makes way for a login', async () => {
  await login(page)
  const refuse = await holdNotices()
  await page.reload()
  await tap(page, '自检报告')
  await page.getByText('日期筛选').click()
  await page.getByLabel('开始日期').click()
  await page.getByText('请选择日期').waitFor()
  await expire()
  refuse()
  await renew('jianyan')
  await renewal().waitFor({ state: 'detached' })
  await page.getByText('请选择日期').waitFor({ state: 'detached' })
  // The next tap finds a picker again.
  await page.getByLabel('开始日期').click()
  await page.getByText('请选择日期').waitFor()
})

test('a tap that ends with the login says so', async () => {
  await login(page)
  await openTask(page, '004')
  // What the sheet asks by itself would bring the login before the tap's own question.
  await atQuestion(async (route) => {
    await expire()
    await route.continue()
  })
  // The order counts: the first tap needs the task sheet that is open now, and the second goes
  // back from it to the list. In the loop, `tap` is one of these functions and hides the imported
  // helper.
  const taps = [
    // The device has no copy of this lift's record, which could open in its place.
    () => lifts(page).nth(1).getByRole('button', { name: '原始记录' }).click(),
    async () => {
      await back(page)
      await taskCard(page, '003').getByRole('button', { name: '下载' }).click()
    },
  ]
  for (const tap of taps) {
    await tap()
    // A wrong area there leads nobody else to its server.
    await renewal().getByLabel('区域').selectOption('栎州')
    await renew('nobody')
    await says(page, '账号或者密码错误！')
    await decline()
    await says(page, '刚才的操作没有完成，请再试一次。')
    expect(await stored('page.vqAreaId')).toBe('')
  }
})

test('a logout holds in every tab of the browser', async () => {
  await login(page)
  await page.getByText('设备信息').click()
  // A page of the same context shares the storage with the first, as two tabs of one browser do.
  const beside = await page.context().newPage()
  await beside.goto(app.url)
  await logout(beside)
  await expect.poll(windows).toEqual(['login'])
})

test('what was typed outlives a logout beside it, and closes for another person only after a question', async () => {
  await login(page)
  await openTask(page, '003')
  await openRecord(page)
  await judge(page, 'P3_11_1', 2)
  const beside = await page.context().newPage()
  await beside.goto(app.url)
  await logout(beside)
  await login(beside, 'jiaohe')

  const renewal = page.locator('[id="window-models/login/login"]')
  // The button needs the server, and as the logout beside has ended this page's session, tapping
  // it brings up the login.
  const logInHere = async (name: string) => {
    await tap(page, '获取设备仪器历史记录')
    await typeLogin(renewal, name)
  }
  // Somebody else logs in over the typed record, so the app asks first; going on with the record
  // must keep it open. The owner's login further down passes without a question.
  await logInHere('jiaohe')
  await page.getByRole('button', { name: '继续填写' }).click()
  // The record leads back to its task, not to the login.
  await renewal.waitFor({ state: 'detached' })
  await logInHere('jianyan')
  await renewal.waitFor({ state: 'detached' })
  expect(await field(page, 'P3_11_1').locator('[aria-pressed=true]').getAttribute('value')).toBe('2')
})

test('a task and a record open where the browser keeps no data', async () => {
  await login(page)
  await openTask(page, '003')
  // The first window holds the data.
  const beside = await page.context().newPage()
  await beside.goto(app.url)
  await tap(beside, '我的任务')
  await taskCard(beside, '004').getByRole('button', { name: '下载' }).click()
  // The second window can't keep the task and says why, yet the button still changes from 下载 to
  // 处理, and the task opens.
  await beside.getByText('本机数据正在另一个窗口中使用，请关闭那个窗口后再试').waitFor()
  await taskCard(beside, '004').getByRole('button', { name: '处理' }).click()
  await openRecord(beside)
})

test('a device that stores nothing says what to do, and stores again once it can', async () => {
  await login(page)
  await openTask(page, '003')
  await openRecord(page)
  await judge(page, 'P3_11_1', 2)
  const device = await page.context().newCDPSession(page)
  // With a quota of one byte every attempt to store fails. The later call without `quotaSize`
  // lifts the limit again.
  await device.send('Storage.overrideQuotaForOrigin', { origin: app.url, quotaSize: 1 })
  await tap(page, '本地记录存储')
  await page.getByRole('dialog').getByText('本机无法保存数据').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await device.send('Storage.overrideQuotaForOrigin', { origin: app.url })
  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
})

test('a login that the device has no room for says so, and the next one works', async () => {
  await fillStorage(page)
  await account().fill('jianyan')
  await page.getByPlaceholder('请输入密码').fill('lift2026')
  await page.getByRole('button', { name: '登 录' }).click()
  await says(page, '本机存储空间已满，无法保存登录信息，请稍后再试')
  await screenshot(page, 'login-without-room')
  // Apart from the entries that fill the storage, nothing may remain: a login that was stored by
  // half could mislead the next start.
  expect(Object.keys(await page.evaluate(() => ({ ...localStorage }))).filter((key) => !key.startsWith('others'))).toEqual([])
  await emptyStorage(page)
  await page.getByRole('button', { name: '登 录' }).click()
  await home().waitFor()
})

test('an inbox that has filled the storage makes room for everybody', async () => {
  await login(page)
  await page.evaluate(() => {
    const inbox = `app.msg${localStorage.getItem('page.staffIdVq')}`
    const message = { time: '2025-12-23 08:00', id: '1', val: '请核对本周的检验任务'.repeat(10), type: '2', state: '1' }
    const messages = Array.from({ length: 30_000 }, (_, index) => [index, message])
    // Writing throws while the inbox is too big, so it shrinks by three per cent a round, from
    // 30000 messages to 29100, then 28227, until it fits. The slice keeps the last ones.
    for (let count = messages.length; ; count = Math.floor(count * 0.97)) {
      try {
        return localStorage.setItem(inbox, JSON.stringify(Object.fromEntries(messages.slice(-count))))
      } catch {
        // As many as there is room for.
      }
    }
  })
  // Takes up the little room that the steps of three per cent may have left.
  await fillStorage(page)
  await logout(page)
  await page.reload()
  // The full inbox belongs to the first person, but it is the second who needs the room. At the
  // end the first one must still find messages.
  await login(page, 'jiaohe')
  await emptyStorage(page)
  await logout(page)
  await login(page)
  await page.getByRole('tab', { name: '消息' }).click()
  await page.getByText('请核对本周的检验任务').first().waitFor()
})

test('neither a refused login nor a logout leaves a way in', async () => {
  /** Starts the app anew, and gives it time to log in by itself. */
  const restart = async () => {
    // Waits until the network has been quiet for a while; checking right after the load could miss
    // a login that is still on its way.
    await page.reload({ waitUntil: 'networkidle' })
    return windows()
  }
  await login(page)
  await practice(app, { path: loginPath, how: 'refuse' })
  // This start uses up the refusal. The server would accept the next one, so staying at the login
  // shows that the phone has dropped what it logged in with.
  await restart()
  expect(await restart()).toEqual(['login'])

  await login(page)
  const session = await page.evaluate(() => ({ ...localStorage }))
  await logout(page)
  // Puts back everything the storage held before the logout. Even then the next start has to stop
  // at the login.
  await page.evaluate((entries) => Object.assign(localStorage, entries), session)
  expect(await restart()).toEqual(['login'])
})

test('the tabs, and the back key that leaves the app at the second press', async () => {
  const entry = () => page.evaluate(() => history.state)
  // Browsers skip an entry of their history that no tap has made, and back would leave the app at once.
  expect(await entry()).toBeNull()
  await login(page)
  expect(await entry()).toBe('app')
  // Reading an attribute fails when several elements match, so this also checks that a single tab
  // is visible.
  const shown = () => page.locator('.tab-pages > section:visible').getAttribute('id')
  await page.getByRole('tab', { name: '联系人' }).click()
  expect(await shown()).toBe('window-contacts')
  await page.getByRole('tab', { name: '首页' }).click()
  expect(await shown()).toBe('window-index')

  await page.getByText('设备信息').click()
  await expect.poll(windows).toContain('elevatorList')
  await page.goBack()
  await expect.poll(windows).not.toContain('elevatorList')

  // Two presses are within a second of the phone's time, however long they take here.
  await page.clock.install()
  // The clock then stands still, a minute ahead, and the app's timers run only when the test moves
  // it on.
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.goBack()
  await says(page, '再按一次退出应用')
  expect(await windows()).toEqual(['login', 'main'])
  // A second later the app takes the key again.
  await page.clock.runFor(1000)
  await page.waitForFunction(() => history.state === 'app')
  await page.goBack()
  expect(page.url()).toContain(app.url)
  // No time has passed on the stopped clock, so this counts as the second press within the second.
  // The press before it only used up the app's own history entry and stayed at its address.
  await page.goBack()
  expect(page.url()).toBe('about:blank')
})

test('back asks each time before it leaves what was typed', async () => {
  await login(page)
  await openTask(page, '003')
  await openRecord(page)
  await judge(page, 'P3_11_1', 2)
  // The first answer stays and the second leaves. The check at the start of the second round
  // proves that the record was still open, and the press after it that back is caught again.
  for (const answer of ['继续填写', '返回']) {
    expect(await windows()).toContain('liftRecordDJ')
    await page.goBack()
    await page.getByRole('dialog').getByRole('button', { name: answer }).click()
    await page.getByRole('dialog').waitFor({ state: 'hidden' })
  }
  await expect.poll(windows).not.toContain('liftRecordDJ')
})

test('the date picker writes the date or empties the field', async () => {
  await login(page)
  await page.getByText('自检报告').click()
  await page.getByText('日期筛选').click()
  const date = page.getByLabel('开始日期')
  const pick = async () => {
    await date.click()
    await page.getByText('请选择日期').waitFor()
  }
  const closed = () => expect.poll(() => page.getByText('请选择日期').count()).toBe(0)

  // An impatient finger opens one picker only.
  await date.dblclick()
  await page.getByRole('button', { name: '确认' }).click()
  await closed()
  // The Swedish locale writes dates as 2025-12-23, and the fixed time zone keeps the result
  // independent of the machine that runs the test.
  expect(await date.inputValue()).toBe(new Date().toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' }))

  await pick()
  await page.getByRole('button', { name: '清空' }).click()
  await closed()
  expect(await date.inputValue()).toBe('')

  // Back closes what lies above, one after another, and only then the window.
  await pick()
  await page.goBack()
  await closed()
  // The field can be reached again, so the first press closed the picker alone. The second closes
  // the filter and the third the window.
  await date.click({ trial: true })
  await page.goBack()
  await date.waitFor({ state: 'hidden' })
  expect(await windows()).toContain('selfCheckReportQuery')
  await page.goBack()
  await expect.poll(windows).toEqual(['login', 'main'])
})
