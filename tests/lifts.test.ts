/*
 * Walks through the lists and detail pages of lifts and reports on a running app, checking the
 * screen as well as the requests that reached the server. A single app, started before the tests
 * and closed after them, serves the whole file. A test gets its page from `as`, moves about with
 * the helpers of `road`, and uses `practice` to make the server fail or dawdle. Request counts are
 * therefore tied to a search word, to a count taken before, or to the last call.
 */
import { afterAll, expect, test } from 'vitest'
import { calls, logout, practice, screenshot, startApp } from './app'
import { as, back, cards, front, says, swipe, tap } from './road'

const liftList = '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftList'
const liftInfo = '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftInfo'
const reportList = '/hqlx/vrmo/VqTestReportTemplate/queryReportList'

const app = await startApp()
afterAll(app.close)

test('a lift is found by its user unit and leads to its reports', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tap(page, '设备信息')
  // Index 9 is the tenth card, the last of a first page of ten, so the list is filled before a
  // card is read.
  await cards(page).nth(9).waitFor()
  const unit = await cards(page).nth(3).locator('em').last().innerText()
  await page.getByPlaceholder('请输入使用单位名称').fill(unit)
  // The set merges equal names. One element means that all cards shown bear this unit, while an
  // empty list gives an empty set and goes on polling.
  await expect.poll(async () => new Set(await cards(page).locator('.lines > :last-child em').allInnerTexts())).toEqual(new Set([unit]))
  await cards(page).first().click()
  // A digit must follow the bracket, so a heading whose code is still blank is waited out.
  const code = /\d{10,}/.exec(await page.getByRole('heading', { name: /注册代码（\d/ }).innerText())![0]
  await screenshot(page, 'lift-details')

  await front(page).getByText('自检报告', { exact: true }).click()
  await front(page).getByText('自检报告查询').waitFor()
  await cards(page).first().getByText(code).waitFor()
  await cards(page).first().click()
  await page.locator('[id^=window-liftReportZJ]').getByText(code).first().waitFor()
  await screenshot(page, 'lift-self-check')
})

test('a search from a list that was scrolled shows its first hits, and fetches more only for whoever scrolls', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tap(page, '设备信息')
  // Each round scrolls to the last card, which makes the list fetch on. With ten to a page, more
  // than 20 cards need a third page.
  await expect.poll(async () => {
    await cards(page).last().scrollIntoViewIfNeeded()
    return cards(page).count()
  }).toBeGreaterThan(20)
  await page.getByPlaceholder('请输入使用单位名称').fill('公司')
  await expect.poll(() => cards(page).count()).toBe(10)
  // Leaves time for an unwanted second page to be fetched. Without the pause the checks below
  // could pass before that request is made.
  await page.waitForTimeout(500)
  expect(await front(page).locator('.paged-list').evaluate((list) => list.scrollTop)).toBe(0)
  // Exactly one request for this word, and for page 1. A list that kept its old scroll position
  // would stand near its end and ask for page 2 as well.
  expect((await calls(app, liftList)).filter(({ fields }) => fields.userName === '公司').map(({ fields }) => fields.page)).toEqual(['1'])

  // Set up before the scroll that asks for the second page. The ten cards stay, and the retry adds
  // ten: 10 + 10 = 20.
  await practice(app, { path: liftList, how: 'fail' })
  await cards(page).last().scrollIntoViewIfNeeded()
  await front(page).getByText('加载失败，点此重新加载').click()
  await expect.poll(() => cards(page).count()).toBe(20)
})

