/*
 * Follows a re-inspection from the list of failed items to its report. `repeatedItems` splits a
 * list such as "2.8（4）:B" into a name, p1, and a class, p0; `formItems` makes items of these, and
 * `withItems` puts them on the blank form of a region. An entry goes through `change`, which
 * returns only what changes, so the tests merge that into the values themselves. Where a test
 * needs the server, it queues one answer on the mocked `postAjax` just before the call that takes
 * it.
 */
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { postAjax, postJson } from '@/common/postAjax'
import type { AppWindow } from '@/host/windows'
import { liftRecordDJZd as escalator } from '../140000/periodicEscalator'
import { checkForAudit, checkRecord, dated, requiredFieldsYz } from '../engine/form/check'
import { contradictions } from '../engine/form/contradictions'
import { reportedFailures } from '../engine/form/failedItems'
import type { Values } from '../engine/form/fields'
import { withItems } from '../engine/form/form'
import { change } from '../engine/form/reactions'
import { clauseOf, formItems, itemValues, repeatedItems, sentItems, shownItems } from '../engine/form/repeatedItems'
import { loadedValues } from '../engine/form/stored'
import { reinspections } from '../engine/record/reinspections'
import { formNames, loadForm, regions } from '../pages'
import { reinspectionForm } from './reinspection'

vi.mock('@/common/session', () => ({ session: () => '7' }))
// Neither mock has an answer until a test queues one. The calls are not cleared between tests, so
// the tests look at the last call only.
vi.mock('@/common/postAjax', () => ({ postAjax: vi.fn(), postJson: vi.fn() }))

/**
 * An empty list still leaves a form with rows to fill in, which the tests with `formOf('')` rely
 * on.
 */
const formOf = (list: string) => withItems(reinspectionForm('140000'), formItems(repeatedItems(list)))
const reader = (values: Values) => (code: string) => values[code] ?? ''

// The name and the class are joined again to compare them in one string. B and C are split off as
// classes, whereas ":A" stays as it was, colon included. An entry that comes twice is kept twice.
it.each([
  ['2.8（4）:B、6.12（10）:C', ['2.8（4）B', '6.12（10）C']],
  ['2.8（4）、轿厢照明:C、3.1（2）:A、2.8（4）:B', ['2.8（4）', '轿厢照明C', '3.1（2）:A', '2.8（4）B']],
  ['', []],
])('repeats "%s" as it stands', (list, items) => expect(repeatedItems(list).map(({ p0, p1 }) => p1 + p0)).toEqual(items))

it.each([
  ['140000', { UNQUALIFIED: '3.11（1）:C、2.10（2）:C', P3_11: '2', P3_11_1: '2', P2_10: '2', P2_10_2: '2', P2_1: '2', P3_10: '2' }, '3.11（1）:C、2.10（2）:C、2.1:C、3.10:B'],
  ['140000', { UNQUALIFIED: '2.8（4）:B', P2_8: '2', P2_8_4: '2', P2_8_9: '2' }, '2.8（4）:B'],
  // Seen on site alone.
  ['360000', { UNQUALIFIED: '2.8（4）:B', P2_8: '2', Z2_1: '1', X2_1: '2', P2_1: '2', P2_1_1: '1' }, '2.8（4）:B、2.1:C'],
  ['360000', { UNQUALIFIED: null, P2_8: '不合格', P2_9: '2' }, '2.9:B'],
])('a report of region %s that says %o has failed %s', async (region, report, list) => expect(reportedFailures(report, await loadForm(region, 'DJ'))).toBe(list))

