/*
 * Takes one record per table row from the inspector's form to an approved report, and compares
 * what is sent for the report with what the row expects. A row names the accounts, the task and
 * the one item to fail, and its `report` lists what has to follow from that.
 */
import { afterAll, expect, test } from 'vitest'
import { calls, startApp } from './app'
import { addPaper, approve, as, chooseNextDate, field, front, judge, openRecord, openTask, submitRecord } from './road'

const app = await startApp()
afterAll(app.close)

interface Road {
  /** What follows the names of the region's accounts. */
  ending: string
  task: string
  fails: string
  report: Record<string, string>
}

test.each<[string, Road]>([
  ['a lift of region 320000', { ending: '32', task: '002', fails: 'P7_3_5', report: { UNQUALIFIED: '7.3（5）:C', JYJL: '1', MODEURL: '320000/YYWJF/liftReportDJWu.html' } }],
  ['a dumbwaiter', {
    ending: '', task: '006', fails: 'P7_5_1',
    report: { UNQUALIFIED: '7.5（1）:B', JYJL: '2', SBPZ: '杂物电梯', KZFS: '按钮控制', KMFX: '', YQSB9_1: '1', MODEURL: '140000/ZWDT/liftReportDJZW.html' },
  }],
])('the record of %s becomes an approved report', async (_, { ending, task, fails, report }) => {
  // Region 320000 numbers nothing, and shows when a record was verified.
  const numbers = ending === '32' ? 0 : 1
  const inspector = await as(app, `jianyan${ending}`)
  await openTask(inspector, task)
  await openRecord(inspector)
  const lift = await field(inspector, 'SBDM').inputValue()
  expect(await front(inspector).getByRole('button', { name: '记录编号' }).count()).toBe(numbers)
  await judge(inspector, fails, 2)
  await chooseNextDate(inspector)
  await submitRecord(inspector)

  await approve(app, lift, {
    region: ending,
    sees: {
      // Region 32 gives 1 - 0 = 1 line with the date, the other row 1 - 1 = 0.
      jiaohe: async (page) => expect(await front(page).getByText(/校核日期:$/).count()).toBe(1 - numbers),
      shenhe: (page) => page.locator(`[data-field=${fails}]`, { hasText: '不符合' }).waitFor(),
    },
  })

  const sent = (await calls(app, addPaper)).at(-1)!.fields
  // The rows hold the template's path without the folder that both share, which is put in front
  // here.
  expect(sent).toMatchObject({ ...report, MODEURL: `../reportModel/${report.MODEURL}` })
})