test('a swipe to the right closes a list, and no other move of a finger does', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  const inFront = () => front(page).getAttribute('id')
  await page.getByRole('tab', { name: '联系人' }).click()
  // On a tab of the main window there is nothing to close, so the swipe must not count as a back
  // key, which would bring up this prompt.
  await swipe(page, [100, 400], [300, 400])
  expect(await page.getByText('再按一次退出应用').count()).toBe(0)
  await page.getByRole('tab', { name: '首页' }).click()

  await tap(page, '设备信息')
  await cards(page).nth(9).waitFor()
  // Paths of [x, y] points. 100 to 125 is a way of just 25. The last path ends 200 to the right at
  // its starting height, so its two ends alone would look like a proper swipe; the detour upwards
  // has to be noticed.
  const moves: Record<string, Parameters<typeof swipe>[1][]> = {
    'from the edge, which is the phone\'s own': [[20, 400], [300, 400]],
    'to the left': [[300, 400], [60, 400]],
    'of a tap that slides': [[100, 400], [125, 400]],
    'down the list and aside': [[100, 700], [100, 500], [300, 500]],
    'down the list and back': [[100, 700], [100, 500], [300, 700]],
  }
  for (const [move, places] of Object.entries(moves)) {
    await swipe(page, ...places)
    expect(await inFront(), move).toBe('window-elevatorList')
  }
  const fingers = await page.context().newCDPSession(page)
  // In an enlarged page a finger moves the view, so the same swipe must leave the list open. The
  // scale goes back to 1 before the swipe that has to work.
  await fingers.send('Emulation.setPageScaleFactor', { pageScaleFactor: 2 })
  await swipe(page, [100, 400], [300, 400])
  expect(await inFront(), 'in an enlarged list').toBe('window-elevatorList')
  await fingers.send('Emulation.setPageScaleFactor', { pageScaleFactor: 1 })

  // Drifts 10 down on a way of 200, which still counts as sideways. It comes last because it
  // closes the list that the other moves need.
  await swipe(page, [100, 400], [300, 410])
  await expect.poll(inFront).toBe('window-main')
})

test('a lift\'s list opens for that lift before its data have come', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tap(page, '设备信息')
  // Holds back the lift's data for three seconds, set before the tap, so that the report list is
  // opened while they are on their way.
  await practice(app, { path: liftInfo, how: 'delay', ms: 3000 })
  const before = (await calls(app, reportList)).length
  await cards(page).first().click()
  await front(page).getByText('检验报告', { exact: true }).click()
  await front(page).getByText('检验报告查询').waitFor()
  await expect.poll(async () => (await calls(app, reportList)).length).toBe(before + 1)
  const [asked, shown] = [(await calls(app, reportList)).at(-1)!, (await calls(app, liftInfo)).at(-1)!]
  expect(asked.fields).toMatchObject({ reportType: '2', liftId: shown.fields.liftId })
  // Two empty ids would also match each other above; a digit shows that a real one was sent.
  expect(shown.fields.liftId).toMatch(/\d/)
})

test('a report whose address leads elsewhere opens nothing, and closes none of the app\'s windows', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  // The first two end at the login page, one of them behind a path like that of a report. The
  // third names a form and must open, so the refusal is not a general one.
  const addresses = ['../login/login.html', '../reportModel/140000/login.html', '../reportModel/140000/YYYJF/liftReportDJ.html']
  // Lets the server answer and changes just the addresses of the first three rows. It must be in
  // place before the list is opened.
  await page.route(`**${reportList}`, async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    addresses.forEach((modeurl, index) => Object.assign(reply.data.rows[index], { modeurl }))
    await route.fulfill({ response, json: reply })
  })
  await tap(page, '检验报告')
  for (const index of [0, 1]) {
    await cards(page).nth(index).click()
    await says(page, '该记录没有对应的表单，无法打开')
  }
  await screenshot(page, 'no-form')
  await cards(page).nth(2).click()
  await page.locator('#window-liftReportDJ').getByText('检验结论').first().waitFor()
  // Once for the report and once for the list. The logout and the click on the account field work
  // only if the windows beneath are still there and nothing covers them.
  await back(page)
  await back(page)
  await logout(page)
  await page.getByPlaceholder('请输入账号').click()
})
