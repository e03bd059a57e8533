import { beforeEach, expect, test, vi } from 'vitest'
import type { Answer } from './postAjax'
import { usePagedList } from './usePagedList'

type Reply = Partial<Answer<unknown>>
const { said, asked } = vi.hoisted(() => ({ said: [] as string[], asked: [] as { fields: Record<string, unknown>; answer: (reply: Reply) => void }[] }))
vi.mock('@/host/dialogs', () => ({ toast: (text: string) => said.push(text) }))
vi.mock('./postAjax', () => ({
  noNetwork: '网络连接异常!',
  postAjax: (_: string, fields: Record<string, unknown>) => new Promise((answer) => asked.push({ fields, answer })),
}))

const page = (name: string, total = 25): Reply => ({ ok: true, data: { rows: [name], total }, message: '' })
const failed: Reply = { ok: false, why: 'failed', message: '' }
const refused: Reply = { ok: false, why: 'refused', message: '服务器拒绝' }

beforeEach(() => {
  said.length = 0
  asked.length = 0
})

test('the latest search wins, whichever reply comes last', async () => {
  let search = 'a'
  const list = usePagedList<string>({ path: '', fields: () => ({ search }) })
  const first = list.reload()
  search = 'ab'
  const second = list.reload()
  await list.more()
  expect(asked.map(({ fields }) => fields.search)).toEqual(['a', 'ab'])
  asked[1]!.answer(page('of ab'))
  await second
  asked[0]!.answer(page('of a'))
  await first
  expect(list).toMatchObject({ rows: ['of ab'], refreshing: false, finished: false })
})

test('after a search that failed, the next try is its first page and not the next of the rows before', async () => {
  const list = usePagedList<string>({ path: '', fields: () => ({}) })
  for (const [index, [load, reply]] of ([[list.reload, page('before')], [list.reload, failed], [list.more, page('found')]] as const).entries()) {
    const loaded = load()
    asked[index]!.answer(reply)
    await loaded
  }
  expect(asked.map(({ fields }) => fields.page)).toEqual([1, 1, 1])
  expect(list.rows).toEqual(['found'])
})

test('the last page ends the list', async () => {
  const list = usePagedList<string>({ path: '', fields: () => ({}) })
  for (const [index, load] of [list.reload, list.more, list.more].entries()) {
    expect(list.finished).toBe(false)
    const loaded = load()
    asked[index]!.answer(page(`page ${String(asked[index]!.fields.page)}`))
    await loaded
  }
  expect(list).toMatchObject({ rows: ['page 1', 'page 2', 'page 3'], finished: true })
})

test('what is shown is renewed page by page, and its next page follows', async () => {
  const list = usePagedList<string>({ path: '', fields: () => ({}) })
  const steps = [[list.reload, ['one']], [list.more, ['two']], [list.renew, ['new one', 'new two']], [list.more, ['three']]] as const
  for (const [load, names] of steps) {
    const before = asked.length
    const loaded = load()
    // The last answer may come first.
    for (const [index, name] of [...names.entries()].reverse()) asked[before + index]!.answer(page(name))
    await loaded
  }
  expect(asked.map(({ fields }) => [fields.page, fields.pageSize])).toEqual([1, 2, 1, 2, 3].map((page) => [page, 10]))
  expect(list).toMatchObject({ rows: ['new one', 'new two', 'three'], finished: true })
})

test('a list without a total goes on until a page comes short', async () => {
  const list = usePagedList<number>({ path: '', fields: () => ({}) })
  for (const [index, [load, count, finished]] of ([[list.reload, 10, false], [list.more, 10, false], [list.more, 3, true]] as const).entries()) {
    const loaded = load()
    asked[index]!.answer({ ok: true, data: { rows: Array(count).fill(index) }, message: '' })
    await loaded
    expect(list.finished).toBe(finished)
  }
  expect(list.rows).toHaveLength(23)
})

test('the device\'s rows stand in while the server is silent', async () => {
  vi.useFakeTimers()
  const list = usePagedList<string>({ path: '', fields: () => ({}), offline: async () => ['on the device'] })
  const loaded = list.reload()
  await vi.advanceTimersByTimeAsync(3000)
  expect(list).toMatchObject({ rows: ['on the device'], refreshing: true, finished: false })
  asked[0]!.answer(page('late'))
  await loaded
  expect(list.rows).toEqual(['late'])
  void list.reload()
  await vi.advanceTimersByTimeAsync(3000)
  expect(list.rows).toEqual(['late'])
  vi.useRealTimers()
})

test('a further page that did not come is asked for again where the list ends', async () => {
  const list = usePagedList<string>({ path: '', fields: () => ({}), offline: async () => ['on the device'] })
  for (const [index, [load, reply]] of ([[list.reload, page('one')], [list.more, failed], [list.more, page('two')]] as const).entries()) {
    const loaded = load()
    asked[index]!.answer(reply)
    await loaded
    expect(list.failed).toBe(reply === failed)
  }
  expect(asked.map(({ fields }) => fields.page)).toEqual([1, 2, 2])
  expect(list.rows).toEqual(['one', 'two'])
})

const noNetwork = ['网络连接异常!']
test.each([
  ['a failed first page', 1, failed, {}, ['on the device'], noNetwork],
  ['a failed first page with nothing on the device', 1, failed, { offline: async () => [] }, ['before'], noNetwork],
  ['a failed second page', 2, failed, {}, ['before'], noNetwork],
  ['a refused first page', 1, refused, {}, ['before'], noNetwork],
  ['a refused first page of a list that knows what to show', 1, refused, { offlineWhenRefused: true }, ['on the device'], []],
  ['a failed first page of such a list', 1, failed, { offlineWhenRefused: true }, ['on the device'], []],
])('%s', async (_, wanted, reply, options, rows, messages) => {
  const list = usePagedList<string>({ path: '', fields: () => ({}), offline: async () => ['on the device'], ...options })
  const before = list.reload()
  asked[0]!.answer(page('before'))
  await before
  const loaded = wanted === 1 ? list.reload() : list.more()
  asked[1]!.answer(reply)
  await loaded
  // Only the device's own rows are all there is.
  const finished = rows[0] === 'on the device'
  expect(list).toMatchObject({ rows, finished, failed: !finished, refreshing: false, loading: false })
  expect(said).toEqual(messages)
})

test.each([
  ['further pages end the list', 'more', [refused], { rows: ['one', 'two'], finished: true, failed: false }, []],
  ['a page that has gone meanwhile is empty', 'renew', [page('new one', 10), refused], { rows: ['new one'], finished: true, failed: false }, []],
  ['a page that must have rows leaves the list as it was', 'renew', [page('new one', 11), refused], { rows: ['one', 'two'], failed: true }, noNetwork],
  ['the network is no refusal', 'renew', [page('new one', 10), failed], { rows: ['one', 'two'], failed: true }, noNetwork],
] as const)('refused behind the first page: %s', async (_, load, replies, shown, messages) => {
  const list = usePagedList<string>({ path: '', fields: () => ({}) })
  for (const [step, answers] of [[list.reload, [page('one')]], [list.more, [page('two')]], [list[load], replies]] as const) {
    const loaded = step()
    for (const reply of answers) asked.shift()!.answer(reply)
    await loaded
  }
  expect(list).toMatchObject({ ...shown, refreshing: false, loading: false })
  expect(said).toEqual(messages)
})
