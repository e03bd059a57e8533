/*
 * Drives the record form through lost connections, refusals, a full storage, a crash and a slow
 * database, and takes one record through verification and audit to an approved report. The tests
 * share one app, whose server gives a single wrong answer after `practice` and then works again.
 * Entries stay on the device in two ways: as a draft saved by a button, offered with 获取, and as
 * what the form keeps by itself, offered with 继续填写. What reached the server is read from the
 * newest logged call.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { calls, emptyStorage, fillStorage, openPhone, phones, practice, screenshot, startApp } from './app'
import { addPaper, answer, as, back, chooseNextDate, choosePerson, field, front, goOffline, hasCard, isUncovered, judge, lifts, openQueued, openRecord, openTask, says, tap, turn, typeCell } from './road'

const update = '/hqlx/vrmo/VqTestReportTemplate/updateVqTestReportTemplate'
const step = '/hqlx/vrmo/vqMtaskInfo/checkReport'
const staff = '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission'

const app = await startApp()
afterAll(app.close)

const isSelfChecked = async (page: Page) => (await front(page).getByText('检验结果取自自检报告，请逐项核实').count()) > 0
/**
 * Reading the text waits for a pressed button, so this suits only a form that has a conclusion.
 * Where there may be none, the buttons have to be counted instead.
 */
const conclusion = (page: Page) => field(page, 'JYJL').locator('[aria-pressed=true]').innerText()

test('a record follows each tap, stays on the device without a network, and is uploaded later', async () => {
  // A browser profile of its own lets the second phone below start with what the first one left on
  // the device. It is removed when the test ends, whether it passed or not.
  const dir = mkdtempSync(join(tmpdir(), 'phone-'))
  onTestFinished(() => rmSync(dir, { recursive: true, force: true }))
  let page = await as(app, 'jianyan', { landscape: true, dir })
  await openTask(page, '003')
  await goOffline(page)
  await openRecord(page)
  expect(await field(page, 'F3_1').inputValue()).not.toBe('/')
  expect(await isSelfChecked(page)).toBe(true)

  for (const code of ['P2_1_1', 'P2_5_1', 'P2_10_2', 'P2_11_1']) await judge(page, code, 2)
  // A failed sub-item fails its item, so P2_1 turns to 2. The four failures counted in CNUM still
  // pass; the fifth, P3_11_1 below, turns the conclusion round.
  expect([await field(page, 'P2_1').inputValue(), await field(page, 'CNUM').inputValue(), await conclusion(page)]).toEqual(['2', '4', '合格'])
  await judge(page, 'P3_11_1', 2)
  expect(await conclusion(page)).toBe('不合格')
  // A second tap on a result leaves it, and an item that was emptied stays so.
  await judge(page, 'P4_10_1', 1)
  await field(page, 'P4_10').selectOption('')
  // ⌫ takes back the 4, so the keys give 6.5. The value also sets its own result, which is 1 here.
  await typeCell(page, '6.12(C)门刀与层门地坎间隙', ['6', '.', '4', '⌫', '5'])
  expect([await field(page, 'P6_12_1_1').inputValue(), await field(page, 'P6_12_1').locator('[aria-pressed=true]').getAttribute('value')]).toEqual(['6.5', '1'])
  // The spaces around the text are gone when the draft is read again.
  await field(page, 'F4').fill('  顶层门锁已更换 ')
  await screenshot(page, 'record')
  await tap(page, '本地记录存储')
  await says(page, '报告存储成功')
  await page.context().close()

  // The next start logs in by itself.
  page = await openPhone(app, { landscape: true, dir })
  await openTask(page, '003')
  await openRecord(page)
  await answer(page, '获取')
  await says(page, '报告获取成功')
  expect([await field(page, 'F4').inputValue(), await field(page, 'CNUM').inputValue(), await conclusion(page)]).toEqual(['顶层门锁已更换', '5', '不合格'])
  // The sub-item keeps its 1 while its item stays empty: loading a draft must not work the item
  // out anew.
  expect([await field(page, 'P4_10_1').locator('[aria-pressed=true]').count(), await field(page, 'P4_10').inputValue()]).toEqual([1, ''])

  await field(page, 'XH').fill('')
  await tap(page, '上传记录')
  await says(page, '请将输出框填写完整!')
  // Two conditions in one: the form has scrolled so that the empty field lies below the top edge
  // of the window, and the field is marked.
  await expect.poll(() => field(page, 'XH').evaluate((input) => input.getBoundingClientRect().top > 0 && input.matches('.missing'))).toBe(true)
  await field(page, 'XH').fill('YY-300')
  for (const code of ['P3_7_1_1', 'P6_9_1_1', 'P6_9_2_1']) await field(page, code).fill(code === 'P3_7_1_1' ? '0.1' : '8')
  await chooseNextDate(page)

  // Neither a broken connection nor a refusal loses what was typed.
  await practice(app, { path: addPaper, how: 'fail' })
  await tap(page, '上传记录')
  await says(page, '网络连接异常!')
  // Each practised fault is used up by one upload, so the third attempt gets through, with the
  // text that was changed in between.
  await practice(app, { path: addPaper, how: 'refuse', message: '系统维护中' })
  await tap(page, '上传记录')
  await says(page, '系统维护中')
  expect(await field(page, 'F4').inputValue()).toBe('顶层门锁已更换')
  await field(page, 'F4').fill('顶层门锁已更换，试验合格')
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
  await lifts(page).first().waitFor()
  const sent = (await calls(app, addPaper)).at(-1)!.fields
  // The items are sorted by number and not as text: 2.10（2） comes after 2.5（1）. JHRY is empty
  // because this button uploads without a verifier.
  expect(sent).toMatchObject({ JHRY: '', JYRY: '1400001', UNQUALIFIED: '2.1（1）:C、2.5（1）:C、2.10（2）:C、2.11（1）:C、3.11（1）:C' })

  // The draft has gone with the upload, and a register that knows a lift concludes nothing.
  await openRecord(page)
  await tap(page, '获取本地记录')
  await says(page, '本地尚无报告')
  await back(page)
  await lifts(page).nth(5).getByRole('button', { name: '原始记录' }).click()
  await page.getByRole('dialog').getByRole('button').last().click()
  await expect.poll(() => field(page, 'SBDM').inputValue()).not.toBe('')
  // No result is pressed and the note about the firm's report is missing, so neither may be left
  // over from another lift.
  expect([await field(page, 'JYJL').locator('[aria-pressed=true]').count(), await isSelfChecked(page)]).toEqual([0, false])
  await page.context().close()
})

