import { distance, engagement } from '../140000/tractionJudges'
import { recordOnly, text, type MarkField, type TextField, type Values } from '../engine/form/fields'
import { vary, type RecordForm } from '../engine/form/form'
import { item } from '../engine/form/items'
import { alike } from '../engine/form/prefill'
import type { Reaction } from '../engine/form/reactions'
import type { Regulation } from '../engine/form/regulation'
import { section, type Item } from '../engine/form/sections'
import { firmsMeasured, storedControl } from './firmReport'
import { firmsLandings, floors, landings, widest } from './landings'
import { periodicRecord, unlessZero } from './periodicRecord'
import { allResults } from './record'
import { current, currents, finer, loads } from './traction'

const value = (code: string, label: string, unit = '', extra: Partial<TextField> = {}): TextField => ({
  kind: 'text', code, beside: code.replace(/_\d+$/, ''), label, unit, length: 50, reported: true, ...extra,
})

const derived = { readonly: true }

/** What is measured or written beside the results. */
const measured = [
  value('P2_9_4_1', '下次校验（年-月）', '前'),
  value('P2_9_4_2', '标牌（年-月）', '前', { recordOnly: true, reported: false }),
  value('P2_11_1_1', '动力电路，实测最小值', 'MΩ', { number: true }),
  value('P2_11_1_2', '照明电路，实测最小值', 'MΩ', { number: true }),
  value('P2_11_1_3', '安全电路，实测最小值', 'MΩ', { number: true }),
  value('P3_7_1_1', '实测（最大）', 'm', { number: true, required: true, ...distance }),
  value('P3_7_1_2', '局部（最大）', 'm', { number: true, recordOnly: true, reported: false }),
  value('P3_15_5_1', '最大允许垂直距离', 'm'),
  value('P5_1_1_1', '①变形'),
  value('P5_1_1_2', '②断丝', '股钢丝绳'),
  value('P5_1_1_3', '均布', '根'),
  value('P5_1_1_4', '集中', '根'),
  value('P5_1_1_5', '相邻', '根'),
  value('P5_1_1_6', '股谷（缝）', '根'),
  value('P5_1_1_7', '③磨损后', '%原公称直径', { least: 90 }),
  value('P5_1_1_8', '④锈蚀'),
  value('P5_1_1_9', '其他悬挂装置'),
  value('P6_3_1_1', '实测（最大）', 'mm', derived),
  value('P6_9_1_1', '最小值', 'mm', { number: true, recordOnly: true, reported: false, ...engagement }),
  value('P6_12_1_1', '实测（最小）', 'mm', derived),
  value('P6_12_1_2', '实测（最大）', 'mm', derived),
  value('P8_13_1_1', '实测'),
]

function periodic({ number, grade, fields }: Item): Item {
  const subs = fields.filter((field) => field.kind === 'mark' && field.above && !['P3_7_2', 'P6_12_2'].includes(field.code))
  const plain = item(number, grade, subs.map((field) => Number((field as MarkField).clause)))
  return finer(plain, measured.filter(({ beside }) => subs.some(({ code }) => code === beside)), { recordOnly: number !== '3.7' })
}

const usualDistances: Values = { 1: '0.40', 2: '/', 3: '0.35' }

/** Buffers and gaps that usually go with a choice. They take the place of each other, but not of what was measured or has failed, and a load leaves them as they are. */
const usual: Reaction[] = [
  {
    of: ['P3_15_4'],
    sets(read, was): Values {
      const [now, before] = [read, was].map((state) => usualDistances[state('P3_15_4')])
      // A result that is cleared leaves its distance behind, and nobody knows any more which of them that was.
      const replaced = was('P3_15_4') ? ['', before] : ['', ...Object.values(usualDistances)]
      return now && replaced.includes(read('P3_15_5_1')) ? { P3_15_5_1: now } : {}
    },
  },
  {
    of: ['SBPZ'],
    sets(read) {
      const gaps = read('SBPZ') === '1' ? { P6_3_1_1_1: '1', P6_3_1_1_2: '3' } : { P6_3_1_1_1: '3', P6_3_1_1_2: '1' }
      return Object.fromEntries(Object.entries(gaps).filter(([code]) => read(code) !== '2'))
    },
  },
]

/** A result that the register's variety tells; one that the form doesn't know tells nothing. */
const byVariety = (results: Values) => ({ as: 'SBPZ', codes: (variety: string) => results[variety] ?? '', onlyTold: true })

/** The region looks at the nameplate of a rescue device in each inspection. */
function withNameplate({ items, ...regulation }: Regulation): Regulation {
  const { subs, ...item } = items['2.8']!
  return { ...regulation, items: { ...items, '2.8': { ...item, subs: { ...subs, 9: { ...subs[9]!, title: '(9)自动救援操作装置' } } } } }
}

/** The region's periodic record of a traction lift. */
export function periodicTraction(base: RecordForm): RecordForm {
  const form = periodicRecord(base, {
    draftName: '记录',
    tools: recordOnly(text('GTZLSY', '共通资料索引')),
    items: base.items.map(periodic),
    appendices: [
      currents,
      section('entries', '平衡系数', {
        name: 'balance',
        fields: [...loads.map((load, index) => current(index + 11, `${load} 载荷(kg)`)), text('F3_1_1', '平衡系数', { length: 20, number: true })],
      }),
      landings,
    ],
    rules: [floors, widest, ...usual],
    register: {
      ...alike(['EDZZL', 'EDSD', 'CZMS1', 'CZMS2', 'CZMS3'], unlessZero),
      KZFS: { codes: { 6: '5', 7: '6', 8: '6' } },
      P6_3_1: byVariety({ 1: '1', 2: '1' }),
      P6_3_1_1_1: byVariety({ 1: '1', 2: '3' }),
      P6_3_1_1_2: byVariety({ 1: '3', 2: '1' }),
    },
    firm: { appendices: { landings: '附录 层门检查记录' }, table: firmsLandings, measured: firmsMeasured(' 根：/集中：') },
  })
  return vary(form, { regulation: withNameplate(base.regulation), views: { report: { lift: [...form.views.report.lift, 'F3_1_1'] }, selfCheck: storedControl(form) } })
}

/** Without a machine room, entries are sent without the blanks around them. */
export function periodicMachineRoomless(base: RecordForm): RecordForm {
  const form = periodicTraction(base)
  const texts = form.fields.filter((field) => field.kind === 'text')
  return vary(form, {
    change: Object.fromEntries(texts.map(({ code }) => [code, { trimmed: true }])),
    saving: { draftName: '报告', resultsMissing: { ...allResults, new: '请将检验项填写完整!' } },
    prefill: { asksOn: true },
    views: { selfCheck: { results: { P2_8_5: '' }, measured: firmsMeasured('根/集中：') } },
  })
}
