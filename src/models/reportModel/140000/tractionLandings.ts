/*
 * Builds two tables of door findings by landing, one for the record alone and one for supervision,
 * from shared rows and judges. A row's "about" names the result it bears on, and the judge under
 * the same key decides that result from the row's cells.
 */
import type { LandingJudge, LandingRow } from '../engine/form/fields'
import { anyEntryFails, atLeast, atMost, noCross } from '../engine/form/landingReactions'
import { landingTable } from './blocks'
import { leastEngagement } from './tractionJudges'

const closing: LandingRow[] = [
  { label: '6.7(B)自动关闭层门装置', keypad: 'ticks', about: 'P6_7_1' },
  { label: '6.8(B)紧急开锁装置', keypad: 'ticks', about: 'P6_8_1' },
]

/**
 * Three rows share P6_3_1, so they have one result between them; the worst point has its own, as
 * its limit depends on the doors.
 */
const gaps: LandingRow[] = [
  { label: '6.3(C)门门扇与门扇间隙', keypad: 'digits', about: 'P6_3_1' },
  { label: '6.3(C)门门扇与门套间隙', keypad: 'digits', about: 'P6_3_1' },
  { label: '6.3(C)门下端与门坎间隙', keypad: 'digits', about: 'P6_3_1' },
  { label: '6.3(C)最不利点门间隙', keypad: 'digits', about: 'P6_3_2' },
  { label: '6.12(C)门刀与层门地坎间隙', keypad: 'digits', about: 'P6_12_1' },
]

/** The largest gap that a hand may open, by the way the doors open: centre or side. */
const widestGap: Record<string, number> = { 1: 45, 2: 30 }

/**
 * "satisfies" checks each judge yet keeps the exact keys, which lets P6_9_1 be taken out by name
 * below.
 */
const judges = {
  P6_1_1: { by: atMost(35) },
  P6_6_1: noCross,
  P6_7_1: noCross,
  P6_8_1: noCross,
  P6_10_2: noCross,
  P6_9_1: { takes: 'smallest', by: (cells, smallest, read) => (cells.some(Boolean) ? atLeast(leastEngagement)(cells, smallest, read) : '') },
  P6_3_1: { value: 'P6_3_1_1', by: anyEntryFails },
  P6_3_2: {
    value: 'P6_3_2_1',
    limitedBy: 'KMFX',
    by(cells, largest, read) {
      // KMFX '1' gives 45 and '2' gives 30; '4' (垂直) or no choice finds nothing, and anyEntryFails
      // then takes over.
      const limit = widestGap[read('KMFX')]
      return (limit === undefined ? anyEntryFails : atMost(limit))(cells, largest, read)
    },
  },
  P6_12_1: { value: 'P6_12_1_1', takes: 'smallest', by: atLeast(5) },
  P6_12_2: { value: 'P6_12_1_2', takes: 'smallest', by: atLeast(5) },
} satisfies Record<string, LandingJudge>

export const landings = landingTable(
  [
    { label: '6.6(B)门的运行和导向', keypad: 'ticks', about: 'P6_6_1' },
    ...closing,
    { label: '6.9(B)门的锁紧', keypad: 'both', about: 'P6_9_1' },
    { label: '6.10(B)门的闭合', keypad: 'ticks', about: 'P6_10_2' },
    ...gaps,
    { label: '6.12(C)门锁滚轮与轿门地坎间隙', keypad: 'digits', about: 'P6_12_2' },
  ],
  { judges, recordOnly: true },
)

/** Under supervision the engagement of the locks is noted, not judged. */
const { P6_9_1, ...others } = judges

/**
 * Here both sill rows of 6.12 bear on P6_12_1, whereas the table above gives the roller its own
 * P6_12_2.
 */
export const supervisionLandings = landingTable([
  { label: '6.6(B)门的运行与导向', keypad: 'ticks', about: 'P6_6_1' },
  ...closing,
  { label: '6.9(B)门锁啮合长度', keypad: 'both', about: 'P6_9_1' },
  { label: '6.10(B)门联锁', keypad: 'ticks', about: 'P6_10_2' },
  { label: '6.1(C)门地坎距离', keypad: 'digits', about: 'P6_1_1' },
  ...gaps,
  { label: '6.12(C)门锁滚轮与轿门地坎间隙', keypad: 'digits', about: 'P6_12_1' },
], { judges: others, noted: { P6_9_1 }, onlyFilled: true })