test('a chapter counts what failed in it and leads there, by whatever it was judged', async () => {
  const page = await as(app, 'jianyan', { landscape: false })
  await openTask(page, '002')
  await openRecord(page)
  await judge(page, 'P2_8_4', 2)
  // Failed as a whole, next to a failed sub-item above and a failed distance below. All three have
  // to count and have to be reachable.
  await field(page, 'P2_5').selectOption('2')
  // It has no result to tap: its distance judges it.
  await field(page, 'P3_7_1_1').fill('0.3')

  // A chapter's button ends in the number of its failures, so the pattern checks the count before
  // the tap is made.
  const leadsTo = async (chapter: RegExp, code: string) => {
    await front(page).getByRole('button', { name: chapter }).click()
    await expect.poll(() => isUncovered(field(page, code))).toBe(true)
  }
  // Three taps on the same button walk through the failures in order, past the chapter's own two
  // and on to P3_7.
  for (const code of ['P2_5', 'P2_8_4', 'P3_7']) await leadsTo(/^2 机房.*× 2$/, code)
  // P3_7 is the last failure, so the next tap starts over at P2_5, although the button belongs to
  // chapter 3.
  await leadsTo(/^3 井道.*× 1$/, 'P2_5')
  await front(page).locator('.form-title').scrollIntoViewIfNeeded()
  await leadsTo(/^查看$/, 'P2_5')

  // Who turns the phone goes on where he was.
  await field(page, 'P8_5_1').evaluate((marks) => marks.scrollIntoView({ block: 'center' }))
  // Upright, on its side and upright again, so the place has to survive a turn in both directions.
  for (const [width, height] of [[390, 844], [844, 390], [390, 844]] as const) {
    await turn(page, width, height)
    await expect.poll(() => isUncovered(field(page, 'P8_5_1'))).toBe(true)
  }
})

