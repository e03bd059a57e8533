/*
 * Exercises downloading, renewing and clearing out tasks on a database in memory, with server
 * answers that the tests set. Serving one generation of data and then another lets `generations()`
 * tell which of four kinds of copies were replaced, so that a half-finished update shows. Answers,
 * session and toasts are shared by the tests: beforeEach resets the answers, the toasts and the
 * database but not the session, so a test that switches the user has to switch back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Answer } from '@/common/postAjax'
import { findRows, replaceRows } from '@/common/reportTables'
import { storedLift, storedSelfCheck } from '@/common/taskStore'
import { createTaskTables } from '@/common/taskStore/tables'
import { database } from '@/host/database'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { downloads, downloadTask, renewCopies } from './downloads'
import { removeStaleTasks, reportModalDownload, storedLifts, storedTask, storedTasks, storedTemplates } from './taskCopies'

const session: Record<string, string> = { 'page.unitIdVq': '14', 'page.staffIdVq': '7' }
// Looks the key up at each call, so a test can become another user halfway by changing `session`.
vi.stubGlobal('localStorage', { getItem: (key: string) => session[key] ?? null })

let answers: Record<string, (fields: Record<string, string>) => Partial<Answer<unknown>>>
/**
 * Hoisted, since Vitest moves the `vi.mock` calls above the ordinary declarations and the toast
 * mock refers to this list.
 */
const said = vi.hoisted(() => [] as string[])
vi.mock('@/host/dialogs', () => ({ toast: (text: string) => text && said.push(text) }))
vi.mock('@/common/postAjax', () => {
  // Answers go by the last part of the path. A request that has no entry throws, so an unexpected
  // question makes a download fail.
  const postAjax = async (path: string, fields: Record<string, string>) => answers[path.slice(path.lastIndexOf('/') + 1)]!(fields)
  return { postAjax, postQuietly: postAjax }
})

const ok = (data: unknown) => ({ ok: true as const, data, message: '' })
/**
 * Neither has data. In a download, a refused task record is fatal while a refusal of the other two
 * answers counts as an empty list; `failed` is fatal for all three.
 */
const refused = { ok: false, why: 'refused', data: undefined, message: '' } as const
const failed = { ok: false, why: 'failed', data: undefined, message: '' } as const
const task = 'queryVqMobMtaskInfoById'
const selfChecks = 'queryReportByTinfoId'
const register = 'queryTestReportInfoByTinfoId'

/** A task of two lifts, whose data name the generation that they come from. */
function serve(generation: string) {
  const lifts = ['1', '2'].map((liftId) => ({ liftId, sinfoId: `${liftId}0`, cirdNum: generation, inspectRecord: 'J', testCode: 'ZJ', factyCode: 'F', liftAlias: `${liftId}号梯` }))
  answers = {
    [task]: ({ tinfoId }) => ok({ tinfoId, userMob: generation, totalLift: '2', checkedLift: '', vqStaskInfoList: lifts }),
    [selfChecks]: () => ok({ rows: lifts.map(({ liftId }) => ({ LIFTID: liftId, selfType: '1', REPORTTYPE: '3', XH: generation, P3_7_2: '1' })) }),
    [register]: () => ok({ rows: lifts.map(({ liftId }) => ({ LIFTID: liftId, SYDWMC: generation })) }),
  }
}

const card = (tinfoId: string, testProp = '1') => ({ tinfoId, testProp, taskCode: `RW${tinfoId}`, userName: '用户', sum: 2, onDevice: true })

/** Of which generation everything is that the device shows of task 5 and its first lift. */
async function generations() {
  // An absent copy joins as an empty string, so ' old  ' means that only the lift is there.
  const [detail, [lift], report, registered] = await Promise.all([storedTask('5'), storedLifts('5'), storedSelfCheck('1', 1), storedLift('1')])
  return [detail?.userMob, lift?.cirdNum, report?.XH, registered?.SYDWMC].join(' ')
}

beforeEach(async () => {
  said.length = 0
  await useMemoryDatabases()
  await createTaskTables()
  serve('old')
})

