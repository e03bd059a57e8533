import { escalatorVariety } from '../140000/blocks'
import { vary, type RecordForm } from '../engine/form/form'
import { item, measured } from '../engine/form/items'
import { inTwoColumns } from '../engine/form/pairs'
import { alike } from '../engine/form/prefill'
import { inMarks } from '../engine/form/results'
import type { Item } from '../engine/form/sections'
import { periodicRecord, unlessZero } from './periodicRecord'

/** Stopping distances of escalators and moving walks, at whatever speed. */
const stops = { least: 0.2, most: 1.7 }

/** What the region measures otherwise than region 140000, or not at all. */
const others: Item[] = [
  item('2.9', 'C', [1, measured('1_1', 1, '动力', 'MΩ'), measured('1_2', 1, '照明', 'MΩ'), measured('1_3', 1, '安全', 'MΩ')]),
  item('3.2', 'C', [1, 2]),
  item('4.2', 'B', [1, 2, 3]),
  item('4.3', 'C', [1]),
  item('4.7', 'C', [
    1,
    measured('3_1', 1, '③刚性', 'mm'), measured('3_2', 1, '③柔性', 'mm'), measured('4_1', 1, '④', 'mm'), measured('5_1', 1, '⑤', 'mm'),
    measured('6_1', 1, '⑥下表面', '°'), measured('6_2', 1, '⑥上表面', '°'), measured('7_1', 1, '⑦', 'mm'),
  ]),
  item('5.1', 'C', [1]),
  item('8.2', 'C', [1, measured('1_1', 1, '反向进入', 's'), measured('1_2', 1, '自动停止', 's')]),
  item('10.2', 'C', [1, measured('1_1', 1, '偏差', '%', { least: 0, most: 2 })]),
  item('10.3', 'B', [1, measured('1_1', 1, '空载', 'm', stops), measured('1_2', 1, '有载', 'm', stops)]),
]

/** What every inspection measures: the gaps at the skirt and how far the empty steps run on. */
const alwaysMeasured = ['P4_6_1_1', 'P4_6_1_2', 'P4_6_1_3', 'P10_3_1_1']

/** The region's item, whose report shows all that was measured. */
function finer(entry: Item): Item {
  const { fields, ...item } = others.find(({ number }) => number === entry.number) ?? entry
  return inTwoColumns({
    ...item,
    fields: fields.map((field) =>
      field.kind === 'mark' ? { ...field, offers: '123' } : { ...field, recordedAround: undefined, blank: undefined, reported: true, preset: alwaysMeasured.includes(field.code) ? '' : '/' },
    ),
  })
}

/** The report tells the conditions on site too. */
const conditions = ['checkDate', 'temperature', 'humidity', 'voltage', 'weather', 'confirmResult']

/** The region's periodic record of an escalator or a moving walk. */
export function periodicEscalator(base: RecordForm): RecordForm {
  const form = periodicRecord(base, {
    draftName: '报告',
    items: base.items.map(finer),
    register: { ...alike(['MYSD', 'MYKD', 'SSNL', 'TSGD', 'SYQCD'], unlessZero), QXJD: { as: 'QXJ', ...unlessZero }, SBPZ: escalatorVariety },
    firm: { wording: inMarks, codes: { SBPZ: { 7: '1', 8: '2' } } },
  })
  const { items, ...regulation } = base.regulation
  const { title, subs } = items['10.3']!
  const stopping = { title, subs: { 1: { title: '', text: Object.values(subs).map((sub) => sub.text).join('') } } }
  return vary(form, {
    // One result for escalators and for moving walks.
    regulation: { ...regulation, items: { ...items, '10.3': stopping } },
    saving: { staysWithVerifier: true },
    prefill: { asksOn: true },
    change: Object.fromEntries(conditions.map((code) => [code, { recordOnly: false }])),
    views: { report: { lacks: undefined, lift: [...conditions, ...form.views.report.lift] } },
  })
}
