import { expect, test, vi } from 'vitest'
import { post } from './http'

/** Brings an answer in pieces, 15 seconds apart; at /stalled the last one stays away. */
const fetchSlowly: typeof fetch = async (address, options) => {
  const signal = options!.signal!
  const pieces = ['{"flag"', ':', '"1', '"', '}']
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>({
    start: (answer) => signal.addEventListener('abort', () => answer.error(signal.reason)),
    async pull(answer) {
      await new Promise((resolve) => setTimeout(resolve, 15_000))
      if (pieces.length === 1 && address === '/stalled') return
      answer.enqueue(new TextEncoder().encode(pieces.shift()))
      if (!pieces.length) answer.close()
    },
  })
  return new Response(body)
}

test('a slow answer is awaited as long as more of it comes', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', fetchSlowly)
  const answers = Promise.allSettled([post('/slow', ''), post('/stalled', '')])
  await vi.advanceTimersByTimeAsync(100_000)
  expect(await answers).toMatchObject([{ value: { status: 200, body: { flag: '1' } } }, { status: 'rejected' }])
})
