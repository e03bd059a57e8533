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

/** The engagement of a door lock, in millimetres. "/" stands for one that was only looked at. */
function judgeEngagement(entry: string): string {
  const millimetres = numberOf(entry)
  if (millimetres < 7) return '2'
  return millimetres >= 7 || entry === '/' ? '1' : ''
}

export const distance: TextField['judges'] = { result: 'P3_7_1', by: judgeDistance }
export const engagement: TextField['judges'] = { result: 'P6_9_1', by: judgeEngagement }

/** The gaps around closed doors, in millimetres: those of a new goods lift may be wider, and wear allows any lift more. */
export const doorGaps: LandingJudge = {
  by: (cells, largest, read) => atMost(read('SGLB') !== '1' ? 10 : read('SBPZ') === '2' ? 8 : 6)(cells, largest, read),
}
