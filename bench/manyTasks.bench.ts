import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import type { Bench } from '../scripts/bench.ts'
import { login, openPhone, type App } from '../tests/app.ts'
import { back, front, lifts, says, tap } from '../tests/road.ts'

const database = (page: Page) => page.workers().find((worker) => worker.url().includes('database'))!

/** Changes what the phone holds, by the app's own database. */
async function change(page: Page, write: string[]) {
  const trouble = await database(page).evaluate(
    (work) =>
      new Promise<string | undefined>((resolve) => {
        const { onmessage, postMessage } = self as unknown as Record<'onmessage' | 'postMessage', (message: object) => void>
        // The app counts its own jobs from 1.
        self.postMessage = (reply: { id: number; message?: string }) => (reply.id ? postMessage(reply) : resolve(reply.message))
        onmessage({ data: { id: 0, name: 'liftReportSql', work } })
      }),
    { write: write.map((sql) => ({ sql })) },
  )
  if (trouble) throw new Error(trouble)
}

/** The tables that hold a task, each with its ids. */
const tables = { VQTask: ['tinfoId'], VqTaskDetail: ['tinfoId'], facilityInfo: ['tinfoId', 'liftId', 'sinfoId'], taskZjReport: ['tinfoId', 'liftId'], liftBasicInfo: ['tinfoId', 'liftId'] }

/** So far the ids of a copied task lie from those of the one before, and beyond all of the server's. */
const apart = 1_000_000_000

/** Puts so many others like it in the place of the one task that the phone holds. */
const holdOthers = (page: Page, count: number) =>
  change(page, Object.entries(tables).flatMap(([table, ids]) => [
    `create temp table other as select * from ${table}`,
    `delete from ${table}`,
    ...Array.from({ length: count }, () => [`update other set rowid = null, ${ids.map((id) => `${id} = ${id} + ${apart}`).join(', ')}`, `insert into ${table} select * from other`]).flat(),
    'drop table other',
  ]))

/** A plain phone needs a while for each page that it reads from its storage. */
const slowReading = (page: Page) =>
  database(page).evaluate(() => {
    const { prototype } = (self as unknown as Record<'FileSystemSyncAccessHandle', { prototype: { read(...given: unknown[]): number } }>).FileSystemSyncAccessHandle
    const { read } = prototype
    prototype.read = function (...given) {
      const start = performance.now()
      while (performance.now() - start < 0.1);
      return read.apply(this, given)
    }
  })

async function openList(page: Page) {
  await tap(page, '我的任务')
  await front(page).locator('.task-card').nth(9).scrollIntoViewIfNeeded()
}

const tapTask = (page: Page, button: string) =>
  front(page).locator('.task-card').filter({ has: page.getByText(/^数量：200$/) }).getByRole('button', { name: button }).click()

async function download(page: Page) {
  await tapTask(page, '下载')
  await says(page, '任务下载成功')
}

async function openRecord(page: Page, lift: number) {
  await lifts(page).nth(lift).getByRole('button', { name: '原始记录' }).click()
  // The waiting dialog takes the taps until the record is filled.
  await page.waitForFunction(() => document.querySelector<HTMLInputElement>('[name=SBDM]')?.value && !document.querySelector('.stack[inert]'))
}

async function storeDraft(page: Page) {
  await front(page).getByRole('button', { name: /^本地.*存储$/ }).click()
  await says(page, '报告存储成功')
}

/** A plain phone that holds so many tasks of 200 lifts besides the one that it downloads. */
async function phoneWith(app: App, others: number) {
  // What a browser without a folder stores lies in another process, and is read many times slower than on any phone.
  const dir = mkdtempSync(join(tmpdir(), 'phone-'))
  const page = await openPhone(app, { dir })
  page.setDefaultTimeout(60_000)
  // The phone keeps the tasks that the server doesn't know, as long as the whole list is refused.
  await page.route('**/queryVqMobMtaskInfoList', (route) => (route.request().postData()!.includes('pageSize=1000000') ? route.fulfill({ json: { flag: '0' } }) : route.continue()))
  await login(page)
  await openList(page)
  await download(page)
  await back(page)
  await holdOthers(page, others)
  await slowReading(page)
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const close = async () => {
    await page.context().close()
    rmSync(dir, { recursive: true, force: true })
  }
  return { page, close, times: {} as Record<string, number[]> }
}

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

/** The same work on a phone that holds one task and on one that holds thirty, by turns: what slows the machine down slows both. */
const manyTasks: Bench = async (app) => {
  const phones = [await phoneWith(app, 0), await phoneWith(app, 29)] as const
  for (const lift of [0, 1, 2]) {
    for (const { page, times } of phones) {
      const time = async (name: string, work: Promise<void>) => {
        const start = performance.now()
        await work
        ;(times[name] ??= []).push(performance.now() - start)
      }
      // The task can be downloaded again.
      await change(page, [`delete from VQTask where tinfoId < ${apart}`])
      await openList(page)
      await time('download', download(page))
      await tapTask(page, '处理')
      await lifts(page).nth(199).waitFor()
      await time('new record, right after the sheet', openRecord(page, lift))
      await time('storing a draft', storeDraft(page))
      await back(page)
      await page.waitForTimeout(2000)
      await time('new record, later', openRecord(page, lift + 3))
      for (let window = 0; window < 3; window++) await back(page)
    }
  }
  for (const { close } of phones) await close()
  const [one, thirty] = phones
  return Object.keys(one.times).flatMap((name) => {
    const value = median(one.times[name]!)
    return [
      { name: `With 1 task of 200 lifts: ${name}`, value, unit: 'ms' },
      { name: `With 30 tasks of 200 lifts: ${name}`, value: median(thirty.times[name]!), unit: 'ms', limit: Math.round(1.5 * value) },
    ]
  })
}

export default manyTasks
