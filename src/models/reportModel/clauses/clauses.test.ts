/*
 * Checks the wording of the regulations against the numbers that the forms show. Each list below
 * is a compact string of items with their sub-items; the first test takes it apart and looks up
 * the text of every entry, collecting those without one. The second test searches whole
 * regulations for a mark that new installations must not have.
 */
import { expect, test } from 'vitest'
import type { Regulation } from '../engine/form/regulation'
import { dumbwaiter, dumbwaiterSupervision } from './dumbwaiter'
import { escalator, escalatorSupervision } from './escalator'
import { traction, tractionSupervision } from './traction'

/**
 * Each entry is an item, a colon and its sub-items, one digit each: "2.8:246789" stands for
 * 2.8(2), 2.8(4), 2.8(6) and so on. An item may occur again, so a form can add "2.1:3" to the
 * "2.1:12" here.
 */
const bothLifts =
  '1.4:12345 2.1:12 2.5:1 2.6:2 2.7:234 2.8:246789 2.9:234 2.10:2 2.11:1 ' +
  '3.4:34 3.5:34 3.7:12 3.10:1 3.11:1 3.12:13 3.14:2 3.15:345 4.1:12 4.3:3 4.5:12 4.6:2 4.8:12 4.9:1 4.10:1 ' +
  '5.1:1 5.2:1 5.3:123 5.5:1 5.6:1 6.3:12 6.4:1 6.5:1 6.6:1 6.7:1 6.8:1 6.9:12 6.10:12 6.11:12 6.12:12 ' +
  '8.1:1 8.2:1 8.3:12 8.4:2 8.5:1 8.6:1 8.7:123 8.9:1 8.10:1 8.11:1 8.12:1 8.13:1'

/**
 * Commas are needed as soon as one number of an entry is longer than a digit: without them 10
 * would be read as 1 and 0.
 */
const bothSupervised =
  '1.1:1,2,3,4,4.1,4.2,4.3,4.4,4.5,4.6,4.7,4.8,4.9,4.10,4.11,4.12,4.13,4.14,5,6 1.2:1234567 1.3:1234567 1.4:12345 ' +
  '2.1:12 2.2:1 2.3:12 2.5:123 2.6:123 2.7:1234 2.8:1,2,3,4,6,7,8,9,10,11 2.9:1234 2.10:12 2.11:1 2.12:12 2.13:12 ' +
  '3.1:1 3.2:12 3.4:1234 3.5:1234 3.6:1234 3.7:12 3.8:1 3.9:12 3.10:1 3.11:1 3.12:1234 3.13:123 3.14:12 3.15:12345 3.16:1 ' +
  '4.1:123 4.2:1234 4.3:123 4.4:1 4.5:12 4.6:12 4.7:12 4.8:12 4.9:1 4.10:1 4.11:12 5.1:1 5.2:1 5.3:123 5.5:1 5.6:1 ' +
  '6.1:1 6.2:1 6.3:12 6.4:1 6.5:1 6.6:1 6.7:1 6.8:1 6.9:12 6.10:12 6.11:12 6.12:1 ' +
  '8.1:1 8.2:1 8.3:12 8.4:1 8.5:1 8.6:1 8.7:123 8.8:1 8.9:1 8.10:1 8.11:1 8.12:1 8.13:1'

/** Those of both its forms: the periodic one alone asks for 2.8(3) and 7.1(2). */
const anyDumbwaiter =
  '1.1:1,2,3,4,4.1,4.2,4.3,4.4,4.5,4.6,4.7,4.8,4.9,5,6,7 1.2:1234567 1.3:123456 1.4:12345 ' +
  '2.1:1234 2.2:1 2.3:1234 2.4:1 2.5:1234 2.6:123456 2.7:1234 2.8:123 2.9:12 ' +
  '3.1:1 3.2:12 3.3:123 3.4:1 3.5:1 3.6:12 3.7:1234 3.8:12 3.9:12 3.10:1 4.1:1 4.2:1 4.3:1 4.4:12 4.5:12 4.6:1 4.7:12 4.8:1 ' +
  '5.1:1 5.2:1 5.3:12 5.4:1 5.5:1 6.1:1 6.2:1 6.3:1 6.4:1 6.5:1 6.6:1 6.7:123 6.8:12 6.9:1 7.1:12 7.2:1 7.3:1 7.4:1 7.5:12 7.6:1 7.7:1'

const supervisedEscalator =
  '1.1:1,2,3,4,4.1,4.2,4.3,4.4,4.5,4.6,4.7,4.8,4.9,5,6 1.2:1234567 1.3:123456 1.4:12345 ' +
  '2.1:12 2.2:1 2.3:1 2.4:1 2.5:1 2.6:1 2.7:1 2.8:12 2.9:1 2.10:1 2.11:1 2.12:1 2.13:1 2.14:12 2.15:12 ' +
  '3.1:1 3.2:12 3.3:1 3.4:1 3.5:1 3.6:1 4.1:1 4.2:123 4.3:1 4.4:1 4.5:1 4.6:1 4.7:1 5.1:1 ' +
  '6.1:1 6.2:1 6.3:12 6.4:12 6.5:12 6.6:1 6.7:12 6.8:12 6.9:1 6.10:1 6.11:12 6.12:12 6.13:12 ' +
  '7.1:123 7.2:123 8.1:1 8.2:1 9.1:1 9.2:1 10.1:1 10.2:1 10.3:12'

/** The sub-items that each form shows, with commas where their numbers aren't single digits. */
const forms: [string, Regulation, string][] = [
  ['lift with a machine room', traction, `${bothLifts} 2.1:3 2.7:5`],
  ['lift without a machine room', traction, `${bothLifts} 2.8:5 7.1:24 7.2:23 7.3:2345 7.4:2`],
  ['supervised lift with a machine room', tractionSupervision, `${bothSupervised} 2.1:3 2.3:3 2.4:1 2.6:4 2.7:5`],
  ['supervised lift without a machine room', tractionSupervision, `${bothSupervised} 2.8:5 7.1:1234 7.2:123 7.3:12345 7.4:12`],
  ['dumbwaiter', dumbwaiter, anyDumbwaiter],
  // The periodic record shows some of these and no others.
  ['escalator', escalator, supervisedEscalator],
]

test.each(forms)('every sub-item of a %s has its requirement', (_, { items }, numbers) => {
  // Without a comma the separator is empty and splits into single characters. An unknown item, an
  // unknown sub-item and an empty text all count as missing, and are reported in the form
  // "2.8(5)".
  const missing = numbers.split(' ').flatMap((entry) => {
    const [item, subs] = entry.split(':') as [string, string]
    return subs.split(subs.includes(',') ? ',' : '').filter((sub) => !items[item]?.subs[sub]?.text).map((sub) => `${item}(${sub})`)
  })
  expect(missing).toEqual([])
})

// Searching the serialized regulation covers its titles, marks and notes alike, wherever the sign
// might stand.
test('nothing may be left out of a new installation', () => {
  for (const regulation of [tractionSupervision, escalatorSupervision, dumbwaiterSupervision]) expect(JSON.stringify(regulation)).not.toContain('★')
})
