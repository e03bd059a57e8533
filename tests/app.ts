import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { chromium, type BrowserContextOptions, type Locator, type Page } from 'playwright-core'
import { findChromium } from '../scripts/chromium.mjs'
import { startServer, type Options } from '../server/main.ts'
import type { Mishap, Practice } from '../server/practice.ts'
import { practicePassword } from '../server/seed/staff.ts'

export type App = Awaited<ReturnType<typeof startApp>>

const launchOptions = {
  executablePath: findChromium(),
  args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--disable-quic', '--no-first-run'],
}

/** The built app on a practice server of its own, and a browser to open it in. */
export async function startApp(options?: Options) {
  const server = await startServer({ dist: process.env.APP_DIST, ...options })
  const browser = await chromium.launch(launchOptions)
  return {
    url: server.url,
    server,
    browser,
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

export interface Phone {
  landscape?: boolean
  /** A folder that keeps what the browser stores, for tests that close it (`page.context().close()`) and open it again. */
  dir?: string
  userAgent?: string
}

/** The phones that are open, each with its app and the errors that its page has logged. */
export const phones = new Map<Page, { app: App; errors: string[] }>()

/** Notes the messages of a page from one tap to the next, however long they show. */
function noteMessages() {
  const said: string[] = []
  Object.assign(globalThis, { said })
  addEventListener('click', ({ isTrusted }) => isTrusted && said.splice(0), true)
  new MutationObserver((changes) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) if (node instanceof Element && node.matches('.van-toast')) said.push(node.textContent!)
  }).observe(document, { childList: true, subtree: true })
}

/** Opens the app on a phone that has never seen it, or on the one whose data are in `dir`. */
export async function openPhone(app: App, { landscape, dir, userAgent }: Phone = {}): Promise<Page> {
  const phone: BrowserContextOptions = {
    viewport: landscape ? { width: 844, height: 390 } : { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    userAgent,
  }
  const context = dir
    ? await chromium.launchPersistentContext(dir, { ...launchOptions, ...phone })
    : await app.browser.newContext(phone)
  context.setDefaultTimeout(15_000)
  await context.addInitScript(noteMessages)
  const page = context.pages()[0] ?? (await context.newPage())
  const errors: string[] = []
  phones.set(page, { app, errors })
  page.on('pageerror', (error) => errors.push(error.stack ?? error.message))
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  page.on('close', () => phones.delete(page))
  await page.goto(app.url)
  return page
}

/** Fills the small storage of the browser to the last character. */
export const fillStorage = (page: Page) =>
  page.evaluate(() => {
    for (let size = 2 ** 23; size; size >>= 1) {
      try {
        localStorage.setItem(`others ${size}`, 'x'.repeat(size))
      } catch {
        // Half as much may find room.
      }
    }
  })

export const emptyStorage = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).forEach((key) => key.startsWith('others') && localStorage.removeItem(key)))

/** Writes what the phone shows to screenshots/, which git ignores. */
export async function screenshot(page: Page, name: string) {
  const folder = fileURLToPath(new URL('../screenshots/', import.meta.url))
  mkdirSync(folder, { recursive: true })
  await page.screenshot({ path: `${folder}${name}.png` })
}

/** Lets the next calls of an operation be refused, fail or wait. */
export async function practice(app: App, mishap: Mishap) {
  const response = await fetch(`${app.url}/practice/next`, { method: 'POST', body: JSON.stringify(mishap) })
  if (!response.ok) throw new Error(`The practice server did not take ${JSON.stringify(mishap)}`)
}

/** The requests that the server has seen, all or those of one operation. */
export async function calls(app: App, path = ''): Promise<Practice['calls']> {
  const response = await fetch(`${app.url}/practice/calls?path=${encodeURIComponent(path)}`)
  return (await response.json()) as Practice['calls']
}

/** Lets the server tell something else in its answers to an operation. */
export const tellOtherwise = (page: Page, path: string, data: object) =>
  page.route(`**${path}`, async (route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as { data: object }
    await route.fulfill({ response, json: { ...reply, data: { ...reply.data, ...data } } })
  })

/** Fills in a login page, be it the app's first window or one that stands in front of others. */
export async function typeLogin(page: Page | Locator, account: string, password = practicePassword) {
  await page.getByPlaceholder('请输入账号').fill(account)
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.getByRole('button', { name: /^登 ?录$/ }).click()
}

/** Logs in as a person would, up to the home page. */
export async function login(page: Page, account = 'jianyan', password?: string) {
  await typeLogin(page, account, password)
  await page.getByText('我的任务').waitFor()
}

/** Logs out, back to the login page. */
export async function logout(page: Page) {
  await page.getByRole('tab', { name: '我的' }).click()
  await page.getByText('退出登录').click()
  await page.getByText('确认退出').click()
  await page.locator('#window-main').waitFor({ state: 'detached' })
}
