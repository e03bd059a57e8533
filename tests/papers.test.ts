/*
 * Follows records and reports through lists, tasks and queues as the various roles see them:
 * inspecting, checking, auditing and approving. Tests arm `practice` or `tellOtherwise` just
 * before the step that sends the request concerned, then look at the message, at what stayed on
 * the screen and at the recorded calls. They share one app, and what one step changes on the
 * server is what the next person finds. Codes are read from the screen and used to find the same
 * paper again elsewhere.
 */
import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp, tellOtherwise } from './app'
import { as, back, cards, choosePerson, front, hasCard, lifts, listed, openTask, says, tap, turn } from './road'

const load = '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'
const step = '/hqlx/vrmo/vqMtaskInfo/checkReport'
const staff = '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission'
const reportList = '/hqlx/vrmo/VqTestReportTemplate/queryReportList'
const giveBack = '/hqlx/vrmo/VqTestReportTemplate/selfCheckReport'
const queue = '/hqlx/vrmo/vqMtaskInfo/queryReportCodeIsCheck'

const app = await startApp()
afterAll(app.close)

test('an auditor loses nothing on the way to a passed report', async () => {
  const page = await as(app, 'shenhe')
  await tap(page, '审核报告')
  const card = cards(page, 'BG').first()
  const code = /\d{4}BG\d+/.exec((await card.textContent())!)![0]
  // The report has to show although this request fails. The approver is chosen further down, so
  // the failure must not stick.
  await practice(app, { path: staff, how: 'fail' })
  await card.click()
  await front(page).getByText('合格', { exact: true }).first().waitFor()
  await front(page).getByRole('img', { name: '签名' }).first().waitFor()
  await screenshot(page, 'report-audit')

  await tap(page, '提交批准')
  await says(page, '请选择批准人!')
  await tap(page, '退回')
  const sheet = page.locator('.sheet').filter({ hasText: '退回意见' })
  // Blanks alone count as no opinion.
  await sheet.getByRole('textbox').fill('  ')
  await sheet.getByRole('button', { name: '退回' }).click()
  await says(page, '请填写撤回意见!')
  // Neither the missing approver nor the blank opinion may get as far as the server.
  expect(await calls(app, step)).toEqual([])

  await sheet.getByRole('textbox').fill('检验日期有误')
  // A refusal shows the server's own words, a failure the general network message. After both, the
  // sheet is still open with the opinion in it, so nothing has to be typed again.
  await practice(app, { path: step, how: 'refuse', message: '该任务已锁定' })
  await sheet.getByRole('button', { name: '退回' }).click()
  await says(page, '该任务已锁定')
  await practice(app, { path: step, how: 'fail' })
  await sheet.getByRole('button', { name: '退回' }).click()
  await says(page, '网络连接异常!')
  expect(await sheet.getByRole('textbox').inputValue()).toBe('检验日期有误')
  await sheet.locator('.van-popup__close-icon').click()

  await choosePerson(page, '选择批准人')
  await tap(page, '提交批准')
  await says(page, '提交批准成功!')
  expect(await hasCard(page, code)).toBe(false)

  // Finding the same code in another person's queue proves that the submission arrived, beyond the
  // message the auditor saw.
  const approver = await as(app, 'pizhun', { landscape: false })
  await tap(approver, '批准报告')
  // The report fails to load, but the button for approval is there. Pressing it must not approve a
  // paper that nobody has seen.
  await practice(app, { path: load, how: 'fail' })
  await cards(approver, code).click()
  await front(approver).getByRole('alert').waitFor()
  await tap(approver, '批准')
  await says(approver, '报告尚未加载成功，不能提交')
  await tap(approver, '重新加载')
  // Counting does not wait by itself, hence the poll until exactly four signatures are there.
  await expect.poll(() => front(approver).getByRole('img', { name: '签名' }).count()).toBe(4)
  await front(approver).getByText('检验专用章', { exact: true }).scrollIntoViewIfNeeded()
  await screenshot(approver, 'report-approval')
  await tap(approver, '批准')
  await says(approver, '报告批准成功!')
})

