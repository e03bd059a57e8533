/*
 * Runs the table helpers against databases in memory: first how a draft is replaced, then how a
 * table gains columns. Rows go in and come back through the helpers alone, so the SQL they build
 * is tested as well.
 */
import { beforeEach, expect, test } from 'vitest'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { createTable, findRows, firstRow, replaceRows } from './reportTables'

beforeEach(useMemoryDatabases)

test('a draft takes the place of its predecessor alone, and tells what it could not store', async () => {
  const key = { unitId: '12', sinfoId: '9007199254740000' }
  const other = { unitId: '12', sinfoId: '7' }
  await createTable('liftAllReport', [['int(11)', 'unitId sinfoId'], ['text', 'XH REMARK z7_4 weather']])
  await replaceRows('liftAllReport', other, [{ ...other, XH: 'other' }])
  await replaceRows('liftAllReport', key, [{ ...key, XH: 'old', REMARK: 'old' }])
  // Names match columns whatever their case, so `Z7_4` lands in `z7_4`. `REMARK` isn't given again
  // and becomes null, as the old row is deleted, not updated.
  expect(await replaceRows('liftAllReport', key, [{ ...key, XH: 'new', Z7_4: '1', WEATHER: '晴', liftColour: 'red' }])).toEqual(['liftColour'])
  expect(await findRows('liftAllReport', key)).toMatchObject([{ XH: 'new', REMARK: null, z7_4: '1', weather: '晴' }])
  expect(await firstRow('liftAllReport', other)).toMatchObject({ XH: 'other' })

  // A symbol can't be stored, so the insert fails after the delete in the same batch; the old
  // draft must survive that.
  const unstorable = { ...key, XH: Symbol('fault') as unknown as string }
  await expect(replaceRows('liftAllReport', key, [unstorable])).rejects.toThrow()
  expect(await firstRow('liftAllReport', key)).toMatchObject({ XH: 'new' })
  // Without new rows only the delete is left, and the other lift's row remains.
  await replaceRows('liftAllReport', key, [])
  expect(await findRows('liftAllReport', {})).toHaveLength(1)
})

test('a table of an older version keeps its rows and gets the columns it lacks', async () => {
  await createTable('VQTask', [['int(11)', 'tinfoId']])
  await replaceRows('VQTask', {}, [{ tinfoId: '5' }])
  // `TINFOID` is the existing `tinfoId` in other letters and must not be added again.
  const columns: Parameters<typeof createTable>[1] = [['int(11)', 'TINFOID sum'], ['text', 'taskCode']]
  // Both calls may find the same columns missing; the one that comes second has to recover from
  // the duplicate.
  await Promise.all([createTable('VQTask', columns), createTable('VQTask', columns)])
  expect(await findRows('VQTask', { tinfoId: '5' })).toEqual([{ rowid: 1, tinfoId: 5, sum: null, taskCode: null }])
})
