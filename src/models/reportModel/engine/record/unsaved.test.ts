/*
 * Mounts a bare page whose entries useKept tries to put aside in a storage that refuses each
 * write, then flips page.unsaved and counts the alerts. The steps build on one another, since the
 * same page stays open.
 */
import { defineComponent, nextTick, reactive } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { alertDialog } from '@/host/dialogs'
import { runUndrawn } from '@/host/undrawnWindows'
import { openWindow } from '@/host/windows'
import { useKept } from './unsaved'

const full = () => {
  throw new Error('no room')
}
vi.mock('@/host/storage', () => ({ appStorage: { get: () => '', set: () => full(), remove: () => undefined } }))
vi.mock('@/host/dialogs', () => ({ alertDialog: vi.fn() }))
vi.stubGlobal('document', new EventTarget())
vi.stubGlobal('addEventListener', () => undefined)

const page = reactive({ values: {}, known: [], contested: {}, unsaved: false, unkept: false })
const Page = defineComponent(() => {
  useKept('entries', page, { keep: () => ({}), show: () => undefined, hasArrived: () => false })
  return () => null
})

afterEach(() => void vi.useRealTimers())

it('says on a full device that nothing is put aside: once for the entries since the latest save, whatever others change meanwhile', async () => {
  vi.useFakeTimers()
  runUndrawn(async () => ({ component: Page }))
  openWindow('page')
  await vi.advanceTimersByTimeAsync(0)
  /** How often it says so within some minutes. */
  const said = async (...unsaved: boolean[]) => {
    vi.mocked(alertDialog).mockClear()
    for (const now of unsaved) page.unsaved = now
    // Values set before this flush count as one change: after false and true the watcher that
    // resets isTold sees none.
    await nextTick()
    // Covers the try after one second and 15 ticks of the 20-second clock, so a count of 1 means
    // the repeated failures stayed silent.
    await vi.advanceTimersByTimeAsync(300_000)
    return vi.mocked(alertDialog).mock.calls.length
  }
  expect(await said(true)).toBe(1)
  // The page shows another's record, and then these entries in it.
  expect(await said(false, true)).toBe(0)
  // Without unsaved entries nothing is written, and unkept stays true because only a successful
  // write clears it.
  expect([await said(false), page.unkept]).toEqual([0, true])
  expect(await said(true)).toBe(1)
})