test('a computer fills a record by its keys alone', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '002')
  // A leap day: there is no 29 February a year ahead, so the picker has to open on 2029-02-28.
  await page.clock.setFixedTime('2028-02-29T12:00:00+08:00')
  await openRecord(page)
  const { keyboard } = page
  // The keys go one after the other, since each acts on whatever has the focus after the one
  // before.
  const keys = async (...pressed: string[]) => {
    for (const key of pressed) await keyboard.press(key)
  }
  // Focus on an element inside counts as well, so a dialog passes when one of its controls has it.
  const hasFocus = (locator: Locator) => expect.poll(() => locator.evaluate((element) => element.contains(document.activeElement))).toBe(true)

  // Without a date the picker opens a year ahead, and then on the field's own.
  const due = field(page, 'XCJYRQ')
  const picker = page.getByRole('dialog', { name: '请选择日期' })
  // The first Enter opens the picker and the last one confirms. ArrowDown moves it on by a year,
  // from the field's own 2029-02-28 to 2030-02-28.
  for (const [turns, date] of [[[], '2029-02-28'], [['ArrowDown'], '2030-02-28']] as const) {
    await due.focus()
    await keys('Enter')
    await hasFocus(picker)
    await keys(...turns, 'Enter')
    await expect.poll(() => due.inputValue()).toBe(date)
    await picker.waitFor({ state: 'detached' })
    await hasFocus(due)
  }

  const cell = (row: number, column: number) => front(page).locator('.landings tr').nth(row).locator('td').nth(column)
  await cell(0, 0).focus()
  // No key has to confirm a cell: the arrows move on from the 1 to the cell on its right and from
  // the 2 to the one below, where x becomes ×.
  await keys('1', 'ArrowRight', '2', 'ArrowDown', 'x')
  expect([await cell(0, 0).innerText(), await cell(0, 1).innerText(), await cell(1, 1).innerText()]).toEqual(['1', '2', '×'])

  const choice = front(page).getByRole('button', { name: '选择校核人' })
  await choice.focus()
  await keys('Enter')
  await hasFocus(page.getByRole('dialog', { name: '选择校核人' }))
  await keys('Escape')
  await hasFocus(choice)

  const draft = front(page).getByRole('button', { name: '获取本地报告' })
  const letGo = await holdDatabase(page)
  await draft.focus()
  await keys('Enter')
  // While the database is held, the button has lost the focus and nothing else has taken it. Once
  // the job is done the focus has to return, or the next key would lead nowhere.
  await expect.poll(() => page.locator(':focus').count()).toBe(0)
  await letGo()
  await hasFocus(draft)

  await front(page).getByRole('group', { name: '2.8(4)' }).getByRole('button', { name: '不符合', exact: true }).focus()
  await keys('Enter')
  expect(await field(page, 'P2_8').inputValue()).toBe('2')
})

test('a forgotten draft is offered, and outlives what the firm says of the lift', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '002')
  await openRecord(page)
  await judge(page, 'P2_8_4', 2)
  await tap(page, '本地报告存储')
  await says(page, '报告存储成功')
  await back(page)

  // A locator looks its button up anew on each use, so the same constant reads the mark before and
  // after the upload.
  const record = lifts(page).first().getByRole('button', { name: '原始记录' })
  await expect.poll(() => record.innerText()).toContain('未上传')
  await openRecord(page)
  await screenshot(page, 'draft-offered')
  await answer(page, '暂不获取')
  expect(await field(page, 'P2_8').inputValue()).not.toBe('2')
  await chooseNextDate(page)
  // Storing or uploading now would replace a draft that was declined but not dropped. Both buttons
  // ask first, and 取消 leaves it there to be loaded below.
  for (const button of ['本地报告存储', '上传记录']) {
    await tap(page, button)
    await answer(page, '取消')
  }
  await tap(page, '获取本地报告')
  await answer(page, '获取')
  await says(page, '报告获取成功')
  await chooseNextDate(page)
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
  // The 2 in P2_8_4 was marked before the form was left, so it can only have come back with the
  // draft.
  expect((await calls(app, addPaper)).at(-1)!.fields).toMatchObject({ selfType: '2', P2_8: '2', P2_8_4: '2' })
  // The mark changes from 未上传 to 未提交: the record has been uploaded but has not gone to a verifier.
  await expect.poll(() => record.innerText()).toContain('未提交')
})

