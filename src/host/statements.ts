import type { Database } from '@sqlite.org/sqlite-wasm'

export type Value = string | number | null | undefined

/** A statement with its values, or with many rows of values to run it with, one after another. */
export interface Statement {
  sql: string
  values?: Value[]
  rows?: Value[][]
}

export type Row = Record<string, string | number | null>

export type Work = { read: Statement } | { write: Statement[] }

/** What a failure says where the browser has refused the files: in a private window sooner or later, and on a full device. */
export const cannotKeep = '本机无法保存数据'

/** Reads rows, or writes in one transaction: all statements or none. */
export function perform(db: Database, work: Work): Row[] {
  if ('read' in work) {
    const { sql, values } = work.read
    return db.exec({ sql, bind: values?.length ? values : undefined, rowMode: 'object', returnValue: 'resultRows' }) as Row[]
  }
  db.transaction(() => work.write.forEach((statement) => write(db, statement)))
  return []
}

function write(db: Database, { sql, values = [], rows = [values] }: Statement) {
  const statement = db.prepare(sql)
  try {
    for (const row of rows) {
      if (row.length) statement.bind(row)
      statement.stepReset()
    }
  } finally {
    statement.finalize()
  }
}