test('a downloaded task is found on the device with everything that a new record needs', async () => {
  // Not awaited yet: the progress entry is made before the first await, so it has to be there at
  // once, and it goes when the download ends.
  const running = downloadTask(card('5'))
  expect([...downloads.keys()]).toEqual(['5'])
  await running
  expect(downloads.size).toBe(0)
  expect(said).toEqual(['任务下载成功'])
  expect(await storedTasks()).toMatchObject([{ tinfoId: 5, testProp: 1, taskCode: 'RW5', userName: '用户', sum: 2 }])
  expect(await generations()).toBe('old old old old')
  expect(await storedLifts('5')).toMatchObject([{ liftId: '1', testCode: 'ZJ', factyCode: 'F', liftAlias: '1号梯' }, { liftId: '2', liftAlias: '2号梯' }])
  // The server's REPORTTYPE '3' stays in the JSON of `fields`, while the column gets the fixed 1.
  expect(await findRows('taskZjReport', { tinfoId: '5' })).toMatchObject([{ liftId: 1, REPORTTYPE: 1 }, { liftId: 2, REPORTTYPE: 1 }])
  expect(await storedSelfCheck('1', 2)).toBeUndefined()
})

test('a supervision keeps its own codes, and no self-check reports', async () => {
  // With no answer to give, the download would fail if it asked for these reports.
  delete answers[selfChecks]
  await downloadTask(card('5', '2'))
  expect(said).toEqual(['任务下载成功'])
  expect(await storedLifts('5')).toMatchObject([{ origlCode: 'J', reportCode: null, testCode: null }, {}])
})

// In the two cases that succeed, an answer without rows empties its table, because old papers that
// were not replaced are deleted at the end: refused self-check reports give 'new new  new'. The
// other four stop before anything is stored, so all the copies stay old.
test.each([
  ['the task is refused', { [task]: refused }, '任务下载失败', 'old old old old'],
  ['the task can\'t be fetched', { [task]: failed }, '任务下载失败', 'old old old old'],
  ['the self-check reports can\'t be fetched', { [selfChecks]: failed }, '任务下载失败', 'old old old old'],
  ['the register can\'t be fetched', { [register]: failed }, '任务下载失败', 'old old old old'],
  ['there are no self-check reports', { [selfChecks]: ok({ rows: [] }), [register]: ok(null) }, '任务下载成功', 'new new  '],
  ['the self-check reports are refused', { [selfChecks]: refused }, '任务下载成功', 'new new  new'],
])('when %s, a second download says so and leaves no mixture', async (_, mishaps, message, shown) => {
  await downloadTask(card('5'))
  serve('new')
  for (const [path, answer] of Object.entries(mishaps)) answers[path] = () => answer
  await downloadTask(card('5'))
  expect(said.at(-1)).toBe(message)
  expect(await generations()).toBe(shown)
})

test('a task that can\'t be stored whole does not count as downloaded', async () => {
  // A symbol can't be written to the database, so storing breaks off at the register data, after
  // the task and its lifts went in. The VQTask row is written last, and without it the task isn't
  // listed.
  answers[register] = () => ok({ rows: [{ LIFTID: '1' }, { LIFTID: Symbol('fault') }] })
  await downloadTask(card('5'))
  expect(said).toEqual(['任务下载失败'])
  expect(await storedTasks()).toEqual([])
})

test('downloads side by side keep their own cards', async () => {
  // The second download of task 5 returns at once because the first is still in `downloads`, hence
  // two messages for three calls.
  await Promise.all([downloadTask(card('5')), downloadTask(card('6', '2')), downloadTask(card('5'))])
  expect(said).toEqual(['任务下载成功', '任务下载成功'])
  expect((await storedTasks()).map(({ taskCode, testProp }) => `${taskCode} ${testProp}`).sort()).toEqual(['RW5 1', 'RW6 2'])
})

