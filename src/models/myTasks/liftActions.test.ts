/*
 * Checks, mostly with tables of cases, what the buttons of the task sheets do for a lift in a
 * given state: the step that a tap returns, the mark on the button, and whether it works without a
 * network. The actions are called directly with a lift and, for a tap, the task, so no page has to
 * be open. Rows pass through `liftOf` or `storedLiftOf` first, and the last two tests use such
 * lifts for the correspondence letters.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { letters } from '../reportModel/letters/letters'
import { letterForm, mayWrite } from './correspondence'
import type { Step } from './liftActions'
import { liftOf, storedLiftOf } from './lifts'
import { taskSheets } from './sheets'

const values: Record<string, string> = { 'page.regionCodeVq': '513400' }
// The modules have loaded by now, so the region has to be read when a form is opened and not on
// import. Its code leads to the folder 510000 in the expected addresses.
beforeAll(() => void vi.stubGlobal('localStorage', { getItem: (key: string) => values[key] ?? null }))

const task = { tinfoId: 'T', distrMan: 'D', testProp: '2', constType: '2', userName: '用户', unitName: '单位' }
/**
 * Each template has a file name of its own, so a step shows which field was used: dj.html can only
 * come from `cirdNum`.
 */
const row = { tinfoId: 'T', sinfoId: 'S', liftId: 'L', testCode: 'ZJ', cirdNum: 'dj.html', cinrNum: 'djr.html', spirNum: 'jj.html', spinrNum: 'jjr.html', sinrNum: 'zj.html' }
const lift = { sinfoId: 'S', tinfoId: 'T' }
const work = { ...lift, testCode: 'ZJ', distrMan: 'D', recordFalg: 1 }

/**
 * A new record carries `liftId` and `modalFlag`; the case that reopens one by its `origlCode`
 * expects neither.
 */
const newPeriodic: Step = { form: 'dj.html', params: { ...work, liftId: 'L', reportUrl: 'dj.html', modalFlag: true } }
const periodicView: Step = { view: 'dj.html', params: { ...lift, origlCode: 'O', fatherUrl: 'taskManageChakan', ReportFlag: 1 } }
const repeated = { ...lift, liftId: 'L', origlCode: 'O', recordUrl: 'dj.html' }
const region = '../reportModel/510000/liftRecordFJ.html'
const notGenerated = { say: '该电梯还未生成自检报告!' }

