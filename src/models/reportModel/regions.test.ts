import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { getNowFormatDate } from '@/common/dates'
import { postAjax } from '@/common/postAjax'
import { findRows } from '@/common/reportTables'
import { useMemoryDatabases } from '@/host/memoryDatabase'
import { fetchDraft, storeDraft } from './engine/record/drafts'
import { failedItems } from './engine/form/failedItems'
import type { Field, TextField, Values } from './engine/form/fields'
import type { RecordForm } from './engine/form/form'
import { kindOf } from './engine/record/kinds'
import { emptyTable, withCell } from './engine/form/landings'
import { askedSources, prefillValues, type Source } from './engine/form/prefill'
import { change } from './engine/form/reactions'
import { sectionOf } from './engine/form/sections'
import { printedFields } from './engine/form/views'
import type { RecordState } from './engine/record/recordState'
import { addBody, reportBody, updateBody } from './engine/record/requests'
import { saveRecord, submitToAuditor, submitToVerifier } from './engine/record/saving'
import { recordTrace, storedValues } from './engine/record/standing'
import { blankValues, loadedValues } from './engine/form/stored'
import { measuredText, recordedText } from './engine/paper/cells'
import { findFormPage, loadForm } from './pages'

vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn(async () => ({ ok: true, data: null, message: '' })) }))
vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/common/dictionary', () => ({ liftName: (code: string) => ({ 1: '曳引式乘客电梯', 2: '曳引式载货电梯', 3: '液压乘客电梯' })[code] ?? '' }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn(), waiting: (work: () => Promise<unknown>) => work() }))
/** The server holds what each page began from. */
vi.mock('./engine/record/standing', async (original) => ({
  ...(await original<object>()),
  findStanding: async () => ({ ok: true, data: '', message: '' }),
  fetchOwn: async () => ({ ok: true, data: null, message: '' }),
}))

const traction = async (region: string) => ({ YYYJF: await loadForm(region, 'DJ'), YYWJF: await loadForm(region, 'DJWu') })
const region140000 = await traction('140000')
const region320000 = await traction('320000')
const region360000 = await traction('360000')
const region510000 = await traction('510000')
const city510400 = await traction('510400')
const region650000 = await traction('650000')
const supervised = async (region: string) => ({ YYYJF: await loadForm(region, 'JJ'), YYWJF: await loadForm(region, 'JJWu') })
const supervision = { 140000: await supervised('140000'), 320000: await supervised('320000'), 510000: await supervised('510000'), 650000: await supervised('650000') }
const supervised360000 = await supervised('360000')
const regions = ['140000', '320000', '510000', '510400', '513400', '650000']
const dumbwaiters = await Promise.all(regions.map(async (region) => ({ region, DJ: await loadForm(region, 'DJZW'), JJ: await loadForm(region, 'JJZW') })))
const escalators = await Promise.all(regions.map(async (region) => ({ region, DJ: await loadForm(region, 'DJZd'), JJ: await loadForm(region, 'JJZd') })))