test('entries outlive an app that the phone ends in the background', async () => {
  let page = await as(app, 'jianyan')
  await openTask(page, '004')
  await openRecord(page)
  await judge(page, 'P2_8_4', 2)
  await field(page, 'F4').fill('制动器有异响')
  // The browser of the tests never hides a page itself.
  const hide = () => page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  // A storage that was full for a while has lost nothing once there is room.
  await fillStorage(page)
  // The event makes the form store its entries at once, and with no room left it has to say so.
  await hide()
  await page.getByRole('dialog').getByText('无法暂存本页填写的内容').waitFor()
  await screenshot(page, 'unsaved-without-room')
  await answer(page, '确定')
  // The failed attempt to store must end in the dialog alone and leave no error on the page.
  expect(phones.get(page)!.errors).toEqual([])
  await emptyStorage(page)
  await hide()
  // The page has told the browser, which ends with it no more.
  const beside = await page.context().newPage()
  // Pages of one origin share their localStorage, so this plain file can read it without starting
  // the app a second time.
  await beside.goto(`${app.url}/config.json`)
  await expect.poll(() => beside.evaluate(() => JSON.stringify(localStorage))).toContain('制动器有异响')
  // A crashed page may never reply, so the call is not awaited and its rejection is swallowed. The
  // event in the next line tells when the page has gone.
  void (await page.context().newCDPSession(page)).send('Page.crash').catch(() => undefined)
  await page.waitForEvent('crash')

  page = beside
  // The second tab now plays the restarted app. It belongs to the same context, so it finds the
  // login and the entries that the first page left behind.
  await page.goto(app.url)
  await openTask(page, '004')
  await lifts(page).first().getByText('未上传').waitFor()
  await openRecord(page)
  await screenshot(page, 'unsaved-offered')
  await answer(page, '继续填写')
  await chooseNextDate(page)
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
  expect((await calls(app, addPaper)).at(-1)!.fields).toMatchObject({ P2_8_4: '2', F4: '制动器有异响', UNQUALIFIED: '2.8（4）:B' })
  await openRecord(page)
  await judge(page, 'P2_8_4', 1)
})

test('a record that can not be loaded is not saved over', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '004')
  await practice(app, { path: '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap', how: 'fail' })
  const lift = lifts(page).nth(1)
  // The 20 digits on the card identify the lift, and the form has to show the same ones in SBDM
  // once it has loaded.
  const code = /\d{20}/.exec(await lift.innerText())![0]
  await lift.getByRole('button', { name: '原始记录' }).click()
  await front(page).getByText('记录没有加载成功').waitFor()
  await tap(page, '修改记录')
  await says(page, '记录尚未加载成功，不能保存')
  // No update was sent, so it is the form that refuses, before the record on the server can be
  // replaced with empty fields.
  expect(await calls(app, update)).toEqual([])
  await tap(page, '重新加载')
  await expect.poll(() => field(page, 'SBDM').inputValue()).toBe(code)
  await tap(page, '修改记录')
  await says(page, '报告修改成功!')
})

test('a full phone says once of each draft or upload that what is entered after it has no room there', async () => {
  const page = await as(app, 'jianyan', {})
  await openTask(page, '004')
  await openRecord(page, 2)
  await fillStorage(page)
  // The third round has no outcome to wait for: leaving brings up a question, which is answered
  // after the loop.
  for (const [button, outcome] of [['本地记录存储', '报告存储成功'], ['修改记录', '报告修改成功!'], ['返回']] as const) {
    // The storage stays full throughout, so each round begins with an entry that can not be kept.
    // The dialog appears for the first entry of a round and must stay away for the second.
    await field(page, 'F4').fill(`${button}之前填写`)
    await page.getByRole('dialog').getByText('无法暂存本页填写的内容').waitFor()
    await screenshot(page, `no-room-before-${outcome ? button : 'leaving'}`)
    await answer(page, '确定')
    // Whoever goes on is left in peace: nothing covers the buttons.
    await field(page, 'F4').fill(`${button}之前又填写`)
    await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
    await tap(page, button)
    if (outcome) await says(page, outcome)
  }
  await answer(page, '返回')
})

