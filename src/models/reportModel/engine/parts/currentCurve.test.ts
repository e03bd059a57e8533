/*
 * Compares the curves of ten currents with points worked out by hand, and checks that one bad
 * entry suppresses both.
 */
import { expect, it } from 'vitest'
import { currentCurves } from './currentCurve'

/** As the record keeps them: up and down in turn for each load. */
const currents = ['10', '15', '11', '14', '12', '13', '13', '12', '15', '10']

it('draws both directions under a top of 2 A above the largest current', () => {
  // The largest current is 15, so 17 A fill the height of 170, 10 to the ampere: 10 A stand at 70,
  // 15 A at 20.
  const [up, down] = currentCurves(100, 170, currents)!
  expect([up!.start, down!.start]).toEqual([[0, 70], [0, 20]])
  expect(up!.arcs.map((arc) => arc.slice(2))).toEqual([[20, 60], [30, 50], [40, 40], [60, 20]])
  expect(up!.arcs[0]!.slice(0, 2)).toEqual([10, expect.closeTo(69.2)])
  expect(down!.arcs.at(-1)!.slice(2)).toEqual([60, 70])
})

it.each(['', '/', '约3'])('draws no curve with "%s" among the currents', (entry) => {
  expect(currentCurves(100, 170, currents.with(3, entry))).toBeUndefined()
})