const reader = (values: Values) => (code: string) => values[code] ?? ''
const context = { staffId: '7', unitId: '7', regionCode: '320100', sinfoId: '11', liftId: '5', reportUrl: '../reportModel/320000/YYYJF/liftRecordDJ.html', inspector: '7' }
const agency = { JYJGMC: '', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' }

function entryFor(field: Field): string {
  if (field.kind === 'options') return field.options.at(-1)!.code
  if (field.kind === 'mark') return field.offers.at(-1)!
  if (field.kind === 'tick') return '0'
  if (field.kind === 'text' && field.whole) return '1000'
  if (field.kind === 'landings') return emptyTable(field).replace(/^(轿门,)?/, '3')
  // No request sends it, so none brings it back.
  if (field.kind === 'kept') return ''
  if (field.code === 'CZMS1') return '40'
  return field.kind === 'text' && field.readonly ? blankValues({ fields: [field] } as RecordForm)[field.code]! : `${field.code}，1`
}
const filled = (form: RecordForm): Values => Object.fromEntries(form.fields.map((field) => [field.code, entryFor(field)]))

const open = (form: RecordForm, more: Partial<RecordState> = {}) =>
  ({
    form, values: blankValues(form), page: { param: () => '11', close: vi.fn() }, kind: kindOf(form.reportType), mode: 'new', loading: 'done', missing: new Set(),
    liftId: '5', code: 'R1', key: '9', known: '', inspector: '7', verifier: '8', verifiedOn: '', inspectedOn: '', submittedTo: '', handler: '6', year: '', curve: [],
    ...more,
  }) as unknown as RecordState

const sent = () => vi.mocked(postAjax).mock.calls.map(([, fields]) => fields as Values)

beforeEach(useMemoryDatabases)
afterEach(() => void vi.mocked(postAjax).mockClear())

describe.each<[string, RecordForm, object]>([
  ['140000 with a machine room', region140000.YYYJF, { add: 262, update: 264, report: 223, draft: 256 }],
  ['140000 without', region140000.YYWJF, { add: 273, update: 274, report: 235, draft: 268 }],
  ['320000 with a machine room', region320000.YYYJF, { add: 252, update: 253, report: 214, draft: 248 }],
  ['320000 without', region320000.YYWJF, { add: 264, update: 264, report: 226, draft: 260 }],
  ['360000 with a machine room', region360000.YYYJF, { add: 346, update: 350, report: 246, draft: 346 }],
  ['360000 without', region360000.YYWJF, { add: 376, update: 380, report: 266, draft: 376 }],
  ['360000 with an escalator', await loadForm('360000', 'DJZd'), { add: 216, update: 220, report: 217, draft: 216 }],
  ['360000 with a dumbwaiter', await loadForm('360000', 'DJZW'), { add: 181, update: 183, report: 185, draft: 178 }],
  ['360000 with a machine room, under supervision', supervised360000.YYYJF, { add: 491, update: 493, report: 495, draft: 489 }],
  ['360000 without, under supervision', supervised360000.YYWJF, { add: 520, update: 522, report: 524, draft: 518 }],
  ['510000 with a machine room', region510000.YYYJF, { add: 260, update: 262, report: 223, draft: 254 }],
  ['510000 without', region510000.YYWJF, { add: 271, update: 272, report: 235, draft: 266 }],
  ['510400 without', city510400.YYWJF, { add: 271, update: 272, report: 235, draft: 266 }],
  ['650000 with a machine room', region650000.YYYJF, { add: 258, update: 260, report: 222, draft: 253 }],
  ['650000 without', region650000.YYWJF, { add: 270, update: 271, report: 234, draft: 265 }],
  ...Object.entries(supervision).flatMap(([region, { YYYJF, YYWJF }]): [string, RecordForm, object][] => [
    [`${region} with a machine room, under supervision`, YYYJF, { add: 375, update: 378, report: 385, draft: 371 }],
    [`${region} without, under supervision`, YYWJF, { add: 388, update: 391, report: 398, draft: 384 }],
  ]),
  ...dumbwaiters.flatMap(({ region, DJ, JJ }): [string, RecordForm, object][] => [
    [`${region} with a dumbwaiter`, DJ, region === '320000' ? { add: 186, update: 187, report: 197, draft: 181 } : { add: 187, update: 189, report: 197, draft: 181 }],
    [`${region} with a dumbwaiter, under supervision`, JJ, { add: 268, update: 271, report: 278, draft: 264 }],
  ]),
  ...escalators.flatMap(({ region, DJ, JJ }): [string, RecordForm, object][] => [
    [`${region} with an escalator`, DJ, region === '320000' ? { add: 196, update: 197, report: 184, draft: 192 } : { add: 225, update: 225, report: 217, draft: 220 }],
    [`${region} with an escalator, under supervision`, JJ, { add: 255, update: 258, report: 265, draft: 251 }],
  ]),
])('the record of region %s', (_, form, counts) => {
  it('passes through a draft, the server and a save unchanged', async () => {
    const values = filled(form)
    // The instrument of this row has no name yet.
    const unfinished = { ...values, ...(form.byCode.has('YQSB17') ? { YQSB17: '' } : {}) }
    await storeDraft(open(form, { values: unfinished }))
    const [row] = await findRows('liftAllReport', {})
    const restored = open(form)
    await fetchDraft(restored)
    expect(restored.values).toEqual(unfinished)

    const added = addBody(form, reader(values), context, { year: '', verifier: '' })
    const loaded = { ...blankValues(form), ...loadedValues(form, added) }
    expect(loaded).toEqual(values)
    // Whoever gets no answer to a save knows his own record again.
    expect(await recordTrace(form, storedValues(form, added))).toBe(await recordTrace(form, values))
    const updated = updateBody(form, reader(loaded), context, { code: 'R1', key: '9', verifier: '', verifiedOn: '', auditor: '' })
    const report = reportBody(form, reader(loaded), context, { year: '', key: '9', verifier: '', verifiedOn: '', auditor: '', agency })
    const columns = Object.entries(row!).filter(([name, value]) => name !== 'rowid' && value !== null)
    expect({ add: Object.keys(added).length, update: Object.keys(updated).length, report: Object.keys(report).length, draft: columns.length }).toEqual(counts)
  })
})

it.each<[string, RecordForm, string]>([
  ['140000', region140000.YYYJF, getNowFormatDate()],
  ['320000', region320000.YYYJF, '2026-01-02'],
  ['650000', region650000.YYWJF, '2026-01-02'],
  ['510000, under supervision', supervision['510000'].YYWJF, getNowFormatDate()],
  ['320000, under supervision', supervision['320000'].YYYJF, '2026-01-02'],
])('submits a verified record of region %s with the right date', async (_, form, date) => {
  const values = filled(form)
  await submitToAuditor(open(form, { mode: 'verifier', values, verifiedOn: '2026-01-02' }))
  await submitToAuditor(open(form, { mode: 'verifier', values }))
  await saveRecord(open(form, { mode: 'verifier', values, verifiedOn: '2026-01-02' }))
  expect(sent().filter((body) => body.REPORTCODE === 'R1').map((body) => body.JHRQ)).toEqual([date, getNowFormatDate(), getNowFormatDate()])
})

it('names in region 360000 the page, an inspector and the widest gap, where a stored record lacks them', async () => {
  const form = await loadForm('360000', 'DJZW')
  const [table] = sectionOf(form, 'landings')!.fields
  const F2 = withCell(table, withCell(table, emptyTable(table), 1, '1'), table.columns + 1, '12')
  await submitToAuditor(open(form, { mode: 'verifier', inspector: '', values: { ...filled(form), CZMS1: '1', F2, P6_2_1_1: '' } }))
  expect(sent()).toMatchObject([{ MODEURL: '11', JYRY: '7', P6_2_1_1: '12' }, { REPORTTYPE: '2', JYRY: '7', P6_2_1_1: '12' }])
})

it('closes after a submission for verification, but for one form', async () => {
  const closed = async (form: RecordForm) => {
    const state = open(form, { mode: 'inspector', values: filled(form) })
    await submitToVerifier(state)
    return vi.mocked(state.page.close).mock.calls.length
  }
  expect([await closed(region140000.YYYJF), await closed(region320000.YYYJF), await closed(region320000.YYWJF)]).toEqual([1, 0, 1])
  expect(sent().map((body) => body.JHRY)).toEqual(['6', '6', '6'])
})

it('lets a save submit the supervision of an escalator again, but in one region', async () => {
  for (const { JJ } of escalators) await saveRecord(open(JJ, { mode: 'inspector', values: filled(JJ) }))
  await saveRecord(open(escalators[0]!.JJ, { mode: 'inspector', values: filled(escalators[0]!.JJ), handler: '' }))
  expect(sent().map((body) => body.JHRY)).toEqual(['6', '', '6', '6', '6', '6', ''])
})

it.each<[string, RecordForm, Values, Values]>([
  ['140000 with a machine room', region140000.YYYJF, { F3_1: '/', F3_2: '/', P6_3_1: '4', GZRQ: '', SBPZ: '2' }, { F3_1: '10', F3_2: '', P6_3_1: '4', GZRQ: '/', SBPZ: '2' }],
  ['140000 without', region140000.YYWJF, { F3_1: '/', F3_2: '/', P6_3_1: '4', GZRQ: '', SBPZ: '2' }, { F3_1: '10', F3_2: '', P6_3_1: '4', GZRQ: '', SBPZ: '2' }],
  ['320000', region320000.YYYJF, { F3_1: '10', F3_2: '', P6_3_1: '2', REMARK: '', P6_9_1_1: '8' }, { F3_1: '10', P6_3_1: '2', GZRQ: '/', REMARK: '', P6_9_1_1: '8' }],
  ['510000', region510000.YYWJF, { F3_1: '10', F3_2: '/', P6_3_1: '4' }, { F3_1: '10', F3_2: '', GZRQ: '' }],
  ['650000', region650000.YYYJF, { F3_1: '10', F3_2: '', P6_3_1: '4', P3_7_1: '1' }, { F3_1: '10', F3_2: '', GZRQ: '/' }],
])('pre-fills the record of region %s from a self-check report, online and offline', (_, form, online, offline) => {
  const report = { SBPZ: '2', F3_1: '10', F3_2: '', P6_3_1: '2', GZRQ: '', REMARK: '', P6_9_1_1: '8', P3_7_1: '1' }
  const { presets, sources } = form.prefill
  const start = { ...blankValues(form), ...presets }
  expect({ ...start, ...prefillValues(form, sources.selfCheck!, report) }).toMatchObject(online)
  expect({ ...start, ...prefillValues(form, sources.storedSelfCheck!, report) }).toMatchObject(offline)
})

it.each<[string, RecordForm, Values]>([
  ['140000', supervision['140000'].YYYJF, { JYRQ: '2026-01-02', KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '4' }],
  ['510000', supervision['510000'].YYYJF, { JYRQ: getNowFormatDate(), KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '4' }],
  ['360000', supervised360000.YYYJF, { JYRQ: getNowFormatDate(), KZFS: '7', KMFX: '', TDFS: '3', P2_1_3: '' }],
  ['320000', supervision['320000'].YYWJF, { JYRQ: '2026-01-02', KZFS: '7', KMFX: '2', TDFS: '4', YQSB13_1: '1' }],
  ['650000', supervision['650000'].YYYJF, { JYRQ: '2026-01-02', KZFS: '7', KMFX: '2', TDFS: '4', P2_1_3: '' }],
])('begins a supervision record of region %s from the only source that it asks', (_, form, expected) => {
  const [[, source], ...others] = askedSources(form.prefill) as [[string, Source]]
  expect(others).toEqual([])
  expect({ ...blankValues(form), ...prefillValues(form, source, { JYRQ: '2026-01-02', KZFS: '7', KMFX: '3', TDFS: '3', P2_1_3: '1' }) }).toMatchObject(expected)
})

it.each<[string, RecordForm | undefined]>([
  ['140000/YYYJF/liftRecordDJ', region140000.YYYJF],
  ['320000/YYWJF/liftReportDJWuDetail', region320000.YYWJF],
  ['510400/YYYJF/liftRecordDJDetail', region510000.YYYJF],
  ['510400/YYWJF/liftRecordDJWu', city510400.YYWJF],
  ['513400/YYWJF/liftRecordDJWu', region510000.YYWJF],
  ['650000/YYYJF/liftReportZJDetail', region650000.YYYJF],
  ['320000/YYWJF/liftReportJJWuDetail', supervision['320000'].YYWJF],
  ['513400/YYYJF/liftReportZJAZDetail', supervision['510000'].YYYJF],
  ['320000/ZWDT/liftReportZJZWDetail', dumbwaiters[1]!.DJ],
  ['320000/ZWDT/liftReportZJZWAZDetail', undefined],
  ['360000/ZDFT/liftRecordJJZd', escalators[0]!.JJ],
  ['999999/YYYJF/liftRecordDJ', undefined],
])('shows at %s the form of its region and lift kind', async (address, form) => {
  const shown = await findFormPage(`models/reportModel/${address}`)
  expect((shown?.props?.form as RecordForm | undefined)?.fields).toEqual(form?.fields)
  // The first of them loads the pages, which takes long on a busy machine.
}, 60_000)

it.each<[string, RecordForm, (string | undefined)[]]>([
  ['140000 with a machine room', region140000.YYYJF, ['最大值  _ m', '', '最小值 _ mm', '照明 、安全 2 MΩ']],
  ['140000 without', region140000.YYWJF, ['最大值 _ m', '', '最小值  _ mm', '照明 、安全2 MΩ']],
  ['320000 with a machine room', region320000.YYYJF, ['最大值  _ m', '最小值 _ mm', undefined, '照明 、安全 2 MΩ']],
  ['320000 without', region320000.YYWJF, ['最大值 _ m', '最小值  _ mm', undefined, '照明 、安全2 MΩ']],
  ['510000 with a machine room', region510000.YYYJF, ['最大值  _ m', undefined, '最小值 _ mm', '照明 、安全 2 MΩ']],
  ['650000 without', region650000.YYWJF, ['最大值 _ m', undefined, '最小值  _ mm', '照明 、安全2 MΩ']],
])('prints measured values of region %s in its own words', (_, form, texts) => {
  const missing = ['P3_7_1_1', 'P6_9_1_1', 'P6_12_1_1'].map((code) => form.byCode.has(code) ? recordedText(form.byCode.get(code) as TextField, '') : undefined)
  const insulation = printedFields(form, form.views.selfCheck.measured).find((field) => field.code === 'P2_11_1_2') as TextField
  expect([...missing, measuredText(insulation, '2', '')]).toEqual(texts)
})

it('judges both gaps to the sills where they have one result', () => {
  const form = region320000.YYYJF
  const [table] = sectionOf(form, 'landings')!.fields
  expect(change(form, {}, 'F2', withCell(table, '', table.rows.length * table.columns, '4'))).toMatchObject({ P6_12_1: '2', P6_12: '2', CNUM: '1' })
})

it('lets the distance to the wall decide where it is the only result', () => {
  for (const form of [region320000.YYYJF, region650000.YYWJF]) expect(change(form, {}, 'P3_7_1_1', '0.3')).toMatchObject({ P3_7_1: '2', P3_7: '2', JYJL: '2' })
})

it('takes more marks in one city, which change no class and no conclusion', () => {
  const form = city510400.YYWJF
  expect(change(form, { P2_7: '1', P2_7_2: '1', P2_7_3: '1' }, 'P2_7_4', '5')).toEqual({ P2_7_4: '5', JYJL: '1', BNUM: '0', CNUM: '0' })
  expect(failedItems(form, reader({ P2_7_4: '2', P2_5_1: '2', P2_6_2: '4' }))).toBe('2.5（1）:C、2.7（4）:B')
})

it('expects the next inspection in a year where the region says so', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31) })
  expect([region650000.YYYJF, region140000.YYYJF].map((form) => blankValues(form).XCJYRQ)).toEqual(['2027-12', ''])
  vi.useRealTimers()
})