test('a paper that did not load says so and loads again', async () => {
  const page = await as(app, 'jianyan')
  await tap(page, '检验报告')
  await practice(app, { path: load, how: 'fail' })
  await cards(page).first().click()
  await front(page).getByRole('alert').waitFor()
  await tap(page, '重新加载')
  await front(page).getByText('合格', { exact: true }).first().waitFor()
  // The alert must make way for the paper, not stay above it.
  expect(await front(page).getByRole('alert').count()).toBe(0)
})

test('papers stay readable on a small phone where letters are twice as large', async () => {
  const page = await as(app, 'jianyan36', { landscape: false })
  for (const paper of ['原始记录', '检验报告', '自检报告']) {
    await tap(page, paper)
    await cards(page).first().click()
    // A cell with at least one character shows that the data are in, not just the empty form.
    await front(page).locator('.items .own', { hasText: /./ }).first().waitFor()
    // A phone 360 wide that doubles its letters has 360 / 2 = 180 CSS pixels left. The size
    // changes with the paper already open, so the layout has to follow.
    await turn(page, 180, 320)
    // The narrowest cell, measured in its own font size: 84 pixels at a font size of 12 make 7 and
    // pass, 60 make 5 and fail. It runs in the browser and so may use nothing from outside itself.
    const roomForLetters = (cells: Element[]) => Math.min(...cells.map((cell) => cell.clientWidth / parseFloat(getComputedStyle(cell).fontSize)))
    expect(await front(page).locator('.items .sub, .facts dd').evaluateAll(roomForLetters)).toBeGreaterThan(6)
    // The paper is no wider than its desk, so nobody has to scroll sideways to read a line.
    expect(await front(page).locator('.desk').evaluate((desk) => desk.scrollWidth - desk.clientWidth)).toBe(0)
    // Back to the usual size before the two steps to the menu, where the next paper is opened.
    await turn(page, 390, 844)
    await back(page)
    await back(page)
  }
})

// With the agency's telephone number emptied, a 33 lift's report drops the label altogether, while
// that of a 31 lift still prints it once.
test.each([['33', 0], ['31', 1]])('the supervision report of a lift %s… has %i labels without what its agency does not tell', async (device, labels) => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tellOtherwise(page, load, { JYJGLXDH: '' })
  await tap(page, '检验报告')
  await front(page).getByText('监检报告', { exact: true }).click()
  // The full-width colon ties the digits to the start of a value. Without it, a 33 in the middle
  // of some number would match too.
  await cards(page, `：${device}`).first().click()
  // The count below does not wait, and a paper not yet loaded has 0 labels, which would pass for
  // the 33 lift without proof.
  await front(page).getByText('邮政编码：030001').waitFor()
  expect(await front(page).getByText('联系电话：').count()).toBe(labels)
})

