/*
 * Runs parts of the app that the tests reach through its source modules rather than through its
 * screens. A Vite server hands out those modules, and the tests import them inside the page and
 * call them with small snippets of code. What a snippet learns it passes to `tell`, which gathers
 * it on the page's global object, where the test collects it. The tests cover a place name on a
 * map, questions that queue, a month picker for paired fields and the grouping of lifts on a map.
 */
import { createServer } from 'vite'
import { afterAll, expect, test } from 'vitest'
import { openPhone, screenshot, startApp } from './app'
import { answer } from './road'

// No menu leads to these pages yet, and no page asks these questions. Only from its sources can the app be asked to.
const sources = await createServer({ server: { port: 0, host: '127.0.0.1' }, logLevel: 'error' })
// With port 0 the system picks a free port, so the address is known only once the server listens.
await sources.listen()
/**
 * The later `url` wins over the one from `startApp`, so phones open the sources while the rest of
 * the app's handle stays in use.
 */
const app = { ...(await startApp()), url: sources.resolvedUrls!.local[0]! }
afterAll(() => Promise.all([app.close(), sources.close()]))

test('a place is called as the map service says, and nothing in its name runs', async () => {
  const page = await openPhone(app)
  // As markup this would show the words 科技大厦 alone, and the broken image would run its handler.
  // The wait below looks for the whole string as visible text, which is there only if the name was
  // put in as text.
  const name = '<img src=x onerror="document.title=\'ran\'"><a href="https://elsewhere.example">科技大厦</a>'
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 37.87, longitude: 112.55 })
  await page.route('**/config.json', (route) => route.fulfill({ json: { mapKey: 'key', mapCentre: [37.87, 112.55] } }))
  await page.route('https://*.tianditu.gov.cn/**', (route) =>
    route.request().url().includes('geocoder') ? route.fulfill({ json: { result: { addressComponent: { poi: name } } } }) : route.abort(),
  )
  // The page had loaded before the routes were set. The reload sends what it asks at its start
  // through them.
  await page.reload()
  await page.getByPlaceholder('请输入账号').waitFor()
  await page.evaluate("import('/src/host/windows.ts').then(({ openWindow }) => void openWindow('models/map/position'))")
  await page.locator('.leaflet-popup-content').getByText(name).waitFor()
  await screenshot(page, 'position')
})

/** A phone, and what runs code of a page that is yet to come on it. */
async function openSources() {
  const page = await openPhone(app)
  await page.getByPlaceholder('请输入账号').waitFor()
  // The snippet goes in as a string and finds the modules and `tell` in its scope. `run` comes
  // back once the snippet has started its work, not when a question has been answered, so the test
  // can go on to answer it.
  const run = (code: string) =>
    page.evaluate(`(async () => {
      const files = ['common/common', 'common/maplib', 'common/maps/map', 'host/dialogs', 'host/windows']
      const [common, maplib, maps, dialogs, windows] = await Promise.all(files.map((file) => import('/src/' + file + '.ts')))
      const tell = (told) => (globalThis.told = [...(globalThis.told ?? []), told])
      ${code}
    })()`)
  return { page, run }
}

