import { afterAll, expect, test } from 'vitest'
import { calls, practice, screenshot, startApp } from './app'
import { as, back, field, front, openRecord, openTask, says, tap } from './road'

const upload = '/hqlx/file/uploadBusiFile'

const app = await startApp()
afterAll(app.close)

test('a person signs with a finger, and the record shows the file that was uploaded', async () => {
  const page = await as(app, 'jianyan36')
  await openTask(page, '005')
  await openRecord(page)
  const signature = field(page, 'cooperateMan')
  await signature.click()
  await front(page).getByRole('heading', { name: '配合人员签名' }).waitFor()
  expect(await front(page).getByRole('button', { name: '确定' }).isDisabled()).toBe(true)

  const { x, y } = (await front(page).locator('.signature-pad').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [number, number][]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([right, down], id) => ({ x: x + right, y: y + down, id })) })
  const path = () => front(page).locator('.signature-pad path').getAttribute('d')
  await touch('touchStart', [50, 40])
  await touch('touchMove', [90, 60])
  // The hand touches the screen too.
  await touch('touchStart', [90, 60], [300, 200])
  await touch('touchMove', [120, 40], [310, 210])
  await touch('touchEnd')
  await touch('touchStart', [150, 30])
  await touch('touchEnd')
  const drawn = 'M50 40h.1L90 60L120 40M150 30h.1'
  expect(await path()).toBe(drawn)
  await screenshot(page, 'signature')

  await practice(app, { path: upload, how: 'refuse' })
  await tap(page, '确定')
  await says(page, '上传失败!')
  expect(await path()).toBe(drawn)
  await tap(page, '确定')
  const image = signature.getByRole('img')
  await expect.poll(() => image.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => [naturalWidth, naturalHeight])).toEqual([116, 46])
  const sent = (await calls(app, upload)).map(({ fields }) => fields.uuid)
  expect(new Set(sent).size).toBe(2)
  for (const uuid of sent) expect(uuid).toMatch(/^[\da-f]{14}4[\da-f]{4}[89ab][\da-f]{12}$/)

  const address = await image.getAttribute('src')
  await signature.click()
  await back(page)
  expect(await image.getAttribute('src')).toBe(address)
})
