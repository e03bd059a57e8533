/*
 * Follows supervision records from the task list to the papers that the server receives. The tests
 * fill in a record on the inspector's page, submit or upload it, and for two of them let `approve`
 * carry it on to a report. They share one app, and with it the list of papers added so far, so the
 * first test reads that list from its beginning and the later ones from its end.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, screenshot, startApp } from './app'
import { addPaper, answer, approve, as, back, chooseNextDate, choosePerson, field, front, isUncovered, judge, lifts, openRecord, openTask, says, submitRecord, tap, turn } from './road'

const app = await startApp()
afterAll(app.close)

/**
 * Gives the label of the pressed mark in a field. Playwright waits until there is one and fails if
 * there are two, so it can't serve to show that nothing is chosen.
 */
const chosen = async (page: Page, code: string) => (await field(page, code).locator('[aria-pressed=true]').textContent())?.trim()

test('a new installation goes from its task to an approved report', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '008')
  await lifts(page).first().getByRole('button', { name: '自检报告' }).click()
  await front(page).locator('[data-field=P4_10_1_2]', { hasText: /^实载：\d+ kg$/ }).waitFor()
  await back(page)
  await openRecord(page, 1, '监督记录')
  const lift = await field(page, 'SBDM').inputValue()
  // What the installer has measured the inspector confirms from the papers.
  expect(await chosen(page, 'P4_4_1')).toBe('Δ')
  await judge(page, 'P1_1_4_1_3', 2)
  // One line judged 2 is enough: the result of its section turns to 2 and the conclusion to 不合格
  // without a further tap.
  expect([await field(page, 'P1_1').inputValue(), await chosen(page, 'JYJL')]).toEqual(['2', '不合格'])
  // The way back to the failed line is tried from the top of the form, so that 查看 has to do the
  // scrolling. The line must also end up clear of whatever lies over the form.
  await front(page).locator('.form-title').scrollIntoViewIfNeeded()
  await tap(page, '查看')
  await expect.poll(() => isUncovered(field(page, 'P1_1_4_1_3'))).toBe(true)
  await judge(page, 'P1_1_4_1_3', 3)
  await screenshot(page, 'supervision')
  await chooseNextDate(page)
  await submitRecord(page)

  await approve(app, lift, { inspection: '监检', sees: { shenhe: (auditor) => auditor.locator('[data-field=P1_1_4]', { hasText: '符合' }).waitFor() } })
  // The record is the first paper added and the report the second. This holds because no earlier
  // test has added any to this app.
  const [, report] = await calls(app, addPaper)
  expect(report!.fields).toMatchObject({ SBDM: lift, SGLB: '安装', JYJL: '1', REPORTTYPE: '4' })
})

test('the record of a lift without a machine room begins as a copy of its neighbour\'s', async () => {
  const page = await as(app, 'jianyan51')
  await openTask(page, '008')
  await openRecord(page, 5, '监督记录')
  const copied = await field(page, 'REMARK').inputValue()
  await tap(page, '复制记录')
  await says(page, '复制成功！')
  await back(page)

  await openRecord(page, 2, '监督记录')
  const lift = await field(page, 'SBDM').inputValue()
  await tap(page, '粘贴记录')
  await says(page, '获取复制记录成功！')
  expect(await field(page, 'REMARK').inputValue()).toBe(copied)
  await submitRecord(page)

  await approve(app, lift, { region: '51', inspection: '监检' })
  const [record, report] = (await calls(app, addPaper)).slice(-2)
  expect(record!.fields).toMatchObject({ REMARK: copied, SBDM: lift, JYRY: '5100001', selfType: '2' })
  expect(report!.fields).toMatchObject({ LIFTID: record!.fields.LIFTID, MODEURL: expect.stringMatching(/510000\/YYWJF\/liftReportJJWu\.html$/) })
})

test('a result tapped at the wrong line is taken back, and the lift does not pass without that line', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await openTask(page, '008')
  await openRecord(page, 2, '监督记录')
  const line = field(page, 'P1_1_4_1_3')
  // The number of pressed marks on the line, and the result of its section. One mark and a passed
  // section read `[1, '1']`, a line taken back `[0, '']`.
  const results = async () => [await line.locator('[aria-pressed=true]').count(), await field(page, 'P1_1').inputValue()]
  const clear = line.getByRole('button', { name: '清除' })
  // On the smallest phones an instrument's marks begin at the edge of the screen.
  await turn(page, 320, 568)
  // The second tap on the same mark brings up 清除, which has to be within reach on the narrow
  // screen too.
  for (const _ of [1, 2]) await judge(page, 'YQSB1_1', 3)
  await field(page, 'YQSB1_1').getByRole('button', { name: '清除' }).click()
  expect(await field(page, 'YQSB1_1').locator('[aria-pressed=true]').count()).toBe(0)
  await judge(page, 'YQSB1_1', 1)
  await turn(page, 390, 844)

  // A tap too many takes nothing back, and what it offers ends with the next tap.
  for (const _ of [1, 2, 3]) await judge(page, 'P1_1_4_1_3', 1)
  await clear.waitFor()
  await judge(page, 'P1_1_4_1_4', 1)
  await clear.waitFor({ state: 'detached' })
  expect(await results()).toEqual([1, '1'])

  // The mark is already chosen from before, so a single tap offers 清除 again. Clearing the line
  // also empties the result of the section, though its other line keeps its mark.
  await judge(page, 'P1_1_4_1_3', 1)
  await clear.click()
  expect(await results()).toEqual([0, ''])
  await chooseNextDate(page)
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '请将检验项选择完整!')
  // The refusal leads to the gap: the section names one line not filled in, and that line is
  // scrolled into view.
  await front(page).getByRole('button', { name: '1 技术资料 未填 1' }).waitFor()
  await expect.poll(() => isUncovered(line)).toBe(true)

  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
  await back(page)
  await openRecord(page, 2, '监督记录')
  await answer(page, '获取')
  await says(page, '报告获取成功')
  expect(await results()).toEqual([0, ''])
  // Uploading accepts the gap that submitting refused. The cleared line and its section are sent
  // as empty strings, not left out, while the neighbouring line keeps its 1.
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
  expect((await calls(app, addPaper)).at(-1)!.fields).toMatchObject({ P1_1_4_1_3: '', P1_1_4_1_4: '1', P1_1: '' })
})