test('an inspector compares a self-check report, and returns it only from its task', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '001')
  await lifts(page).first().getByRole('button', { name: '自检报告' }).click()

  const code = /\d+ZJ\d+/.exec(await front(page).getByText('报告编号').innerText())![0]
  await tap(page, '获取对比数据')
  await says(page, '获取对比数据成功')
  const differing = front(page).locator('[data-other]')
  // At least one differing cell is needed, as the code below takes the last of them.
  expect(await differing.count()).toBeGreaterThan(0)
  // Cell by cell, faster than messages follow each other by themselves.
  const { other, message, covers } = await differing.evaluateAll(async (cells) => {
    // The clicks run without a pause in one go, then one frame is awaited for drawing. The message
    // must belong to the last cell tapped, not to an earlier one still on show.
    for (const cell of cells as HTMLElement[]) cell.click()
    await new Promise(requestAnimationFrame)
    const box = [...document.querySelectorAll('.van-toast')].at(-1)!
    const { x, y, width, height } = box.getBoundingClientRect()
    // Asks what a tap on the middle of the message would hit. If that lies inside the message, it
    // would swallow taps meant for the cells.
    const under = document.elementFromPoint(x + width / 2, y + height / 2)
    return { other: (cells.at(-1) as HTMLElement).dataset.other, message: box.textContent, covers: box.contains(under) }
  })
  // The message leaves the taps to what lies under it.
  expect([message, covers]).toEqual([`该项对比数据为 ${other}`, false])
  await screenshot(page, 'self-check-compared')

  await tap(page, '报告退回')
  await page.getByRole('button', { name: '取消' }).click()
  await tap(page, '报告退回')
  await page.getByRole('button', { name: '确定' }).click()
  await says(page, '自检报告退回成功!')
  // One call after two attempts: the cancelled one sent nothing.
  expect(await calls(app, giveBack)).toHaveLength(1)

  const reader = await as(app, 'jianyan')
  await tap(reader, '自检报告')
  await front(reader).getByRole('searchbox').fill(code)
  await cards(reader, code).click()
  // Once this button is there the row of buttons has been drawn, so a count of 0 for the other
  // means that it is withheld here.
  await front(reader).getByRole('button', { name: '获取对比数据' }).waitFor()
  expect(await front(reader).getByRole('button', { name: '报告退回' }).count()).toBe(0)
})

test('a search by dates asks for nothing while they are reversed, and a refusal keeps the list', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await tap(page, '检验报告')
  await cards(page).first().waitFor()
  const asked = (await calls(app, reportList)).length
  await tap(page, '日期筛选')
  for (const name of ['bdate', 'edate']) {
    await page.locator(`[name=${name}]`).click()
    const picker = page.locator('.van-picker')
    // The start keeps the date the picker offers and the end goes back a year: in 2026 the end
    // lies in 2025, before the start.
    if (name === 'edate') await picker.getByText(`${new Date().getFullYear() - 1}年`).click()
    await picker.getByRole('button', { name: '确认' }).click()
    await expect.poll(() => page.locator(`[name=${name}]`).inputValue()).toMatch(/^\d{4}-\d\d-\d\d$/)
    // Waits until the picker has left the page, or the next round could find the closing one
    // beside its own.
    await picker.waitFor({ state: 'detached' })
  }
  await page.getByRole('button', { name: '确定' }).click()
  await says(page, '开始日期应小于结束日期!')
  expect((await calls(app, reportList)).length).toBe(asked)
  // For a list, a refusal gives the general network message, not the words sent. The cards already
  // there must stay.
  await practice(app, { path: reportList, how: 'refuse', message: '系统维护中' })
  await front(page).getByRole('searchbox').fill('BG')
  await says(page, '网络连接异常!')
  expect(await cards(page).count()).toBeGreaterThan(0)
  await tap(page, '日期筛选')
  await page.getByRole('button', { name: '重置' }).click()
  // Resetting asks again with both dates empty, but the word typed in the meantime still goes
  // along.
  await expect.poll(async () => (await calls(app, reportList)).at(-1)!.fields).toMatchObject({ search: 'BG', bdate: '', edate: '' })
})

test('a queue comes back with its search, and without the row that has moved on', async () => {
  const page = await as(app, 'jiaohe', { landscape: false })
  await tap(page, '校核记录')
  await front(page).getByRole('searchbox').fill('和平')
  // Waits until the search has been sent. Counting earlier could take in cards of the unfiltered
  // queue, and the comparison below would be off.
  await expect.poll(() => calls(app, queue).then((asked) => asked.at(-1)!.fields.userName)).toBe('和平')
  await listed(page)
  const before = await cards(page).count()
  await cards(page).first().click()
  await tap(page, '记录退回')
  await front(page).locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(page, '记录退回成功!')
  // One row fewer under the same search. An unfiltered queue coming back would give another count,
  // and the search field confirms that the word was kept.
  await expect.poll(() => cards(page).count()).toBe(before - 1)
  expect(await front(page).getByRole('searchbox').inputValue()).toBe('和平')
})
