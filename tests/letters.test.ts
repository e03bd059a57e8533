/*
 * Tests the letters that are written about a lift after its inspection: how one is created,
 * changed, restored after the app has ended, merged with a colleague's changes and shown in print.
 * The long first test builds up a single letter for the sixth lift of task 004, so each part needs
 * what the parts before it have saved. The second only reads a letter from the tasks already dealt
 * with.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp, tellOtherwise } from './app'
import { as, field, front, lifts, openTask, says, tap } from './road'

const find = '/hqlx/vrmo/VqVRMOTestNotice/queryVqNoticeByReportCode'
const add = '/hqlx/vrmo/VqVRMOTestLiaison/addVqVRMOTestLiaison'
const update = '/hqlx/vrmo/VqVRMOTestLiaison/updateVqVRMOTestLiaison'

const app = await startApp()
afterAll(app.close)

async function openLetter(page: Page, lift: number) {
  // Lifts are counted from 1 here, while `nth` counts from 0.
  await lifts(page).nth(lift - 1).getByRole('button', { name: '结论反馈' }).click()
  await front(page).getByRole('button', { name: '工作联络单' }).click()
}

test('a letter to the user unit is written, and changed only after it has loaded', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await openTask(page, '004')
  await front(page).getByText('显示全部').click()
  await lifts(page).nth(5).waitFor()
  await openLetter(page, 6)
  await field(page, 'SBNUM').fill('1')
  await field(page, 'PUTSTATE').getByRole('button', { name: '其它' }).click()
  await field(page, 'OTHERSTATE').fill('限速使用')
  await tap(page, '保存')
  await says(page, '请选择日期!')
  await field(page, 'ZGRQ').click()
  await page.getByRole('button', { name: '确认' }).click()
  await screenshot(page, 'letter')

  // The phone ends the app.
  await page.reload()
  await openTask(page, '004')
  await front(page).getByText('显示全部').click()
  await openLetter(page, 6)
  await page.getByRole('button', { name: '继续填写' }).click()
  await practice(app, { path: add, how: 'refuse', message: '系统维护中' })
  await tap(page, '保存')
  await says(page, '系统维护中')
  await tap(page, '保存')
  await says(page, '保存成功!')
  expect((await calls(app, add)).at(-1)!.fields).toMatchObject({ SBNUM: '1', PUTSTATE: '4', OTHERSTATE: '限速使用', JYRY: '1400001' })

  // The task sheet finds the letter, and its page doesn't.
  await practice(app, { path: find, how: 'delay', ms: 0 })
  await practice(app, { path: find, how: 'fail' })
  await openLetter(page, 6)
  await front(page).getByRole('alert').waitFor()
  await tap(page, '修改')
  await says(page, '单据尚未加载成功，不能保存')
  expect(await calls(app, update)).toEqual([])
  await tap(page, '重新加载')
  await expect.poll(() => field(page, 'OTHERSTATE').inputValue()).toBe('限速使用')

  // Somebody else, on another phone, changes it first.
  const other = await as(app, 'jianyan', { landscape: false })
  await openTask(other, '004')
  await front(other).getByText('显示全部').click()
  await openLetter(other, 6)
  await expect.poll(() => field(other, 'SBNUM').inputValue()).toBe('1')
  await field(other, 'PUTPROBLEM').fill('门锁')
  await field(other, 'PUTSTATE').getByRole('button', { name: '停止使用' }).click()
  expect(await field(other, 'OTHERSTATE').count()).toBe(0)
  await tap(other, '修改')
  await says(other, '修改成功!')

  // The sheet is open while the report is withdrawn. Nobody writes a letter about that any more.
  await other.route('**/queryVqMobMtaskInfoById', async (route) => {
    const task = (await (await route.fetch()).json()) as { data: { vqStaskInfoList: object[] } }
    for (const lift of task.data.vqStaskInfoList) Object.assign(lift, { reportCode: '' })
    await route.fulfill({ json: task })
  })
  await lifts(other).nth(5).getByRole('button', { name: '结论反馈' }).click()
  await says(other, '请先生成检验报告!')

  // Both phones started from the same letter and have entered different words here, which makes
  // the one difference. PUTSTATE and OTHERSTATE were changed by the colleague alone, so they are
  // taken over without a question: the letter ends with 缓冲器, state 1 and no other words.
  await field(page, 'PUTPROBLEM').fill('缓冲器')
  await tap(page, '修改')
  await page.getByText('有 1 处与服务器上的不同').waitFor()

  // The phone ends the app before he has chosen.
  await page.reload()
  await openTask(page, '004')
  await front(page).getByText('显示全部').click()
  await openLetter(page, 6)
  await page.getByRole('button', { name: '继续填写' }).click()
  await front(page).getByRole('button', { name: '改用我的' }).click()
  await tap(page, '修改')
  await says(page, '修改成功!')
  expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ SBNUM: '1', PUTPROBLEM: '缓冲器', PUTSTATE: '1', OTHERSTATE: '' })

  // Another program has left words with an option that they don't belong to. They go with a tap on the options alone.
  await tellOtherwise(page, find, { OTHERSTATE: '限速使用' })
  // The first round leaves the options alone and must send the words back unchanged; the second
  // taps an option and must clear them. BJDWMC gets a different text each time, so that the last
  // call in the log can be matched to its round.
  for (const [option, words] of [['', '限速使用'], ['监控使用', '']] as const) {
    await openLetter(page, 6)
    await expect.poll(() => field(page, 'SBNUM').inputValue()).toBe('1')
    await field(page, 'BJDWMC').fill(`甲${option}`)
    if (option) await field(page, 'PUTSTATE').getByRole('button', { name: option }).click()
    await tap(page, '修改')
    await says(page, '修改成功!')
    expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ BJDWMC: `甲${option}`, OTHERSTATE: words })
  }
})

test('a letter is read as it is printed', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tap(page, '我的任务')
  await front(page).getByText('已处理').first().click()
  await front(page).getByRole('button', { name: '查看' }).first().click()
  await front(page).getByRole('button', { name: '检验结论' }).first().click()
  await front(page).getByRole('button', { name: '结论通知单' }).click()
  const rows = front(page).getByRole('row')
  await rows.filter({ hasText: /^曳引式乘客电梯\d{20}$/ }).waitFor()
  expect(await rows.first().innerText()).toBe('设备名称\t设备的唯一性编号\t备注')
  // The heading counts as a row too, so the letter has seven below it.
  expect(await rows.count()).toBe(8)
  await screenshot(page, 'letter-printed')
})
