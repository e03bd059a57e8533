import { beforeEach, expect, test } from 'vitest'
import { database } from '@/host/database'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { createTable, findRows, firstRow, replaceRows, websqlCreatTable } from './reportTables'

const db = database('liftReportSql')

beforeEach(useMemoryDatabases)

test('a report table has a column for every field', async () => {
  await websqlCreatTable('liftAllReport')
  const counts = await db.all('select lower(type) as type, count(*) as count from pragma_table_info(?) group by 1', ['liftAllReport'])
  expect(Object.fromEntries(counts.map(({ type, count }) => [type, count]))).toEqual({
    text: 543,
    'varchar(1)': 250,
    'varchar(50)': 50,
    'varchar(10)': 32,
    'int(11)': 7,
    'varchar(20)': 1,
    integer: 1,
  })
})

test('a draft takes the place of its predecessor alone, and tells what it could not store', async () => {
  const key = { unitId: '12', sinfoId: '9007199254740000' }
  const other = { unitId: '12', sinfoId: '7' }
  await websqlCreatTable('liftAllReport')
  await replaceRows('liftAllReport', other, [{ ...other, XH: 'other' }])
  await replaceRows('liftAllReport', key, [{ ...key, XH: 'old', REMARK: 'old' }])
  expect(await replaceRows('liftAllReport', key, [{ ...key, XH: 'new', Z7_4: '1', WEATHER: '晴', liftColour: 'red' }])).toEqual(['liftColour'])
  expect(await findRows('liftAllReport', key)).toMatchObject([{ XH: 'new', REMARK: null, z7_4: '1', weather: '晴' }])
  expect(await firstRow('liftAllReport', other)).toMatchObject({ XH: 'other' })

  const unstorable = { ...key, XH: Symbol('fault') as unknown as string }
  await expect(replaceRows('liftAllReport', key, [unstorable])).rejects.toThrow()
  expect(await firstRow('liftAllReport', key)).toMatchObject({ XH: 'new' })
  await replaceRows('liftAllReport', key, [])
  expect(await findRows('liftAllReport', {})).toHaveLength(1)
})

test('a table of an older version keeps its rows and gets the columns it lacks', async () => {
  await createTable('VQTask', [['int(11)', 'tinfoId']])
  await replaceRows('VQTask', {}, [{ tinfoId: '5' }])
  const columns: Parameters<typeof createTable>[1] = [['int(11)', 'TINFOID sum'], ['text', 'taskCode']]
  await Promise.all([createTable('VQTask', columns), createTable('VQTask', columns)])
  expect(await findRows('VQTask', { tinfoId: '5' })).toEqual([{ rowid: 1, tinfoId: 5, sum: null, taskCode: null }])
})
