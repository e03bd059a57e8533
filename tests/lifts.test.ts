import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { calls, login, openPhone, practice, screenshot, startApp, type App } from './app'

const liftInfo = '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftInfo'
const reportList = '/hqlx/vrmo/VqTestReportTemplate/queryReportList'

let app: App
let page: Page

beforeAll(async () => {
  app = await startApp()
})
afterAll(() => app.close())

beforeEach(async () => {
  page = await openPhone(app)
  await login(page)
  await page.getByText('设备信息').click()
})

const cards = () => page.locator('.window:not([inert]) .list-card')
const papers = (name: string) => page.locator('#window-elevatorDetails').getByText(name, { exact: true })

test('a lift is found by its user unit and leads to its reports', async () => {
  await cards().nth(9).waitFor()
  const unit = await cards().nth(3).locator('em').last().innerText()
  await page.getByPlaceholder('请输入使用单位名称').fill(unit)
  await expect.poll(async () => new Set(await cards().locator('.lines > :last-child em').allInnerTexts())).toEqual(new Set([unit]))
  await cards().first().click()
  const code = /\d{10,}/.exec(await page.getByRole('heading', { name: /注册代码（\d/ }).innerText())![0]
  await screenshot(page, 'lift-details')

  await papers('自检报告').click()
  await page.getByText('自检报告查询').waitFor()
  await cards().first().getByText(code).waitFor()
  await cards().first().click()
  await page.locator('[id^=window-liftReportZJ]').getByText(code).first().waitFor()
  await screenshot(page, 'lift-self-check')
})

test('a lift\'s list opens for that lift before its data have come', async () => {
  await practice(app, { path: liftInfo, how: 'delay', ms: 3000 })
  await cards().first().click()
  await papers('检验报告').click()
  await page.getByText('检验报告查询').waitFor()
  await expect.poll(async () => (await calls(app, reportList)).length).toBeGreaterThan(0)
  const [asked, shown] = [(await calls(app, reportList)).at(-1)!, (await calls(app, liftInfo)).at(-1)!]
  expect(asked.fields).toMatchObject({ reportType: '2', liftId: shown.fields.liftId })
  expect(shown.fields.liftId).toMatch(/\d/)
})
