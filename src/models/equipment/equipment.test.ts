import { expect, test } from 'vitest'
import { floorCounts } from './liftData'
import { itemsOf, nextState, type VisitItem } from './visitItems'

test('a tap moves a maintenance item through its four states', () => {
  expect(['1', 2, '3', '4', '', null, 0].map(nextState)).toEqual([2, 3, 4, 1, 1, 1, 1])
})

test('a part of the lift shows its own items, and 0 shows all', () => {
  const items = ['1', '2', 2].map((partType) => ({ partType }) as VisitItem)
  expect([0, 1, 2, 4].map((part) => itemsOf(items, part).length)).toEqual([3, 1, 2, 0])
})

test('unknown floors, stops and doors count as none', () => {
  expect(floorCounts({ liftFloor: 12, liftStation: '12' })).toBe('12层/12站/0门')
  expect(floorCounts({ liftFloor: null })).toBe('0层/0站/0门')
})
