/*
 * Checks which code each review queue shows on its card and which parameters its rows pass on. One
 * row serves all the queues, and a last test takes away its verification date.
 */
import { expect, test } from 'vitest'
import { reviewQueues } from './queues'

const modeurl = '../reportModel/140000/YYYJF/liftRecordDJ.html'
/**
 * `cirdNum` and `modeurl` differ so that a swap of `recordUrl` and `reportUrl` in `fjRecordJH`
 * shows. With `jhrq` set, `jjRecordJH` passes the mark.
 */
const row = { reportCode: 'R', origlCode: 'O', modeurl, cirdNum: 'periodic.html', tinfoId: '7', sinfoId: '8', jhrq: '2026-12-01' }
const lift = { tinfoId: '7', sinfoId: '8' }

test.each([
  ['liftRecordJH', 'O', { ...lift, origlCode: 'O', reportUrl: modeurl, recordFalg: 2 }],
  ['jjRecordJH', 'R', { ...lift, inspectRecord: 'R', reportUrl: modeurl, recordFalg: 2, jhResult: '已校核' }],
  ['fjRecordJH', 'R', { ...lift, repeatCode: 'R', recordUrl: 'periodic.html', reportUrl: modeurl, origlCode: 'O', fjRecordFalg: 2 }],
  ['liftReportCHECK', 'R', { ...lift, reportCode: 'R', reportFalg: 2 }],
  ['jjReportCHECK', 'R', { ...lift, inspectCode: 'R', reportFalg: 2 }],
  ['fjReportCHECK', 'R', { ...lift, reportCode: 'R', reportFalg: 2, fatherUrl: 'fjReportCHECK' }],
  ['liftReportAPPROVE', 'R', { ...lift, reportCode: 'R', reportFalg: 3 }],
  ['jjReportAPPROVE', 'R', { ...lift, inspectCode: 'R', reportFalg: 3 }],
  ['fjReportAPPROVE', 'R', { ...lift, reportCode: 'R', reportFalg: 3, fatherUrl: 'fjReportAPPROVE' }],
])('a card of %s shows the code %s and passes %j', (id, code, params) => {
  // The id is the last part of the page's path, as the folder before it is shared by three queues.
  const queue = reviewQueues.find(({ page }) => page.endsWith(`/${id}`))!
  expect(row[queue.code]).toBe(code)
  expect(queue.params(row)).toEqual(params)
})

test('a supervision record without a verification date passes no mark', () => {
  const queue = reviewQueues.find(({ page }) => page.endsWith('/jjRecordJH'))!
  // A null date is falsy, so the mark is an empty string, and the key is still passed.
  expect(queue.params({ ...row, jhrq: null })).toMatchObject({ jhResult: '' })
})
