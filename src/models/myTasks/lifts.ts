import { textOf } from '@/host/text'

const fields = [
  'tinfoId', 'sinfoId', 'liftId', 'liftCode', 'liftName', 'fixAddr', 'factyCode', 'liftAlias', 'testDate', 'testResult', 'nextDate',
  'isCheck', 'testCode', 'sinrNum', 'jhry', 'origlCode', 'cirdNum', 'reportCode', 'cinrNum', 'inspectRecord', 'spirNum', 'inspectCode',
  'spinrNum', 'repeatCode', 'rirdNum', 'secondCode', 'rinrNum',
] as const

/** A lift of a task as texts; a code, address or date that is not set is ''. */
export type Lift = Record<(typeof fields)[number], string> & {
  /** The correspondence sheet that exists for the lift's report, 0 for none; the device's copy doesn't know it. */
  type?: string
}

const texts = (row: Record<string, unknown>) => Object.fromEntries(fields.map((name) => [name, textOf(row[name])])) as Lift

export const liftOf = (row: Record<string, unknown>): Lift => ({ ...texts(row), type: textOf(row.type) || '0' })

/** The device keeps the codes of a supervision's record and report where those of a periodic inspection stand. */
export function storedLiftOf(row: Record<string, unknown>): Lift {
  const lift = texts(row)
  return { ...lift, inspectRecord: lift.origlCode, inspectCode: lift.reportCode }
}
