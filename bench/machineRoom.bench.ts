import type { Page } from 'playwright-core'
import type { Bench } from '../scripts/bench.ts'
import { login, openPhone } from '../tests/app.ts'
import { lifts, openTask, tap, taskCard } from '../tests/road.ts'
import { signalTo } from './signal.ts'

/** From the start of the app to a new record that is filled with what is known of the lift. */
async function reachRecord(page: Page) {
  const start = performance.now()
  await page.reload({ waitUntil: 'commit' })
  await tap(page, '我的任务')
  await taskCard(page, '003').getByRole('button', { name: '处理' }).click()
  await lifts(page).first().getByRole('button', { name: '原始记录' }).click()
  await page.waitForFunction(() => document.querySelector<HTMLInputElement>('[name=SBDM]')?.value)
  return performance.now() - start
}

/** The way to a record whose task is on the device, with a server that answers and with one that is never heard. */
const machineRoom: Bench = async (app) => {
  const signal = await signalTo(app.url)
  const page = await openPhone({ ...app, url: signal.url })
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await login(page)
  await openTask(page, '003')
  const answered = await reachRecord(page)
  signal.fade()
  const silent = await reachRecord(page)
  await page.context().close()
  signal.close()
  return [
    { name: 'Start to a filled record', value: answered, unit: 'ms' },
    { name: 'Start to a filled record, without any answer', value: silent, unit: 'ms', limit: 5000 },
  ]
}

export default machineRoom