// The third column overrides fields of `row`. For 原始记录 on taskManage, a `reportCode` or `jhry`
// beside the `origlCode` turns the form into a view, and without an `origlCode` the `isCheck`
// state decides whether to ask first. The text 'undefined' counts as no code, and the numbers 0
// and 1 count as '0' and '1'.
test.each<[sheet: string, button: string, row: object, step: Step]>([
  ['taskManage', '原始记录', { isCheck: '1' }, newPeriodic],
  ['taskManage', '原始记录', { isCheck: 0 }, { ask: '该电梯对应的自检报告正在审核中，是否还继续新增原始记录？', then: newPeriodic }],
  ['taskManage', '原始记录', { isCheck: '4' }, { ask: '该电梯对应的自检报告已撤回，是否还继续新增原始记录？', then: newPeriodic }],
  ['taskManage', '原始记录', { isCheck: '2' }, { ask: '该电梯对应的自检报告还未生成，是否还继续新增原始记录？？', then: newPeriodic }],
  ['taskManage', '原始记录', { isCheck: '1', cirdNum: null }, { picker: 'vqReportModal', params: { ...work, liftId: 'L', modeType: 3 } }],
  ['taskManage', '原始记录', { origlCode: 'O' }, { form: 'dj.html', params: { ...work, origlCode: 'O', reportUrl: 'dj.html' } }],
  ['taskManage', '原始记录', { origlCode: 'O', reportCode: 'R' }, periodicView],
  ['taskManage', '原始记录', { origlCode: 'O', jhry: 9 }, periodicView],
  ['taskManage', '原始记录', { origlCode: 'undefined', jhry: null, isCheck: 1 }, newPeriodic],
  ['taskManage', '自检报告', { isCheck: '1' }, { view: 'zj.html', params: { ...lift, liftId: '', testCode: 'ZJ', fatherUrl: 'taskManage' } }],
  ['taskManage', '自检报告', { isCheck: '1', testCode: '' }, notGenerated],
  ['taskManage', '自检报告', { isCheck: '2' }, notGenerated],
  ['taskManage', '检验报告', {}, { say: '该电梯定检报告未生成!' }],
  ['taskManage', '结论反馈', {}, { say: '请先生成检验报告!' }],
  ['taskManage', '结论反馈', { reportCode: 'R' }, 'correspondence'],
  ['taskManageChakan', '自检报告', { isCheck: '2' }, { say: '该自检报告已退回!' }],
  ['taskManageChakan', '自检报告', { isCheck: '1' }, { view: 'zj.html', params: { tinfoId: 'T', liftId: '', testCode: 'ZJ', fatherUrl: 'taskManage' } }],
  ['taskManageChakan', '检验报告', { reportCode: 'R' }, { view: 'djr.html', params: { reportCode: 'R', fatherUrl: 'taskManageChakan', reportFalg: 1 } }],
  ['taskManageChakan', '检验结论', { type: null }, { say: '该电梯没有检验报告!' }],
  ['taskManageChakan', '检验结论', { type: 1 }, 'correspondence'],
  ['taskManageJJ', '自检报告', { isCheck: '4' }, { say: '该自检报告已退回!' }],
  ['taskManageJJ', '监督记录', { spirNum: '' }, { picker: 'jjReportModal', params: { ...work, liftId: 'L', modeType: 9 } }],
  ['taskManageJJ', '监督记录', { inspectRecord: 'J' }, { form: 'jj.html', params: { ...work, inspectRecord: 'J', reportUrl: 'jj.html' } }],
  ['taskManageJJ', '监督报告', { inspectCode: 'I' }, { view: 'jjr.html', params: { ...lift, inspectCode: 'I', fatherUrl: 'taskManageJJChakan', reportFalg: 1 } }],
  ['taskManageFj', '复检记录', { origlCode: 'O', repeatCode: 'F', rirdNum: 'fj.html', jhry: '9' }, { view: 'fj.html', params: { repeatCode: 'F' } }],
  ['taskManageFj', '复检记录', { origlCode: 'O', repeatCode: 'F', rirdNum: 'fj.html' }, { form: 'fj.html', params: { ...repeated, repeatCode: 'F', fjRecordFalg: 1, reportUrl: 'fj.html' } }],
  ['taskManageFj', '复检记录', { origlCode: 'O', reportCode: 'R' }, { form: region, params: { ...repeated, reportCode: 'R', fjRecordFalg: '', reportUrl: region } }],
  ['taskManageFj', '原始记录', { origlCode: 'O', cirdNum: '' }, { say: '该电梯还未生成原始记录!' }],
  ['taskManageFjChakan', '复检记录', { repeatCode: 'F' }, { say: '该电梯还未复检记录!' }],
])('%s: "%s" with %j', (sheet, button, more, step) => {
  const action = taskSheets[sheet]!.actions.find(({ text }) => text === button)!
  expect(action.tap!(liftOf({ ...row, ...more }), task)).toEqual(step)
})

test('an installation asks for other templates than other construction work', () => {
  // Picked by its place, so the supervision record has to stay the second button. With `constType`
  // '2' the case above gets `modeType` 9 instead of 5.
  const record = taskSheets.taskManageJJ!.actions[1]!
  expect(record.tap!(liftOf({}), { ...task, constType: '1' })).toMatchObject({ params: { modeType: 5 } })
})

/** The looks for the states 1, 0, 2, 3, 4, none and an unknown one. */
test.each([
  ['taskManage', false, 'plain review missing void returned missing missing'],
  ['taskManage', true, 'plain review returned void missing missing missing'],
  ['taskManageChakan', false, 'plain missing returned void missing missing missing'],
  ['taskManageJJ', false, 'plain returned returned returned returned missing returned'],
])('%s marks self-check reports by their state (from the device: %s)', (sheet, stored, looks) => {
  const [action] = taskSheets[sheet]!.actions
  // A mark is a pair of look and words, or nothing, which reads as plain here. On taskManage two
  // states depend on the source: 2 is missing from the server but returned from the device, and 4
  // is the other way round.
  const marks = ['1', '0', '2', '3', '4', '', '7'].map((isCheck) => action!.mark!(liftOf({ isCheck }), stored, false)?.[0] ?? 'plain')
  expect(marks.join(' ')).toBe(looks)
})

