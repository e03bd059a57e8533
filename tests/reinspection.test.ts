/*
 * Starts from a lift with failed items and follows its second inspection from the form to the
 * report. The form numbers the items by their place in its list, so P1_1 belongs to the first item
 * listed and not to a chapter. The tests judge items and then read the conclusion from the pressed
 * button, without setting it themselves. The app and its log of calls are shared, so checks look
 * at the newest call or at those after a certain one.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, emptyStorage, fillStorage, practice, screenshot, startApp } from './app'
import { answer, approve, as, back, chooseNextDate, choosePerson, field, front, judge, lifts, openQueued, openRecord, openTask, says, submitRecord, tap } from './road'

const find = '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'
const signature = '/hqlx/vrmo/QlxVrmoMaintnStaff/queryFileUrlByStaffId'
const review = '/hqlx/vrmo/VqReviewReportMode/queryVqReviewReportModeById'
const add = '/hqlx/vrmo/VqReviewReportMode/addVqReviewReportMode'

const app = await startApp()
afterAll(app.close)

/**
 * Finds no element while nothing is concluded, which lets a test tell an open form from either
 * result.
 */
const conclusion = (page: Page) => field(page, 'JYJL').locator('[aria-pressed=true]')

test('a lift with six failed items gets a letter, is inspected again and passes', async () => {
  const region = '65'
  const page = await as(app, `jianyan${region}`, { landscape: false })
  await openTask(page, '001')
  await openRecord(page)
  const lift = await field(page, 'SBDM').inputValue()
  // Failed in mixed order, while the letter has to list them by number: 2.8（4） comes after 2.5（1）
  // and before 3.12（1）.
  for (const code of ['P2_8_4', 'P2_1_1', 'P2_5_1', 'P3_12_1', 'P4_1_1', 'P5_2_1']) await judge(page, code, 2)
  await chooseNextDate(page)
  await submitRecord(page)

  // Once there is a report, the user unit learns what it has to put right.
  const problems = '该报告2.1（1）、2.5（1）、2.8（4）、3.12（1）、4.1（1）、5.2（1）项存在问题'
  // Works on the inspector's `page` and not on the one that approve hands over: the letter is
  // written during the shenhe step of the approval.
  async function writeLetter() {
    await front(page).getByText('显示全部').click()
    await lifts(page).filter({ hasText: '已检' }).getByRole('button', { name: '结论反馈' }).click()
    await front(page).getByRole('button', { name: '工作联络单' }).click()
    await expect.poll(() => field(page, 'PUTPROBLEM').inputValue()).toBe(problems)
    await field(page, 'ZGRQ').click()
    await page.getByRole('button', { name: '确认' }).click()
    await screenshot(page, 'letter-problems')
    await tap(page, '保存')
    await says(page, '保存成功!')
  }
  await approve(app, lift, { region, sees: { shenhe: writeLetter } })

  await back(page)
  await back(page)
  await openTask(page, '014')
  await openRecord(page, 1, '复检记录')
  await tap(page, '上传复检记录')
  await says(page, '请选择复检结论！')
  // One place for each of the six failed items. Once the last is judged, the form reaches its
  // conclusion by itself.
  for (const item of [1, 2, 3, 4, 5, 6]) await judge(page, `P${item}_1`, 1)
  expect(await conclusion(page).innerText()).toBe('复检合格')
  await field(page, 'P1_2').fill('已加装护罩')
  await screenshot(page, 'reinspection')

  // The phone ends the app. Without its report nobody knows what had failed, nor what was found of it.
  await page.reload()
  await openTask(page, '014')
  await practice(app, { path: find, how: 'fail' })
  await lifts(page).first().getByRole('button', { name: '复检记录' }).click()
  await front(page).getByText('记录没有加载成功').waitFor()
  // Without its report the form shows no fields, so nothing can be entered that would not fit the
  // items.
  expect(await field(page, 'DWNBH').count()).toBe(0)
  await tap(page, '重新加载')
  await page.getByRole('button', { name: '继续填写' }).click()
  // No button saved anything before the reload, so both values come from what the device kept by
  // itself.
  expect([await field(page, 'P6').inputValue(), await conclusion(page).innerText()]).toEqual(['1', '复检合格'])
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '上传复检记录成功!')

  // The report names its auditor from the start, who has signed once he has passed it on.
  const signed = async (report: Page, auditor: boolean) => {
    await front(report).locator('.signed img').first().waitFor()
    const { checker } = (await calls(app, add)).at(-1)!.fields
    const made = await calls(app)
    // Cuts the log at the newest query for a review. Without the cut, a signature fetched for an
    // earlier reader would count as well.
    const since = made.slice(made.findLastIndex(({ path }) => path === review))
    expect(since.some(({ path, fields }) => path === signature && fields.staffId === checker)).toBe(auditor)
    await front(report).locator('.signed').scrollIntoViewIfNeeded()
    await screenshot(report, `reinspection-report-${auditor ? 'approval' : 'audit'}`)
  }
  await approve(app, lift, {
    region,
    inspection: '复检',
    sees: {
      shenhe: (report) => signed(report, false),
      pizhun: async (report) => {
        await signed(report, true)
        await front(report).getByText('复检合格', { exact: true }).waitFor()
      },
    },
  })
  await lifts(page).first().getByRole('button', { name: '复检记录' }).click()
  await front(page).getByText('已加装护罩').waitFor()
})

