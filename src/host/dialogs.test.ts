/*
 * Checks that work tied to a page that closes meanwhile still runs to its end, but hands neither
 * result nor error to its caller.
 */
import { expect, test, vi } from 'vitest'
import { waiting, waitingFor } from './dialogs'
import { openWindow } from './windows'

test.each([
  ['succeeds', async () => undefined],
  ['fails', async () => Promise.reject(new Error())],
])('a page that has closed goes on with nothing when its work %s', async (_, work) => {
  const page = openWindow('models/record')
  const goesOn = vi.fn()
  const end = vi.fn(work)
  waiting(() => new Promise((resolve) => setTimeout(() => resolve(end()))), { page }).then(goesOn, goesOn)
  expect(waitingFor.value).toHaveLength(1)
  page.close()
  expect(waitingFor.value).toEqual([])
  await vi.waitFor(() => expect(end).toHaveBeenCalled())
  // One more round of timers gives a promise that settled after all the time to reach `goesOn`.
  await new Promise((resolve) => setTimeout(resolve))
  expect(goesOn).not.toHaveBeenCalled()
})
