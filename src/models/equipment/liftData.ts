import { withoutTime } from '@/common/dates'

/** A lift as the register holds it; any field may be missing. */
export type LiftData = Partial<Record<string, string | number | null>>

/** What it tells, its dates without a time of day. */
export const shownLift = (lift: LiftData): LiftData =>
  Object.fromEntries(Object.entries(lift).map(([name, value]) => [name, typeof value === 'string' ? withoutTime(value) : value]))

/** Floors, stops and doors; what the register doesn't know counts as none. */
export const floorCounts = ({ liftFloor, liftStation, liftDoor }: LiftData) => `${liftFloor || 0}层/${liftStation || 0}站/${liftDoor || 0}门`

/** A measured value with its unit, or nothing. */
export const withUnit = (value: LiftData[string], unit: string) => (value ? `${value}${unit}` : '')
