/*
 * Measures long lists in two ways: the frames while 500 rows scroll by, and the time for ten more
 * rows beneath 100 and beneath 1,500. Routes in the browser driver answer for the lists of people
 * and lifts and have to be set before the page asks; the messages come from local storage instead.
 * One page serves the three scrolls in turn, while nextRows opens a page of its own for each
 * length.
 */
import type { Page } from 'playwright-core'
import type { Bench, Measurement } from '../scripts/bench.ts'
import { login, openPhone, type App } from '../tests/app.ts'

const count = 500

/** The frames of a fast scroll from top to bottom, on a processor like a plain phone's: all but the slowest twentieth took at most this long. */
async function scroll(page: Page, name: string, area: string, row: string): Promise<Measurement> {
  await page.locator(row).first().waitFor()
  // Each jump to the end makes the list load more, until all 500 rows are there. This happens
  // before the processor is slowed down, as only the scrolling is timed.
  while ((await page.locator(row).count()) < count) {
    await page.locator(area).evaluate((element) => (element.scrollTop = element.scrollHeight))
    await page.waitForTimeout(20)
  }
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times = await page.evaluate(async (selector) => {
    const element = document.querySelector(selector)!
    element.scrollTop = 0
    await new Promise(requestAnimationFrame)
    const found: number[] = []
    // Stops within a pixel of the end, because a fractional scrollTop may not add up to the full
    // height.
    for (let before = await new Promise<number>(requestAnimationFrame); element.scrollTop + element.clientHeight < element.scrollHeight - 1; ) {
      element.scrollTop += 150
      const now = await new Promise<number>(requestAnimationFrame)
      found.push(now - before)
      before = now
    }
    return found.sort((a, b) => a - b)
  }, area)
  // The same page goes on to load the next list, which is not timed and can run at full speed.
  await device.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  // Of 200 sorted times this takes index 190, which leaves nine above it.
  return { name: `${name}: frame while scrolling`, value: times[Math.floor(times.length * 0.95)]!, unit: 'ms', limit: 34 }
}

/** Answers a list with as many rows as are measured, page by page. */
const answerList = (page: Page, path: string, row: (index: number) => Record<string, string>) =>
  page.route(`**/${path}`, (route) => {
    // Pages count from 1: page 3 gives (3 - 1) * 10 = 20, so it holds the rows 20 to 29.
    const first = (Number(new URLSearchParams(route.request().postData() ?? '').get('page')) - 1) * 10
    const rows = Array.from({ length: 10 }, (_, index) => row(first + index))
    return route.fulfill({ json: { flag: '1', data: { rows, total: count }, message: '' } })
  })

const lift = (index: number) => ({ liftId: `${index}`, liftCode: `31101400002016${1000 + index}`, liftAlias: `${index}号梯`, liftName: `${(index % 11) + 1}`, userName: '锦绣花园物业服务有限公司' })

/** From the end of a list that shows so many rows until the next ten stand there, on a processor like a plain phone's. */
async function nextRows(app: App, shown: number) {
  const page = await openPhone(app)
  await page.route('**/queryMobVrmoLiftList', (route) => {
    // The first page brings all the rows to start with, each later one ten. The & keeps page=1
    // from also matching page=10.
    const rows = Array.from({ length: route.request().postData()!.includes('page=1&') ? shown : 10 }, (_, index) => lift(index))
    return route.fulfill({ json: { flag: '1', data: { rows, total: 10_000 }, message: '' } })
  })
  await login(page)
  await page.getByText('设备信息').click()
  await page.locator('.list-card').nth(shown - 1).waitFor()
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times = await page.locator('.paged-list:has(.list-card)').evaluate(async (list) => {
    const found: number[] = []
    for (let round = 0; round < 9; round++) {
      const rows = list.querySelectorAll('.list-card').length
      const start = await new Promise<number>(requestAnimationFrame)
      list.scrollTop = list.scrollHeight
      // The list loads by itself once it stands at its end, so a changed number of rows marks the
      // arrival.
      while (list.querySelectorAll('.list-card').length === rows) await new Promise(requestAnimationFrame)
      // The next frame begins when the one with the rows has been drawn.
      found.push((await new Promise<number>(requestAnimationFrame)) - start)
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
    return found.sort((a, b) => a - b)
  })
  await page.context().close()
  // The middle of nine sorted times, index 4.
  return times[times.length >> 1]!
}

const longLists: Bench = async (app) => {
  const page = await openPhone(app)
  await answerList(page, 'queryMobVqStaffInfo', (index) => ({ staffName: `张检验${index}`, staffMob: `1390000${1000 + index}` }))
  await answerList(page, 'queryMobVrmoLiftList', lift)
  await login(page)
  const text = '请核对本周的检验任务，合理安排现场检验时间。'
  const inbox = Array.from({ length: count }, (_, index) => [index, { time: '2026-12-23 08:00', id: '1', val: text, type: '2', state: String(index % 2) }])
  // The key contains the staff id from the page's storage, so this has to come after the login.
  // The reload then lets the app start with these messages in place.
  await page.evaluate(
    (stored) => localStorage.setItem(`app.msg${localStorage.getItem('page.staffIdVq')}`, stored),
    JSON.stringify(Object.fromEntries(inbox)),
  )
  await page.reload()
  await page.getByText('我的任务').waitFor()

  await page.getByRole('tab', { name: '消息' }).click()
  const messages = await scroll(page, `${count} messages`, '.messages', '.message')

  await page.getByRole('tab', { name: '联系人' }).click()
  await page.getByRole('button', { name: '检验机构' }).click()
  const people = await scroll(page, `${count} contacts`, '.contacts', '.contact')

  await page.getByRole('tab', { name: '首页' }).click()
  await page.getByText('设备信息').click()
  const lifts = await scroll(page, `${count} lifts`, '.paged-list:not(.contacts)', '.list-card')
  await page.context().close()

  // One after the other, so that the two pages don't compete for the processor.
  const [few, many] = [await nextRows(app, 100), await nextRows(app, 1500)]
  // The limit for 1,500 rows follows from the time for 100: 120 ms there allows 2.5 * 120 = 300
  // ms.
  return [
    messages,
    people,
    lifts,
    { name: 'The next ten lifts after 100', value: few, unit: 'ms' },
    // The browser itself needs longer to lay out a long page.
    { name: 'The next ten lifts after 1,500', value: many, unit: 'ms', limit: Math.round(2.5 * few) },
  ]
}

export default longLists
