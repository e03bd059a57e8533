import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { calls, login, openPhone, practice, screenshot, startApp, type App } from './app'

const load = '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'
const step = '/hqlx/vrmo/vqMtaskInfo/checkReport'
const staff = '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission'
const reportList = '/hqlx/vrmo/VqTestReportTemplate/queryReportList'
const giveBack = '/hqlx/vrmo/VqTestReportTemplate/selfCheckReport'

let app: App

beforeAll(async () => {
  app = await startApp()
})
afterAll(() => app.close())

const front = (page: Page) => page.locator('.window:not([inert])')
const tap = (page: Page, name: string) => front(page).getByRole('button', { name, exact: true }).click()
const cards = (page: Page) => front(page).locator('.list-card')

/** Logs a person in and opens a list of the home page. */
async function as(account: string, list: string, landscape = true) {
  const page = await openPhone(app, { landscape })
  await login(page, account)
  await openList(page, list)
  return page
}

const openList = (page: Page, list: string) => page.locator('.home').getByRole('button', { name: list }).click()

test('an auditor loses nothing on the way to a passed report', async () => {
  const page = await as('shenhe', '审核报告')
  const card = cards(page).filter({ hasText: /BG\d/ }).first()
  const code = /\d{4}BG\d+/.exec((await card.textContent())!)![0]
  await practice(app, { path: staff, how: 'fail' })
  await card.click()
  await front(page).getByText('合格', { exact: true }).first().waitFor()
  await front(page).getByRole('img', { name: '签名' }).first().waitFor()
  await screenshot(page, 'report-audit')

  await tap(page, '提交批准')
  await page.getByText('请选择批准人!').waitFor()
  await tap(page, '退回')
  const sheet = page.locator('.sheet').filter({ hasText: '退回意见' })
  await sheet.getByRole('button', { name: '退回' }).click()
  await page.getByText('请填写撤回意见!').waitFor()
  expect(await calls(app, step)).toEqual([])

  await sheet.getByRole('textbox').fill('检验日期有误')
  await practice(app, { path: step, how: 'refuse', message: '该任务已锁定' })
  await sheet.getByRole('button', { name: '退回' }).click()
  await page.getByText('该任务已锁定').waitFor()
  await practice(app, { path: step, how: 'fail' })
  await sheet.getByRole('button', { name: '退回' }).click()
  await page.getByText('网络连接异常!').waitFor()
  expect(await sheet.getByRole('textbox').inputValue()).toBe('检验日期有误')
  await sheet.locator('.van-popup__close-icon').click()

  await tap(page, '选择批准人')
  await page.locator('.people').getByRole('button', { name: '选择' }).first().click()
  await tap(page, '提交批准')
  await page.getByText('提交批准成功!').waitFor()
  await expect.poll(() => cards(page).filter({ hasText: code }).count()).toBe(0)

  const approver = await as('pizhun', '批准报告', false)
  await practice(app, { path: load, how: 'fail' })
  await cards(approver).filter({ hasText: code }).click()
  await front(approver).getByRole('alert').waitFor()
  await tap(approver, '批准')
  await approver.getByText('报告尚未加载成功，不能提交').waitFor()
  await tap(approver, '重新加载')
  await expect.poll(() => front(approver).getByRole('img', { name: '签名' }).count()).toBe(4)
  await front(approver).getByText('检验专用章', { exact: true }).scrollIntoViewIfNeeded()
  await screenshot(approver, 'report-approval')
  await tap(approver, '批准')
  await approver.getByText('报告批准成功!').waitFor()
})

test('a paper that did not load says so and loads again', async () => {
  const page = await as('jianyan', '检验报告')
  await practice(app, { path: load, how: 'fail' })
  await cards(page).first().click()
  await front(page).getByRole('alert').waitFor()
  await tap(page, '重新加载')
  await front(page).getByText('合格', { exact: true }).first().waitFor()
  expect(await front(page).getByRole('alert').count()).toBe(0)
})

test('an inspector compares a self-check report, and returns it only from its task', async () => {
  const page = await as('jianyan', '我的任务')
  const task = front(page).locator('.task-card').filter({ hasText: /RW\d{8}001/ })
  await task.getByRole('button', { name: '下载' }).click()
  await task.getByRole('button', { name: '处理' }).click()
  await front(page).locator('.lift-card').first().getByRole('button', { name: '自检报告' }).click()

  const code = /\d+ZJ\d+/.exec(await front(page).getByText('报告编号').innerText())![0]
  await tap(page, '获取对比数据')
  await page.getByText('获取对比数据成功').waitFor()
  const differing = front(page).locator('[data-other]')
  expect(await differing.count()).toBeGreaterThan(0)
  const other = await differing.first().getAttribute('data-other')
  await differing.first().click()
  await page.getByText(`该项对比数据为 ${other}`).waitFor()
  await screenshot(page, 'self-check-compared')

  await tap(page, '报告退回')
  await page.getByRole('button', { name: '取消' }).click()
  await tap(page, '报告退回')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('自检报告退回成功!').waitFor()
  expect(await calls(app, giveBack)).toHaveLength(1)

  const reader = await as('jianyan', '自检报告')
  await front(reader).getByRole('searchbox').fill(code)
  await cards(reader).filter({ hasText: code }).click()
  await front(reader).getByRole('button', { name: '获取对比数据' }).waitFor()
  expect(await front(reader).getByRole('button', { name: '报告退回' }).count()).toBe(0)
})

test('a search by dates asks for nothing while they are reversed, and a refusal keeps the list', async () => {
  const page = await as('jianyan', '检验报告', false)
  await cards(page).first().waitFor()
  const asked = (await calls(app, reportList)).length
  await tap(page, '日期筛选')
  for (const name of ['bdate', 'edate']) {
    await page.locator(`[name=${name}]`).click()
    const picker = page.locator('.van-picker')
    if (name === 'edate') await picker.getByText(`${new Date().getFullYear() - 1}年`).click()
    await picker.getByRole('button', { name: '确认' }).click()
    await expect.poll(() => page.locator(`[name=${name}]`).inputValue()).toMatch(/^\d{4}-\d\d-\d\d$/)
    await picker.waitFor({ state: 'detached' })
  }
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('开始日期应小于结束日期!').waitFor()
  expect((await calls(app, reportList)).length).toBe(asked)
  await practice(app, { path: reportList, how: 'refuse', message: '系统维护中' })
  await front(page).getByRole('searchbox').fill('BG')
  await page.getByText('网络连接异常!').waitFor()
  expect(await cards(page).count()).toBeGreaterThan(0)
  await tap(page, '日期筛选')
  await page.getByRole('button', { name: '重置' }).click()
  await expect.poll(async () => (await calls(app, reportList)).at(-1)!.fields).toMatchObject({ search: 'BG', bdate: '', edate: '' })
})
