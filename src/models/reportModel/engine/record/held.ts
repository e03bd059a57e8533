import { findRows } from '@/common/reportTables'
import { session } from '@/common/session'
import { appStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** A record that the device holds: the lift row of its task, and the kind of lift that its form is for. */
interface Held {
  sinfoId: string
  selfType: string
}

/** What the device holds of this user's records and no server has yet: drafts, and entries that were interrupted. */
export async function heldRecords(): Promise<Held[]> {
  const owner = { unitId: session('unitIdVq'), staffId: session('staffIdVq') }
  const start = ['unsaved', ...Object.values(owner), ''].join('.')
  const interrupted = appStorage.keys().filter((key) => key.startsWith(start)).map((key) => {
    const [, selfType = '', sinfoId = ''] = key.slice(start.length).split('.')
    return { selfType, sinfoId }
  })
  // Only the first draft makes their table. Of its hundreds of columns two are enough.
  const drafts = await findRows('liftAllReport', owner, 'selfType, sinfoId').catch(() => [])
  return [...interrupted, ...drafts.map(({ selfType, sinfoId }) => ({ selfType: textOf(selfType), sinfoId: textOf(sinfoId) }))]
}
