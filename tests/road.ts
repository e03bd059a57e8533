import { expect } from 'vitest'
import type { Page } from 'playwright-core'
import { login, openPhone, type App, type Phone } from './app'

/** What a person does on the way from a task to an approved report. */
export const front = (page: Page) => page.locator('.stack > .window:not([inert], .window-leave-active)')
export const tap = (page: Page, name: string) => front(page).getByRole('button', { name, exact: true }).click()
export const back = (page: Page) => front(page).getByText('返回').first().click()
export const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()

/** Opens the app anew for one of the people on the road. */
export async function as(app: App, account: string, phone: Phone = { landscape: true }) {
  const page = await openPhone(app, phone)
  await login(page, account)
  return page
}

/** The card of a task; `task` is the end of its number. */
export const taskCard = (page: Page, task: string) => front(page).locator('.task-card').filter({ hasText: new RegExp(`RW\\d{8}${task}`) })

/** Takes a task along and opens its sheet. */
export async function openTask(page: Page, task: string) {
  await tap(page, '我的任务')
  const card = taskCard(page, task)
  const download = card.getByRole('button', { name: '下载' })
  await card.waitFor()
  if (await download.count()) {
    await download.click()
    await says(page, '任务下载成功')
  }
  await card.getByRole('button', { name: '处理' }).click()
}

export const lifts = (page: Page) => front(page).locator('.lift-card')

/** Opens the record of a lift from the task sheet and waits until it is filled. */
export async function openRecord(page: Page) {
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  await expect.poll(() => field(page, 'SBDM').inputValue()).not.toBe('')
}

export const field = (page: Page, code: string) => front(page).locator(`[name="${code}"]`)
export const judge = (page: Page, code: string, mark: number) => field(page, code).locator(`button[value="${mark}"]`).click()

export async function chooseNextDate(page: Page) {
  await field(page, 'XCJYRQ').click()
  await page.getByRole('button', { name: '确认' }).click()
}

export async function choosePerson(page: Page, button: string) {
  await tap(page, button)
  await page.locator('.people').getByRole('button', { name: '选择' }).first().click()
}

/** The rows of a list, all or those with a certain text. */
export const cards = (page: Page, text = '') => front(page).locator('.list-card', { hasText: text })

/** Whether the list in front, once it has come, has a row with this text. */
export async function hasCard(page: Page, text: string) {
  await front(page).locator('.list-card, .van-empty').first().waitFor()
  return (await cards(page, text).count()) > 0
}

/** Opens a lift's row in a review queue, which only the person whose turn it is has. */
export async function openQueued(page: Page, queue: string, lift: string) {
  await tap(page, queue)
  await cards(page, lift).click()
}
