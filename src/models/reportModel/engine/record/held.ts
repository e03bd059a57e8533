import { session } from '@/common/session'
import { database } from '@/host/database'
import { appStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** A record that the device holds: the lift row of its task, and the kind of lift that its form is for. */
interface Held {
  sinfoId: string
  selfType: string
}

/** What the device holds of this user's records and no server has yet: drafts, and entries that were interrupted. */
export async function heldRecords(): Promise<Held[]> {
  const owner = [session('unitIdVq'), session('staffIdVq')]
  const start = ['unsaved', ...owner, ''].join('.')
  const interrupted = appStorage.keys().filter((key) => key.startsWith(start)).map((key) => {
    const [, selfType = '', sinfoId = ''] = key.slice(start.length).split('.')
    return { selfType, sinfoId }
  })
  // Only the first draft makes their table. Of its hundreds of columns two are enough.
  const drafts = await database('liftReportSql').all('select selfType, sinfoId from liftAllReport where unitId = ? and staffId = ?', owner).catch(() => [])
  return [...interrupted, ...drafts.map(({ selfType, sinfoId }) => ({ selfType: textOf(selfType), sinfoId: textOf(sinfoId) }))]
}