it('repeats each item that failed, as a key item where the list or the form has it as one, and changes nothing in the list', async () => {
  const names = formNames.filter((name) => name.startsWith('DJ'))
  const forms = await Promise.all(Object.keys(regions).flatMap((region) => names.map((name) => loadForm(region, name))))
  // The choices depend on the seed alone, and the seed is in the message of each expectation, so a
  // failing case can be run again.
  for (const seed of seeds(300)) {
    const { random, pick } = choices(seed)
    const { items } = pick(forms)
    const report: Values = {}
    // Writes a result into the report and returns it. About one in five fails; the others are '1',
    // '3' or not judged.
    const judge = (code: string) => (report[code] = random() < 0.2 ? '2' : pick(['1', '3', '']))
    const listed: { entry: string; grade: string }[] = []
    const whole: typeof listed = []
    for (const { code, number, grade, fields } of items) {
      // Takes the marks of the numbered lines only, so the codes of the site columns, such as
      // X2_1, stay out.
      const lines = fields.flatMap((field) => (field.kind === 'mark' && /^P\d+_\d+_\d+$/.test(field.code) ? field.code : []))
      // The class that the list claims, chosen regardless of the form's own, so that the two can
      // disagree.
      const told = pick(['B', 'C'])
      // The entry repeats the claimed class, but the item is general only if both say C. Told C
      // for an item of class B gives 'CB', and therefore 'B'.
      const crosses = lines.filter((line) => judge(line) === '2').map((line) => ({ entry: `${number}（${line.split('_').at(-1)}）:${told}`, grade: told + grade === 'CC' ? 'C' : 'B' }))
      // `judge` must stand first in the condition, because it also writes the item's result into
      // the report. An item goes on the list as a whole only if none of its lines has failed.
      if (judge(code) === '2' && !crosses.length) whole.push({ entry: `${number}:${grade}`, grade })
      listed.push(...crosses)
    }
    const form = forms.find((form) => form.items === items)
    const listOf = (failures: typeof listed) => failures.map(({ entry }) => entry).join('、')
    const failures = [...listed, ...whole]
    const list = reportedFailures({ ...report, UNQUALIFIED: listOf(listed) }, form)
    expect(list, `seed ${seed}`).toBe(listOf(failures))
    expect(formItems(repeatedItems(list), form).map(({ grade }) => grade), `seed ${seed}`).toEqual(failures.map(({ grade }) => grade))
  }
})

// The second entry is the next inspection that the record had before. The date 2020-03-01 is
// accepted although it is past if it is unchanged, or if it lies after the inspection date given.
// It is refused if it was changed and no inspection date is given, or if it equals that date, even
// unchanged.
it.each([
  ['new', undefined, {}, '下次检验日期应晚于检验日期!'],
  ['inspector', '2020-03-01', {}, ''],
  ['inspector', '2021-03-01', {}, '下次检验日期应晚于检验日期!'],
  ['inspector', '2020-03-01', { JYRQ: '2020-03-01' }, '下次检验日期应晚于检验日期!'],
  ['verifier', '2021-03-01', { JYRQ: '2020-02-28' }, ''],
] as const)('a next inspection in the past, in a record that is %s, had "%s" and says %o: "%s"', (mode, before, dates, stop) => {
  const read = dated(reader({ SBDM: '3110', P1: '1', P1_1: '1', JYJL: '1', XCJYRQ: '2020-03-01', ...dates }), before)
  expect(checkRecord(formOf('2.8（4）:B'), read, mode, '8').stop).toBe(stop)
  // A new record isn't passed on for audit, so that check is left out for it.
  if (mode !== 'new') expect(checkForAudit(formOf('2.8（4）:B'), read, '6').stop).toBe(stop)
})

// The first row of items must have a name even if nothing else is entered. In the second case the
// finding has a result and a remark but no name, so its name is what is missing.
it.each([
  ['nothing was judged again', {}, 'P1_3'],
  ['a finding has no name', { P1_3: '2.8（4）', P1: '1', P1_1: '1', P2_1: '2', P2: '2', P2_2: '护罩松动' }, 'P2_3'],
])('is passed on by neither inspector nor verifier while %s', (_, items, missing) => {
  const [form, read] = [formOf(''), reader({ SBDM: '3110', JYJL: '1', XCJYRQ: '2099-01-01', ...items })]
  const checks = [checkRecord(form, read, 'inspector', '8'), checkForAudit(form, read, '6')]
  expect(checks).toEqual(Array(2).fill({ missing: [missing], stop: '请将输出框填写完整!' }))
})

