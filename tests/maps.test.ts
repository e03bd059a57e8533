/*
 * Opens the position page in the app as Vite serves it from its sources, while the server of
 * `startApp` still runs behind it. The test itself answers for the settings and the map service.
 */
import { createServer } from 'vite'
import { afterAll, test } from 'vitest'
import { openPhone, screenshot, startApp } from './app'

// No menu leads to these pages yet. Only from its sources can the app be asked to open one.
const sources = await createServer({ server: { port: 0, host: '127.0.0.1' }, logLevel: 'error' })
await sources.listen()
const app = { ...(await startApp()), url: sources.resolvedUrls!.local[0]! }
afterAll(() => Promise.all([app.close(), sources.close()]))

test('a place is called as the map service says, and nothing in its name runs', async () => {
  const page = await openPhone(app)
  // Shown as text, the popup holds this whole string. Taken as markup, it would leave only 科技大厦 to
  // be found, and the wait below would fail.
  const name = '<img src=x onerror="document.title=\'ran\'"><a href="https://elsewhere.example">科技大厦</a>'
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 37.87, longitude: 112.55 })
  await page.route('**/config.json', (route) => route.fulfill({ json: { mapKey: 'key', mapCentre: [37.87, 112.55] } }))
  await page.route('https://*.tianditu.gov.cn/**', (route) =>
    route.request().url().includes('geocoder') ? route.fulfill({ json: { result: { addressComponent: { poi: name } } } }) : route.abort(),
  )
  // The routes affect only later requests, and the opened page has already started without them.
  await page.reload()
  await page.getByPlaceholder('请输入账号').waitFor()
  // Passed as a string, so that the browser resolves the import from the Vite server.
  await page.evaluate("import('/src/host/windows.ts').then(({ openWindow }) => void openWindow('models/map/position'))")
  await page.locator('.leaflet-popup-content').getByText(name).waitFor()
  await screenshot(page, 'position')
})
