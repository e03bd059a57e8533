import { expect, test } from 'vitest'
import type { Regulation } from './clauses'
import { traction } from './traction'

const bothLifts =
  '1.4:12345 2.1:12 2.5:1 2.6:2 2.7:234 2.8:246789 2.9:234 2.10:2 2.11:1 ' +
  '3.4:34 3.5:34 3.7:12 3.10:1 3.11:1 3.12:13 3.14:2 3.15:345 4.1:12 4.3:3 4.5:12 4.6:2 4.8:12 4.9:1 4.10:1 ' +
  '5.1:1 5.2:1 5.3:123 5.5:1 5.6:1 6.3:12 6.4:1 6.5:1 6.6:1 6.7:1 6.8:1 6.9:12 6.10:12 6.11:12 6.12:12 ' +
  '8.1:1 8.2:1 8.3:12 8.4:2 8.5:1 8.6:1 8.7:123 8.9:1 8.10:1 8.11:1 8.12:1 8.13:1'

/** The sub-items that each form shows, with commas where their numbers aren't single digits. */
const forms: [string, Regulation, string][] = [
  ['lift with a machine room', traction, `${bothLifts} 2.1:3 2.7:5`],
  ['lift without a machine room', traction, `${bothLifts} 2.8:5 7.1:24 7.2:23 7.3:2345 7.4:2`],
]

test.each(forms)('every sub-item of a %s has its requirement', (_, { items }, numbers) => {
  const missing = numbers.split(' ').flatMap((entry) => {
    const [item, subs] = entry.split(':') as [string, string]
    return subs.split(subs.includes(',') ? ',' : '').filter((sub) => !items[item]?.subs[sub]?.text).map((sub) => `${item}(${sub})`)
  })
  expect(missing).toEqual([])
})
