import type { Job } from './database.worker'
import { alertDialog } from './dialogs'
import { cannotKeep, type Row, type Statement, type Value, type Work } from './statements'

export type { Row, Statement, Value }

interface Reply {
  id: number
  rows: Row[]
  /** Set when the work has failed. */
  message?: string
}

const jobs = new Map<number, { resolve(rows: Row[]): void; reject(error: Error): void }>()
let count = 0
let worker: Worker | undefined

/** The worker loads the database library, so it starts with the first statement and not with the app. */
function startWorker(): Worker {
  const started = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
  started.onmessage = ({ data: { id, rows, message } }: MessageEvent<Reply>) => {
    const job = jobs.get(id)
    jobs.delete(id)
    if (message === undefined) return job?.resolve(rows)
    job?.reject(new Error(message))
    if (message !== cannotKeep) return
    adviseOnce()
    stop(message)
  }
  // Its script could not be loaded.
  started.onerror = () => stop('本机数据无法打开')

  /** The next statement tries again. */
  function stop(message: string) {
    started.terminate()
    worker = undefined
    for (const job of jobs.values()) job.reject(new Error(message))
    jobs.clear()
  }
  return started
}

let advised = false

function adviseOnce() {
  if (advised) return
  advised = true
  void alertDialog('如果这是无痕（隐私）窗口，请改用普通窗口打开本应用；如果不是，请删除手机里不用的照片和文件，腾出空间，但不要清除浏览器数据，草稿保存在其中。已填写的记录请先联网上传。', cannotKeep)
}

function inWorker(name: string, work: Work): Promise<Row[]> {
  return new Promise((resolve, reject) => {
    if (typeof Worker === 'undefined') throw new Error('此浏览器不能在本机保存数据')
    worker ??= startWorker()
    const job: Job = { id: ++count, name, work }
    worker.postMessage(job)
    jobs.set(job.id, { resolve, reject })
  })
}

let perform = inWorker

/** Tests run their statements elsewhere. */
export const performBy = (other: typeof inWorker) => (perform = other)

/**
 * A database on this device. Its statements run in the order issued. When it can't be opened, each promise
 * rejects with a message for the user, and the next statement tries again.
 */
export const database = (name: string) => ({
  /** Runs one statement in a transaction of its own. */
  run: async (sql: string, values?: Value[]) => {
    await perform(name, { write: [{ sql, values }] })
  },
  all: <T = Row>(sql: string, values?: Value[]) => perform(name, { read: { sql, values } }) as Promise<T[]>,
  /** Runs all statements in one transaction, or none. */
  batch: async (statements: Statement[]) => {
    await perform(name, { write: statements })
  },
})
