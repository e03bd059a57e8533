import { findRows } from '@/common/reportTables'
import { session } from '@/common/session'
import { appStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** Where the device keeps the entries of an interrupted page, by the key of its draft. */
export const unsavedName = (key: Record<'unitId' | 'staffId' | 'REPORTTYPE' | 'selfType' | 'sinfoId', string>) =>
  ['unsaved', key.unitId, key.staffId, key.REPORTTYPE, key.selfType, key.sinfoId].join('.')

/** A record that the device holds: the lift row of its task, and the kind of lift that its form is for. */
interface Held {
  sinfoId: string
  selfType: string
}

/** What the device holds of this user's records and no server has yet: drafts, and entries that were interrupted. */
export async function heldRecords(): Promise<Held[]> {
  const owner = { unitId: session('unitIdVq'), staffId: session('staffIdVq') }
  const interrupted = appStorage.keys().flatMap((name) => {
    const [, , , REPORTTYPE = '', selfType = '', sinfoId = ''] = name.split('.')
    return name === unsavedName({ ...owner, REPORTTYPE, selfType, sinfoId }) ? { selfType, sinfoId } : []
  })
  // Only the first draft makes their table. Of its hundreds of columns two are enough.
  const drafts = await findRows('liftAllReport', owner, 'selfType, sinfoId').catch(() => [])
  return [...interrupted, ...drafts.map(({ selfType, sinfoId }) => ({ selfType: textOf(selfType), sinfoId: textOf(sinfoId) }))]
}
