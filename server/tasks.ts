/*
 * Answers requests about inspection tasks: listing them, showing one with its lifts, changing its
 * details, and fetching templates, self-check reports and register data. Handlers get the
 * request's fields, the staff member asking and the shared state; those given a task id go through
 * `taskOf` first. Whether a task is open or filed is worked out from its rows at every request, so
 * a changed row shows at once. The row helpers rename a stored row's properties to the field names
 * of the reply.
 */
import { matches, paged, refuse, type Operations } from './operation.ts'
import { day } from './seed/pick.ts'
import { registerData } from './seed/register.ts'
import type { LiftRow, Staff, State, Task } from './state.ts'
import { templatesOf } from './templates.ts'

/**
 * Compares the task object itself, so a copy of a task would find no rows. A task without rows
 * counts as filed in `taskState`, because `every` holds for an empty list.
 */
const rowsOf = (state: State, task: Task) => state.rows.filter((row) => row.task === task)

/** A task is filed on a later day than its last inspection, so that there is time for the letters about it. */
const taskState = (rows: LiftRow[]) => (rows.every(({ stage, testDate }) => stage === 6 && testDate < day()) ? '8' : '7')

/**
 * Decides by unit, and refuses another unit's task with the same words as an unknown id. `worksOn`
 * is the narrower test, which the task list applies.
 */
const taskOf = (state: State, staff: Staff, tinfoId?: string): Task =>
  state.tasks.find((task) => task.tinfoId === tinfoId && task.unitId === staff.unitId) ?? refuse('没有这个任务')

/** A task is its inspector's, and a second inspector's once a record names them. */
const worksOn = (state: State, { staffId }: Staff, task: Task) =>
  task.staffId === staffId || rowsOf(state, task).some(({ inspectors }) => inspectors.includes(staffId))

function commonRow({ sinfoId, task, lift, stage, testDate, testResult, nextDate, verifier }: LiftRow) {
  const { liftId, liftCode, liftName, liftAlias, factyCode, fixAddr, kind } = lift
  return {
    tinfoId: task.tinfoId, sinfoId, liftId, liftCode, liftName, liftAlias, factyCode, fixAddr, liftType: kind.selfType,
    testDate, testResult, nextDate, jhry: verifier, stastState: String(stage),
  }
}

/**
 * An empty `sheet` is sent as type 0, meaning that no correspondence sheet was issued.
 */
const selfCheckOf = ({ isCheck, testCode, selfCheckPage, sheet }: LiftRow) => ({ isCheck, testCode, sinrNum: selfCheckPage, type: sheet || '0' })

/**
 * Takes the row to read from: a periodic inspection passes itself, a repeated one the failed
 * inspection before it.
 */
const periodicPapers = ({ recordCode, recordPage, reportCode, reportPage }: LiftRow) => ({
  origlCode: recordCode, cirdNum: recordPage, reportCode, cinrNum: reportPage,
})

/**
 * The same four properties go out under different names: a periodic task uses `origlCode` and its
 * companions, any other `inspectRecord` and its companions.
 */
const liftRow = (row: LiftRow) => ({
  ...commonRow(row),
  ...selfCheckOf(row),
  ...(row.task.testProp === '1'
    ? periodicPapers(row)
    : { inspectRecord: row.recordCode, spirNum: row.recordPage, inspectCode: row.reportCode, spinrNum: row.reportPage }),
})

/** A repeated inspection names the papers of the failed one beside its own. */
const repeatRow = (row: LiftRow) => ({
  ...commonRow(row),
  ...periodicPapers(row.original!),
  repeatCode: row.recordCode, rirdNum: row.recordPage, secondCode: row.reportCode, rinrNum: row.reportPage,
})

/**
 * The only entries of `task.info` that an update may change; other fields in the request, such as
 * `taskCode`, are ignored.
 */
const editable = ['rtestDate', 'resvDate', 'userName', 'mangDept', 'userMob', 'userAddr', 'userCode']

