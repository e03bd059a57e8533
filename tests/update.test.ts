/*
 * Browser tests of how the app offers, verifies, installs and declines a newer package of its own
 * pages. Before each test a temporary copy of the build is packed under a new title and then given
 * an old one, so the page title shows which version runs. Tests put a package and its signature
 * into that folder, while the answer announcing version 9.0.0 is faked in the browser context. The
 * shared variables are reassigned before each test, so these tests can't run concurrently.
 */
import { generateKeyPairSync } from 'node:crypto'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { packPages, publicKeyOf, signatureOf } from '../scripts/package'
import { login, openPhone, practice, startApp, type App } from './app'
import { answer, field, judge, openRecord, openTask } from './road'

const { privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
/**
 * Its public half never reaches config.json, so what it signs is a well-formed signature from the
 * wrong key.
 */
const stranger = generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey

let app: App
let page: Page
let dist: string
let offered: Buffer

/** The title of every launch page tells which version runs. */
const retitle = (folder: string, title: string) => {
  const file = join(folder, 'index.html')
  writeFileSync(file, readFileSync(file, 'utf8').replace(/<title>.*<\/title>/, `<title>${title}</title>`))
}

beforeEach(async () => {
  dist = mkdtempSync(join(tmpdir(), 'lift-update-'))
  cpSync(process.env.APP_DIST!, dist, { recursive: true })
  retitle(dist, '新版本')
  // Must run between the two retitles: packed after the second, the update would carry the old
  // title and its installation couldn't be seen.
  offered = packPages(dist)
  retitle(dist, '旧版本')
  const config = join(dist, 'config.json')
  writeFileSync(config, JSON.stringify({ ...JSON.parse(readFileSync(config, 'utf8')), packageKey: publicKeyOf(privateKey) }))
  mkdirSync(join(dist, 'update'))

  app = await startApp({ dist })
  // Only on Android does the app look for a newer version at its start.
  page = await openPhone(app, { userAgent: 'Mozilla/5.0 (Linux; Android 14)' })
  // The controller is null until a service worker has taken over the page, and the reload without
  // a server depends on one.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await login(page)
  const updates = [{ updateFileURL: '/update/next.pkg', verCode: '9.0.0', isAPK: '0' }]
  // Registered after the login, so requests made up to here don't get this offer.
  await page.context().route('**/queryQlxMobUpdateEdition', (route) => route.fulfill({ json: { flag: '1', data: updates, message: '' } }))
})
afterEach(async () => {
  await app.close()
  rmSync(dist, { recursive: true, force: true })
})

/**
 * Without a signature, the .sig file of an earlier call stays in place.
 */
function publish(bytes: Buffer, signature?: string) {
  writeFileSync(join(dist, 'update/next.pkg'), bytes)
  if (signature) writeFileSync(join(dist, 'update/next.pkg.sig'), signature)
}

async function askForUpdate() {
  await page.getByRole('tab', { name: '我的' }).click()
  await page.getByText('检查更新').click()
  await page.getByRole('button', { name: '立即更新' }).click()
}

test('a signed update is installed and runs after the restart, also without a server', async () => {
  publish(offered, signatureOf(offered, privateKey))
  await askForUpdate()
  await page.getByText('应用资源更新！').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await page.waitForFunction(() => document.title === '新版本')
  // With the server gone, the reload can only be answered from what the browser has kept.
  await app.server.close()
  await page.reload()
  await page.getByPlaceholder('请输入密码').waitFor()
  expect(await page.title()).toBe('新版本')
})

test('the login that renews a session does not look for updates over the work', async () => {
  await practice(app, { path: '/hqlx/mobvrmo/MobVrmoLift/queryMobVrmoLiftList', how: 'expire' })
  await page.getByText('设备信息').click()
  await page.locator('#window-elevatorList .list-card').first().waitFor()
})

test('an update is offered once the question about entries has its answer', async () => {
  await openTask(page, '003')
  await openRecord(page)
  await judge(page, 'P3_11_1', 2)
  let offer = () => {}
  await page.route('**/queryQlxMobUpdateEdition', async (route) => {
    // Holds the request until offer() is called; fallback then hands it to the context's route,
    // which answers with the update.
    await new Promise<void>((resolve) => (offer = resolve))
    await route.fallback()
  })
  await page.reload()
  await openTask(page, '003')
  await openRecord(page)
  await page.getByText('继续填写吗？').waitFor()
  // Waiting starts before the request is released, so the response can't slip by unnoticed.
  const offered = page.waitForResponse('**/queryQlxMobUpdateEdition')
  offer()
  await (await offered).finished()
  // It must not take the place of the question that stands.
  await page.waitForTimeout(500)
  await answer(page, '继续填写')
  await page.getByText('发现有新版本，是否更新？').waitFor()
  expect(await field(page, 'P3_11_1').locator('[aria-pressed=true]').getAttribute('value')).toBe('2')
})

test('an update that the key has not signed is refused, and the app stays as it was', async () => {
  const tampered = Buffer.from(offered)
  // Flips the lowest bit of one byte, so 0x50 would become 0x51. The length stays the same, and
  // offered is untouched because Buffer.from copies it.
  tampered[tampered.length - 20]! ^= 1
  // In turn: altered bytes with the genuine signature, genuine bytes signed by the other key, and
  // text that is no signature.
  for (const [bytes, signature] of [[tampered, signatureOf(offered, privateKey)], [offered, signatureOf(offered, stranger)], [offered, 'none']] as const) {
    publish(bytes, signature)
    await askForUpdate()
    await page.getByText('安装失败：更新包没有通过签名验证').waitFor()
    await page.getByRole('button', { name: '确定' }).click()
  }
  rmSync(join(dist, 'update/next.pkg'))
  await askForUpdate()
  await page.getByText('下载更新文件失败！').waitFor()
  await page.reload()
  await page.getByText('发现有新版本，是否更新？').waitFor()
  expect(await page.title()).toBe('旧版本')
  // The back key declines too.
  await page.evaluate(() => history.back())
  // Going back may close the page or leave it blank, so both count as having left the app.
  await expect.poll(() => (page.isClosed() ? 'about:blank' : page.url())).toBe('about:blank')
})
