/*
 * Times a first load over a slowed line from one common start: until the password field stands
 * there, then until a service worker controls the page. The line's record of requested addresses
 * yields the request count and the number of repeated fetches.
 */
import type { Bench } from '../scripts/bench.ts'
import { openPhone } from '../tests/app.ts'
import { signalTo } from './signal.ts'

/** The first visit over a slow line, until the app works without one. */
const firstVisit: Bench = async (app) => {
  const signal = await signalTo(app.url, { delay: 300, kilobytesPerSecond: 500 })
  const start = performance.now()
  const page = await openPhone({ ...app, url: signal.url })
  await page.getByPlaceholder('请输入密码').waitFor()
  const launched = performance.now() - start
  await page.waitForFunction(() => navigator.serviceWorker.controller, undefined, { timeout: 60_000 })
  const kept = performance.now() - start
  await page.context().close()
  signal.close()
  const stamped = signal.asked.filter((address) => address.startsWith('/assets/'))
  return [
    { name: 'First visit: time to the login page', value: launched, unit: 'ms' },
    { name: 'First visit: time until it works offline', value: kept, unit: 'ms', limit: 5000 },
    { name: 'First visit: requests', value: signal.asked.length, unit: 'files', limit: 12 },
    { name: 'First visit: built files fetched twice', value: stamped.length - new Set(stamped).size, unit: 'files', limit: 0 },
  ]
}

export default firstVisit