export const tasks: Operations = {
  /** The filter 1 gives what is still to be handled, 2 what is filed, 3 both. */
  '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoList'(fields, staff, state) {
    // An absent or unknown filter yields an empty list, not every task.
    const wanted = { 1: ['7'], 2: ['8'], 3: ['7', '8'] }[fields.tastState ?? ''] ?? []
    // The state filter has to follow the mapping, since the state is computed there from the rows.
    const found = state.tasks
      .filter((task) => worksOn(state, staff, task) && matches(fields.parameter, task.info.userName))
      .map((task) => {
        const rows = rowsOf(state, task)
        const { taskCode, deviceType, unitName, userName, regionName } = task.info
        return { tinfoId: task.tinfoId, taskCode, tastState: taskState(rows), testProp: task.testProp, deviceType, unitName, userName, regionName, sum: rows.length }
      })
      .filter(({ tastState }) => wanted.includes(tastState))
    return paged(found, fields)
  },

  /** An empty `testResult` asks for the lifts without a conclusion; 1, or no such field, for all. */
  '/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById'({ tinfoId, testResult }, staff, state) {
    const task = taskOf(state, staff, tinfoId)
    const rows = rowsOf(state, task)
    // Only an empty text narrows the list; an absent field is undefined and shows all rows.
    const shown = testResult === '' ? rows.filter((row) => !row.testResult) : rows
    const filed = taskState(rows) === '8'
    // `task.info` is spread first so that the computed fields win over entries of the same name.
    // Totals count all rows, not just the shown ones: with three lifts, one of them concluded, an
    // empty `testResult` lists two while `totalLift` stays 3.
    return {
      ...task.info,
      tinfoId,
      testProp: task.testProp,
      tastState: taskState(rows),
      totalLift: String(rows.length),
      checkedLift: String(rows.filter(({ reportCode }) => reportCode).length),
      finishDate: filed ? rows.map(({ testDate }) => testDate).sort().at(-1) : '',
      vqStaskInfoList: task.testProp === '3' ? [] : shown.map(liftRow),
      vqStaskRepeatList: task.testProp === '3' ? shown.map(repeatRow) : [],
    }
  },

  '/hqlx/mobvrmo/VqMtaskInfo/updateVqMobMtaskInfo'(fields, staff, state) {
    const task = taskOf(state, staff, fields.tinfoId)
    // Both refusals come before the loop, so a refused update leaves the task untouched.
    if (taskState(rowsOf(state, task)) === '8') refuse('任务已归档，不能修改')
    if (fields.userName === '') refuse('使用单位不能为空')
    // An absent field keeps its old value, while an empty one clears it, except `userName`, which
    // was refused above.
    for (const name of editable) task.info[name] = fields[name] ?? task.info[name]!
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryModelList'(fields, staff) {
    const { modeName, modeType } = fields
    const found = templatesOf(staff.unitId).filter((one) => (!modeType || one.modeType === modeType) && matches(modeName, one.modeName))
    return paged(found, fields)
  },

  /** The self-check reports of a task's lifts, all at once. */
  '/hqlx/vrmo/VqTestReportTemplate/queryReportByTinfoId'({ tinfoId }, staff, state) {
    const codes = new Set(rowsOf(state, taskOf(state, staff, tinfoId)).map(({ testCode }) => testCode))
    // The document's own fields are spread first, so that its code, type and ids can't be
    // overwritten by what was sent in the form.
    const rows = state.documents
      .filter(({ type, code }) => type === '1' && codes.has(code))
      .map(({ code, lift, sinfoId, fields }) => ({ ...fields, REPORTCODE: code, REPORTTYPE: '1', LIFTID: lift.liftId, sinfoId }))
    return { rows, total: rows.length }
  },

  '/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByTinfoId'({ tinfoId }, staff, state) {
    const rows = rowsOf(state, taskOf(state, staff, tinfoId)).map(({ lift }) => registerData(lift))
    return { rows, total: rows.length }
  },
}
