import sqlite3InitModule, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import { cannotKeep, perform, type Work } from './statements'

export interface Job {
  id: number
  name: string
  work: Work
}

/** Without the first option the library deletes all data when it can't open them; the second lets it try again. */
const poolOptions = { preserveOnInitFailure: true, forceReinitIfPreviouslyFailed: true }

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function openPool(): Promise<SAHPoolUtil> {
  const sqlite3 = await sqlite3InitModule()
  for (let attempt = 1; ; attempt++) {
    try {
      const pool = await sqlite3.installOpfsSAHPoolVfs(poolOptions)
      // An app killed at its very first start may have made too few files.
      await pool.reserveMinimumCapacity(6)
      return pool
    } catch (error) {
      if (attempt === 10) throw error
      // A page that has just been reloaded lets go of the files a little later than of the lock.
      await pause(50 * attempt)
    }
  }
}

/** One window at a time has the files, until it closes. */
async function claimPool(): Promise<SAHPoolUtil> {
  if (!navigator.storage?.getDirectory) throw new Error('此浏览器不能在本机保存数据')
  // Many a private window refuses at once.
  await navigator.storage.getDirectory().catch(() => Promise.reject(new Error(cannotKeep)))
  return new Promise((resolve, reject) => {
    const hold = async () => {
      resolve(await openPool())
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
