import { expect, test, vi } from 'vitest'
import { chooseUpdate } from './update'

vi.mock('@/host/dialogs', () => ({}))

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
