import { session } from '@/common/session'
import { database } from '@/host/database'
import { appStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** The lift rows (`sinfoId`) of which the device holds a record of this user, on whatever form: a draft, or entries that were interrupted. */
export async function heldLifts(): Promise<Set<string>> {
  const owner = [session('unitIdVq'), session('staffIdVq')]
  const start = ['unsaved', ...owner, ''].join('.')
  const interrupted = appStorage.keys().filter((key) => key.startsWith(start)).map((key) => key.slice(key.lastIndexOf('.') + 1))
  // Only the first draft makes their table. Of their hundreds of columns one is enough.
  const drafts = await database('liftReportSql').all('select sinfoId from liftAllReport where unitId = ? and staffId = ?', owner).catch(() => [])
  return new Set([...interrupted, ...drafts.map(({ sinfoId }) => textOf(sinfoId))])
}
