import { beforeEach, expect, it, vi } from 'vitest'
import { postAjax, type Fields } from '@/common/postAjax'
import { toast } from '@/host/dialogs'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import { liftRecordJJ } from '../../140000/supervisionTraction'
import { supervisionTraction } from '../../360000/supervisionTraction'
import { kindOf } from './kinds'
import type { RecordState } from './recordState'
import { saveRecord, submitToAuditor, submitToVerifier } from './saving'

vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn() }))

const yes = { ok: true, message: '', data: null } as const

/** The server's answers by the operation's name; it takes everything else. */
const answers: Record<string, unknown> = {}
const sent: [operation: string, fields: Fields][] = []
vi.mocked(postAjax).mockImplementation(async (path, fields = {}) => {
  const operation = path.slice(path.lastIndexOf('/') + 1)
  sent.push([operation, fields])
  return (answers[operation] ?? yes) as never
})

const open = (more: Partial<RecordState> = {}) =>
  ({
    form, values: Object.fromEntries(form.fields.map((field) => [field.code, '1'])), page: { param: () => '11', close: vi.fn() }, kind: kindOf(form.reportType),
    mode: 'new', loading: 'done', code: '', key: '', inspector: '7', verifier: '', handler: '6', year: '', submittedTo: '', ...more,
  }) as unknown as RecordState

beforeEach(async () => {
  sent.length = 0
  for (const operation of Object.keys(answers)) delete answers[operation]
  await useMemoryDatabases()
})

it.each([
  ['changes the record that has arrived', 'R1', '7', 'updateVqTestReportTemplate', { REPORTCODE: 'R1', TRTID: '9', F4: '更正' }],
  ['adds one that has not', '', '', 'addVqTestReportTemplate', { F4: '更正' }],
  ["leaves a colleague's alone", 'R1', '8', 'addVqTestReportTemplate', { F4: '更正' }],
])('after an upload without an answer %s', async (_, origlCode, JYRY, operation, fields) => {
  const record = open()
  answers.addVqTestReportTemplate = { ok: false, why: 'failed', message: '网络连接异常!' }
  await saveRecord(record)
  expect(record.page.close).not.toHaveBeenCalled()

  record.values.F4 = '更正'
  delete answers.addVqTestReportTemplate
  answers.queryVqMobMtaskInfoById = { ...yes, data: { vqStaskInfoList: [{ sinfoId: 10, origlCode: 'R0' }, { sinfoId: 11, origlCode }] } }
  answers.queryVqTestReportTemplateByMap = { ...yes, data: { JYRY, TRTID: 9 } }
  await saveRecord(record)
  expect(sent.at(-1)).toMatchObject([operation, fields])
  expect(record.page.close).toHaveBeenCalledOnce()
})

it('sends one request for two taps', async () => {
  const record = open()
  await Promise.all([saveRecord(record), saveRecord(record)])
  expect(sent).toHaveLength(1)
})

it('has words for a refusal without any', async () => {
  answers.addVqTestReportTemplate = { ok: false, why: 'refused', message: '' }
  await saveRecord(open())
  expect(toast).toHaveBeenLastCalledWith('服务器没有接受，也没有说明原因')
})

it('goes on naming the verifier who has got the record, where the page stays open', async () => {
  const record = open({ form: { ...form, saving: { ...form.saving, staysAfterSubmission: true } }, mode: 'inspector', code: 'R1' })
  for (const save of [saveRecord, submitToVerifier, saveRecord]) await save(record)
  expect(sent.map(([, fields]) => fields.JHRY)).toEqual(['', '6', '6'])
})

it('audits only whole records where the form says so', async () => {
  const regional = supervisionTraction(liftRecordJJ)
  const values = Object.fromEntries(regional.fields.map((field) => [field.code, field.kind === 'landings' ? 'thead' : '1']))
  const record = open({ form: regional, mode: 'verifier', handler: '', values: { ...values, X2_1: '' } })
  const said = []
  for (const handler of ['', '6']) {
    record.handler = handler
    await submitToAuditor(record)
    said.push(vi.mocked(toast).mock.lastCall![0])
  }
  expect([said, sent]).toEqual([['请选择审核人!', '请将检验项选择完整!'], []])
  record.values.X2_1 = '3'
  await submitToAuditor(record)
  expect(sent.map(([operation]) => operation)).toEqual(['updateVqTestReportTemplate', 'addVqTestReportTemplate'])
})
