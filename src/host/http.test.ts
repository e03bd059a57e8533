/*
 * Checks on a fake clock how long a request is awaited: by the gaps between the pieces of an
 * answer, and by whether earlier requests were answered. The second test needs its cases in this
 * order, since the times of the last answer and the last vain wait outlive each request.
 */
import { expect, test, vi } from 'vitest'
import { post } from './http'

vi.useFakeTimers()

/** Brings an answer in pieces, 15 seconds apart; at /stalled the last one stays away. */
const fetchSlowly: typeof fetch = async (address, options) => {
  const signal = options!.signal!
  const pieces = ['{"flag"', ':', '"1', '"', '}']
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>({
    // This response is made by hand, so the abort must be passed on to its body, or reading it
    // would never end.
    start: (answer) => signal.addEventListener('abort', () => answer.error(signal.reason)),
    async pull(answer) {
      await new Promise((resolve) => setTimeout(resolve, 15_000))
      // Neither a piece nor an end: the fourth piece came at 60 seconds, so the request gives up
      // at 80.
      if (pieces.length === 1 && address === '/stalled') return
      answer.enqueue(new TextEncoder().encode(pieces.shift()))
      if (!pieces.length) answer.close()
    },
  })
  return new Response(body)
}

test('a slow answer is awaited as long as more of it comes', async () => {
  vi.stubGlobal('fetch', fetchSlowly)
  const answers = Promise.allSettled([post('/slow', ''), post('/stalled', '')])
  await vi.advanceTimersByTimeAsync(100_000)
  // The slow answer takes 5 × 15 = 75 seconds in all, yet no gap reaches 20.
  expect(await answers).toMatchObject([{ value: { status: 200, body: { flag: '1' } } }, { status: 'rejected' }])
})

test('a wait that has run out shortens the next ones, until an answer comes', async () => {
  const never = 1e9
  // Milliseconds until the server answers, and those that the app waits.
  for (const [answer, waited] of [[never, 3000], [never, 250], [200, 200], [2900, 2900], [never, 3000], [never, 250]] as const) {
    vi.stubGlobal('fetch', () => new Promise((resolve) => setTimeout(resolve, answer, new Response('{}'))))
    const start = performance.now()
    // The time is taken as the promise settles, not after the full 3000 ms have been played.
    const asked = post('/', '', {}, 3000).then(() => true, () => false).then((answered) => [answered, performance.now() - start])
    await vi.advanceTimersByTimeAsync(3000)
    expect(await asked).toEqual([answer !== never, waited])
  }
})