test('a question for a text waits for its turn, and a sheet may ask again', async () => {
  const { page, run } = await openSources()
  // Reading also empties the list, so each check sees just the answers given since the last one.
  // That is why the dismissed sheet further down yields an empty list and not the earlier answers.
  const told = () => page.evaluate('globalThis.told?.splice(0)')
  const prompt = 'void common.showPrompt("改名", "新的名称", "请输入", "1号梯", ["不改", "改名"], tell)'
  const input = page.locator('[name=promptBtn]')

  await run(`void dialogs.alertDialog("先读这一句"); ${prompt}`)
  await page.getByText('先读这一句').waitFor()
  expect(await input.count()).toBe(0)
  await answer(page, '确定')
  // The field has the focus without a tap, so the typed 乙 lands behind the given 1号梯 and the
  // answer is 1号梯乙.
  await expect.poll(() => input.evaluate((field) => field === document.activeElement)).toBe(true)
  await screenshot(page, 'prompt')
  await page.keyboard.type('乙')
  await answer(page, '改名')
  await expect.poll(told).toEqual([{ index: '1', value: '1号梯乙' }])

  // A window that is opening holds the question back as well. Half a second is given for it to
  // appear wrongly, and closing the window lets it come. The first button answers with index 0 and
  // an empty value, not with the text in the field.
  await run(`windows.openWindow("models/login/question", {}, { first: true }); ${prompt}`)
  await page.locator('#window-question h1').waitFor()
  await page.waitForTimeout(500)
  expect(await input.isVisible()).toBe(false)
  await run('windows.findWindow("question").close()')
  await answer(page, '不改')
  await expect.poll(told).toEqual([{ index: '0', value: '' }])

  await run(prompt)
  await input.click()
  // A tap beside the sheet closes it, and the callback is not called at all.
  await page.touchscreen.tap(20, 20)
  await input.waitFor({ state: 'hidden' })
  expect(await told()).toEqual([])

  // The second sheet is asked for from within the answer to the first, so closing the first must
  // not take the second with it.
  await run('common.getActionSheet(["甲", "乙"], [1, 2], (first) => common.getActionSheet(["丙", "丁"], [3, 4], (second) => tell([first, second])))')
  await page.getByRole('button', { name: '乙' }).click()
  await page.getByRole('button', { name: '丙' }).click()
  await expect.poll(told).toEqual([[{ chooseText: '乙', chooseValue: 2 }, { chooseText: '丙', chooseValue: 3 }]])
  await page.getByRole('button', { name: '丙' }).waitFor({ state: 'hidden' })
})

test('a month is entered in both of its fields, and "/" in one', async () => {
  const { page, run } = await openSources()
  const names = ['P2_9_4_1', 'P2_9_4_2']
  await run(`for (const name of ${JSON.stringify(names)}) {
    const field = Object.assign(document.createElement('input'), { name, value: '2027-05' })
    field.onclick = () => common.setDateMonthAndXieGang(field)
    document.querySelector('.window').prepend(field)
  }`)
  const values = () => Promise.all(names.map((name) => page.locator(`[name=${name}]`).inputValue()))
  // The rows build on each other. A month goes into both fields whichever was tapped, while the
  // stroke changes the tapped one alone: after the third row the other still holds 2027-07 from
  // the second.
  for (const [name, month, button, entered] of [
    ['P2_9_4_1', '06月', '确认', ['2027-06', '2027-06']],
    ['P2_9_4_2', '07月', '确认', ['2027-07', '2027-07']],
    ['P2_9_4_1', '08月', '填写“/”', ['/', '2027-07']],
  ] as const) {
    await page.locator(`[name=${name}]`).click()
    await page.getByRole('button', { name: month }).click()
    await page.waitForTimeout(500)
    await page.getByRole('button', { name: button }).click()
    await expect.poll(values).toEqual(entered)
    await page.getByText('请选择日期').waitFor({ state: 'detached' })
  }
})

test('lifts on a map show as counts, and where they are too few for one not at all', async () => {
  const { page, run } = await openSources()
  // A call without a map has to pass quietly; an error in it would reject the whole snippet.
  await run(`
    maplib.clusterLifts(undefined, {})
    const place = document.body.appendChild(document.createElement('div'))
    place.style.cssText = 'position: fixed; inset: 0; z-index: 1'
    const { map } = maps.createMap(place, [37.87, 112.55], 12)
    const markers = [[37.87, 112.55], [37.871, 112.551], [37.9, 112.6]].map((position) => ({ position, liftbrand: '甲', info: '' }))
    maplib.clusterLifts(map, { markers, minClusterSize: 2, maintManageClickHandler() {} })
    globalThis.map = map`)
  const shown = () => page.locator('.lift-count, .lift-label').allInnerTexts()
  expect(await shown()).toEqual(['2'])
  await page.evaluate('void map.setZoom(19, { animate: false })')
  await expect.poll(shown).toEqual(['甲', '甲', '甲'])
})
