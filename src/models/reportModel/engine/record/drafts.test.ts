import { beforeEach, expect, it, vi } from 'vitest'
import { session } from '@/common/session'
import { confirmDialog, toast } from '@/host/dialogs'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { liftRecordDJWu } from '../../140000/periodicMachineRoomless'
import { liftRecordDJ } from '../../140000/periodicTraction'
import { fetchDraft, storeDraft } from './drafts'
import type { RecordState } from './recordState'
import { blankValues } from '../form/stored'

vi.mock('@/common/session', () => ({ session: vi.fn(() => '7') }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), confirmDialog: vi.fn() }))

const open = (notes = '', { form = liftRecordDJ, loading = 'done' }: Partial<RecordState> = {}) =>
  ({ form, values: { ...blankValues(form), F4: notes }, page: { param: () => '11' }, loading, inspectedOn: '', unsaved: !!notes }) as unknown as RecordState

async function stored(form = liftRecordDJ) {
  const later = open('', { form })
  await fetchDraft(later)
  return later.values
}

beforeEach(useMemoryDatabases)

it('keeps the draft from a record that did not load, until it shows that draft', async () => {
  await storeDraft(open('已更换门锁'))
  const record = open('', { loading: 'failed' })
  await storeDraft(record)
  await fetchDraft(record)
  expect(record).toMatchObject({ loading: 'draft', values: { F4: '已更换门锁' } })

  record.values.F4 = '已更换门锁和滚轮'
  await storeDraft(record)
  expect((await stored()).F4).toBe('已更换门锁和滚轮')
})

it.each([[false, '已更换门锁'], [true, '厂家自检合格']])('replaces a draft that the page has not shown only after a yes (%s)', async (answer, left) => {
  await storeDraft(open('已更换门锁'))
  vi.mocked(confirmDialog).mockResolvedValueOnce(answer)
  const record = open('厂家自检合格')
  await storeDraft(record)
  expect(record.unsaved).toBe(!answer)
  expect((await stored()).F4).toBe(left)
})

it('still counts as unsaved what was entered while the draft was being written, and all after a failure', async () => {
  const record = open('已更换门锁')
  const storing = storeDraft(record)
  record.values.F4 = '已更换门锁和滚轮'
  await storing
  expect(record.unsaved).toBe(true)

  await storeDraft(record)
  expect(record.unsaved).toBe(false)
  Object.assign(record, { unsaved: true, values: { ...record.values, XH: Symbol('fault') } })
  await storeDraft(record)
  expect(record.unsaved).toBe(true)
})

it('stores nothing for nobody', async () => {
  vi.mocked(session).mockReturnValueOnce('')
  const record = open('已更换门锁')
  await storeDraft(record)
  expect(toast).toHaveBeenLastCalledWith('当前没有人登录，请登录后再存储')
  expect(record.unsaved).toBe(true)
})

it('gives each form its own columns in the table that all share', async () => {
  await storeDraft(open('有机房'))
  const record = open('无机房', { form: liftRecordDJWu })
  await storeDraft(record)
  expect(await stored(liftRecordDJWu)).toEqual(record.values)
})