// Five failed items of class C fail the lift, four do not, and a single one of class B does. An
// item whose class is unknown weighs as much as one of class B.
it.each([
  ['five general items', '1.1（1）:C、1.1（2）:C、1.1（3）:C、1.1（4）:C、1.1（5）:C', { P5: '2', JYJL: '2' }],
  ['four general items', '1.1（1）:C、1.1（2）:C、1.1（3）:C、1.1（4）:C', { P4: '2', JYJL: '1' }],
  ['one key item', '2.8（4）:B', { P1: '2', JYJL: '2' }],
  ['one of unknown class', '轿厢照明', { P1: '2', JYJL: '2' }],
])('concludes when %s fail again', (_, list, conclusion) => {
  const form = formOf(list)
  // Fails the items one by one, P1_1, P2_1 and so on. Each `change` must see the values of the one
  // before, or the count of failures would never get beyond one.
  const values = repeatedItems(list).reduce<Values>((now, _, index) => ({ ...now, ...change(form, now, `P${index + 1}_1`, '2') }), itemValues(repeatedItems(list)))
  expect(values).toMatchObject(conclusion)
})

// The form that is repeated can raise the class that the list gives, never lower it: 4.6（1） listed
// as C is a key item on the escalator's form, so its failure fails the lift, and 4.6（1） listed as
// B stays one although a lift's form is named.
it.each<[listed: string, region: string, repeats: (typeof formNames)[number] | undefined, conclusion: string]>([
  ['4.6（1）:C', '140000', 'DJZd', '2'],
  ['3.9（2）:C', '650000', 'DJZW', '2'],
  ['10.2（1）:C', '320000', 'DJZd', '2'],
  // There it is a general item.
  ['10.2（1）:C', '360000', 'DJZd', '1'],
  // An escalator, whose row names the form of a lift.
  ['4.6（1）:B', '140000', 'DJ', '2'],
  // Nobody knows better where the form isn't known, or lacks the item.
  ['4.6（1）:C', '140000', undefined, '1'],
  ['2.8（4）:C', '140000', 'DJZd', '1'],
])('concludes when another program has listed "%s" in region %s (%s), and that fails again: %s', async (listed, region, name, conclusion) => {
  const blank = reinspectionForm(region, name && (await loadForm(region, name)))
  const { ownItems, find } = reinspections
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: { UNQUALIFIED: listed }, message: '' })
  // The page answers each parameter with its own name, which is enough to begin, as the queued
  // answer doesn't depend on it.
  const begun = (await ownItems!.begin({ param: (name: string) => name } as AppWindow, blank)).data!
  const form = withItems(blank, ownItems!.of(begun, blank))
  const values = { ...loadedValues(form, begun), ...change(form, {}, 'P1_1', '2') }
  // The raised class must also be sent, so that p0 and the conclusion agree.
  expect([values.JYJL, sentItems(form, reader(values))[0]!.p0]).toEqual([conclusion, conclusion === '2' ? 'B' : 'C'])

  // It has stored a re-inspection of its own, and let the lift pass.
  const [p1, p0] = listed.split(':')
  // A stored record that passed the lift, jyjl '1', although its one item has failed again with
  // '2' in p3 and p4.
  const own = { jyjl: '1', vqFailProjectModeList: [{ p0, p1, p2: '', p3: '2', p4: '2' }] }
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: own, message: '' })
  const stored = (await find(blank, 'F1', 7)).data!
  const opened = withItems(blank, ownItems!.of(stored, blank))
  // The contradiction names the item if it is a key item after the comparison with the form. For a
  // general item, one failure and a passed lift go together, and nothing is reported.
  expect(contradictions(opened, reader(loadedValues(opened, stored))).conclusion).toEqual(conclusion === '2' ? [p1] : [])
})

