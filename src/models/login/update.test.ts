import { expect, test, vi } from 'vitest'
import { toast } from '@/host/dialogs'
import { post } from '@/host/http'
import { chooseUpdate, onDemand, update } from './update'

vi.mock('@/host/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/host/http', () => ({ post: vi.fn() }))
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => 'https://inspection.example' } }))

test.each([
  ['0A 0B', 'A'],
  ['0A 1B', 'B'],
  ['1A 0B', 'A'],
  ['1A 2B', 'A'],
  ['2A', undefined],
  ['', undefined],
])('of the entries "%s" the app downloads %s', (list, path) => {
  const entries = list.split(' ').filter(Boolean).map(([isAPK, updateFileURL]) => ({ isAPK: isAPK!, updateFileURL: updateFileURL! }))
  expect(chooseUpdate(entries)).toBe(path)
})

test.each([
  ['0', '当前版本为最新版本!'],
  ['2', ''],
])('whoever asks for a newer version reads after a refusal with flag %s: "%s"', async (flag, said) => {
  vi.mocked(post).mockResolvedValueOnce({ status: 200, body: { flag, message: '系统维护中', data: null } })
  await update(onDemand)
  expect(toast).toHaveBeenLastCalledWith(said)
})