test('opening the sheet of a task that was never downloaded keeps its lifts, and a refusal leaves them', async () => {
  // Without a VQTask row the last argument has no effect: only the task record is asked for, and
  // only its lifts are stored.
  await renewCopies('5', false, true)
  serve('new')
  answers[task] = () => refused
  await renewCopies('5', false, true)
  expect(await generations()).toBe(' old  ')
  expect(await storedTasks()).toEqual([])
})

// Unlike a download, a renewal takes a refused self-check answer as incomplete: unless all three
// answers are ok it replaces the lifts alone, which gives 'old new old old'. Without the task's
// data it stores nothing.
test.each([
  ['every answer has come', {}, 'new new new new'],
  ['the firms\' reports can\'t be fetched', { [selfChecks]: failed }, 'old new old old'],
  ['the firms\' reports are refused', { [selfChecks]: refused }, 'old new old old'],
  ['the task is refused', { [task]: refused }, 'old old old old'],
])('opening the sheet of a downloaded task when %s', async (_, mishaps, shown) => {
  await downloadTask(card('5'))
  serve('new')
  for (const [path, answer] of Object.entries(mishaps)) answers[path] = () => answer
  await renewCopies('5', false, true)
  expect(await generations()).toBe(shown)
  expect([said, downloads.size]).toEqual([['任务下载成功'], 0])
})

test('a renewal that breaks off leaves each lift its old data or its new ones, and the next one puts all in order', async () => {
  const papers = (generation: string, count: number) => Array.from({ length: count }, (_, index) => ({ LIFTID: `${index}`, SYDWMC: generation }))
  const registered = async () => Promise.all(papers('', 50).map(async ({ LIFTID }) => (await storedLift(LIFTID))?.SYDWMC))
  answers[register] = () => ok({ rows: papers('old', 50) })
  await downloadTask(card('5'))
  // Papers are replaced twenty lifts at a time, so lifts 0 to 39 are new when the third batch, 40
  // to 44 and the symbol, breaks off.
  answers[register] = () => ok({ rows: [...papers('new', 45), { LIFTID: Symbol('fault') }] })
  await renewCopies('5', false, true)
  // The set would show gaps too: a lift whose old row went without a new one would add undefined.
  expect(new Set(await registered())).toEqual(new Set(['new', 'old']))
  answers[register] = () => ok({ rows: papers('newest', 45) })
  await renewCopies('5', false, true)
  expect(await registered()).toEqual([...Array(45).fill('newest'), ...Array(5).fill(undefined)])
  expect(await findRows('liftBasicInfo', {})).toHaveLength(45)
})

test('copies of tasks that are no longer listed go, those of other users stay', async () => {
  for (const tinfoId of ['5', '6']) await downloadTask(card(tinfoId))
  session['page.staffIdVq'] = '8'
  await downloadTask(card('5'))
  session['page.staffIdVq'] = '7'

  const list = 'queryVqMobMtaskInfoList'
  answers[list] = () => refused
  await removeStaleTasks()
  // Of three tasks, some never come.
  answers[list] = ({ page }) => ok({ rows: page ? [] : [{ tinfoId: '9' }], total: 3 })
  await removeStaleTasks()
  expect(await storedTasks()).toHaveLength(2)
  // This one gives a row at a time.
  answers[list] = ({ page = 1 }) => ok({ rows: [{ tinfoId: 6 }, { tinfoId: '9' }].slice(+page - 1, +page), total: 2 })
  await removeStaleTasks()
  // Asks the tables directly, because `storedTasks` gives the current user's tasks only. What is
  // left of task 5 is user 8's copy, one task row and two lifts; with user 7's copy still there
  // the counts would be 2 and 4.
  const counts = await database('liftReportSql').all(
    ['VQTask', 'VqTaskDetail', 'facilityInfo', 'taskZjReport', 'liftBasicInfo']
      .map((table) => `select '${table}' as name, tinfoId, count(*) as count from ${table} group by tinfoId`)
      .join(' union all '),
  )
  expect(counts.map(({ name, tinfoId, count }) => `${name} ${tinfoId}:${count}`)).toEqual([
    'VQTask 5:1', 'VQTask 6:1', 'VqTaskDetail 5:1', 'VqTaskDetail 6:1', 'facilityInfo 5:2', 'facilityInfo 6:2',
    'taskZjReport 5:2', 'taskZjReport 6:2', 'liftBasicInfo 5:2', 'liftBasicInfo 6:2',
  ])
  expect(await storedTasks()).toMatchObject([{ tinfoId: 6 }])
})