test('a lift passes only when an item that its report shows as failed, and does not list, was judged again as well', async () => {
  const page = await as(app, 'jianyan')
  // Passes the server's answer on with one change: P3_10 has failed while its sub-item P3_10_1 has
  // passed, so the failure shows in the item alone.
  await page.route(`**${find}`, async (route) => {
    const report = (await (await route.fetch()).json()) as { data: object }
    Object.assign(report.data, { P3_10: '2', P3_10_1: '1' })
    await route.fulfill({ json: report })
  })
  await openTask(page, '012')
  await openRecord(page, 1, '复检记录')
  const items = front(page).locator('.item')
  const count = await items.count()
  // The added item comes last and has no number in brackets, since it failed as a whole.
  expect(await items.last().innerText()).toMatch(/^3\.10\s/)
  // Stops one short of the last place, so one item is still open and there must be no conclusion
  // yet.
  for (let place = 1; place < count; place++) await judge(page, `P${place}_1`, 1)
  expect(await conclusion(page).count()).toBe(0)
  await items.last().scrollIntoViewIfNeeded()
  await screenshot(page, 'reinspection-whole-item')
  await judge(page, `P${count}_1`, 1)
  expect(await conclusion(page).innerText()).toBe('复检合格')
})

test.each([
  { region: '32', submit: '提交校核', asks: '请选择校核人!' },
  // Its older reports list no items but hold their results, and every save names the verifier.
  { region: '36', submit: '上传复检记录', asks: '请选择校核人！' },
])('a re-inspection in region $region judges what the report says, and ends with 复检不合格 where that fails again', async ({ region, submit, asks }) => {
  const page = await as(app, `jianyan${region}`)
  await openTask(page, '012')
  await openRecord(page, 1, '复检记录')
  const lift = await field(page, 'SBDM').inputValue()
  const item = front(page).locator('.item').first()
  // Takes the item's name, in a form such as 2.1（1）, from the start of its text. The report has to
  // show a cell of the same name later.
  const [, name = ''] = /^(\d+\.\d+（\d+）)/.exec(await item.innerText())!
  expect(name).not.toBe('')
  await screenshot(page, `reinspection-${region}`)
  // Counts down from the last place and ends at 0, so the first item is judged last.
  for (let place = await front(page).locator('.item').count(); place; place--) await judge(page, `P${place}_1`, 2)
  expect(await conclusion(page).innerText()).toBe('复检不合格')
  await tap(page, submit)
  await says(page, asks)
  await choosePerson(page, '选择校核人')
  await tap(page, submit)
  await says(page, '上传复检记录成功!')

  // Used for the verifier's step, where the form must not offer to change the record.
  const passesOnly = async (form: Page) => expect(await front(form).getByRole('button', { name: '修改复检记录' }).count()).toBe(0)
  const names = async (report: Page) => {
    await front(report).getByRole('cell', { name }).waitFor()
    await screenshot(report, `reinspection-report-${region}`)
  }
  await approve(app, lift, { region, inspection: '复检', sees: { jiaohe: passesOnly, pizhun: names } })
  expect((await calls(app, add)).at(-1)!.fields).toMatchObject({ jyjl: '复检不合格' })
})

test('a × found at a re-inspection that a colleague has submitted meanwhile waits on the phone until the record has come back', async () => {
  // Two phones of the same account open the same record, so both hold it as not yet submitted.
  const [page, colleague] = await Promise.all([as(app, 'jianyan'), as(app, 'jianyan')])
  for (const phone of [page, colleague]) {
    await openTask(phone, '012')
    await openRecord(phone, 1, '复检记录')
  }
  const lift = await field(page, 'SBDM').inputValue()
  // From here on the device can not keep entries, which is why the mark below brings up the
  // dialog.
  await fillStorage(page)
  await judge(page, 'P1_1', 2)
  await page.getByRole('dialog').getByText('无法暂存本页填写的内容').waitFor()
  await answer(page, '确定')
  await field(page, 'P1_2').fill('护罩仍然松动')
  for (let place = await front(colleague).locator('.item').count(); place; place--) await judge(colleague, `P${place}_1`, 1)
  await choosePerson(colleague, '选择校核人')
  await tap(colleague, '提交校核')
  await says(colleague, '上传复检记录成功!')

  // The colleague's version is already submitted, so this upload is turned down and the × stays on
  // this phone.
  await tap(page, '上传复检记录')
  await page.getByRole('dialog').getByText('您填写的内容留在本机，退回后可以继续。').waitFor()
  await screenshot(page, 'reinspection-submitted')
  await answer(page, '确定')
  // What the device has no room for would be lost.
  await back(page)
  await answer(page, '继续填写')
  await emptyStorage(page)
  // There is room again, and the event makes the form store what it could not store before.
  // Leaving then has nothing left to ask about.
  await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  // Nothing is lost, so nothing is asked; nor can anything be uploaded now.
  await back(page)
  const repeated = lifts(page).first().getByRole('button', { name: '复检记录' })
  // Compares the whole text, so an added mark such as 未上传 would fail here.
  await expect.poll(() => repeated.innerText()).toBe('复检记录')

  const verifier = await as(app, 'jiaohe')
  // Only a return by the verifier lets the inspector go on with the record, and with it the
  // entries kept on the phone.
  await openQueued(verifier, '校核记录', lift, '复检')
  await tap(verifier, '记录退回')
  await verifier.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(verifier, '记录退回成功!')

  // The open sheet has not heard of that.
  await repeated.click()
  await answer(page, '继续填写')
  expect(await field(page, 'P1_2').inputValue()).toBe('护罩仍然松动')
  await front(page).locator('.own-entry').first().waitFor()
  await screenshot(page, 'reinspection-kept')
})
