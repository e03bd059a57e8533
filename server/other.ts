import type { Fields, Operations } from './operation.ts'
import { operations } from './operations.ts'
import { documentOf } from './road.ts'
import { open } from './session.ts'

const checkReport = '/hqlx/vrmo/vqMtaskInfo/checkReport'
const findTask = '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById'

/** A list holds ten rows at most, and an empty entry changes nothing that is stored. */
function taken(path: string, fields: Fields): Fields {
  const entries = Object.entries(fields).filter(([, value]) => value || !path.includes('/update'))
  return Object.fromEntries(entries.map(([name, value]) => [name, name === 'pageSize' ? String(Math.min(Number(value), 10)) : value]))
}

/** A word stands for nothing, and a date has a time; that of the verification comes as it was sent. */
const told = (data: unknown): unknown =>
  JSON.parse(JSON.stringify(data ?? null), (name, value: unknown) => {
    if (name && (value === '' || value === null)) return 'null'
    return typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) && name.toUpperCase() !== 'JHRQ' ? `${value} 00:00:00` : value
  })

const otherwise = <Rest extends unknown[]>(table: Record<string, (fields: Fields, ...rest: Rest) => unknown>) =>
  Object.fromEntries(Object.entries(table).map(([path, operate]) => [path, (fields: Fields, ...rest: Rest) => told(operate(taken(path, fields), ...rest))]))

/** What another server may do that keeps to the same interfaces, all at once: each agency has its own. */
export const other: { open: typeof open; operations: Operations } = {
  open: otherwise(open),
  operations: otherwise({
    ...operations,
    /** A returned record still names its verifier. */
    [checkReport](fields, staff, state) {
      const record = documentOf(state, fields.reportCode)?.fields
      const verifier = record?.JHRY
      operations[checkReport]!(fields, staff, state)
      if (record) record.JHRY = verifier
    },
    /** A lift's row tells who verifies it by his name. */
    [findTask](fields, staff, state) {
      const named = (name: string, value: unknown) => (name === 'jhry' ? state.staff.find(({ staffId }) => staffId === value)?.staffName : value)
      return JSON.parse(JSON.stringify(operations[findTask]!(fields, staff, state), named)) as unknown
    },
  } satisfies Operations),
}
