import type { Locator } from 'playwright-core'
import type { Bench, Measurement } from '../scripts/bench.ts'
import { login, openPhone } from '../tests/app.ts'

/** Taps a button and watches the frames until the page shows so many of something: the whole time, and the longest one without a new frame. */
const watch = (button: Locator, shown: string, count: number) =>
  button.evaluate(async (tapped, [selector, wanted]) => {
    const start = await new Promise<number>(requestAnimationFrame)
    ;(tapped as HTMLElement).click()
    let last = start
    let longest = 0
    do {
      const now = await new Promise<number>(requestAnimationFrame)
      longest = Math.max(longest, now - last)
      last = now
    } while (document.querySelectorAll(selector).length !== wanted)
    return [last - start, longest] as const
  }, [shown, count] as const)

/** Takes a task to the device and opens its sheet, on a processor like a plain phone's. */
const download: Bench = async (app) => {
  const page = await openPhone(app)
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await login(page)
  await page.getByText('我的任务').first().click()
  await page.locator('.task-card').nth(9).scrollIntoViewIfNeeded()
  const measurements: Measurement[] = []
  for (const lifts of [20, 200]) {
    const card = page.locator('.task-card').filter({ has: page.getByText(new RegExp(`^数量：${lifts}$`)) })
    await card.scrollIntoViewIfNeeded()
    const [time, stall] = await watch(card.getByRole('button', { name: '下载' }), '.task-progress', 0)
    const [opening, openingStall] = await watch(card.getByRole('button', { name: '处理' }), '.lift-card', lifts)
    await page.locator('.window:not([inert])').getByText('返回').click()
    measurements.push(
      { name: `Download of ${lifts} lifts`, value: time, unit: 'ms' },
      { name: `Download of ${lifts} lifts: longest stall`, value: stall, unit: 'ms', limit: 200 },
      { name: `Sheet of ${lifts} lifts`, value: opening, unit: 'ms' },
      { name: `Sheet of ${lifts} lifts: longest stall`, value: openingStall, unit: 'ms', limit: 150 },
    )
  }
  await page.context().close()
  return measurements
}

export default download
