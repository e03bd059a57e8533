/*
 * Assembles the form of a dumbwaiter's periodic inspection from sections declared here and blocks
 * shared with other forms, and hands it to recordForm with its clauses, saving rules, views and
 * prefill sources. Codes tie the parts together: item 6.2 declares the value P6_2_1_1, and the
 * landing table judges P6_2_1 from that same value, so the limit of 10 stands in both places and
 * must be changed in both. Two sources feed the form, the firm's self-check and the register. Each
 * also serves as its stored counterpart, so an edit to one reaches both uses.
 */
import { dumbwaiter } from '../clauses/dumbwaiter'
import { periodicConclusion } from '../engine/form/conclusions'
import { options, recordOnly, required, text } from '../engine/form/fields'
import { recordForm } from '../engine/form/form'
import { confirmable, item, measured } from '../engine/form/items'
import { atMost } from '../engine/form/landingReactions'
import type { Source } from '../engine/form/prefill'
import { appendix, section } from '../engine/form/sections'
import { conditionsOf, differing, landingTable, notes, periodicCover, plainInstruments, reported, usedFacts } from './blocks'
import { periodicDumbwaiterViews } from './dumbwaiterViews'

/**
 * The pattern is anchored at both ends, so it singles out the one code GJX and not a longer code
 * that contains it. The form spreads this section and appends JYRQ to its fields, which is why the
 * cover is kept apart here.
 */
const cover = reported(periodicCover('其它类型电梯'), /^GJX$/)

/** How the car hangs and is driven, and its size. */
export const suspension = recordOnly(
  options('XGZZGG', '悬挂装置', [[1, '钢丝绳'], [2, '链条'], [3, '无']]),
  options('DSXS', '顶升形式', [[1, '直接式'], [2, '间接式'], [3, '无此项']]),
)
/**
 * recordOnly gives a list even for a single field, so this has to be spread where it is used. The
 * list isn't marked as required by itself: facts does that by spreading it inside required().
 */
export const drive = recordOnly(options('QDFS', '驱动方式', [[1, '曳引式'], [2, '强制式'], [3, '液压']]))
/**
 * One set of options for the three car sizes, so that they stay alike in length and in taking
 * numbers.
 */
const millimetres = { length: 10, number: true }
export const carSize = recordOnly(text('JXCCK', '轿厢宽(mm)', millimetres), text('JXCCS', '轿厢深(mm)', millimetres), text('JXCCG', '轿厢高(mm)', millimetres))

/**
 * SBPZ stands outside required() because it is readonly and preset; saving leaves it out when a
 * record is added or updated, but not from the report. CZMS2 and CZMS3 have empty labels since
 * they continue CZMS1: the three read as one entry, such as 5层 5站 5门, and must stay next to each
 * other in this order. The two codes given to differing() are the only shared facts whose
 * recordOnly is turned off here.
 */
const facts = section('facts', '设备基本情况', {
  technicalFrom: 'EDZZL',
  fields: [
    text('SBPZ', '设备品种', { readonly: true, printed: true, preset: '杂物电梯' }),
    ...required(
      ...differing(usedFacts, ['YHLXDH', 'YJJYDH'], { recordOnly: false }),
      text('EDZZL', '额定载重量(kg)', { length: 20, number: true }),
      text('EDSD', '额定速度(m/s)', { length: 20, number: true }),
      text('CZMS1', '层站门数', { length: 10, unit: '层', number: true }),
      text('CZMS2', '', { length: 10, unit: '站', number: true }),
      text('CZMS3', '', { length: 10, unit: '门', number: true }),
      options('KZFS', '控制方式', [[1, '按钮控制'], [2, '集选']], { reportsText: true }),
      ...recordOnly(options('KMFX', '开门方向', [[1, '中'], [2, '左'], [3, '右'], [4, '垂直']])),
      ...suspension,
      ...recordOnly(options('KMFS', '开门方式', [[1, '自动'], [2, '手动']])),
      ...drive,
      text('MZYL', '满载压力(MPa)'),
      ...carSize,
      text('REMARK', '备注', {
        length: 500,
        lines: true,
        preset: '使用单位在使用过程中应当加强对该设备的管理和维护，对达到报废标准的钢丝绳等易损部件须及时更换。',
      }),
    ),
  ],
})

/**
 * Each entry gives a clause, its grade and the results judged under it. Results keep their numbers
 * from the clause, so a list may start at 2 or skip some: 2.6 has only 4 and 6. Codes are built
 * from these numbers, as P6_2_1 for result 1 of 6.2 and P6_2_1_1 for the value measured beside it,
 * so renumbering a result would cut it off from the landing table.
 */
