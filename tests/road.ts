import { expect, onTestFinished } from 'vitest'
import type { Locator, Page } from 'playwright-core'
import { login, openPhone, type App, type Phone } from './app'

/** What a person does on the way from a task to an approved report. */
export const front = (page: Page) => page.locator('.stack > .window:not([inert], .window-leave-active)')
export const tap = (page: Page, name: string) => front(page).getByRole('button', { name, exact: true }).click()
export const back = (page: Page) => front(page).getByText('返回').first().click()

/** Draws a finger from the first place to the last, past those between. */
export async function swipe(page: Page, ...places: [x: number, y: number][]) {
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) => finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  const [[fromX, fromY]] = places as [[number, number]]
  await touch('touchStart', { x: fromX, y: fromY })
  for (const [place, [x, y]] of places.slice(1).entries()) {
    const [lastX, lastY] = places[place]!
    for (let step = 1; step <= 8; step++) await touch('touchMove', { x: lastX + ((x - lastX) * step) / 8, y: lastY + ((y - lastY) * step) / 8 })
  }
  await touch('touchEnd')
}

/** Waits for a message that the last tap has brought, and takes it: the next one with the same words is another. */
export const says = (page: Page, text: string) =>
  page.waitForFunction((wanted) => {
    const { said } = globalThis as unknown as { said: string[] }
    const place = said.indexOf(wanted)
    return place >= 0 && said.splice(place, 1)
  }, text)

/** Answers a question of the app. */
export const answer = (page: Page, button: string) => page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click()

/** The operation that takes each new record and report. */
export const addPaper = '/hqlx/vrmo/VqTestReportTemplate/addVqTestReportTemplate'

/** Opens the app anew for one of the people on the road, as long as the test runs. */
export async function as(app: App, account: string, phone: Phone = { landscape: true }) {
  const page = await openPhone(app, phone)
  onTestFinished(() => page.context().close())
  await login(page, account)
  return page
}

/** The card of a task; `task` is the end of its number. */
export const taskCard = (page: Page, task: string) => front(page).locator('.task-card').filter({ hasText: new RegExp(`RW\\d{8}${task}`) })

/** Takes a task along and opens its sheet. */
export async function openTask(page: Page, task: string) {
  await tap(page, '我的任务')
  const card = taskCard(page, task)
  // The list brings ten tasks at a time, the newest last.
  const listed = front(page).locator('.task-card')
  await listed.first().waitFor()
  if (!(await card.count())) await listed.last().scrollIntoViewIfNeeded()
  // The button may change before a finger gets there: a slow phone finds out later that it holds the task.
  const tapped = await card.getByRole('button').evaluate((button) => {
    ;(button as HTMLElement).click()
    return button.textContent
  })
  if (tapped === '处理') return
  await says(page, '任务下载成功')
  await card.getByRole('button', { name: '处理' }).click()
}

/** Takes the network away, once the phone holds all files of the app. */
export async function goOffline(page: Page) {
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await page.context().setOffline(true)
}

export const lifts = (page: Page) => front(page).locator('.lift-card')

/** Opens the record of a lift from the task sheet and waits until it is filled. The sheet's first lift is 1. */
export async function openRecord(page: Page, lift = 1, button = '原始记录') {
  await lifts(page).nth(lift - 1).getByRole('button', { name: button }).click()
  await expect.poll(() => field(page, 'SBDM').inputValue()).not.toBe('')
  // It may take more than one answer.
  await page.locator('.stack:not([inert])').waitFor()
}

export const field = (page: Page, code: string) => front(page).locator(`[name="${code}"]`)
export const judge = (page: Page, code: string, mark: number) => field(page, code).locator(`button[value="${mark}"]`).click()

/** Whether a person sees the middle of it, and a tap there reaches it. */
export const isUncovered = (element: Locator) =>
  element.evaluate((shown) => {
    const { x, y, width, height } = shown.getBoundingClientRect()
    return shown.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  })

/** Turns the phone, or takes another one, and gives the page time to find its place there. */
export async function turn(page: Page, width: number, height: number) {
  await page.setViewportSize({ width, height })
  await page.evaluate(async () => {
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => setTimeout(resolve, 300))
  })
}

/** Passes every result that is still missing; of a general item in two columns nothing is left to see on site. */
export async function passRest(page: Page) {
  await front(page).locator('.item .marks:not(:has([aria-pressed=true])) button[value="1"]').evaluateAll((buttons) => {
    for (const button of buttons as HTMLButtonElement[]) button.click()
  })
  await front(page).locator('.item .own .marks:not(:has([aria-pressed=true])) button').evaluateAll((buttons) => {
    for (const button of buttons as HTMLButtonElement[]) button.click()
  })
  await front(page).locator('.item select[name^=X]').evaluateAll((selects) => {
    for (const select of (selects as HTMLSelectElement[]).filter(({ value }) => !value)) {
      select.value = '3'
      select.dispatchEvent(new Event('change'))
    }
  })
}

