import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { digest, sha1 } from './sha1'

test('both ways give the digest that the server compares', async () => {
  // The lengths around a block's end are where the padding goes wrong.
  for (const text of ['', 'abc', 'lift2026', '密码', ...[55, 56, 63, 64, 119, 120].map((length) => 'x'.repeat(length))]) {
    const wanted = createHash('sha1').update(text).digest('hex')
    expect(await sha1(text)).toBe(wanted)
    expect(Buffer.from(digest(new TextEncoder().encode(text)).buffer).swap32().toString('hex')).toBe(wanted)
  }
})
