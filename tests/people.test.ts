/*
 * Exercises what belongs to a person rather than to a lift: login and password, personal data,
 * messages and notifications, contacts and notices. One app serves the file, but the server is
 * reset and a fresh phone opened before each test. That is why tests can state exact totals of
 * calls and messages, and why most begin with `login`. `push` plays the sender of a message, and
 * `windows` tells which windows are open. Several tests log out, reload or lose their session on
 * purpose, to see what survives.
 */
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import { calls, login, logout, openPhone, practice, screenshot, startApp } from './app'
import { answer, says, swipe } from './road'

const loginPath = '/hqlx/login/Logins/staffsLogin'
const passwordPath = '/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffBySysId'
const mobilePath = '/hqlx/vrmo/QlxVrmoMaintnStaff/updateQlxMaintnStaffDeteilBySysId'
const confirmPath = '/hqlx/mob/QlxMobLiftMaintcMessage/qlxMobLiftMaintcConfirmMessage'

const app = await startApp()
afterAll(app.close)

let page: Page
beforeEach(async () => {
  // Undoes what the test before left on the server, such as a changed password or pushed messages.
  // It comes first, so that the new phone starts from the reset state.
  await fetch(`${app.url}/practice/reset`, { method: 'POST' })
  page = await openPhone(app)
})
// The storage of the phone goes with its context, so the next test does not start with an earlier
// login.
afterEach(() => page.context().close())

const tab = (name: string) => page.getByRole('tab', { name }).click()
const shows = (text: string) => page.getByText(text, { exact: true }).waitFor()
/**
 * The ids in document order without their prefix, the login at the bottom first: `['login',
 * 'main', 'personalInformation']` while personal data are open.
 */
const windows = () => page.locator('main.stack > section').evaluateAll((all) => all.map((one) => one.id.replace('window-', '')))
/**
 * Sends a message to an account from the server's side. The answer is checked here, because a push
 * that was turned down would otherwise show up later as a message that does not come.
 */
async function push(account: string, message: Record<string, string>) {
  const { ok } = await fetch(`${app.url}/practice/push`, { method: 'POST', body: JSON.stringify({ account, ...message }) })
  expect(ok).toBe(true)
}

/**
 * Fills in the form and sends it. Without a third password the new one is repeated, so a mismatch
 * has to be asked for.
 */
async function revise(old: string, fresh: string, again = fresh) {
  await page.getByPlaceholder('请输入原密码').fill(old)
  await page.getByPlaceholder('请输入6-16位密码').fill(fresh)
  await page.getByPlaceholder('请再次输入密码').fill(again)
  await page.getByRole('button', { name: '确定修改' }).click()
}