test('four people take a record to an approved report', async () => {
  const inspector = await as(app, 'jianyan')
  await openTask(inspector, '001')
  // The choice of people that did not come with the form comes when it is wanted.
  await practice(app, { path: staff, how: 'fail' })
  // The list of people fails to load with the form, yet choosing a verifier works below, because
  // the list is asked for again there.
  await openRecord(inspector)
  const lift = await field(inspector, 'SBDM').inputValue()
  await tap(inspector, '提交校核')
  await says(inspector, '请选择校核人!')
  await choosePerson(inspector, '选择校核人')
  await chooseNextDate(inspector)
  await tap(inspector, '提交校核')
  await says(inspector, '原始记录新增成功!')

  // Each role has a page of its own, so all four stay logged in while the record passes between
  // them.
  const [verifier, auditor, approver] = await Promise.all([as(app, 'jiaohe'), as(app, 'shenhe'), as(app, 'pizhun')])

  // The verifier returns it once, without losing the words when the server refuses.
  await openQueued(verifier, '校核记录', lift)
  await tap(verifier, '记录退回')
  await verifier.locator('[name=staskDeal]').fill('请补充井道照明情况')
  await practice(app, { path: step, how: 'refuse', message: '系统维护中' })
  await verifier.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(verifier, '系统维护中')
  expect(await verifier.locator('[name=staskDeal]').inputValue()).toBe('请补充井道照明情况')
  await verifier.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(verifier, '记录退回成功!')
  // A returned record leaves the verifier's queue at once, without the list being opened anew.
  expect(await hasCard(verifier, lift)).toBe(false)
  await back(verifier)

  await back(inspector)
  await back(inspector)
  await openTask(inspector, '001')
  await openRecord(inspector)
  await choosePerson(inspector, '选择校核人')
  await tap(inspector, '提交校核')
  await says(inspector, '提交校核成功!')
  expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ JHRY: '1400002', JHRQ: '' })

  await openQueued(verifier, '校核记录', lift)
  await expect.poll(() => field(verifier, 'SBDM').inputValue()).toBe(lift)
  await tap(verifier, '提交审核')
  await says(verifier, '请选择审核人!')
  // What was chosen for a submission that stopped stays out of a plain save.
  await choosePerson(verifier, '选择审核人')
  // Submitting takes both an update of the record and an added report. This fault hits the update
  // and the next one the report, and after neither attempt may the lift appear in the auditor's
  // queue.
  await practice(app, { path: update, how: 'fail' })
  await tap(verifier, '提交审核')
  await says(verifier, '网络连接异常!')
  await practice(app, { path: addPaper, how: 'refuse', message: '报告编号已用完' })
  await tap(verifier, '提交审核')
  await says(verifier, '报告编号已用完')
  await tap(verifier, '修改记录')
  await says(verifier, '报告修改成功!')
  // The auditor chosen for the stopped submission is still in the form, but a plain save sends
  // CHECKER empty. The verifier in JHRY stays.
  expect((await calls(app, update)).at(-1)!.fields).toMatchObject({ CHECKER: '', JHRY: '1400002' })
  await tap(auditor, '审核报告')
  expect(await hasCard(auditor, lift)).toBe(false)
  await back(auditor)
  // No auditor is chosen again: the form still holds the choice made before the two faults, and
  // the plain save has not cleared it.
  await tap(verifier, '提交审核')
  await says(verifier, '提交审核成功!')
  const report = (await calls(app, addPaper)).at(-1)!.fields
  expect(report).toMatchObject({ REPORTTYPE: '2', JYRY: '1400001', JHRY: '1400002', CHECKER: '1400003' })

  // The auditor returns the report with a reason; the record is the verifier's again.
  await openQueued(auditor, '审核报告', lift)
  await auditor.locator('[data-field=P1_4_1]', { hasText: '符合' }).waitFor()
  await screenshot(auditor, 'report')
  await tap(auditor, '退回')
  // The first attempt has no reason filled in and is turned down. The sheet stays open, so the
  // text can be added and the return repeated.
  await auditor.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(auditor, '请填写撤回意见!')
  await auditor.locator('[name=staskDeal]').fill('设备代码有误')
  await auditor.locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(auditor, '报告退回成功!')
  expect(await hasCard(auditor, lift)).toBe(false)

  await back(verifier)
  await openQueued(verifier, '校核记录', lift)
  // Waits until the form holds this lift, so that the choice and the submission below apply to a
  // loaded record.
  await expect.poll(() => field(verifier, 'SBDM').inputValue()).toBe(lift)
  await choosePerson(verifier, '选择审核人')
  await tap(verifier, '提交审核')
  await says(verifier, '提交审核成功!')

  await back(auditor)
  await openQueued(auditor, '审核报告', lift)
  await tap(auditor, '提交批准')
  await says(auditor, '请选择批准人!')
  await choosePerson(auditor, '选择批准人')
  await tap(auditor, '提交批准')
  await says(auditor, '提交批准成功!')
  expect(await hasCard(auditor, lift)).toBe(false)

  await openQueued(approver, '批准报告', lift)
  await tap(approver, '批准')
  await says(approver, '报告批准成功!')
  expect(await hasCard(approver, lift)).toBe(false)

  await back(approver)
  // After approval the lift has left the queue and has to be found among the reports, behind
  // another button.
  await tap(approver, '检验报告')
  await front(approver).getByText(lift).first().waitFor()
})

