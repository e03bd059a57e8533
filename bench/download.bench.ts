import type { Bench, Measurement } from '../scripts/bench.ts'
import { login, openPhone } from '../tests/app.ts'

/** From the tap on "下载" until the task is on the device, and the longest time without a new frame meanwhile. */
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
    const button = await card.getByRole('button', { name: '下载' }).elementHandle()
    const [time, stall] = await page.evaluate(async (tapped) => {
      const start = await new Promise<number>(requestAnimationFrame)
      ;(tapped as HTMLElement).click()
      let last = start
      let longest = 0
      do {
        const now = await new Promise<number>(requestAnimationFrame)
        longest = Math.max(longest, now - last)
        last = now
      } while (document.querySelector('.task-progress'))
      return [last - start, longest] as const
    }, button)
    measurements.push(
      { name: `Download of ${lifts} lifts`, value: time, unit: 'ms' },
      { name: `Download of ${lifts} lifts: longest stall`, value: stall, unit: 'ms', limit: 200 },
    )
  }
  await page.context().close()
  return measurements
}

export default download