test.each([
  ['taskManage', '原始记录', 'origlCode', 'reportCode'],
  ['taskManageJJ', '监督记录', 'inspectRecord', 'inspectCode'],
  ['taskManageFj', '复检记录', 'repeatCode', 'secondCode'],
] as const)('%s tells which records nobody verifies yet, and which the device still holds', (sheet, button, record, report) => {
  const action = taskSheets[sheet]!.actions.find(({ text }) => text === button)!
  // The rows are no record, a record, one with `jhry` and one with a report. A copy held on the
  // device changes the words for the first two only.
  const words = (held: boolean) =>
    [{}, { [record]: 'O' }, { [record]: 'O', jhry: '9' }, { [record]: 'O', [report]: 'R' }].map((row) => action.mark!(liftOf(row), false, held)?.[1])
  expect(words(false)).toEqual(['未生成', '未提交', undefined, undefined])
  expect(words(true)).toEqual(['本机未上传', '本机未上传', undefined, undefined])
})

test.each([
  ['taskManage', '原始记录', 'origlCode', 'reportCode', 'new held corrected'],
  ['taskManageJJ', '监督记录', 'inspectRecord', 'inspectCode', 'held corrected'],
] as const)('%s without a network: "%s" opens what lies on the device', (sheet, button, record, report, opens) => {
  const { worksOffline } = taskSheets[sheet]!.actions.find(({ text }) => text === button)!
  // Each name stands for a row and whether the device holds its record. `uploaded` and `corrected`
  // differ in that alone, and just the second opens. The expected names follow this order, as the
  // filter keeps it.
  const rows: Record<string, [row: Record<string, string>, held: boolean]> = {
    new: [{}, false], held: [{}, true], uploaded: [{ [record]: 'O' }, false], corrected: [{ [record]: 'O' }, true],
    submitted: [{ [record]: 'O', jhry: '9' }, true], reported: [{ [record]: 'O', [report]: 'R' }, true],
  }
  expect(Object.keys(rows).filter((name) => worksOffline!(liftOf(rows[name]![0]), rows[name]![1])).join(' ')).toBe(opens)
})

// Type 1 is the notice sheet for result 1, type 3 the opinion notice for result 2, and type 2 the
// contact sheet, which suits either. With type 1 and result 2 the existing letter no longer fits:
// it can still be opened, and the other two may be written. Type 4 matches no letter and isn't
// '0', so nothing is offered.
test.each([
  [liftOf({}), 'liftContactSheet liftOpinionNotice liftNoticeSheet'],
  [liftOf({ testResult: '1' }), 'liftContactSheet liftNoticeSheet'],
  [liftOf({ testResult: 2 }), 'liftContactSheet liftOpinionNotice'],
  [liftOf({ type: 1, testResult: 1 }), 'liftNoticeSheet'],
  [liftOf({ type: 1, testResult: 2 }), 'liftContactSheet liftOpinionNotice liftNoticeSheet'],
  [liftOf({ type: 3, testResult: 1 }), 'liftContactSheet liftOpinionNotice liftNoticeSheet'],
  [liftOf({ type: 2, testResult: 1 }), 'liftContactSheet'],
  [liftOf({ type: '2' }), 'liftContactSheet'],
  [liftOf({ type: '3' }), 'liftOpinionNotice'],
  [liftOf({ type: '4' }), ''],
  [storedLiftOf({ reportCode: 'R' }), ''],
])('only the letter that exists can be opened, or also any that fits the conclusion when that one or none does', (one, pages) => {
  // `liftOf({})` passes as type '0' but a stored lift without a type doesn't, so that one offers
  // no new letter.
  expect(letters.filter((letter) => mayWrite(letter, one)).map(({ page }) => page).join(' ')).toBe(pages)
})

test('a correspondence form lies in the folder of the region', () => {
  const url = '../reportModel/510000/JYJL/liftContactSheet.html'
  const one = liftOf({ ...row, reportCode: 'R', liftName: 3, liftCode: 'C' })
  // The address goes in twice, as the form and as `url`. The key `lldType` comes from the letter,
  // and would hold '' instead of true if the letter didn't exist.
  expect(letterForm(letters[0]!, one, task, true)).toEqual({
    form: url,
    params: { url, liftId: 'L', SBPZ: '3', liftCode: 'C', reportCode: 'R', sinfoId: 'S', lldType: true, userName: '用户', orgName: '单位' },
  })
})
