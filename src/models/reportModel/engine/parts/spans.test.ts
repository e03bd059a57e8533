/*
 * Checks that spans within the limits pass unchanged and that huge ones are cut.
 */
import { expect, test } from 'vitest'
import { endSpans } from './spans'

const cells = (count: number, columns = 1, rows = 1) => Array.from({ length: count }, () => ({ columns, rows }))

test('a table of 41 columns stays as it is', () => {
  const table = [cells(1, 41), [...cells(1, 1, 2), ...cells(8, 5)], cells(40), ...Array.from({ length: 9 }, () => cells(41))]
  expect(endSpans(table)).toEqual(table)
})

test('cells that reach far beyond each other end where the table does', () => {
  const table = endSpans(Array.from({ length: 140 }, () => cells(2, 1000, 999)))
  // The first cell takes 100 columns and all 140 rows; its neighbour and both cells of the 139
  // rows below lie past the limit and shrink to 1 by 1.
  expect(table[0]).toEqual([{ columns: 100, rows: 140 }, { columns: 1, rows: 1 }])
  expect(table.slice(1).flat()).toEqual(cells(278))
})
