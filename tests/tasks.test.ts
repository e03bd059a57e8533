import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { calls, login, openPhone, practice, screenshot, startApp, type App } from './app'

const taskList = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList'
const taskInfo = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById'
const register = '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByTinfoId'

let app: App
let page: Page

beforeAll(async () => {
  app = await startApp()
})
afterAll(() => app.close())

beforeEach(async () => {
  page = await openPhone(app)
  await login(page)
  await openTasks()
})

const front = () => page.locator('.window:not([inert], .window-leave-active)')
const lifts = () => front().locator('.lift-card')
const back = () => front().getByText('返回').click()
const openTasks = () => page.getByText('我的任务').first().click()

/** The third task has lifts with self-check reports in every state. */
const [single, , third] = ['001', '002', '003'].map((number) => new RegExp(`RW\\d{8}${number}`).source) as [string, string, string]
const byNumber = (source: string) => front().locator('.task-card').filter({ hasText: new RegExp(source) })

test('a downloaded task is at hand without a network, until the server no longer lists it', async () => {
  await byNumber(third).getByRole('button', { name: '下载' }).click()
  await page.getByText('任务下载成功').waitFor()
  await screenshot(page, 'task-downloaded')
  await back()

  await page.context().setOffline(true)
  await openTasks()
  await expect.poll(() => front().locator('.task-card').count()).toBe(1)
  await byNumber(third).getByRole('button', { name: '处理' }).click()
  await expect.poll(() => lifts().count()).toBe(9)
  const unit = await front().locator('[name=userName]').inputValue()
  expect(unit).not.toBe('')
  await lifts().first().scrollIntoViewIfNeeded()
  await screenshot(page, 'task-offline')
  await back()
  await back()

  await page.context().setOffline(false)
  await page.route(`**${taskList}`, async (route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as { data: { rows: { taskCode: string }[] } }
    reply.data.rows = reply.data.rows.filter(({ taskCode }) => !new RegExp(third).test(taskCode))
    await route.fulfill({ response, json: reply })
  })
  const cleaned = page.waitForResponse((response) => response.url().endsWith(taskList) && !!response.request().postData()?.includes('pageSize=1000000'))
  await openTasks()
  await cleaned
  await byNumber(single).waitFor()
  await back()
  await page.unrouteAll({ behavior: 'wait' })
  await page.context().setOffline(true)
  await openTasks()
  await front().getByText('加载失败，点此重新加载').waitFor()
  expect(await front().locator('.task-card').count()).toBe(0)
})

test('a download that fails says so and is offered again', async () => {
  await practice(app, { path: register, how: 'fail' })
  await byNumber(single).getByRole('button', { name: '下载' }).click()
  await page.getByText('任务下载失败').waitFor()
  await byNumber(single).getByRole('button', { name: '下载' }).click()
  await page.getByText('任务下载成功').waitFor()
})

test('a lift leads to its papers', async () => {
  await byNumber(third).getByRole('button', { name: '下载' }).click()
  await byNumber(third).getByRole('button', { name: '处理' }).click()
  const lift = (number: number) => lifts().nth(number)

  await lift(0).getByRole('button', { name: '检验报告' }).click()
  await page.getByText('该电梯定检报告未生成!').waitFor()
  await lift(1).getByRole('button', { name: '原始记录' }).click()
  await page.getByText('该电梯对应的自检报告正在审核中，是否还继续新增原始记录？').waitFor()
  await page.getByRole('button', { name: '取消' }).click()
  expect(await page.locator('[id^=window-liftRecordDJ]').count()).toBe(0)

  await lift(6).getByRole('button', { name: '原始记录' }).click()
  await front().getByText('电梯报告模板页面').waitFor()
  await front().getByPlaceholder('请输入模名称').fill('无机房')
  await expect.poll(() => front().locator('.list-card').count()).toBe(1)
  await screenshot(page, 'template-picker')
  // A refusal leaves the copies on the device, which no search narrows down.
  await practice(app, { path: '/hqlx/vrmo/VqTestReportTemplate/queryModelList', how: 'refuse' })
  await front().getByPlaceholder('请输入模名称').fill('无机房曳引')
  await expect.poll(() => front().locator('.list-card').count()).toBe(4)
  await front().locator('.list-card').filter({ hasText: '无机房' }).click()
  await page.locator('[id^=window-liftRecordDJ]').waitFor()
})

test('while the server is silent the device\'s copies serve, and an old one leads to no second record', async () => {
  await byNumber(third).getByRole('button', { name: '下载' }).click()
  await page.getByText('任务下载成功').waitFor()
  // Only the question before a record gets its answer.
  await page.route(`**${taskInfo}`, async (route) => {
    const fields = new URLSearchParams(route.request().postData() ?? '')
    if (!fields.has('staffId') || fields.has('tastState') || fields.has('testResult')) return
    const response = await route.fetch()
    const reply = (await response.json()) as { data: { vqStaskInfoList: { origlCode: string }[] } }
    reply.data.vqStaskInfoList[0]!.origlCode = 'JL1'
    await route.fulfill({ response, json: reply })
  })
  await byNumber(third).getByRole('button', { name: '处理' }).click()
  await lifts().first().getByRole('button', { name: '原始记录' }).click()
  await front().getByRole('button', { name: '修改记录' }).waitFor()
})

test('corrections of a task reach the server, cut to its lengths', async () => {
  await byNumber(single).getByRole('button', { name: '下载' }).click()
  await byNumber(single).getByRole('button', { name: '处理' }).click()
  await lifts().first().waitFor()
  await front().locator('[name=userName]').fill('单'.repeat(60))
  // A record on the way back loads the sheet anew.
  const reloaded = page.waitForResponse((response) => response.url().endsWith(taskInfo) && !!response.request().postData()?.includes('tastState'))
  await lifts().first().getByRole('button', { name: '原始记录' }).click()
  await front().getByRole('button', { name: '返回' }).click()
  await reloaded
  await front().getByRole('button', { name: '修改' }).click()
  await page.getByText('任务单修改成功!').waitFor()
  const { fields } = (await calls(app, '/hqlx/mobvrmo/VqMtaskInfo/updateVqMobMtaskInfo'))[0]!
  expect(fields.userName).toBe('单'.repeat(50))
  expect(Object.keys(fields).sort()).toEqual(['mangDept', 'resvDate', 'rtestDate', 'tinfoId', 'userAddr', 'userCode', 'userMob', 'userName'])
})

test('a task that did not load can not be overwritten', async () => {
  await byNumber(single).getByRole('button', { name: '下载' }).click()
  await page.getByText('任务下载成功').waitFor()
  await practice(app, { path: taskInfo, how: 'refuse', times: 3 })
  await byNumber(single).getByRole('button', { name: '处理' }).click()
  await front().getByText('设备信息没有加载成功').waitFor()
  expect(await front().getByRole('button', { name: '修改' }).isDisabled()).toBe(true)
  await front().getByRole('button', { name: '重新加载' }).click()
  await lifts().first().waitFor()
  expect(await front().getByRole('button', { name: '修改' }).isDisabled()).toBe(false)
})