const listed = (...ids: number[]) => ({ rows: ids.map((tinfoId) => ({ tinfoId })) })
const ids = [20, 21, 22, 23, 24, 25, 26, 27, 28, 29]
const ten = listed(...ids)

/** Of the tasks 5 and 6, which are on the device, the server lists 6, or nobody knows. */
test.each<[string, Partial<Answer<unknown>>[], number[]]>([
  ['gives ten at a time', [ok(ten), ok(listed(6, 30)), ok({ rows: [] })], [6]],
  ['gives two at a time', [ok(listed(20, 21)), ok(listed(22, 23)), ok(listed(6)), ok({ rows: [] })], [6]],
  ['refuses the page behind the last', [ok(ten), ok(listed(6)), refused], [6]],
  ['gives all at once, and refuses a second page', [ok(listed(6, ...ids)), refused], [6]],
  ['gives all at once, and no list for a second page', [ok(listed(6, ...ids)), ok(null)], [6]],
  ['refuses a page in the middle', [ok(ten), ok(listed(...ids.map((id) => id + 10))), refused], [5, 6]],
  ['gives few rows, whatever the page', [ok(listed(6, 9))], [6]],
  ['gives ten rows, whatever the page', [ok(ten)], [5, 6]],
  ['falls silent', [ok(ten), failed], [5, 6]],
  ['tells a total, and lists a task twice', [ok({ ...listed(6, 6), total: 2 })], [6]],
  ['tells a total, and gives the same rows again', [ok({ ...ten, total: 20 })], [5, 6]],
  ['tells a total, and refuses a page that exists', [ok({ ...ten, total: 11 }), refused], [5, 6]],
])('no copy of a task goes that may still be listed where the server %s', async (_, pages, left) => {
  for (const tinfoId of ['5', '6']) await downloadTask(card(tinfoId))
  // Pages count from 1, and one beyond those given brings the first again. That is how a server
  // that ignores the page number is played: `[ok(ten)]` gives the same ten rows for page 2.
  answers.queryVqMobMtaskInfoList = ({ page = 1 }) => pages[+page - 1] ?? pages[0]!
  await removeStaleTasks()
  expect((await storedTasks()).map(({ tinfoId }) => tinfoId)).toEqual(left)
})

test('the templates of the unit are replaced as a whole, by kind', async () => {
  await replaceRows('reportModal', {}, [{ unitIdVq: 99, modeType: 3 }, { unitIdVq: 14, modeType: 3, modeName: 'old' }])
  answers.queryModelList = () => ok({ rows: [{ modeId: '1', modeType: '3', modeName: 'new' }, { modeId: '2', modeType: '5' }] })
  await reportModalDownload()
  answers.queryModelList = () => refused
  await reportModalDownload()
  expect(await storedTemplates('3')).toMatchObject([{ modeId: 1, modeName: 'new' }])
  // Unit 99's row and the two new ones: the download replaced this unit's old row, and the refusal
  // after it removed nothing.
  expect(await findRows('reportModal', {})).toHaveLength(3)
})

test('a stored self-check report keeps every field, and one that an earlier version has stored is read too', async () => {
  await downloadTask(card('5'))
  expect(await storedSelfCheck('1', 1)).toMatchObject({ XH: 'old', P3_7_2: '1' })
  await database('liftReportSql').run('alter table taskZjReport add column XH text')
  // Imitates the older layout, in which a field has a column of its own and `fields` is empty.
  await database('liftReportSql').run("update taskZjReport set fields = null, XH = 'TKJ'")
  expect(await storedSelfCheck('1', 1)).toMatchObject({ XH: 'TKJ' })
})
