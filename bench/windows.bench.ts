import { login, openPhone } from '../tests/app.ts'
import type { Bench } from '../scripts/bench.ts'

const rounds = 7
const below = ['设备信息', '自检报告', '原始记录', '检验报告', '校核记录']

/** From the tap that opens a window above five others to the first frame that shows its page. */
const windows: Bench = async (app) => {
  const page = await openPhone(app)
  await login(page)
  const measure = (tile: string) =>
    page.evaluate(async (text) => {
      const button = [...document.querySelectorAll<HTMLElement>('.tiles button')].find((one) => one.textContent.trim() === text)!
      const windows = document.querySelector('.stack')!.children
      const before = windows.length
      const start = performance.now()
      button.click()
      while (windows.length === before || windows[before]!.querySelector('.window-loading')) await new Promise(requestAnimationFrame)
      // The next frame begins when the one with the window has been drawn.
      await new Promise(requestAnimationFrame)
      const time = performance.now() - start
      await new Promise((resolve) => setTimeout(resolve, 800))
      return time
    }, tile)

  for (const tile of below) await measure(tile)
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    times.push(await measure('我的任务'))
    await page.goBack()
    await page.waitForTimeout(800)
  }
  await page.context().close()
  return [{ name: 'Opening a window above five others', value: times.sort((a, b) => a - b)[rounds >> 1]!, unit: 'ms', limit: 50 }]
}

export default windows
