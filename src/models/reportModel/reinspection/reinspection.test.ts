import { expect, it, vi } from 'vitest'
import { postAjax, postJson } from '@/common/postAjax'
import type { AppWindow } from '@/host/windows'
import type { Values } from '../engine/form/fields'
import { withItems } from '../engine/form/form'
import { change } from '../engine/form/reactions'
import { formItem, repeatedItems } from '../engine/form/repeatedItems'
import { loadedValues } from '../engine/form/stored'
import { reviewReports } from '../engine/record/reviews'
import { reinspectionForm } from './reinspection'

vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn(), postJson: vi.fn() }))

const formOf = (list: string) => withItems(reinspectionForm('140000'), repeatedItems(list).map(formItem))
const reader = (values: Values) => (code: string) => values[code] ?? ''

it.each([
  ['2.8（4）:B、6.12（10）:C', ['2.8（4）B', '6.12（10）C']],
  ['2.8（4）、轿厢照明:C、3.1（2）:A、2.8（4）:B', ['2.8（4）', '轿厢照明C', '3.1（2）:A', '2.8（4）B']],
  ['', ['']],
])('repeats "%s" as it stands', (list, items) => expect(repeatedItems(list).map(({ p0, p1 }) => p1 + p0)).toEqual(items))

it.each([
  ['five general items', '1.1（1）:C、1.1（2）:C、1.1（3）:C、1.1（4）:C、1.1（5）:C', { P5: '2', JYJL: '2' }],
  ['four general items', '1.1（1）:C、1.1（2）:C、1.1（3）:C、1.1（4）:C', { P4: '2', JYJL: '1' }],
  ['one key item', '2.8（4）:B', { P1: '2', JYJL: '2' }],
  ['one of unknown class', '轿厢照明', { P1: '2', JYJL: '2' }],
])('concludes when %s fail again', (_, list, conclusion) => {
  const form = formOf(list)
  const values = form.items.reduce<Values>((now, { code }) => ({ ...now, ...change(form, now, `${code}_1`, '2') }), {})
  expect(values).toMatchObject(conclusion)
})

it('passes a lift only when all that had failed is judged again', () => {
  const form = formOf('2.8（4）:B、2.1（1）:C')
  const first = change(form, {}, 'P1_1', '1')
  expect([first.JYJL, change(form, first, 'P2_1', '4').JYJL]).toEqual(['', '1'])
})

it('leaves the conclusion to the inspector where nothing is listed', () => expect(change(formOf(''), {}, 'P1_1', '2')).toEqual({ P1_1: '2' }))

it.each([
  ['140000', { reportType: 7 }, { reportType: 6 }, { reportCode: 'F1', reportType: 7, unitId: '7' }],
  ['360000', { type: 2 }, { type: 1 }, { reportCode: 'F1' }],
])('in region %s a record comes from a report, is stored, found and reported', async (region, record, report, question) => {
  const failed = { SBDM: '3110', XCJYRQ: '2027-01-02', YQSB1_1: '1', JHRY: '8', UNQUALIFIED: '2.8（4）:B、2.1（1）:C' }
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: failed, message: '' })
  const begun = (await reviewReports.ownItems!.begin({ param: (name: string) => name } as AppWindow)).data!
  const form = withItems(reinspectionForm(region), reviewReports.ownItems!.of(begun))
  const values = { ...loadedValues(form, begun), ...change(form, {}, 'P2_1', '4'), P1_2: ' 已更换 ' }
  const context = { staffId: '7', unitId: '7', regionCode: region, sinfoId: '11', liftId: '5', inspector: '7', reportUrl: `../reportModel/${region}/liftRecordFJ.html` }

  await reviewReports.add(form, reader(values), context, { year: '', verifier: '' })
  const [, stored] = vi.mocked(postJson).mock.lastCall!
  expect(stored).toMatchObject({
    ...record, sbdm: '3110', xcjyrq: '2027-01-02', yqsb: '温湿度计。', xcjytj: '1', jyjl: '', jyry: '7', jhry: '',
    vqFailProjectModeList: [{ p0: 'B', p1: '2.8（4）', p2: ' 已更换 ', p3: '', p4: '' }, { p0: 'C', p1: '2.1（1）', p2: '', p3: '4', p4: '1' }],
  })

  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: { ...stored, fjId: 9 }, message: '' })
  const found = (await reviewReports.find(form, 'F1', 7)).data!
  expect(postAjax).toHaveBeenLastCalledWith(expect.stringContaining('queryVqReviewReportModeById'), question)
  expect(found.TRTID).toBe(9)
  expect(loadedValues(withItems(form, reviewReports.ownItems!.of(found)), found)).toEqual(values)

  const steps = { year: '', key: '9', verifier: '8', verifiedOn: '', auditor: '6', agency: { JYJGMC: '', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' } }
  await reviewReports.report(form, reader({ ...values, JYJL: '2' }), context, steps, 'F1')
  const reported = { ...report, fjId: '9', reportCode: 'F1', jhry: '8', checker: '6', jyjl: '复检不合格', modeurl: `../reportModel/${region}/liftReportFJ.html` }
  expect(vi.mocked(postJson).mock.lastCall![1]).toMatchObject(reported)
})