test('the inspector corrects his number, changes his password and logs in with the new one', async () => {
  await login(page)
  await tab('我的')
  await shows('检验一部')
  await screenshot(page, 'mine')
  await page.getByLabel('个人资料').click()
  const mobile = page.getByLabel('联系电话')
  await expect.poll(() => mobile.inputValue()).toMatch(/^1\d{10}$/)
  // The width of an image that is missing or broken stays 0, so this tells a loaded signature from
  // a mere frame.
  await expect.poll(() => page.getByAltText('签名').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await mobile.fill('13900001111')
  await mobile.blur()
  await screenshot(page, 'personal-data')

  await page.getByText('修改密码').click()
  // Five characters, one short of the least allowed. The old password is wrong as well, yet the
  // form's own checks speak first, and the empty list of calls below shows that they do so without
  // the server.
  await revise('wrong', 'abc12', 'abc12')
  await says(page, '请输入6到16位长度的英文或数字!')
  await revise('wrong', 'newpass1', 'newpass2')
  await says(page, '两次密码输入不一致！')
  expect(await calls(app, passwordPath)).toEqual([])
  await revise('wrong', 'newpass1', 'newpass1')
  await says(page, '原密码不正确！')
  await screenshot(page, 'password')
  // Only the old password is typed again, so the refused form must have kept the other two. Enter
  // has to do the same as the button.
  await page.getByPlaceholder('请输入原密码').fill('lift2026')
  await page.keyboard.press('Enter')
  await says(page, '修改成功！')
  await expect.poll(windows).toEqual(['login'])
  // The whole local storage as one text, in which neither the old nor the new password may stand
  // readable.
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toMatch(/newpass1|lift2026/)

  // `undefined` picks the helper's usual account. The login succeeds only if the server has really
  // taken the new password.
  await login(page, undefined, 'newpass1')
  await tab('我的')
  await page.getByLabel('个人资料').click()
  await expect.poll(() => mobile.inputValue()).toBe('13900001111')
  // The back key takes along what is being typed.
  await mobile.fill('13900002222')
  // No blur comes before the back key, so leaving the window has to save the number by itself.
  await page.goBack()
  await expect.poll(async () => (await calls(app, mobilePath)).at(-1)!.fields.staffMob).toBe('13900002222')
})

test('a new password whose answer was lost is found to hold, and renews the session of whoever stays', async () => {
  await login(page)
  await tab('我的')
  await page.getByLabel('个人资料').click()
  const mobile = page.getByLabel('联系电话')
  await expect.poll(() => mobile.inputValue()).not.toBe('')
  // The number typed next is refused and stays unsaved. That is why the change of password later
  // offers to go on filling in, instead of leading straight to the login.
  await practice(app, { path: mobilePath, how: 'refuse' })
  await mobile.fill('13900003333')
  await page.getByText('修改密码').click()
  // The server receives and carries out the change, but its answer is thrown away. The page sees a
  // network error while `newpass1` already holds. `times: 1` lets the later attempts through.
  await page.route(`**${passwordPath}`, async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await revise('lift2026', 'newpass1')
  await says(page, '网络连接异常!')
  // The old password no longer holds and the new one is a different one, so this is a plain
  // refusal.
  await revise('lift2026', 'newpass2')
  await says(page, '原密码不正确！')
  // The old password is wrong here too, but `newpass1` is already in force. The wish is fulfilled,
  // and so it must be reported as a success.
  await revise('lift2026', 'newpass1')
  await says(page, '修改成功！')
  await screenshot(page, 'password-changed')
  await answer(page, '继续填写')
  await expect.poll(windows).toEqual(['login', 'main', 'personalInformation'])

  const logins = (await calls(app, loginPath)).length
  // The session ends at the next saving of the number. The app has to log in by itself, and with
  // the new password.
  await practice(app, { path: mobilePath, how: 'expire' })
  await mobile.fill('13900004444')
  await mobile.blur()
  // Three calls: the refused 13900003333, then 13900004444 twice, once with the lapsed session and
  // once after its renewal.
  await expect.poll(async () => (await calls(app, mobilePath)).length).toBe(3)
  expect((await calls(app, loginPath)).length).toBe(logins + 1)
  await expect.poll(windows).toEqual(['login', 'main', 'personalInformation'])
})

test('after a logout another person sees nothing of the first', async () => {
  await login(page)
  await push('jianyan', { content: '只给第一个人的消息' })
  await tab('消息')
  await shows('只给第一个人的消息')
  await tab('我的')
  const name = page.locator('.mine .person b')
  // The name arrives after the page, hence the polls for a text that is not empty. Comparing two
  // empty names would prove nothing.
  await expect.poll(() => name.innerText()).not.toBe('')
  const first = await name.innerText()

  // A cancelled logout leaves both windows open; only the second attempt goes through.
  await page.getByText('退出登录').click()
  await page.getByText('取消').click()
  expect(await windows()).toEqual(['login', 'main'])
  await logout(page)
  expect(await page.getByPlaceholder('请输入密码').inputValue()).toBe('')

  await login(page, 'jiaohe')
  await tab('消息')
  // The second person's own messages must be on show first, or the count of 0 could come from a
  // list still empty.
  await page.locator('.message').first().waitFor()
  expect(await page.getByText('只给第一个人的消息').count()).toBe(0)
  await tab('我的')
  await expect.poll(() => name.innerText()).not.toBe('')
  expect(await name.innerText()).not.toBe(first)
  // Looks through the whole document, not just this page, so a window left over from the first
  // person would be found.
  expect(await page.getByText(first, { exact: true }).count()).toBe(0)

  // An empty login forgets the session, not the messages.
  await logout(page)
  await page.reload()
  await page.getByRole('button', { name: '登 录' }).click()
  await says(page, '账号或者密码错误')
  await login(page)
  await tab('消息')
  await shows('只给第一个人的消息')
})

test('a pushed message arrives, raises the badge, and is confirmed when it is opened', async () => {
  await login(page)
  const badge = page.locator('.van-tabbar .van-badge')
  // A reset account starts with one unread message, so the push must make it 2.
  await expect.poll(() => badge.innerText()).toBe('1')
  await push('jianyan', { sendId: 'late', taskId: '77', content: '电梯困人，请就近处理', type: '1' })
  await expect.poll(() => badge.innerText()).toBe('2')
  await tab('消息')
  await screenshot(page, 'messages')
  const top = page.locator('.message').first()
  expect(await top.innerText()).toContain('抢单消息')
  await top.click()
  const opened = page.locator('#window-newsTask')
  await opened.getByText('电梯困人，请就近处理').waitFor()
  expect(await opened.innerText()).toMatch(/发送时间：\d{4}-\d\d-\d\d \d\d:\d\d\s+任务编号：77/)
  // Opening the message lowers the badge from 2 to 1 and confirms that message alone. The other
  // one stays unread.
  await expect.poll(() => badge.innerText()).toBe('1')
  expect((await calls(app, confirmPath)).map(({ fields }) => fields)).toEqual([{ sendId: 'late' }])

  await page.getByText('返回').click()
  await expect.poll(windows).toEqual(['login', 'main'])
  const { y } = (await top.boundingBox())!
  // Starts 30 below the top edge of the row, so that the finger meets the message itself. Moving
  // left uncovers the button for deleting.
  await swipe(page, [300, y + 30], [60, y + 30])
  await page.locator('.van-swipe-cell').first().getByText('删除').click()
  await shows('刪除消息')
  await page.getByRole('button', { name: '确认' }).click()
  await expect.poll(() => page.locator('.message').count()).toBe(1)
})

test('an idle phone that hears no more messages renews its session', async () => {
  // Only the first attempt to hear messages is turned away. The expected two logins are the
  // person's own and the renewal, which must leave the windows as they are.
  await page.route('**/QlxMobPush/receive', (route) => route.fulfill({ status: 401 }), { times: 1 })
  await login(page)
  await expect.poll(async () => (await calls(app, loginPath)).length).toBe(2)
  expect(await windows()).toEqual(['login', 'main'])
})

test('a message shows as a notification; its tap brings the message in again, and the logout clears it', async () => {
  await page.context().grantPermissions(['notifications'])
  // Notifications are looked up through the worker's registration, so the worker has to be in
  // charge before the message comes.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await login(page)
  const notifications = () =>
    page.evaluate(async () => (await (await navigator.serviceWorker.ready).getNotifications()).map(({ body, data }) => [body, data.sendId]))
  await push('jianyan', { sendId: 'a', content: '改到周五检验' })
  await expect.poll(() => page.locator('.message').count()).toBe(2)
  // The browser forgets a notification that is asked for before it shows, so this must not poll.
  await page.waitForTimeout(1000)
  expect(await notifications()).toContainEqual(['改到周五检验', 'a'])

  await tab('消息')
  const unread = page.locator('.message .unread')
  // Reading it leaves one of two unread. The tap on its notification must raise the count to 2
  // again, which shows that the message really came in anew.
  await page.locator('.message').first().click()
  await expect.poll(() => unread.count()).toBe(1)
  const tapNotification = (sendId: string) =>
    page.context().serviceWorkers()[0]!.evaluate(async (sendId) => {
      const worker = globalThis as unknown as { registration: ServiceWorkerRegistration }
      const [notification] = (await worker.registration.getNotifications()).filter(({ data }) => data.sendId === sendId)
      // A test cannot tap a notification of the system, so the event is built by hand around the
      // real notification. `Reflect` reaches a constructor that the types of a page do not know.
      const tap = Reflect.construct(Reflect.get(globalThis, 'NotificationEvent'), ['notificationclick', { notification }]) as Event
      globalThis.dispatchEvent(tap)
    }, sendId)
  await tapNotification('a')
  await expect.poll(() => unread.count()).toBe(2)
  // The tapped notification must be closed, and the other one left alone.
  await expect.poll(notifications).toHaveLength(1)

  // That of people in a lift opens at once, whatever page is in front.
  await push('jianyan', { sendId: 'b', content: '电梯困人，请就近处理', type: '1' })
  await expect.poll(() => page.locator('.message').count()).toBe(3)
  await page.waitForTimeout(1000)
  await tapNotification('b')
  await page.locator('#window-newsTask').getByText('电梯困人，请就近处理').waitFor()
  await page.goBack()

  await logout(page)
  await expect.poll(notifications).toEqual([])
})

test('a tap asks once whether messages may show as notifications', async () => {
  // Where nobody has answered yet, several browsers refuse a question that no tap has asked.
  await page.addInitScript(() => {
    // Lives in the page and starts anew with each load, since the script runs before the app's
    // own. The permission stays `default`, so nothing but the app itself keeps it from asking
    // again.
    const asked = { permission: 'default', questions: [] as boolean[] }
    Object.assign(window, { asked })
    Object.defineProperty(Notification, 'permission', { get: () => asked.permission })
    Notification.requestPermission = async () => {
      // Notes whether the question came during a tap, so the list tells the number of questions as
      // well as their cause.
      asked.questions.push(navigator.userActivation.isActive)
      return 'default'
    }
  })
  const asked = () => page.evaluate(() => (window as unknown as { asked: { questions: boolean[] } }).asked.questions)
  const entered = () => page.locator('.message').first().waitFor({ state: 'attached' })
  // The script works from the next load on, and the phone was already open.
  await page.reload()
  await login(page)
  await entered()
  await tab('消息')
  expect(await asked()).toEqual([true])

  await page.reload()
  await entered()
  // The login outlives the reload, so the messages come in without a tap. Nothing may be asked
  // until one comes.
  expect(await asked()).toEqual([])
  await tab('消息')
  await tab('首页')
  // Two taps, but a single question: the second tap must not repeat it.
  expect(await asked()).toEqual([true])
})

test('contacts open by directory, page on, and can be called and written to', async () => {
  await login(page)
  await tab('联系人')
  await page.getByRole('button', { name: '检验机构' }).click()
  const rows = page.locator('.contact')
  await expect.poll(() => rows.count()).toBeGreaterThanOrEqual(10)
  await screenshot(page, 'contacts')
  // Each round scrolls to the last row to fetch more, until exactly 26 are there. The line after
  // it confirms that the list knows its end.
  await expect.poll(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }).toBe(26)
  await shows('没有更多数据了')
  const number = /1\d{10}/.exec(await rows.nth(5).innerText())![0]
  const links = await rows.nth(5).locator('a').evaluateAll((all) => all.map((one) => (one as HTMLAnchorElement).href))
  // Writing comes before calling. The text of the message is encoded, because characters such as
  // `<` may not stand in an address as they are.
  expect(links).toEqual([`sms:${number}?&body=${encodeURIComponent('<--本消息由栖屿澈岚APP发起-->')}`, `tel:${number}`])
  await page.getByRole('button', { name: '监察机构' }).click()
  await page.getByText('特种设备安全监察科').first().waitFor()
})

test('notices are searched and read', async () => {
  await login(page)
  await page.locator('.notice-strip .notices button').nth(9).waitFor()
  await page.getByText('查看更多').click()
  await page.getByPlaceholder('请输入检索关键字').fill('防坠落')
  // Kept to the window of the list, since the main window with its own notices stays open beneath.
  const cards = page.locator('#window-noticeList .list-card')
  await expect.poll(() => cards.count()).toBe(2)
  await screenshot(page, 'notices')
  await cards.first().click()
  await page.getByText('培训内容包括').waitFor()
  await screenshot(page, 'notice')
})
