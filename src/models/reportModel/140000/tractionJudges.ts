import { numberOf } from '../engine/form/results'

/** The distance between car and well wall, in metres. */
export function judgeDistance(entry: string): string {
  const metres = numberOf(entry)
  if (metres > 0.15) return '2'
  if (metres >= 0) return '1'
  return entry === '/' ? '3' : '2'
}

/** The engagement of a door lock, in millimetres. */
export const judgeEngagement = (entry: string) => (numberOf(entry) < 7 ? '2' : '1')
