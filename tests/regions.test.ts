import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { calls, login, openPhone, screenshot, startApp, type App } from './app'

let app: App

beforeAll(async () => {
  app = await startApp()
})
afterAll(() => app.close())

const front = (page: Page) => page.locator('.window:not([inert])')
const tap = (page: Page, name: string) => front(page).getByRole('button', { name, exact: true }).click()

/** Opens the app anew for one of the people on the road. */
async function as(account: string) {
  const page = await openPhone(app, { landscape: true })
  await login(page, account)
  return page
}

async function choose(page: Page, button: string) {
  await tap(page, button)
  await page.locator('.people').getByRole('button', { name: '选择' }).first().click()
}

const openTile = (page: Page, text: string) => page.locator('.tiles button', { hasText: text }).click()

/** Opens a lift's row of a review queue. */
async function openQueued(page: Page, queue: string, lift: string) {
  await openTile(page, queue)
  await front(page).locator('.list-card').filter({ hasText: lift }).click()
}

test('a record of region 320000 becomes an approved report', async () => {
  const inspector = await as('jianyan32')
  await openTile(inspector, '我的任务')
  const task = front(inspector).locator('.task-card').filter({ hasText: /RW\d{8}002/ })
  await task.getByRole('button', { name: '下载' }).click()
  await inspector.getByText('任务下载成功').waitFor()
  await task.getByRole('button', { name: '处理' }).click()
  await front(inspector).locator('.lift-card').first().getByRole('button', { name: '原始记录' }).click()

  const record = front(inspector).locator('.record-page')
  await expect.poll(() => record.locator('[name=SBDM]').inputValue()).not.toBe('')
  const lift = await record.locator('[name=SBDM]').inputValue()
  expect(await record.getByRole('button', { name: '记录编号' }).count()).toBe(0)
  await record.locator('[name=P6_9_1_1]').fill('8')
  await record.locator('[name=P3_7_1_1]').fill('0.1')
  await record.locator('[name=P7_3_5] button[value="2"]').click()
  await record.locator('[name=XCJYRQ]').click()
  await inspector.getByRole('button', { name: '确认' }).click()
  await screenshot(inspector, 'record-320000')
  await choose(inspector, '选择校核人')
  await tap(inspector, '提交校核')
  await inspector.getByText('原始记录新增成功!').waitFor()

  const verifier = await as('jiaohe32')
  await openQueued(verifier, '校核记录', lift)
  await verifier.getByText(/校核日期:$/).waitFor()
  await choose(verifier, '选择审核人')
  await tap(verifier, '提交审核')
  await verifier.getByText('提交审核成功!').waitFor()

  const auditor = await as('shenhe32')
  await openQueued(auditor, '审核报告', lift)
  await auditor.locator('[data-field=P3_7_1]', { hasText: '符合' }).waitFor()
  await screenshot(auditor, 'report-320000')
  await choose(auditor, '选择批准人')
  await tap(auditor, '提交批准')
  await auditor.getByText('提交批准成功!').waitFor()

  const approver = await as('pizhun32')
  await openQueued(approver, '批准报告', lift)
  await tap(approver, '批准')
  await approver.getByText('报告批准成功!').waitFor()

  const [, report] = await calls(app, '/hqlx/vrmo/VqTestReportTemplate/addVqTestReportTemplate')
  expect(report!.fields).toMatchObject({ UNQUALIFIED: '7.3（5）:C', MODEURL: expect.stringMatching(/320000\/YYWJF\/liftReportDJWu\.html$/) })
})
