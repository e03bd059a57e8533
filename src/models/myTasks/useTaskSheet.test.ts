/*
 * Drives a task sheet against a server that the tests play themselves. Every request parks its
 * resolver in asked, so a test decides when answers come and in which order. After answering, a
 * timeout of zero lets the promise chains inside the sheet run on before anything is checked. The
 * queue and the mocks are shared by all tests: a test has to empty the queue, or it answers
 * requests left over from another.
 */
import { expect, test, vi } from 'vitest'
import type { AppWindow } from '@/host/windows'
import { renewCopies } from './downloads'
import { taskSheets } from './sheets'
import { useTaskSheet } from './useTaskSheet'

/**
 * Vitest moves vi.mock above the imports, so what its factories use has to be hoisted with it.
 */
const asked = vi.hoisted(() => [] as ((data: unknown) => void)[])
/**
 * A falsy answer becomes a request that was stopped, which makes the sheet neither warn nor turn
 * to the device's copies.
 */
const postAjax = vi.hoisted(() =>
  vi.fn((_path: string, _fields: Record<string, string>) =>
    new Promise((resolve) => asked.push((data) => resolve(data ? { ok: true, data, message: '' } : { ok: false, why: 'stopped', message: '' })))),
)
vi.mock('@/common/postAjax', () => ({ postAjax }))
vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('./downloads', () => ({ renewCopies: vi.fn() }))

const page = { param: () => '5', keepWhile() {}, onBack() {} } as unknown as AppWindow

test.each(Object.keys(taskSheets))('%s: a late answer never takes the place of a newer one', async (name) => {
  asked.length = 0
  const sheet = useTaskSheet(taskSheets[name]!, page)
  sheet.load()
  // Takes the resolvers of the first load out of the queue, which then fills with those of the
  // second alone.
  const first = asked.splice(0)
  sheet.load()
  // The newer requests are answered first. The older answers come after them and must be dropped,
  // because their turn is no longer the latest.
  for (const [generation, answers] of [['new', asked], ['old', first]] as const) {
    // The same lifts go under both names, as a sheet reads one or the other by its kind.
    const lifts = [{ liftAlias: generation }]
    for (const answer of answers) answer({ userName: generation, vqStaskInfoList: lifts, vqStaskRepeatList: lifts })
    await new Promise((resolve) => setTimeout(resolve))
  }
  expect([sheet.task.userName, sheet.lifts?.[0]?.liftAlias, sheet.loading]).toEqual(['new', 'new', false])
})

test('the device\'s copies are renewed as a whole until that has worked, then the lifts alone, and nothing without an answer', async () => {
  const sheet = useTaskSheet(taskSheets.taskManage!, page)
  vi.mocked(renewCopies).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  // Round by round: no answer, so nothing is renewed; a whole renewal, which fails; a whole one
  // again, which works; no answer; then the lifts alone.
  for (const data of [undefined, {}, {}, undefined, {}]) {
    sheet.load()
    for (const answer of asked.splice(0)) answer(data)
    await new Promise((resolve) => setTimeout(resolve))
    sheet.renewCopies()
  }
  // Renewals are chained on a promise and run after the call has returned, so they have to be
  // waited for.
  await vi.waitFor(() => expect(vi.mocked(renewCopies).mock.calls).toEqual([['5', false, true], ['5', false, true], ['5', false, false]]))
})

test('a task that has been changed here is copied as a whole once more', async () => {
  const sheet = useTaskSheet(taskSheets.taskManage!, page)
  // The reset also drops the calls that the test before has recorded.
  vi.mocked(renewCopies).mockReset().mockResolvedValue(true)
  // The methods can be called apart from the sheet because they use its variable and not this.
  // Saving brings no lifts, so the renewal right after it does nothing; it only makes the one
  // after the next load a whole one.
  for (const step of [sheet.load, sheet.load, sheet.save, sheet.load]) {
    void step()
    for (const answer of asked.splice(0)) answer({})
    await new Promise((resolve) => setTimeout(resolve))
    sheet.renewCopies()
  }
  await vi.waitFor(() => expect(vi.mocked(renewCopies).mock.calls.map(([, , whole]) => whole)).toEqual([true, false, true]))
})

test('a date is sent as the sheet shows it, without the time that a server has added', async () => {
  const sheet = useTaskSheet(taskSheets.taskManageFj!, page)
  sheet.load()
  // The second text is no date and has to go back just as it came.
  for (const answer of asked.splice(0)) answer({ rtestDate: '2027-01-05 00:00:00', resvDate: '待定' })
  await new Promise((resolve) => setTimeout(resolve))
  // The request stays unanswered: its fields are recorded as soon as it is sent.
  void sheet.save()
  expect(postAjax.mock.lastCall![1]).toEqual({ tinfoId: '5', rtestDate: '2027-01-05', resvDate: '待定' })
})
