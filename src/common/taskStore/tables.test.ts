import { expect, test } from 'vitest'
import { database } from '@/host/database'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { createTaskTables } from './tables'

const db = database('liftReportSql')

test.each(['taskZjReport', 'liftBasicInfo'])('%s finds the papers of a lift or of a task without reading all, also where an earlier version has made it', async (table) => {
  for (const earlier of [false, true]) {
    await useMemoryDatabases()
    if (earlier) await db.run(`create table ${table} (rowid integer primary key autoincrement, unitId int(11), staffId int(11), tinfoId int(11), liftId int(11), XH text)`)
    await createTaskTables()
    await createTaskTables()
    for (const search of [`select * from ${table} where liftId = 5`, `select rowid from ${table} where tinfoId = 1`, `delete from ${table} where tinfoId = 1 and liftId in (5, 6)`]) {
      const [step] = await db.all(`explain query plan ${search} and unitId = 14 and staffId = 7`)
      expect(step!.detail).toMatch(/^SEARCH .* INDEX/)
    }
  }
})
