/*
 * Opens record forms while chosen server calls are refused, broken off or answered with other
 * values, and checks which source fills the fields. One app serves both tests, and its log of
 * calls shows which queries a form sent and in what order. Faults have to be set up before a
 * record is opened, since opening it sends the queries.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp, tellOtherwise } from './app'
import { as, back, field, front, lifts, openRecord, openTask, says } from './road'

const reportPath = '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'
const registerPath = '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByLiftId'

const app = await startApp()
afterAll(app.close)

/**
 * Keeps the order of the log and drops every other path, so one comparison shows which of the two
 * queries went out and which came first.
 */
const asked = async () => (await calls(app)).map(({ path }) => path).filter((path) => [reportPath, registerPath].includes(path))
const isSelfChecked = async (page: Page) => (await front(page).getByText('检验结果取自自检报告，请逐项核实').count()) > 0

test('a new record shows no results of a report that has gone since it was downloaded', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '003')
  await practice(app, { path: reportPath, how: 'refuse' })
  await practice(app, { path: registerPath, how: 'fail' })
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  await says(page, '网络连接异常!')
  await screenshot(page, 'prefill-failed')
  expect([await field(page, 'XH').inputValue(), await isSelfChecked(page), await asked()]).toEqual(['', false, [reportPath, registerPath]])
  await back(page)

  // Where the server doesn't answer at all, the device helps.
  await practice(app, { path: reportPath, how: 'fail' })
  await openRecord(page)
  // The log keeps growing: its first two entries belong to the first opening, so this one added a
  // report query and no register query.
  expect([await isSelfChecked(page), await asked()]).toEqual([true, [reportPath, registerPath, reportPath]])
})

test('what the register has just told of a lift stays when nobody can tell who maintains it', async () => {
  const page = await as(app, 'jianyan36')
  await openTask(page, '001')
  // The lift has been altered since its task was downloaded.
  await tellOtherwise(page, registerPath, { XH: '改造后型号', WBDWMC: '登记的维保单位' })
  // The sheet asks for the same task, but not in these words.
  await page.route('**/queryVqMobMtaskInfoById', (route) => (route.request().postData()!.includes('tastState') ? route.abort() : route.continue()))
  await openRecord(page)
  await says(page, '网络连接异常!')
  expect([await field(page, 'XH').inputValue(), await field(page, 'WBDWMC').inputValue()]).toEqual(['改造后型号', '登记的维保单位'])
})
