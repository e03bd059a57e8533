/*
 * Carries a lift's papers through checking. A person's queue lists the rows at one stage that they
 * handle, the staff query offers colleagues for the next step, and `checkReport` passes the chosen
 * one to `takeStep`, which works on the shared row.
 */
import { matches, paged, refuse, type Operations } from './operation.ts'
import { documentOf, handlerOf, rowOf, takeStep } from './road.ts'
import { addReinspection } from './seed/tasks.ts'
import type { Duty } from './state.ts'

export const workflow: Operations = {
  '/hqlx/vrmo/vqMtaskInfo/checkReport'(fields, staff, state) {
    const row = rowOf(state, staff, fields.sinfoId)
    const from = Number(fields.staskState)
    // At stage 3 the record is being checked, at other stages the report, so the number to compare
    // changes with the stage.
    const code = from === 3 ? row.recordCode : row.reportCode
    if (fields.reportCode !== code) refuse('报告编号与任务不符，请刷新列表')
    // Must come before the condition below, which reads the stage that this step leads to.
    takeStep(state, row, { from, to: Number(fields.afterState), next: fields.staffId, reason: fields.staskDeal }, staff)
    // A lift that failed is inspected again at once, so that the whole road can be tried.
    if (row.stage === 6 && row.task.testProp !== '2' && row.testResult === '2') addReinspection(state, [row])
  },

  /** The rows that wait for this person, and for nobody else. */
  '/hqlx/vrmo/vqMtaskInfo/queryReportCodeIsCheck'(fields, staff, state) {
    const rows = state.rows
      .filter((row) => String(row.stage) === fields.stastState && handlerOf(row) === staff.staffId && row.task.testProp === fields.testProp)
      .filter(({ lift }) => matches(fields.userName, lift.site.userName, lift.liftCode))
      .map((row) => {
        const verifying = row.stage === 3
        // A re-inspection shows the periodic papers of the failed inspection. At stage 3,
        // `reportCode` is then the new record's number and `origlCode` the failed one's.
        const periodic = row.task.testProp === '3' ? row.original : row
        return {
          reportCode: verifying ? row.recordCode : row.reportCode,
          origlCode: periodic?.recordCode ?? '',
          cirdNum: periodic?.recordPage ?? '',
          modeurl: verifying ? row.recordPage : row.reportPage,
          tinfoId: row.task.tinfoId,
          sinfoId: row.sinfoId,
          jyrq: row.testDate,
          jhrq: documentOf(state, row.recordCode)?.fields.JHRQ ?? '',
          liftName: row.lift.liftName,
          userName: row.lift.site.userName,
          liftCode: row.lift.liftCode,
        }
      })
    return paged(rows, fields)
  },

  /** Who may verify, audit or approve; a person never checks their own work. */
  '/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission'({ checkPermission, approvePermission }, staff, state) {
    // Approval wins if both permissions are sent, and with neither the request is for verifiers.
    const duty: Duty = approvePermission ? '批准' : checkPermission ? '审核' : '校核'
    return state.staff
      .filter((person) => person.unitId === staff.unitId && person.duty === duty && person.staffId !== staff.staffId)
      .map(({ staffId, staffName }) => ({ staffId, staffName }))
  },
}
