/*
 * Runs the database interface on SQLite in memory, so that transactions and order are tested
 * without a browser or a worker. `db` can be made once, since it looks up who performs a statement
 * at each call; new, empty databases come before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { database } from './database'
import { useMemoryDatabases } from './memoryDatabase'

const db = database('test')

beforeEach(async () => {
  await useMemoryDatabases()
  await db.run('create table notes (id integer primary key, text text not null)')
})

test('a batch that fails half-way leaves what was there', async () => {
  await db.run('insert into notes values (?, ?)', [1, "'; drop table notes; --"])
  const replace = (text: string | null) =>
    db.batch([{ sql: 'delete from notes' }, { sql: 'insert into notes values (?, ?)', rows: [[2, 'b'], [3, text]] }])
  // The delete and row 2 have already run when row 3 breaks the constraint; the rollback brings
  // row 1 back.
  await expect(replace(null)).rejects.toThrow('NOT NULL')
  expect(await db.all('select * from notes')).toEqual([{ id: 1, text: "'; drop table notes; --" }])
  await replace('c')
  expect(await db.all('select * from notes where id > ?', [2])).toEqual([{ id: 3, text: 'c' }])
})

test('statements run in the order issued, and a failed one holds up none', async () => {
  const results = await Promise.allSettled([
    db.run('insert into notes values (1, ?)', ['a']),
    db.run('insert into notes values (1, ?)', ['b']),
    db.run('update notes set text = text || ?', ['c']),
    db.all('select text from notes'),
  ])
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled', 'fulfilled'])
  // The second insert repeats id 1 and changes nothing, so the update turns 'a' into 'ac'.
  expect(results[3]).toMatchObject({ value: [{ text: 'ac' }] })
})
