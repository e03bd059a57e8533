import { expect, test, vi } from 'vitest'
import { inboxText, leaveRoom, pushedMessage, readInbox, unread, useInbox } from './inbox'

const push = (sendId: unknown, more = {}) => ({ sendId, taskId: 7, content: '有新任务', type: '3', state: '0', createDate: '2026-12-01', ...more })

/** Stores the messages one after another, each time in the text that the device keeps. */
const received = (payloads: Record<string, unknown>[], start = '') =>
  payloads.reduce((text, payload) => inboxText(readInbox(text).set(...pushedMessage(payload)!)), start)

const fromTop = (text: string) => [...readInbox(text).keys()].reverse()

test.each([
  [[15, 9, 120], ['120', '15', '9']],
  [['b', 15, 'a', 9], ['a', 'b', '15', '9']],
  // Ids of more than 32 bits, leading zeros and words that objects know.
  [[1608706800002, 5, 1608706800001, '05', '__proto__'], ['__proto__', '05', '1608706800002', '1608706800001', '5']],
])('messages %j are listed %j', (ids, listed) => {
  expect(fromTop(received(ids.map((id) => push(id))))).toEqual(listed)
})

test('a message that comes again replaces its entry where it stands', () => {
  const text = received([push('a', { state: '1' }), push('b', { state: '2' }), push('a', { content: '改期' })])
  expect(fromTop(text)).toEqual(['b', 'a'])
  expect(readInbox(text).get('a')).toEqual({ time: '2026-12-01', id: '7', val: '改期', type: '3', state: '0' })
  expect(unread(readInbox(text))).toBe(1)
})

test('an unreadable store is empty, and a message without an id is none', () => {
  expect(readInbox('{"a":').size + readInbox('').size + readInbox('[1]').size).toBe(0)
  expect(pushedMessage({ content: '无编号' })).toBeUndefined()
})

test('a long inbox loses its oldest messages, those that were read first', () => {
  const long = (sendId: number, state: string) => push(sendId, { state, content: 'x'.repeat(100_000) })
  // The oldest three are unread, read and unread; the text has room for nine.
  const payloads = Array.from({ length: 11 }, (_, index) => long(index + 1, ['0', '1'][index] ?? '0'))
  const text = received(payloads)
  expect(fromTop(text)).toEqual(['11', '10', '9', '8', '7', '6', '5', '4', '3'])
  expect(text.length).toBeLessThanOrEqual(1_000_000)
  expect(fromTop(received([...payloads.slice(0, 9), long(10, '0')]))).toEqual(['10', '9', '8', '7', '6', '5', '4', '3', '1'])
})

test('the inboxes of many people leave room together, and short ones stay whole', () => {
  const long = received(Array.from({ length: 9 }, (_, index) => push(index + 1, { content: 'x'.repeat(100_000) })))
  const short = received([push(1)])
  const stored: Record<string, string> = { 'app.msg1': short, ...Object.fromEntries([2, 3, 4, 5, 6].map((staffId) => [`app.msg${staffId}`, long])) }
  const methods = { getItem: (key: string) => stored[key], setItem: (key: string, text: string) => (stored[key] = text) }
  vi.stubGlobal('localStorage', new Proxy(stored, { get: (_, name) => methods[name as 'getItem'] }))
  leaveRoom()
  expect(Object.values(stored).map(fromTop)).toEqual([['1'], ...Array(5).fill(['9', '8', '7'])])
})

test('messages that come together are stored together', async () => {
  const setItem = vi.fn()
  vi.stubGlobal('localStorage', { getItem: () => '', setItem })
  const { inbox, change } = useInbox('7')
  for (const id of ['1', '2', '3']) change((messages) => messages.set(...pushedMessage(push(id))!))
  await Promise.resolve()
  expect([inbox.value.size, setItem.mock.calls.length]).toEqual([3, 1])
})

test('what comes while the storage is full is shown, and stored once there is room', async () => {
  vi.useFakeTimers()
  let stored = ''
  let full = true
  const setItem = (_: string, text: string) => {
    if (full) throw new DOMException('', 'QuotaExceededError')
    stored = text
  }
  vi.stubGlobal('localStorage', { getItem: () => stored, setItem })
  const { inbox, change } = useInbox('7')
  for (const id of ['1', '2']) change((messages) => messages.set(...pushedMessage(push(id))!))
  await Promise.resolve()
  expect([[...inbox.value.keys()], stored]).toEqual([['1', '2'], ''])
  full = false
  vi.runAllTimers()
  expect(fromTop(stored)).toEqual(['2', '1'])
  vi.useRealTimers()
})
