import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { goBack } from './backKey'
import { findWindow, frames, frontWindow, installPages, mayCover, openWindow } from './windows'

installPages(async (address) => {
  if (address === 'models/late') await new Promise((resolve) => setTimeout(resolve, 60_000))
  return address === 'models/none' ? undefined : { component: { name: address } }
})
afterEach(() => [...frames].forEach((frame) => frame.window.close()))

const stack = () => frames.map((frame) => frame.window.id)

test('an open window comes to the front as it is', () => {
  const first = openWindow('models/a', { liftId: 1 })
  openWindow('models/b')
  expect(openWindow('models/a', { liftId: 1 })).toBe(first)
  expect(stack()).toEqual(['b', 'a'])

  // One that only shows something makes room for another lift; one with unsaved entries does not.
  const again = openWindow('models/a', { liftId: 2 })
  again.keepWhile(() => true)
  expect(openWindow('models/a', { liftId: 3 }).param('liftId')).toBe('2')
  expect(stack()).toEqual(['b', 'a'])
  again.hide()
  expect(frontWindow()?.id).toBe('b')
})

test('a window that has closed leaves the next one with its id alone', () => {
  const first = openWindow('models/a', { liftId: 1 })
  first.close()
  openWindow('models/b')
  const next = openWindow('models/a', { liftId: 2 })
  first.close()
  first.show()
  expect(stack()).toEqual(['b', 'a'])
  expect(frontWindow()).toBe(next)
})

test('a login that others wait for stays in front, and nothing but its own covers it', () => {
  const sheet = openWindow('models/sheet')
  const login = openWindow('models/login', {}, { first: true })
  const record = openWindow('models/record')
  sheet.show()
  expect(stack()).toEqual(['record', 'sheet', 'login'])
  expect([undefined, record, login].map(mayCover)).toEqual([false, false, true])
  openWindow('models/help', {}, { first: true })
  expect(frontWindow()?.id).toBe('help')
  findWindow('help')!.close()
  login.close()
  record.close()
  expect([undefined, record, sheet].map(mayCover)).toEqual([true, false, true])
})

test('what is no value is none', () => {
  const { param } = openWindow('models/a', { a: undefined, b: null, c: 'undefined', d: 0 })
  expect(['a', 'b', 'c', 'd', 'e'].map(param)).toEqual(['', '', '', '0', ''])
})

test('a reload makes the page anew: without its tab pages, its back action and its listeners', async () => {
  const window = openWindow('models/a')
  const heard = vi.fn()
  window.on('said', heard)
  window.onBack(heard)
  openWindow('models/tab', {}, { parent: 'a' })
  goBack()
  window.send('said', { text: 'hello' })
  expect(heard.mock.calls).toEqual([[], [{ text: 'hello' }]])

  window.reload()
  window.send('said')
  expect(stack()).toEqual(['a'])
  expect(frames[0]!.life).toBe(1)
  goBack()
  expect(stack()).toEqual([])
  expect(heard).toHaveBeenCalledTimes(2)
})

test('a page whose file gets no answer says so after a while, and shows all the same once it comes', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  openWindow('models/late')
  await vi.advanceTimersByTimeAsync(19_000)
  expect(frames[0]!.trouble).toBeUndefined()
  await vi.advanceTimersByTimeAsync(1000)
  expect(frames[0]!.trouble).toBe('failed')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(frames[0]!.component).toEqual({ name: 'models/late' })
})

test('a page that does not exist has its window all the same', async () => {
  openWindow('models/none')
  await expect.poll(() => frames[0]).toMatchObject({ trouble: 'missing', component: undefined })
})