/** Takes the date that the picker opens on. */
export async function chooseNextDate(page: Page) {
  await field(page, 'XCJYRQ').click()
  await page.getByRole('button', { name: '确认', exact: true }).click()
}

export async function choosePerson(page: Page, button: string) {
  const choice = front(page).getByRole('button', { name: button, exact: true })
  // On a record that has come back it may name its verifier.
  await (button === '选择校核人' ? choice.or(front(page).locator('button:has(+ :text-is("提交校核"))')) : choice).click()
  await page.locator('.people').getByRole('button', { name: '选择' }).first().click()
}

/** Judges the rest of a new record and saves it, without handing it to anybody. */
export async function saveRecord(page: Page) {
  await chooseNextDate(page)
  await passRest(page)
  await tap(page, '上传记录')
  await says(page, '原始记录新增成功!')
}

/** Judges the rest of a new record and hands it to the first person who may verify it. */
export async function submitRecord(page: Page) {
  await passRest(page)
  await choosePerson(page, '选择校核人')
  await tap(page, '提交校核')
  await says(page, '原始记录新增成功!')
}

export async function draw(page: Page) {
  const pad = front(page).locator('.signature-pad')
  const box = (await pad.boundingBox())!
  await page.mouse.move(box.x + 60, box.y + 60)
  await page.mouse.down()
  for (const [x, y] of [[120, 120], [200, 60], [260, 130]]) await page.mouse.move(box.x + x!, box.y + y!, { steps: 4 })
  await page.mouse.up()
}

/** Draws a signature with a finger and hands it in. */
export async function sign(page: Page, name: string) {
  await field(page, name).click()
  await draw(page)
  await tap(page, '确定')
  await field(page, name).locator('img').waitFor()
}

/** Types into a row of the table of landings, which begins with the car door in region 360000. */
export async function typeCell(page: Page, row: string, keys: string[], cell = 1) {
  await front(page).locator('.landings tr', { hasText: row }).locator('td').nth(cell - 1).click()
  for (const key of [...keys, '完成']) await page.locator('.keypad').getByRole('button', { name: key, exact: true }).click()
}

/** The rows of a list, all or those with a certain text. */
export const cards = (page: Page, text = '') => front(page).locator('.list-card', { hasText: text })

/** Waits until the list in front has come from the server, and lets nothing of an earlier one stand for it. */
export async function listed(page: Page) {
  await front(page).locator('.list-card, .van-empty').first().waitFor()
  await expect.poll(() => front(page).locator('.van-loading').count()).toBe(0)
}

export async function hasCard(page: Page, text: string) {
  await listed(page)
  return (await cards(page, text).count()) > 0
}

/** Opens a lift's row in a review queue, which only the person whose turn it is has. */
export async function openQueued(page: Page, queue: string, lift: string, inspection = '') {
  await tap(page, queue)
  if (inspection) await front(page).getByText(inspection + queue.slice(2), { exact: true }).click()
  await cards(page, lift).click()
}

/** Those who take a submitted record to an approved report. */
const stations = [
  { who: 'jiaohe', queue: '校核记录', next: '选择审核人', submit: '提交审核', done: '提交审核成功!' },
  { who: 'shenhe', queue: '审核报告', next: '选择批准人', submit: '提交批准', done: '提交批准成功!' },
  { who: 'pizhun', queue: '批准报告', next: '', submit: '批准', done: '报告批准成功!' },
] as const

interface Approval {
  /** The end of the region's accounts. */
  region?: string
  /** The inspection as the queues' tabs call it ("监检", "复检"); the periodic one comes first. */
  inspection?: string
  /** What to look at before a person passes it on. */
  sees?: Partial<Record<(typeof stations)[number]['who'], (page: Page) => Promise<unknown>>>
  /** The record contradicts itself, and its verifier stands by it. */
  doubtful?: boolean
}

/** Takes a lift's submitted record through its verification, audit and approval. */
export async function approve(app: App, lift: string, { region = '', inspection, sees = {}, doubtful }: Approval = {}) {
  const pages = await Promise.all(stations.map(({ who }) => as(app, who + region)))
  for (const [index, { who, queue, next, submit, done }] of stations.entries()) {
    const page = pages[index]!
    await openQueued(page, queue, lift, inspection)
    // The record's form, or the paper of its report; a re-inspection numbers its items.
    const judged = front(page).locator('[name=P1_4] option:checked, [data-field=P1_4], [name=P1] option:checked, .repeated-table td', { hasText: /./ })
    await judged.first().waitFor({ state: 'attached' })
    await sees[who]?.(page)
    if (next) await choosePerson(page, next)
    await tap(page, submit)
    if (doubtful && who === 'jiaohe') await answer(page, '仍要提交')
    await says(page, done)
    await page.context().close()
  }
}
