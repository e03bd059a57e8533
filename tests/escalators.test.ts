/*
 * Takes an escalator and a moving walk from their tasks to approved reports, and checks on the way
 * how the form mends or refuses what is typed. Each refused submission has to lead to the field at
 * fault and mark it as missing. Both tests share one server and its log, which the checks of the
 * papers rely on.
 */
import { afterAll, expect, test } from 'vitest'
import { calls, screenshot, startApp } from './app'
import { addPaper, approve, as, chooseNextDate, choosePerson, field, front, judge, openRecord, openTask, passRest, says, tap } from './road'

/** What is measured under supervision. */
const measured = ['P3_4_1_1', 'P4_2_1_1', 'P4_2_2_1', 'P4_2_3_1', 'P4_6_1_1', 'P4_6_1_2', 'P4_6_1_3', 'P6_9_1_1', 'P10_3_1_1', 'P10_3_1_2', 'P10_3_2_1']

const app = await startApp()
afterAll(app.close)

test('an escalator goes from its task to an approved report, with numbers mended on the way', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '005')
  await openRecord(page)
  const lift = await field(page, 'SBDM').inputValue()
  // Typed key by key, since the field mends its value during input: 0.657m loses its third decimal
  // and the letter, which leaves 0.65.
  await field(page, 'MYSD').fill('')
  await field(page, 'MYSD').pressSequentially('0.657m')
  expect(await field(page, 'MYSD').inputValue()).toBe('0.65')

  // A measured value that was wiped stops the record, and is shown.
  await field(page, 'P10_3_1_1').fill('')
  await chooseNextDate(page)
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '请将输出框填写完整!')
  await expect.poll(() => field(page, 'P10_3_1_1').evaluate((input) => input.getBoundingClientRect().top > 0 && input.matches('.missing'))).toBe(true)
  await field(page, 'P10_3_1_1').fill('0.45')
  await judge(page, 'P4_7_1', 2)
  await screenshot(page, 'escalator')
  await tap(page, '提交校核')
  await says(page, '原始记录新增成功!')

  await approve(app, lift, {
    sees: {
      async shenhe(auditor) {
        await auditor.locator('[data-field=P10_3_1]', { hasText: '0.45 m' }).waitFor()
        expect(await auditor.locator('[data-field=P10_3_2]').count()).toBe(0)
      },
    },
  })
  // The first paper is the inspector's record and the second the verifier's report, which holds
  // only while this test runs first. The failed P4_7_1 is listed as 4.7（1）:C, yet JYJL stays 1:
  // this failure alone doesn't overturn the conclusion.
  const [, report] = await calls(app, addPaper)
  expect(report!.fields).toMatchObject({ SBPZ: '自动扶梯', MYSD: '0.65', JYJL: '1', UNQUALIFIED: '4.7（1）:C' })
})

test('a supervision in region 650000 begins with what the register knows, and takes whole numbers only', async () => {
  const page = await as(app, 'jianyan65')
  await openTask(page, '011')
  await openRecord(page, 1, '监督记录')
  const lift = await field(page, 'SBDM').inputValue()
  expect(await field(page, 'QXJD').inputValue()).toMatch(/^3[05]$/)
  await field(page, 'SGLB').getByText('重大修理').click()
  await field(page, 'P1_4').selectOption('1')
  for (const code of measured) await field(page, code).fill('1')
  await field(page, 'REMARK').fill('/')
  // The inspection items are still open as well, but the complaint about whole numbers has to come
  // first. Only when 27.3 has been replaced does the next tap report the missing items.
  await field(page, 'QXJD').fill('27.3')
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '设备技术参数请填写整数!')
  await expect.poll(() => field(page, 'QXJD').evaluate((input) => input.matches('.missing'))).toBe(true)
  // A moving walk may be level, and a Chinese keyboard types wide digits.
  await field(page, 'SBPZ').getByText('自动人行道').click()
  await field(page, 'QXJD').fill('０')
  expect(await field(page, 'QXJD').inputValue()).toBe('0')

  // Nobody has inspected it yet.
  await tap(page, '提交校核')
  await says(page, '请将检验项选择完整!')
  await expect.poll(() => field(page, 'P1_1').evaluate((result) => result.getBoundingClientRect().top > 0 && result.matches('.missing'))).toBe(true)
  await passRest(page)
  await tap(page, '提交校核')
  await says(page, '原始记录新增成功!')

  await approve(app, lift, { region: '65', inspection: '监检', sees: { shenhe: (report) => front(report).locator('[data-field=QXJD]', { hasText: /^0$/ }).waitFor() } })
  expect((await calls(app, addPaper)).at(-1)!.fields).toMatchObject({ SBPZ: '自动人行道', SGLB: '大修', QXJD: '0', P10_3_1_2: '1', JYJL: '1' })
})
