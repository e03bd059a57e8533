/*
 * Follows one lift whose item 3.7 fails while its conclusion is set to 合格 by hand. The inspector
 * and then the verifier have to confirm the contradiction in a dialog before they can pass the
 * lift on, and the auditor's report still shows the failed item.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, screenshot, startApp } from './app'
import { addPaper, answer, as, chooseNextDate, choosePerson, field, front, isUncovered, openQueued, openRecord, openTask, passRest, says, tap } from './road'

const app = await startApp()
afterAll(app.close)

test('whoever passes a lift on as 合格 over a failed key item is asked once, with the item named', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await openTask(page, '001')
  await openRecord(page)
  const lift = await field(page, 'SBDM').inputValue()
  await chooseNextDate(page)
  await field(page, 'P3_7_1_1').fill('0.3')
  await passRest(page)
  await field(page, 'JYJL').getByRole('button', { name: '合格', exact: true }).click()
  await front(page).getByText('按检验结果应为不合格：3.7').scrollIntoViewIfNeeded()
  await screenshot(page, 'overruled-conclusion')

  // The same words stand on the page beside the conclusion, so only a match inside a dialog proves
  // that the question was asked.
  const question = (at: Page) => at.getByRole('dialog').getByText('按检验结果应为不合格：3.7').waitFor()
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await question(page)
  await screenshot(page, 'overruled-question')
  await answer(page, '返回核对')
  await expect.poll(() => isUncovered(field(page, 'P3_7'))).toBe(true)
  // Going back has sent nothing. The list covers the whole server, and it can be empty because no
  // other test shares this one.
  expect(await calls(app, addPaper)).toEqual([])
  await tap(page, '提交校核')
  await answer(page, '仍要提交')
  await says(page, '原始记录新增成功!')

  const verifier = await as(app, 'jiaohe', { landscape: false })
  await openQueued(verifier, '校核记录', lift)
  await expect.poll(() => field(verifier, 'SBDM').inputValue()).toBe(lift)
  await choosePerson(verifier, '选择审核人')
  await tap(verifier, '提交审核')
  await question(verifier)
  await answer(verifier, '仍要提交')
  await says(verifier, '提交审核成功!')

  // The report says at the item itself what failed.
  const auditor = await as(app, 'shenhe', { landscape: false })
  await openQueued(auditor, '审核报告', lift)
  await front(auditor).locator('[data-field=P3_7]', { hasText: '不合格' }).scrollIntoViewIfNeeded()
  expect(await front(auditor).locator('[data-field=P3_7_2]').innerText()).toBe('不符合')
  await screenshot(auditor, 'overruled-report')
})
