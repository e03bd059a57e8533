import { database, type Row, type Statement, type Value } from '@/host/database'

/** Every table of the device's one database. */
export type Table =
  | 'liftAllReport'
  | 'VQTask'
  | 'VqTaskDetail'
  | 'facilityInfo'
  | 'taskZjReport'
  | 'liftBasicInfo'
  | 'reportModal'

/** Runs of columns with one declared type, their names parted by white space. A `rowid` comes before them. */
export type Columns = [type: string, names: string][]

/** Columns and the values that they must hold, or the several that they may; no column at all matches every row. */
export type Match = Record<string, string | number | (string | number)[]>

const db = database('liftReportSql')

const columnsOf = new Map<Table, string[]>()

/** Creates a table unless it exists. One that an older version of the app has created keeps its rows and gets the columns it lacks. */
export async function createTable(table: Table, columns: Columns) {
  const declared = columns.flatMap(([type, names]) => names.split(/\s+/).map((name) => ({ name, type })))
  // Each form adds its own columns to the table of the drafts.
  columnsOf.set(table, [...new Set([...(columnsOf.get(table) ?? []), ...declared.map(({ name }) => name)])])
  const definitions = declared.map(({ name, type }) => `"${name}" ${type}`)
  await db.run(`create table if not exists ${table} (rowid integer primary key autoincrement, ${definitions.join(', ')})`)
  // One row comes far faster than one for each of hundreds of columns.
  const [existing] = await db.all<{ names: string }>('select group_concat(lower(name)) as names from pragma_table_info(?)', [table])
  const names = new Set(existing!.names.split(','))
  const missing = definitions.filter((_, index) => !names.has(declared[index]!.name.toLowerCase()))
  if (!missing.length) return
  const added = db.batch(missing.map((definition) => ({ sql: `alter table ${table} add column ${definition}` })))
  await added.catch((error: Error) => {
    // Two windows have added the same columns at the same moment: the later one looks again.
    if (error.message.includes('duplicate column')) return createTable(table, columns)
    throw error
  })
}

/** Creates a table's one index unless it exists. */
export const createIndex = (table: Table, columns: string) => db.run(`create index if not exists ${table}Index on ${table} (${columns})`)

function where(match: Match) {
  const conditions = Object.entries(match).map(([name, value]) => `"${name}" ${Array.isArray(value) ? `in (${value.map(() => '?').join(', ')})` : '= ?'}`)
  return { sql: conditions.length ? ` where ${conditions.join(' and ')}` : '', values: Object.values(match).flat() }
}

export function findRows<T = Row>(table: Table, match: Match, columns = '*'): Promise<T[]> {
  const { sql, values } = where(match)
  return db.all<T>(`select ${columns} from ${table}${sql} order by rowid`, values)
}

export const firstRow = async (table: Table, match: Match): Promise<Row | undefined> => (await findRows(table, match))[0]

function remove(table: Table, match: Match): Statement {
  const { sql, values } = where(match)
  return { sql: `delete from ${table}${sql}`, values }
}

export const deleteRows = (table: Table, match: Match) => db.batch([remove(table, match)])

/**
 * Puts new rows in the place of those that match: the old ones or the new ones stand, never none.
 * Returns the names that the table has no column for, whose values are not stored.
 */
export async function replaceRows(table: Table, match: Match, rows: Record<string, Value>[]): Promise<string[]> {
  const columns = columnsOf.get(table)
  if (!columns) throw new Error(`${table} must be created before rows go into it`)
  const names = [...new Set(rows.flatMap(Object.keys))]
  const given = new Set(names.map((name) => name.toLowerCase()))
  const used = columns.filter((column) => given.has(column.toLowerCase()))
  const statements: Statement[] = [remove(table, match)]
  if (used.length) {
    const keys = used.map((column) => column.toLowerCase())
    statements.push({
      sql: `insert into ${table} (${used.map((column) => `"${column}"`).join(', ')}) values (${used.map(() => '?').join(', ')})`,
      rows: rows.map((row) => {
        const values = new Map(Object.entries(row).map(([name, value]) => [name.toLowerCase(), value]))
        return keys.map((key) => values.get(key))
      }),
    })
  }
  await db.batch(statements)
  const known = new Set(columns.map((column) => column.toLowerCase()))
  return names.filter((name) => !known.has(name.toLowerCase()))
}