it('shows the "Δ" that another program has let pass at a key item', () => {
  // The item is listed as C but is a key item on the escalator's form, which offers three marks.
  // The fourth is offered only if the stored p3 is '4' already, so that the stored mark can still
  // be shown.
  const offered = ['1', '4'].map((p3) => formItems([{ p0: 'C', p1: '10.2（1）', p2: '', p3, p4: '1' }], escalator)[0]!.fields[1])
  expect(offered).toMatchObject([{ offers: '123' }, { offers: '1234' }])
})

it('passes a lift only when all that had failed is judged again', () => {
  const form = formOf('2.8（4）:B、2.1（1）:C')
  // One of two items is judged, so there is no conclusion yet. `first` holds the entry together
  // with what followed from it, and serves as the earlier values of the second change.
  const first = change(form, {}, 'P1_1', '1')
  expect([first.JYJL, change(form, first, 'P2_1', '4').JYJL]).toEqual(['', '1'])
})

// The '/' comes from a report that had failed. A pass empties it, so that a date must be chosen; a
// date that is already there stays, and after another failure so does the '/'.
it.each([['1', '/', ''], ['1', '2099-01-02', '2099-01-02'], ['2', '/', '/']])('after the result %s the next inspection "%s" of the failed report reads "%s"', (result, stored, next) => {
  const form = formOf('2.8（4）:B')
  const values = { XCJYRQ: stored, ...change(form, { XCJYRQ: stored }, 'P1_1', result) }
  expect(values.XCJYRQ).toBe(next)
  expect(requiredFieldsYz(form, reader(values)).stop).toBe(next ? '' : '请选择下次检验日期!')
})

// The messages are compared to the last character, and some end in a full-width "！", others in
// "!", depending on region and mode. An undefined verifier means that nobody is asked for, '' that
// one is still to be chosen. If both the conclusion and the verifier are missing, the conclusion
// is asked for first.
it.each<[region: string, mode: 'new' | 'inspector', verifier: string | undefined, entries: Values, stop: string]>([
  ['140000', 'new', undefined, { JYJL: '' }, '请选择复检结论！'],
  ['140000', 'new', undefined, { XCJYRQ: '' }, '请选择下次检验日期！'],
  ['140000', 'new', '', {}, '请选择校核人!'],
  ['140000', 'inspector', undefined, { JYJL: '' }, '请选择复检结论!'],
  ['140000', 'inspector', undefined, { XCJYRQ: '' }, '请选择下次检验日期！'],
  ['360000', 'new', '', { JYJL: '' }, '请选择复检结论！'],
  ['360000', 'new', '', {}, '请选择校核人！'],
  ['360000', 'inspector', '', {}, '请选择校核人!'],
  ['360000', 'inspector', '7', { XCJYRQ: '' }, '请选择下次检验日期!'],
])('asks in region %s, on a record that is %s and goes to "%s", for what %o lacks: %s', (region, mode, verifier, entries, stop) => {
  // Builds the form here because `formOf` is bound to region 140000.
  const form = withItems(reinspectionForm(region), formItems(repeatedItems('2.8（4）:B')))
  expect(checkRecord(form, reader({ SBDM: '3110', P1: '1', P1_1: '1', JYJL: '1', XCJYRQ: '2099-01-01', ...entries }), mode, verifier).stop).toBe(stop)
})

