import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import type { Page } from 'playwright-core'
import type { Bench } from '../scripts/bench.ts'
import { login, openPhone } from '../tests/app.ts'
import { lifts, openTask, tap, taskCard } from '../tests/road.ts'

/** The way to the server over a signal that can fade: then the connections stand, but nothing comes through. */
async function signalTo(address: string) {
  const phones = new Set<Socket>()
  let faded = false
  const relay = createServer((phone) => {
    phones.add(phone.on('error', () => phone.destroy()))
    if (faded) return
    const server = connect(Number(new URL(address).port), 'localhost').on('error', () => phone.destroy())
    phone.pipe(server).pipe(phone)
  })
  await new Promise<void>((resolve) => relay.listen(0, 'localhost', resolve))
  return {
    url: `http://localhost:${(relay.address() as AddressInfo).port}`,
    fade() {
      faded = true
      for (const phone of phones) phone.unpipe().pause()
    },
    close() {
      relay.close()
      for (const phone of phones) phone.destroy()
    },
  }
}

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
