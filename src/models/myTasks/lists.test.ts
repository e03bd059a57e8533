/*
 * Runs each row of one table through `taskAction` and then `sheetWindow`: a list and a task go in,
 * the button's word and the window it opens are expected back.
 */
import { expect, test } from 'vitest'
import { sheetWindow, taskAction, taskLists, type TaskRow } from './lists'

/**
 * Destructured by position, so the order of `taskLists` matters here: `tastState` 1, 2, 3.
 */
const [untreated, processed, all] = taskLists as [(typeof taskLists)[0], (typeof taskLists)[0], (typeof taskLists)[0]]
const edit = (id: string) => ({ id, params: { tinfoId: '5', tastState: 1 } })
const view = (id: string) => ({ id, params: { tinfoId: '5' } })

test.each([
  [untreated, { testProp: 1, onDevice: true }, '处理', edit('taskManage')],
  [untreated, { testProp: '2', onDevice: true }, '处理', edit('taskManageJJ')],
  [untreated, { testProp: '3' }, '处理', edit('taskManageFj')],
  [untreated, { testProp: '1' }, '下载', edit('taskManage')],
  [untreated, { testProp: '4' }, undefined, undefined],
  [processed, { testProp: '1', tastState: '8' }, '查看', view('taskManageChakan')],
  [processed, { testProp: '4', tastState: '8' }, '查看', undefined],
  [all, { testProp: '2', tastState: 7 }, '下载', edit('taskManageJJ')],
  [all, { testProp: '2', tastState: 8, onDevice: true }, '查看', view('taskManageJJChakan')],
  [all, { testProp: '3', tastState: '8' }, '查看', view('taskManageFjChakan')],
  [all, { testProp: '1', tastState: '6' }, undefined, undefined],
] satisfies [unknown, TaskRow, unknown, unknown][])('%j shows the task %j with %s', (list, task, action, window) => {
  expect(taskAction(list, task)).toBe(action)
  // Rows without a button open nothing and skip this. The number 5 goes in as `tinfoId` and must
  // come out as the text '5'.
  if (action) expect(sheetWindow(action as '处理', { ...task, tinfoId: 5 })).toEqual(window)
})