it('lets the inspector name what no report tells, and passes the lift only when all of that is judged', () => {
  const form = formOf('')
  const steps = [['P1_1', '2'], ['P1_3', '2.8（4）'], ['P1_1', '1'], ['P2_3', '轿厢照明'], ['P2_1', '3'], ['P2_3', '轿厢通风']] as const
  const records: Values[] = []
  // Keeps the state after each step, each built on the one before. In the first step there is
  // none, and the spread of undefined adds nothing.
  for (const [code, value] of steps) records.push({ ...records.at(-1), ...change(form, records.at(-1) ?? {}, code, value) })
  // Giving an item a name drops the result it had. So the '2' entered before the name is gone
  // after the second step, the '1' then passes the lift, a second name opens the conclusion again,
  // '3' closes it, and the new name in the last step opens it once more.
  expect(records.map(({ JYJL }) => JYJL)).toEqual(['', '', '1', '', '1', ''])
  // An earlier program counts what has a class, and stores a blank row where a report lists nothing.
  const sent = sentItems(form, reader(records.at(-1)!))
  // The values are p0 to p4. The renamed item has lost its result, and the third row is blank.
  expect(sent.map((item) => Object.values(item).join())).toEqual(['B,2.8（4）,,1,1', 'B,轿厢通风,,,', ',,,,'])
  const again = withItems(form, formItems(sent))
  // What was sent must lead to the same rows and to the same request when it is read back, the
  // blank row included.
  expect([shownItems(again, reader(itemValues(sent))).map(({ name, number }) => [name, number]), sentItems(again, reader(itemValues(sent)))]).toEqual([[['2.8（4）', ''], ['轿厢通风', ''], ['', '']], sent])
  expect(requiredFieldsYz(form, reader({ JYJL: '1' }))).toMatchObject({ stop: '请将输出框填写完整!', missing: ['P1_3', 'XCJYRQ'] })
})

it('shows each item that the inspector has named, whatever he takes back', () => {
  const form = formOf('')
  // Nobody explains the × of an item that has no name any more.
  const steps = [['P1_3', '2.8（4）'], ['P2_3', '2.9（1）'], ['P3_3', '轿厢照明'], ['P2', '2'], ['P2_3', '']] as const
  // Row 2 is named, judged and then loses its name, while row 3 has one.
  const values = steps.reduce<Values>((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), {})
  const shown = shownItems(form, reader(values))
  // The row without a name stays between the two others instead of being skipped.
  expect(shown.map(({ name }) => name)).toEqual(['2.8（4）', '', '轿厢照明'])
  // Whatever a save asks for can be found there.
  const codes = shown.flatMap(({ fields }) => fields.map(({ code }) => code))
  const { missing } = requiredFieldsYz(form, reader({ ...values, JYJL: '1', XCJYRQ: '2099-01-01' }))
  // Nothing is asked of row 2, whose name was taken back; the two named rows each lack both of
  // their results.
  expect(missing).toEqual(['P1', 'P1_1', 'P3', 'P3_1'])
  expect(codes).toEqual(expect.arrayContaining(missing))
})

// Brackets of either width find the same clause. A number with a line gives that line alone, a
// number without one gives all its lines, and a name that is no number finds nothing, hence the
// fallback to an empty object below.
it.each([
  ['2.8（4）', '控制柜、紧急操作和动态测试装置', ['4']], ['2.8(4)', '控制柜、紧急操作和动态测试装置', ['4']],
  ['2.8', '控制柜、紧急操作和动态测试装置', ['2', '4', '6', '7', '8', '9']],
  // Its result judges both gaps.
  ['6.12（1）', '门刀、门锁滚轮与地坎间隙', ['1', '2']], ['轿厢照明', undefined, []],
])('says of "%s" what its regulation does', async (name, title, subs) => {
  const words = clauseOf(await loadForm('360000', 'DJ'), name)
  expect([words?.title, Object.keys(words?.subs ?? {})]).toEqual([title, subs])
})