const items = section('items', '', {
  items: [
    item('1.4', 'B', [1, 2, 3, 4, 5]),
    item('2.1', 'C', [1, 2, 3]),
    item('2.3', 'B', [2]),
    item('2.5', 'B', [2, 3, 4]),
    item('2.6', 'B', [4, 6]),
    item('2.8', 'B', [2, 3]),
    item('2.9', 'C', [2]),
    item('3.3', 'C', [2, 3]),
    item('3.5', 'B', [1]),
    item('3.7', 'C', [1, 3]),
    item('3.8', 'C', [1, 2]),
    item('3.9', 'B', [confirmable(2)]),
    item('4.3', 'B', [1]),
    item('4.4', 'C', [1, 2]),
    item('4.5', 'C', [1, 2]),
    item('4.6', 'C', [1]),
    item('4.7', 'B', [2]),
    item('5.1', 'C', [1, measured('1_1', 1, '直径比', '%', { least: 90, reported: true, blank: '直径比  %' })]),
    item('5.2', 'C', [1]),
    item('5.4', 'B', [1]),
    item('5.5', 'C', [1]),
    item('6.2', 'C', [1, measured('1_1', 1, '最大值', 'mm', { most: 10, reported: true, blank: '最大值  mm' })]),
    item('6.3', 'B', [1]),
    item('6.4', 'B', [1]),
    item('6.5', 'B', [1]),
    item('6.6', 'B', [1]),
    item('6.7', 'B', [1, 2, 3]),
    item('6.8', 'B', [1, 2]),
    item('7.1', 'B', [2]),
    item('7.2', 'B', [1]),
    item('7.4', 'C', [1]),
    item('7.5', 'B', [1, 2]),
    item('7.6', 'C', [1]),
    item('7.7', 'B', [1]),
  ],
})

/** A firm's report is written on the same form. It says nothing of the inspection itself. */
const selfCheck: Source = {
  takes: ['cover', 'conditions', 'instruments', 'facts', 'items', 'sampling', 'notes'],
  fields: { JYRQ: { kept: true }, YQSB13_2: { kept: true } },
  onlyTold: true,
}

/**
 * The register numbers the kinds of control differently from this form, so its codes are
 * translated: 1 becomes 2 (集选), while 5 and 6 both become 1 (按钮控制). Copied as it stands, a
 * register's 1 would read as 按钮控制.
 */
const register: Source = {
  takes: ['SBDM', 'SYDWMC', 'facts'],
  fields: { KZFS: { codes: { 1: '2', 5: '1', 6: '1' } } },
  onlyTold: true,
}

/** The periodic record of a dumbwaiter. */
export const liftRecordDJZW = recordForm({
  title: '杂物电梯定期检验原始记录',
  subtitle: '',
  category: '其它类型电梯',
  reportType: 3,
  selfType: 4,
  regulation: dumbwaiter,
  conclusion: periodicConclusion,
  sections: [
    { ...cover, fields: [...cover.fields, text('JYRQ', '检验日期', { length: 10, readonly: true })] },
    section('basis', '检验依据', {
      fields: [],
      text: '《电梯监督检验和定期检验规则——杂物电梯》(TSG T7006—2012）（含第1、2、3号修改单）',
      recorded: '《电梯监督检验和定期检验规则——杂物电梯》(TSG T7006—2012）（含第1、2号修改单）',
    }),
    reported(conditionsOf(dumbwaiter.notes)),
    reported(plainInstruments, /_2$/),
    facts,
    items,
    appendix('entries', '抽查层站记录表', { name: 'sampling', headings: ['项目', '层站'], fields: [text('F1_1', '6.8(2) (B)门的闭合', { length: 20, recordOnly: true })] }),
    landingTable(
      [
        { label: '6.2(C)门扇之间', keypad: 'signed', about: 'P6_2_1' },
        { label: '6.2(C)门扇与立柱', keypad: 'signed', about: 'P6_2_1' },
        { label: '6.2(C)门楣和地坎', keypad: 'signed', about: 'P6_2_1' },
        { label: '6.5(B)自动关闭层门装置', keypad: 'ticks', about: 'P6_5' },
        { label: '6.6(B)紧急开锁装置', keypad: 'ticks', about: 'P6_6' },
        { label: '6.7(B)门的锁紧', keypad: 'ticks', about: 'P6_7' },
        { label: '6.8(2) (B)门的闭合', keypad: 'ticks', about: 'P6_8' },
      ],
      { numbers: 'signed', judges: { P6_2_1: { value: 'P6_2_1_1', by: atMost(10) } } },
    ),
    notes,
  ],
  saving: {
    draftName: '报告',
    numbered: ['record', 'report'],
    omitsEmpty: ['JHRQ'],
    omits: { add: ['SBPZ', 'UNQUALIFIED'], update: ['SBPZ', 'UNQUALIFIED'], report: [] },
    wholeReport: true,
  },
  views: periodicDumbwaiterViews,
  prefill: { presets: {}, sources: { selfCheck, register, storedSelfCheck: selfCheck, storedRegister: register } },
})
