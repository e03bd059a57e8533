import sqlite3InitModule, { type Database } from '@sqlite.org/sqlite-wasm'
import { performBy } from './database'
import { perform } from './statements'

const library = sqlite3InitModule()

/** For tests without a browser: the same statements on new, empty databases in memory. */
export async function useMemoryDatabases() {
  const { oo1 } = await library
  const databases = new Map<string, Database>()
  performBy(async (name, work) => {
    const db = databases.get(name) ?? new oo1.DB(':memory:')
    databases.set(name, db)
    return structuredClone(perform(db, work))
  })
}
