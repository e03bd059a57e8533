import sqlite3InitModule, { type Database, type SAHPoolUtil, type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { cannotKeep, perform, type Work } from './statements'

export interface Job {
  id: number
  name: string
  work: Work
}

/** Without the first option the library deletes all data when it can't open them; the second lets it try again. */
const poolOptions = { preserveOnInitFailure: true, forceReinitIfPreviouslyFailed: true }

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Takes a step that may fail for a moment up to ten times, in some two seconds. */
async function insist<T>(step: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await step()
    } catch (error) {
      if (attempt === 10) throw error
      await pause(50 * attempt)
    }
  }
}

/** A page that has just been reloaded lets go of the files a little later than of the lock. */
const openPool = (sqlite3: Sqlite3Static) =>
  insist(async () => {
    const pool = await sqlite3.installOpfsSAHPoolVfs(poolOptions)
    // An app killed at its very first start may have made too few files.
    await pool.reserveMinimumCapacity(6)
    return pool
  })

/** One window at a time has the files, until it closes. */
async function claimPool(): Promise<SAHPoolUtil> {
  if (!navigator.storage?.getDirectory) throw new Error('此浏览器不能在本机保存数据')
  // Many a private window refuses at once.
  await navigator.storage.getDirectory().catch(() => Promise.reject(new Error(cannotKeep)))
  return new Promise((resolve, reject) => {
    const hold = async () => {
      // Firefox breaks off what is loading while a new version of the app takes over.
      const sqlite3 = await insist(() => sqlite3InitModule()).catch(() => reject(new Error('本机数据无法打开')))
      if (!sqlite3) return
      resolve(await openPool(sqlite3))
      await new Promise(() => {})
    }
    navigator.locks.request('database', { signal: AbortSignal.timeout(1000) }, hold).catch((error: Error) => {
      if (error.name === 'TimeoutError') return reject(new Error('本机数据正在另一个窗口中使用，请关闭那个窗口后再试'))
      console.error(error)
      reject(new Error(cannotKeep))
    })
  })
}

let pool: Promise<SAHPoolUtil> | undefined
const databases = new Map<string, Database>()

async function open(name: string): Promise<Database> {
  pool ??= claimPool().catch((error) => {
    pool = undefined
    throw error
  })
  const { OpfsSAHPoolDb } = await pool
  const db = databases.get(name) ?? new OpfsSAHPoolDb(`/${name}`)
  databases.set(name, db)
  return db
}

self.onmessage = async ({ data: { id, name, work } }: MessageEvent<Job>) => {
  try {
    postMessage({ id, rows: perform(await open(name), work) })
  } catch (error) {
    const { message } = error as Error
    postMessage({ id, message: /^SQLITE_(IOERR|FULL|CANTOPEN)/.test(message) ? cannotKeep : message })
  }
}
