/** A lift as the register holds it; any field may be missing. */
export type LiftData = Partial<Record<string, string | number | null>>

/** Floors, stops and doors; what the register doesn't know counts as none. */
export const floorCounts = ({ liftFloor, liftStation, liftDoor }: LiftData) => `${liftFloor || 0}层/${liftStation || 0}站/${liftDoor || 0}门`

/** A measured value with its unit, or nothing. */
export const withUnit = (value: LiftData[string], unit: string) => (value ? `${value}${unit}` : '')
