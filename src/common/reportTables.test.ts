import { beforeEach, expect, test } from 'vitest'
import { database } from '@/host/database'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { applyReportVersion, createTable, findRows, firstRow, replaceRows, websqlCreatTable } from './reportTables'

const db = database('liftReportSql')
const tables = async () => (await db.all<{ name: string }>("select name from sqlite_schema where name not like 'sqlite_%' order by name")).map(({ name }) => name)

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

test.each([
  ['on a new device', [], true],
  ['after an update', [[2, 6], [2, 7]], true],
  ['with only the other schema raised', [[1, 9]], true],
  ['at the next start', [[2, 8], [2, 3]], false],
])('tables of an old schema are dropped %s', async (_, versions, drops) => {
  const old = ['VQTask', 'facilityInfo', 'liftAllReport', 'taskZjReport']
  await db.run('create table reportVersion (rowid integer primary key, reportType int(11), version int(11))')
  await db.batch([{ sql: 'insert into reportVersion (reportType, version) values (?, ?)', rows: versions }])
  for (const table of [...old, 'copyReport']) await db.run(`create table ${table} (a)`)
  await applyReportVersion()
  expect(await tables()).toEqual(drops ? ['copyReport', 'reportVersion'] : ['VQTask', 'copyReport', 'facilityInfo', 'liftAllReport', 'reportVersion', 'taskZjReport'])
  expect(await db.all('select max(version) as version, count(*) as count from reportVersion where reportType = 2')).toEqual([
    { version: 8, count: versions.filter(([type]) => type === 2).length + Number(drops) },
  ])
})

test('a table that a window creates meanwhile is not dropped', async () => {
  const rule = applyReportVersion()
  await createTable('VQTask', [['int(11)', 'tinfoId']])
  await rule
  expect(await findRows('VQTask', {})).toEqual([])
})
