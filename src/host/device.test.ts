/*
 * Checks that a number keeps only digits, commas and a leading plus, so that a code like *#06#
 * becomes plain digits.
 */
import { expect, test } from 'vitest'
import { callLink } from './device'

test.each([
  ['13900001111', '13900001111'],
  ['0351-0000110', '03510000110'],
  ['(+86) 139 0000 1111', '+8613900001111'],
  ['0351-0000110,8001', '03510000110,8001'],
  ['**21*13900001111#', '2113900001111'],
  ['*#06#', '06'],
  ['139+0000+1111', '13900001111'],
])('the number %s is dialled as %s', (number, dialled) => {
  expect(callLink(number)).toBe(`tel:${dialled}`)
})
