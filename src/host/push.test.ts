/*
 * Feeds the receiver lines that are broken, null or without a payload, and expects just the whole
 * message to arrive.
 */
import { expect, test, vi } from 'vitest'
import { receivePushes } from './push'

vi.stubGlobal('navigator', {})

test('an unreadable message does not hold up the next one', async () => {
  // The empty last entry ends the message before it with a line break; without one it would stay
  // in the buffer.
  const lines = ['{"title":', 'null', '{"title":"电梯检验"}', '{"title":"电梯检验","payload":{"sendId":"9"}}', '']
  const arrived: unknown[] = []
  const stop = receivePushes({
    connect: async () => new Response(lines.join('\n')),
    arrived: ({ payload }) => arrived.push(payload.sendId),
    tapped: () => {},
  })
  await expect.poll(() => arrived).toEqual(['9'])
  stop()
})
