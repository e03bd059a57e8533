import type { Bench } from '../scripts/bench.ts'
import { login, openPhone } from '../tests/app.ts'
import { lifts, openTask } from '../tests/road.ts'

const rounds = 3

/** From the tap that opens the first record since the start until it can be filled, on a processor like a plain phone's. */
const record: Bench = async (app) => {
  const page = await openPhone(app)
  await login(page)
  const device = await page.context().newCDPSession(page)
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    await device.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await page.reload()
    await openTask(page, '003')
    const button = lifts(page).first().getByRole('button', { name: '原始记录' })
    await button.waitFor()
    await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const time = await button.evaluate(async (tapped) => {
      const start = performance.now()
      ;(tapped as HTMLElement).click()
      // The waiting dialog takes the taps until the record is filled.
      while (!document.querySelector<HTMLInputElement>('[name=SBDM]')?.value || document.elementFromPoint(9, 99)?.closest('.waiting')) {
        await new Promise(requestAnimationFrame)
      }
      return performance.now() - start
    })
    times.push(time)
  }
  await page.context().close()
  return [{ name: 'New record: from the tap until it can be filled', value: times.sort((a, b) => a - b)[rounds >> 1]!, unit: 'ms', limit: 1500 }]
}

export default record
