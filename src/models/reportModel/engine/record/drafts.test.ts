import { beforeEach, expect, it, vi } from 'vitest'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { fetchDraft, storeDraft } from './drafts'
import type { RecordState } from './recordState'
import { blankValues } from '../form/stored'

vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn() }))

const open = (loading: RecordState['loading'], notes = '') =>
  ({ form, values: { ...blankValues(form), F4: notes }, page: { param: () => '11' }, loading, inspectedOn: '', unsaved: true }) as unknown as RecordState

beforeEach(useMemoryDatabases)

it('keeps the draft from a record that did not load, until it shows that draft', async () => {
  await storeDraft(open('done', '已更换门锁'))
  const record = open('failed')
  await storeDraft(record)
  await fetchDraft(record)
  expect(record).toMatchObject({ loading: 'draft', unsaved: false, values: { F4: '已更换门锁' } })

  record.values.F4 = '已更换门锁和滚轮'
  await storeDraft(record)
  const later = open('done')
  await fetchDraft(later)
  expect(later.values.F4).toBe('已更换门锁和滚轮')
})

it('still counts as unsaved what was entered while the draft was being written, and all after a failure', async () => {
  const record = open('done')
  const storing = storeDraft(record)
  record.unsaved = true
  await storing
  expect(record.unsaved).toBe(true)

  record.unsaved = false
  record.values.XH = Symbol('fault') as unknown as string
  await storeDraft(record)
  expect(record.unsaved).toBe(true)
})