// Besides the report come the parts in which the regions differ: what the record holds, what the
// report holds, and what is asked when looking for the record. The third row has no list, so the
// same two items must be worked out from its results. The last row has both a toolbox and an
// instrument, and the instrument wins.
it.each([
  ['140000', { UNQUALIFIED: '2.1（1）:C、2.8（4）:B', YQSB1_1: '1' }, { reportType: 7, yqsb: '温湿度计。' }, { reportType: 6 }, { reportCode: 'F1', reportType: 7, unitId: '7' }],
  ['140000', { UNQUALIFIED: '2.1（1）:C、2.8（4）:B', GJX: '3' }, { yqsb: '' }, {}, { reportCode: 'F1', reportType: 7, unitId: '7' }],
  // Its older reports list nothing, but hold the results. They name a toolbox, unless another program has listed the instruments.
  ['360000', { P2_1: '2', P2_1_1: '2', P2_8: '2', P2_8_4: '2', GJX: '3' }, { type: 2, yqsb: '工具箱03。' }, { type: 1 }, { reportCode: 'F1' }],
  ['360000', { UNQUALIFIED: '2.1（1）:C、2.8（4）:B', GJX: '3', YQSB1_1: '1' }, { yqsb: '温湿度计。' }, {}, { reportCode: 'F1' }],
])('in region %s a record comes from a report, is stored, found and reported', async (region, listed, record, report, question) => {
  const failed = { SBDM: '3110', XCJYRQ: '2027-01-02', JHRY: '8', ...listed }
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: failed, message: '' })
  const blank = reinspectionForm(region, await loadForm(region, 'DJ'))
  const begun = (await reinspections.ownItems!.begin({ param: (name: string) => name } as AppWindow, blank)).data!
  const form = withItems(blank, reinspections.ownItems!.of(begun, blank))
  // The first item is passed with '4' and the second only has a remark, so the conclusion stays
  // empty. The blanks around the remark must survive the whole way.
  const values = { ...loadedValues(form, begun), ...change(form, {}, 'P1_1', '4'), P2_2: ' 已更换 ' }
  const context = { staffId: '7', unitId: '7', regionCode: region, sinfoId: '11', liftId: '5', inspector: '7', reportUrl: `../reportModel/${region}/liftRecordFJ.html` }

  await reinspections.add(form, reader(values), context, { year: '', verifier: '' })
  // The second argument of `postJson` is the record as it was stored. It is used again below as
  // the server's answer.
  const [, stored] = vi.mocked(postJson).mock.lastCall!
  expect(stored).toMatchObject({
    ...record, sbdm: '3110', xcjyrq: '2027-01-02', xcjytj: '1', jyjl: '', jyry: '7', jhry: '',
    vqFailProjectModeList: [{ p0: 'C', p1: '2.1（1）', p2: '', p3: '4', p4: '1' }, { p0: 'B', p1: '2.8（4）', p2: ' 已更换 ', p3: '', p4: '' }],
  })

  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data: { ...stored, fjId: 9 }, message: '' })
  const found = (await reinspections.find(form, 'F1', 7)).data!
  // Region 140000 asks with the report type and the unit besides the code, 360000 with the code
  // alone.
  expect(postAjax).toHaveBeenLastCalledWith(expect.stringContaining('queryVqReviewReportModeById'), question)
  expect(found.TRTID).toBe(9)
  // After being stored and found, the record must give exactly the values that were entered.
  expect(loadedValues(withItems(form, reinspections.ownItems!.of(found, blank)), found)).toEqual(values)

  const steps = { year: '', key: '9', verifier: '8', verifiedOn: '', auditor: '6', agency: { JYJGMC: '', JYJGDZ: '', JYJGYZBM: '', JYJGLXDH: '' } }
  // The report puts the conclusion '2' into words, takes the key '9' as `fjId`, names the verifier
  // and the auditor, and has the address of the report page instead of that of the record.
  await reinspections.report(form, reader({ ...values, JYJL: '2' }), context, steps, 'F1')
  const reported = { ...report, fjId: '9', reportCode: 'F1', jhry: '8', checker: '6', jyjl: '复检不合格', modeurl: `../reportModel/${region}/liftReportFJ.html` }
  expect(vi.mocked(postJson).mock.lastCall![1]).toMatchObject(reported)
})
