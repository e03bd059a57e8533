/*
 * Checks the pure helpers behind the maps: how address parts join, how a lift's info breaks into
 * lines, how far a tap zooms, and how markers gather into clusters. Points lie on one line with y
 * at 0, so each distance is a plain difference of x.
 */
import { expect, test, vi } from 'vitest'
import { gather, infoLines, zoomOfTap } from './clusters'

vi.mock('@/host/dialogs', () => ({}))
const { addressText } = await import('../address')

test('an address runs its known parts together, without the city', () => {
  expect(addressText({ province: '山西省', district: '小店区', street: '学府街' })).toBe('山西省小店区学府街')
  expect(addressText({ province: '山西省', district: '小店区', street: '学府街', streetNum: '12号', poiName: '科技大厦' })).toBe('山西省小店区学府街12号科技大厦')
})

test('the first two commas of a lift\'s info part lines', () => {
  expect(infoLines('a,b,c,d')).toBe('a\nb\nc,d')
  expect(infoLines('a')).toBe('a')
})

test('a tap on a cluster zooms to 14 or stays closer', () => {
  expect([12, 14, 16].map(zoomOfTap)).toEqual([14, 14, 16])
})

const at = (...xs: number[]) => xs.map((x) => ({ x, y: 0 }))
const same = (point: { x: number; y: number }) => point

test('lifts gather within a grid cell around the first one, or around their mean', () => {
  // With a cell of 60, the marker at 60 just joins the one at 0. Averaging moves that centre to
  // 30, yet 100 is still 70 away and starts its own cluster.
  const found = (average: boolean) => gather(at(0, 60, 100, 300), same, 60, average).map(({ centre, markers }) => [centre.x, markers.length])
  expect(found(false)).toEqual([[0, 2], [100, 1], [300, 1]])
  expect(found(true)).toEqual([[30, 2], [100, 1], [300, 1]])
})

test('a lift between two clusters joins the nearer one', () => {
  // The marker at 60 comes last, when both clusters stand: it is 60 from the first and 40 from the
  // second, within reach of either.
  expect(gather(at(0, 100, 60), same, 60, false).map(({ markers }) => markers.length)).toEqual([1, 2])
})
