/*
 * Opens the app in a new page for each round, stops the clock once the password field has taken a
 * click, and reports the median. The scripts that the browser listed in the last round are then
 * fetched again and compressed here, so their size doesn't depend on how the server sends them.
 */
import { gzipSync } from 'node:zlib'
import type { Bench } from '../scripts/bench.ts'

const rounds = 5

/** From an empty browser to a login page that takes input, on a processor slowed down to that of a plain phone. */
const launch: Bench = async (app) => {
  const times: number[] = []
  let scripts: string[] = []
  for (let round = 0; round < rounds; round++) {
    const page = await app.browser.newPage({ viewport: { width: 390, height: 844 } })
    await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const start = performance.now()
    // Goes on as soon as the answer begins to arrive, not at the load event; the click then waits
    // until the field can take it.
    await page.goto(app.url, { waitUntil: 'commit' })
    await page.getByPlaceholder('请输入密码').click()
    times.push(performance.now() - start)
    const loaded = await page.evaluate(() => performance.getEntriesByType('resource').map((entry) => entry.name))
    scripts = loaded.filter((address) => address.endsWith('.js'))
    await page.context().close()
  }
  const sizes = await Promise.all(scripts.map(async (address) => gzipSync(await (await fetch(address)).arrayBuffer()).length))
  return [
    { name: 'Launch: compressed script', value: sizes.reduce((sum, size) => sum + size, 0) / 1024, unit: 'KB', limit: 150 },
    { name: 'Launch: time to the login page', value: times.sort((a, b) => a - b)[rounds >> 1]!, unit: 'ms' },
    { name: 'Launch: form files loaded', value: scripts.filter((address) => address.includes('/form-')).length, unit: 'files', limit: 0 },
  ]
}

export default launch
