import type { LandingJudge, TextField } from '../engine/form/fields'
import { atMost } from '../engine/form/landingReactions'
import { numberOf } from '../engine/form/results'

/** The distance between car and well wall, in metres. */
function judgeDistance(entry: string): string {
  const metres = numberOf(entry)
  if (metres > 0.15) return '2'
  if (metres >= 0) return '1'
  return entry === '/' ? '3' : '2'
}

/** By how many millimetres a door lock engages at least. */
export const leastEngagement = 7

/** "/" stands for a lock that was only looked at. */
function judgeEngagement(entry: string): string {
  const millimetres = numberOf(entry)
  if (millimetres < leastEngagement) return '2'
  return millimetres >= leastEngagement || entry === '/' ? '1' : ''
}

export const distance: Partial<TextField> = { judges: { result: 'P3_7_1', by: judgeDistance } }
export const engagement: Partial<TextField> = { judges: { result: 'P6_9_1', by: judgeEngagement }, least: leastEngagement }

/** The gaps around closed doors, in millimetres: those of a new goods lift may be wider, and wear allows any lift more. */
export const doorGaps: LandingJudge = {
  by: (cells, largest, read) => atMost(read('SGLB') !== '1' ? 10 : read('SBPZ') === '2' ? 8 : 6)(cells, largest, read),
}
