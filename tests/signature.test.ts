/*
 * Drives the signing of records in a real browser against the app from `startApp`, which both
 * tests share. The first test draws with raw touch events and follows the drawing from the pad
 * through a refused and a repeated upload to the image in the record. The second hands one record
 * from an inspector to two verifiers in turn, each on a page of his own, and checks whose
 * signature it bears at each step. What the server was sent is read back through `calls`, so each
 * check of the last call must follow the message that confirms the save.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp } from './app'
import { as, back, cards, choosePerson, field, front, lifts, listed, openQueued, openRecord, openTask, says, sign, tap } from './road'

const upload = '/hqlx/file/uploadBusiFile'

const app = await startApp()
afterAll(app.close)

test('a person signs with a finger, and the record shows the file that was uploaded', async () => {
  const page = await as(app, 'jianyan36')
  await openTask(page, '005')
  await openRecord(page)
  const signature = field(page, 'cooperateMan')
  await signature.click()
  await front(page).getByRole('heading', { name: '配合人员签名' }).waitFor()
  expect(await front(page).getByRole('button', { name: '确定' }).isDisabled()).toBe(true)

  // The points below are counted from the corner of the pad, so `touch` adds the place of its box.
  // A point's position in the list is its id: the finger stays 0 while the hand joins as 1.
  const { x, y } = (await front(page).locator('.signature-pad').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [number, number][]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([right, down], id) => ({ x: x + right, y: y + down, id })) })
  const path = () => front(page).locator('.signature-pad path').getAttribute('d')
  await touch('touchStart', [50, 40])
  await touch('touchMove', [90, 60])
  // The hand touches the screen too.
  await touch('touchStart', [90, 60], [300, 200])
  await touch('touchMove', [120, 40], [310, 210])
  await touch('touchEnd')
  await touch('touchStart', [150, 30])
  await touch('touchEnd')
  // The first stroke begins at 50,40 and runs through 90,60 to 120,40, with nothing of the hand's
  // points at 300,200 and 310,210. The tap at 150,30 moves nowhere and still leaves a mark,
  // through the `h.1` that follows each start.
  const drawn = 'M50 40h.1L90 60L120 40M150 30h.1'
  expect(await path()).toBe(drawn)
  await screenshot(page, 'signature')

  // The refusal is used up by the first tap on 确定. The drawing has to outlast it, so that the
  // second tap can send it again without a new stroke.
  await practice(app, { path: upload, how: 'refuse' })
  await tap(page, '确定')
  await says(page, '上传失败!')
  expect(await path()).toBe(drawn)
  await tap(page, '确定')
  const image = signature.getByRole('img')
  await expect.poll(() => image.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => [naturalWidth, naturalHeight])).toEqual([116, 46])
  const sent = (await calls(app, upload)).map(({ fields }) => fields.uuid)
  // Two different names for two attempts: the repeated upload does not reuse the name of the
  // refused one.
  expect(new Set(sent).size).toBe(2)
  for (const uuid of sent) expect(uuid).toMatch(/^[\da-f]{14}4[\da-f]{4}[89ab][\da-f]{12}$/)

  const address = await image.getAttribute('src')
  // Opening the pad and leaving it without a stroke must not replace the signature that is there.
  await signature.click()
  await back(page)
  expect(await image.getAttribute('src')).toBe(address)
})

/** Keeps the stored signatures from a phone until they are let go. */
async function holdSignatures(page: Page) {
  // The executor of a promise runs at once, so `letGo` is already the real resolver when it is
  // returned. A page has to be held before its record opens, or the request slips through. Once
  // let go, later requests pass without a wait.
  let letGo = () => {}
  const held = new Promise<void>((resolve) => (letGo = resolve))
  await page.route('**/queryFileUrlByStaffId', async (route) => {
    await held
    await route.continue()
  })
  return letGo
}

test('a record bears the signature of whoever verifies it, not of the one before him', async () => {
  const update = '/hqlx/vrmo/VqTestReportTemplate/updateVqTestReportTemplate'
  const confirmedBy = async () => (await calls(app, update)).at(-1)!.fields.confirmMan
  const [inspector, first, second] = await Promise.all(['jianyan36', 'jiaohe36', 'tongjian36'].map((account) => as(app, account, {})))
  await openTask(inspector!, '004')
  // The twenty digits on the lift's card find the same lift again in the queues of the verifiers.
  const lift = (await lifts(inspector!).nth(2).innerText()).match(/\d{20}/)![0]

  await openQueued(first!, '校核记录', lift)
  await field(first!, 'confirmMan').getByRole('img').waitFor()
  await sign(first!, 'confirmMan')
  await tap(first!, '修改记录')
  await says(first!, '报告修改成功!')
  const drawn = await field(first!, 'confirmMan').getByRole('img').getAttribute('src')
  expect(drawn).toContain(await confirmedBy())
  await back(first!)
  await listed(first!)
  await cards(first!, lift).click()
  // What he has drawn stays.
  await expect.poll(() => field(first!, 'confirmMan').getByRole('img').getAttribute('src')).toBe(drawn)
  // Returning the record gives it back to the inspector, who can then submit it to somebody else.
  await tap(first!, '记录退回')
  await front(first!).locator('.sheet').getByRole('button', { name: '退回' }).click()
  await says(first!, '记录退回成功!')

  await lifts(inspector!).nth(2).getByRole('button', { name: '原始记录' }).click()
  await expect.poll(() => field(inspector!, 'confirmMan').getByRole('img').getAttribute('src')).toBe(drawn)
  await tap(inspector!, '选择校核人')
  await inspector!.locator('.people').getByRole('button', { name: '选择' }).last().click()
  await tap(inspector!, '提交校核')
  await says(inspector!, '提交校核成功!')

  // Until his own has come, he sees the one before him, and writes why he returns the record.
  const letCome = await holdSignatures(second!)
  await openQueued(second!, '校核记录', lift)
  await expect.poll(() => field(second!, 'confirmMan').getByRole('img').getAttribute('src')).toBe(drawn)
  await tap(second!, '记录退回')
  const reason = front(second!).getByRole('textbox', { name: '退回意见' })
  await reason.fill('请核对温度')
  // The new signature arrives while the sheet for the reason is open. It has to change the image
  // behind the sheet and leave the text in the sheet alone.
  letCome()
  await expect.poll(() => field(second!, 'confirmMan').getByRole('img').getAttribute('src')).toContain('signature-3600005')
  // A sheet that closes gives the focus back at once.
  expect(await reason.and(second!.locator(':focus')).inputValue()).toBe('请核对温度')
  await second!.goBack()
  await back(second!)

  // A save waits for it.
  await listed(second!)
  const letComeLate = await holdSignatures(second!)
  await cards(second!, lift).click()
  await expect.poll(() => field(second!, 'confirmMan').getByRole('img').getAttribute('src')).toBe(drawn)
  await choosePerson(second!, '选择审核人')
  await tap(second!, '提交审核')
  // The save is seen waiting before the signature is let go. Had it gone out at once, it would
  // have carried the name of the signature before his.
  await second!.locator('.waiting').waitFor()
  letComeLate()
  await says(second!, '提交审核成功!')
  expect(await confirmedBy()).toBe('signature-3600005.svg')
})
