/*
 * Checks how the report lists turn a row into a card and into the parameters of the view it opens.
 * Each case gives a list, the code and the form page expected on its card, and the whole parameter
 * object; one test body runs them all against the same row.
 */
import { expect, test } from 'vitest'
import { repeatedOfLift, reportQueries, reportsOfType, type ReportList } from './queries'

/**
 * No two values are alike, so a list that reads the wrong column can't pass by chance.
 */
const row = { reportCode: 'R', modeurl: 'page', repeatCode: 'repeat', secondCode: 'second', rirdNum: 'record page', rinrNum: 'report page' }
/**
 * The slash matters: `reinspectionRecord` also ends with `inspectionRecord`, and without it the
 * order of the lists would decide which one is found.
 */
const query = (id: string) => reportQueries.find(({ page }) => page.endsWith(`/${id}`))!

// The code on the card needn't be the one passed on: a lift's repeated reports show `repeat` but
// pass `second` as `reportCode`.
test.each<[string, ReportList, string, string, object]>([
  ['inspectionRecord', query('inspectionRecord'), 'R', 'page', { reportCode: 'R', liftId: '', fatherUrl: 'inspectionRecord', reportFalg: 1 }],
  ['supervisionRecord', query('supervisionRecord'), 'R', 'page', { reportCode: 'R', liftId: '', fatherUrl: 'inspectionRecord', reportFalg: 1 }],
  ['reinspectionRecord', query('reinspectionRecord'), 'repeat', 'record page', { repeatCode: 'repeat', liftId: '', fatherUrl: 'reinspectionRecord', reportFalg: 1 }],
  ['reviewReport', query('reviewReport'), 'R', 'page', { reportCode: 'R', liftId: '', fatherUrl: 'reviewReport', reportFalg: 1 }],
  ['supervisionReport', query('supervisionReport'), 'R', 'page', { inspectCode: 'R', liftId: '', fatherUrl: 'reviewReport', reportFalg: 1 }],
  ['reinspectionReport', query('reinspectionReport'), 'second', 'report page', { reportCode: 'second', fatherUrl: 'reinspectionReport', reportFalg: 1 }],
  ['the reports of one type', reportsOfType, 'R', 'page', { reportCode: 'R', liftId: '', fatherUrl: 'equipmentReport', reportFalg: 1 }],
  ['a lift\'s repeated reports', repeatedOfLift.reports, 'repeat', 'report page', { reportCode: 'second', secondCode: 'second', repeatCode: 'repeat', reportFalg: 1 }],
  ['a lift\'s repeated records', repeatedOfLift.records, 'repeat', 'record page', { secondCode: 'second', repeatCode: 'repeat', reportFalg: 1 }],
])('a card of %s shows its code and opens its view', (_, list, code, form, params) => {
  expect(row[list.code as keyof typeof row]).toBe(code)
  expect(row[list.form as keyof typeof row]).toBe(form)
  // An extra parameter fails here too, unless its value is undefined, which `toEqual` ignores.
  expect(list.params(row)).toEqual(params)
})
