import { afterAll, expect, test } from 'vitest'
import { calls, startApp } from './app'
import { as, chooseNextDate, choosePerson, field, front, judge, openQueued, openRecord, openTask, says, tap } from './road'

const app = await startApp()
afterAll(app.close)

test('a record of region 320000 becomes an approved report', async () => {
  const inspector = await as(app, 'jianyan32')
  await openTask(inspector, '002')
  await openRecord(inspector)
  const lift = await field(inspector, 'SBDM').inputValue()
  expect(await front(inspector).getByRole('button', { name: '记录编号' }).count()).toBe(0)
  await judge(inspector, 'P7_3_5', 2)
  await chooseNextDate(inspector)
  await choosePerson(inspector, '选择校核人')
  await tap(inspector, '提交校核')
  await says(inspector, '原始记录新增成功!')

  const verifier = await as(app, 'jiaohe32')
  await openQueued(verifier, '校核记录', lift)
  await front(verifier).getByText(/校核日期:$/).waitFor()
  await choosePerson(verifier, '选择审核人')
  await tap(verifier, '提交审核')
  await says(verifier, '提交审核成功!')

  const auditor = await as(app, 'shenhe32')
  await openQueued(auditor, '审核报告', lift)
  await auditor.locator('[data-field=P3_7_1]', { hasText: '符合' }).waitFor()
  await choosePerson(auditor, '选择批准人')
  await tap(auditor, '提交批准')
  await says(auditor, '提交批准成功!')

  const approver = await as(app, 'pizhun32')
  await openQueued(approver, '批准报告', lift)
  await tap(approver, '批准')
  await says(approver, '报告批准成功!')

  const [, report] = await calls(app, '/hqlx/vrmo/VqTestReportTemplate/addVqTestReportTemplate')
  expect(report!.fields).toMatchObject({ UNQUALIFIED: '7.3（5）:C', MODEURL: expect.stringMatching(/320000\/YYWJF\/liftReportDJWu\.html$/) })
})