/** Lets the device's database wait, as behind a long write, until it is let go. */
async function holdDatabase(page: Page) {
  // Replaces postMessage for the workers of this page with a version that only queues. Whatever
  // waits for a worker's answer then keeps waiting until letGo puts the method back and posts the
  // jobs in the order they came.
  await page.evaluate(() => {
    const { postMessage } = Worker.prototype
    const held: (() => void)[] = []
    // Has to be a plain function: `this` is the worker that the job was meant for, and an arrow
    // function would not receive it.
    Worker.prototype.postMessage = function (job: unknown) {
      held.push(() => postMessage.call(this, job))
    }
    Object.assign(globalThis, {
      letGo() {
        Worker.prototype.postMessage = postMessage
        for (const post of held) post()
      },
    })
  })
  // letGo exists on the page's global object and not in the test's own process, so the call is
  // handed over as a string.
  return () => page.evaluate('letGo()')
}

test('nobody changes or leaves a record that waits for the device', async () => {
  const page = await as(app, 'jianyan')
  await openTask(page, '004')
  await openRecord(page, 2)
  await choosePerson(page, '选择校核人')
  const marks = field(page, 'P2_8_4')
  await marks.scrollIntoViewIfNeeded()
  // Measured once, before any job is held. A click by coordinates does not wait for the button to
  // become ready, as a locator's click would, so it lands while the form is still busy.
  const { x, y, width, height } = (await marks.locator('button[value="2"]').boundingBox())!
  const waits = [['获取本地记录', '本地尚无报告'], ['本地记录存储', '报告存储成功'], ['修改记录', '报告修改成功!'], ['提交校核', '提交校核成功!']] as const
  // Each round holds a job, tries a tap on the 2 and a step back, and lets the job go. Its message
  // then shows that the attempt to leave did not cut it off. 提交校核 comes last, since it hands the
  // record on.
  for (const [button, message] of waits) {
    const letGo = await holdDatabase(page)
    await tap(page, button)
    await page.mouse.click(x + width / 2, y + height / 2)
    await page.goBack()
    await letGo()
    await says(page, message)
  }
  // Four taps were aimed at the 2, and the last update still sends 1, so none of them changed the
  // record.
  expect((await calls(app, update)).at(-1)!.fields.P2_8_4).toBe('1')
})
