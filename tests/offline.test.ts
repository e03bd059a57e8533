/*
 * Checks how the service worker keeps the app usable without a server and how it changes from one
 * version to the next. Each test works on its own copy of the built app, so an edit to that copy
 * plays the part of an upload. `beforeEach` renews the shared `app`, `dist` and `page`, and hands
 * over once the worker controls the page. From then on tests reload, close the server or change
 * files, and look at what the page and its caches hold.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { login, openPhone, startApp, type App } from './app'
import { says, tap, taskCard } from './road'

let app: App
let dist: string
let page: Page

/**
 * Replaces the first match. `replace` would silently leave a text without a match as it is, and
 * the test would go on with nothing changed, so the match is asserted first.
 */
function edit(file: string, from: string | RegExp, to: string) {
  const path = join(dist, file)
  const text = readFileSync(path, 'utf8')
  expect(text).toMatch(from)
  writeFileSync(path, text.replace(from, to))
}

const cacheNames = () => page.evaluate(() => caches.keys())
const usable = () => page.getByPlaceholder('请输入密码').waitFor()

beforeEach(async () => {
  dist = mkdtempSync(join(tmpdir(), 'lift-offline-'))
  cpSync(process.env.APP_DIST!, dist, { recursive: true })
  app = await startApp({ dist })
  page = await openPhone(app)
  // A worker controls a page only after its installation has finished. A server closed earlier
  // could leave files that were not yet kept.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
})

afterEach(async () => {
  // Also runs after tests that have closed the server themselves, so `close` must bear that. The
  // directory goes last, when nothing serves from it any more.
  await app.close()
  rmSync(dist, { recursive: true, force: true })
})

test('opens without a server after the first visit, with every file at hand', async () => {
  await app.server.close()
  await page.reload()
  await usable()
  // The names come from the worker's own list. The count guards the pattern: if it matched
  // nothing, no file could be missing and the test would prove nothing.
  const files = [...readFileSync(join(dist, 'sw.js'), 'utf8').matchAll(/"(assets\/[^"]+)"/g)].map((match) => match[1]!)
  expect(files.length).toBeGreaterThan(3)
  const missing = await page.evaluate(async (wanted) => {
    // A failed fetch becomes `false` instead of rejecting the whole, so the assertion can name all
    // files that are missing.
    const found = await Promise.all(wanted.map((file) => fetch(file).then((response) => response.ok, () => false)))
    return wanted.filter((_, index) => !found[index])
  }, files)
  expect(missing).toEqual([])
})

test('reads changed settings at the next start, and the last known ones without a server', async () => {
  const number = () => page.evaluate(async () => ((await (await fetch('config.json')).json()) as { TEL: string }).TEL)
  edit('config.json', /"TEL": "[^"]*"/, '"TEL": "0351-1234567"')
  await page.reload()
  await usable()
  expect(await number()).toBe('0351-1234567')
  // The number was changed after the installation, so finding it now shows that the last start
  // renewed the kept settings.
  await app.server.close()
  await page.reload()
  await usable()
  expect(await number()).toBe('0351-1234567')
})

test('a new version takes the place of the old one at the next start', async () => {
  const [old] = await cacheNames()
  edit('index.html', /<title>.*<\/title>/, '<title>新版本</title>')
  // A browser installs a worker anew only when its script differs, so a changed page alone would
  // not bring a new version.
  edit('sw.js', /const version = '\w+'/, "const version = 'next'")
  await page.reload()
  const waits = () => page.evaluate(async () => !!(await navigator.serviceWorker.getRegistration())?.waiting)
  await expect.poll(waits).toBe(true)
  // The new worker waits while the old one still controls the page, so this reload was answered
  // with the old files.
  expect(await page.title()).not.toBe('新版本')

  // It must not take away the files of a window that is open.
  const second = await page.context().newPage()
  await second.goto(app.url)
  await second.getByPlaceholder('请输入密码').waitFor()
  expect(await cacheNames()).toContain(old)
  await second.close()
  const open = () => page.context().serviceWorkers()[0]!.evaluate(async () => (await (globalThis as unknown as { clients: { matchAll(): Promise<unknown[]> } }).clients.matchAll()).length)
  // A closed window may linger for a moment among the worker's clients. The next reload has to
  // find a single one, or the new version would keep waiting.
  await expect.poll(open).toBe(1)

  await page.reload()
  await page.waitForFunction(() => document.title === '新版本')
  await usable()
  // The whole list is compared, so the old cache must be gone and not merely joined by the new
  // one.
  expect(await cacheNames()).toEqual(['app-next'])
  expect(old).not.toBe('app-next')
})

test('half an upload is not installed, though the server sends the launch page for what is missing', async () => {
  edit('sw.js', 'const files = [', 'const files = [["assets/next.js"],')
  const missing = '**/assets/next.js'
  // Answers with status 200, so only the content type tells that this is no script. The route is
  // set on the context because the request comes from the worker, not from the page.
  await page.context().route(missing, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  const installs = () =>
    page.evaluate(async () => {
      // The edited script differs from the active one, so `update` starts an installation, on the
      // second call too. Its next state is either `installed` or `redundant`.
      const { installing } = (await (await navigator.serviceWorker.getRegistration())!.update()) as ServiceWorkerRegistration
      await new Promise((resolve) => (installing!.onstatechange = resolve))
      return installing!.state
    })
  expect(await installs()).toBe('redundant')
  writeFileSync(join(dist, 'assets/next.js'), '')
  await page.context().unroute(missing)
  expect(await installs()).toBe('installed')
})

test('the data open although their library was broken off at first, as Firefox does while a new version takes over', async () => {
  await page.context().serviceWorkers()[0]!.evaluate(() => {
    const worker = globalThis as unknown as { keptFile(address: string): Promise<Response> }
    const { keptFile } = worker
    // The library itself asks three times at once.
    let broken = 6
    // `broken` is counted down only for the library, since `&&` stops at other addresses. Six
    // errors spoil two rounds of three requests; the seventh request gets the file.
    worker.keptFile = async (address) => (address.endsWith('.wasm') && broken-- > 0 ? Response.error() : keptFile(address))
  })
  await login(page)
  await tap(page, '我的任务')
  await taskCard(page, '003').getByRole('button', { name: '下载' }).click()
  await says(page, '任务下载成功')
})
