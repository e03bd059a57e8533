/*
 * Builds the form for recording the supervision inspection of a traction lift and passes it to
 * recordForm with its sections, views, saving rules and prefill sources. Facts and items are
 * declared first, then placed among the shared blocks; on the way, the marks of items graded C are
 * widened to offer '1234', which the exported items themselves don't carry. Two sources can fill
 * the form, the installer's self-check and the register, but only the first is listed in asks.
 * Sections and fields refer to each other by plain strings, so a renamed code must be changed in
 * the views, the prefill lists and the landing judges as well.
 */
import { tractionSupervision } from '../clauses/traction'
import { supervisionConclusion } from '../engine/form/conclusions'
import { day, options, required, text } from '../engine/form/fields'
import { recordForm } from '../engine/form/form'
import { certificates, item, judgedOnly, measured } from '../engine/form/items'
import { alike } from '../engine/form/prefill'
import { appendix, section, withFields } from '../engine/form/sections'
import { conditionsOf, currents, hasOrNot, instruments, notes, reported, supervisedFacts, supervisionCover, supervisionSaving } from './blocks'
import { supervisionTractionViews } from './supervisionTractionViews'
import { distance, engagement } from './tractionJudges'
import { supervisionLandings } from './tractionLandings'

/**
 * Spread before a unit is added, as in CZMS1, so that the shared object itself stays unchanged.
 */
const number = { length: 20, number: true }
/**
 * "as const" keeps 'tel' a literal type; otherwise TypeScript would widen it to string.
 */
const sampled = { length: 20, number: 'tel' } as const
/**
 * For entries beside an item that may be words: 6.9 uses it as it is, while 8.1 spreads it and
 * adds reported: 'alone'.
 */
const written = { placeholder: '请输入', number: false }

/**
 * The options stand in the order in which they are offered, not in that of their codes, and the
 * codes must stay: prefill translates the register's codes into them (TDFS 5 there becomes 3 here,
 * 交流双速), and the landing judges read KMFX to choose a limit. CZMS2 and CZMS3 have no label because
 * they continue the one of CZMS1, giving 层, 站 and 门 in a row. EDZZL in technicalFrom is where the
 * technical facts begin, a code of the kind at which region 360000 splits a report's list.
 */
const facts = section('facts', '信息表', {
  technicalFrom: 'EDZZL',
  fields: required(
    options('SBPZ', '设备品种', [[1, '曳引驱动乘客电梯'], [2, '曳引驱动载货电梯']], { reportsText: true }),
    ...supervisedFacts(),
    text('EDZZL', '额定载重量(kg)', number),
    text('EDSD', '额定速度(m/s)', number),
    text('CZMS1', '层站门数', { ...number, unit: '层' }),
    text('CZMS2', '', { ...number, unit: '站' }),
    text('CZMS3', '', { ...number, unit: '门' }),
    options(
      'KZFS', '控制方式',
      [[7, '手柄开关操纵'], [5, '按钮控制'], [4, '信号控制'], [1, '集选控制'], [2, '并联控制'], [3, '群控']],
      { reportsText: true },
    ),
    options('KMFX', '开门方向', [[1, '中分'], [2, '旁开'], [4, '垂直']]),
    options('KMFS', '开门方式', [[1, '自动'], [2, '手动']]),
    text('DDJXH', '电动机型号'),
    text('XSQXH', '限速器型号'),
    options('QDZJXS', '驱动主机型式', [[1, '无齿'], [2, '有齿'], [3, '其他']]),
    text('QDZJXH', '驱动主机型号'),
    text('XGZZGG', '悬挂装置规格'),
    text('XGZZSL', '悬挂装置数量', number),
    options('HCQXS', '缓冲器型式', [[3, '非线性蓄能型'], [2, '线性蓄能型'], [1, '耗能型']]),
    options('AQQXS', '安全钳型式', [[3, '滚柱型瞬时式'], [2, '楔块型瞬时式'], [1, '渐进式']]),
    options('TDFS', '拖动方式', [[1, '交流调压调频调速'], [2, '交流调压调速'], [4, '交流单速'], [3, '交流双速'], [5, '直流调速']]),
    options('ZDJYCZZZ', '自动救援操作装置', hasOrNot),
    options('NLHKJNZZ', '能量回馈节能装置', hasOrNot),
    options('ICKXT', 'IC卡系统', hasOrNot),
    text('UCMPYXYDJL', 'UCMP允许移动距离', number),
    day('XSQXCQRRQ', '限速器现场确认日期', { cancelled: '' }),
    day('ZDSYRQ', '制动试验日期', { cancelled: '' }),
    text('REMARK', '备注', { length: 500, lines: true }),
  ),
})

/**
 * Item and point numbers make up the field codes: point 1 of 6.9 is P6_9_1, and its measurement
 * '1_1' is P6_9_1_1. Gaps in the numbering, such as 2.8 without a point 5, must therefore stay,
 * since closing them would shift the codes that judges, views and prefill name. Two measurements
 * judge their point: in 3.7 a distance of 0.12 sets P3_7_1 to '1' and 0.16 sets it to '2', while
 * in 6.9 an engagement of 6 gives '2' and 7 gives '1'.
 */
export const items = section('items', '', {
  items: [
    item('1.1', 'A', [1, 2, 3, ...certificates(4, 14), 5, 6]),
    item('1.2', 'A', [1, 2, 3, 4, 5, 6, 7]),
    item('1.3', 'A', [1, 2, 3, 4, 5, 6, 7]),
    item('1.4', 'B', [1, 2, 3, 4, 5]),
    item('2.1', 'C', [1, 2, 3]),
    item('2.2', 'C', [1]),
    item('2.3', 'C', [1, 2, 3]),
    item('2.4', 'C', [1]),
    item('2.5', 'C', [1, 2, 3]),
    item('2.6', 'B', [1, 2, 3, 4]),
    item('2.7', 'B', [1, 2, 3, 4, 5]),
    item('2.8', 'B', [1, 2, 3, 4, 6, 7, 8, 9, 10, 11]),
    item('2.9', 'B', [1, 2, 3, 4]),
    item('2.10', 'C', [1, 2]),
    item('2.11', 'C', [1]),
    item('2.12', 'B', [1, 2]),
    item('2.13', 'B', [1, 2]),
    item('3.1', 'C', [1]),
    item('3.2', 'C', [1, 2]),
    item('3.4', 'C', [1, 2, 3, 4]),
    item('3.5', 'C', [1, 2, 3, 4]),
    item('3.6', 'C', [1, 2, 3, 4]),
    item('3.7', 'B', [measured('1_1', 2, '最大值', 'm', { ...distance, reported: true, blank: '最大值  m' }), 2, judgedOnly(1)]),
    item('3.8', 'C', [1]),
    item('3.9', 'C', [1, 2]),
    item('3.10', 'B', [1]),
    item('3.11', 'C', [1]),
    item('3.12', 'C', [1, 2, 3, 4]),
    item('3.13', 'C', [1, 2, 3]),
    item('3.14', 'B', [1, 2]),
    item('3.15', 'B', [1, 2, 3, 4, 5]),
    item('3.16', 'B', [1]),
    item('4.1', 'C', [1, 2, 3]),
    item('4.2', 'C', [1, 2, 3, 4]),
    item('4.3', 'C', [1, 2, 3]),
    item('4.4', 'C', [1]),
    item('4.5', 'B', [1, 2]),
    item('4.6', 'C', [1, 2]),
    item('4.7', 'C', [1, 2]),
    item('4.8', 'B', [1, 2]),
    item('4.9', 'C', [1]),
    item('4.10', 'C', [1]),
    item('4.11', 'B', [1, 2]),
    item('5.1', 'C', [1]),
    item('5.2', 'C', [1]),
    item('5.3', 'C', [1, 2, 3]),
    item('5.5', 'B', [1]),
    item('5.6', 'C', [1]),
    item('6.1', 'C', [1]),
    item('6.2', 'C', [1]),
    item('6.3', 'C', [1, 2]),
    item('6.4', 'C', [1]),
    item('6.5', 'B', [1]),
    item('6.6', 'B', [1]),
    item('6.7', 'B', [1]),
    item('6.8', 'B', [1]),
    item('6.9', 'B', [
      measured('1_1', 1, '最小值', 'mm', { ...engagement, blank: '最小值  mm' }),
      1,
      measured('2_1', 2, '', '', written),
      2,
    ]),
    item('6.10', 'B', [1, 2]),
    item('6.11', 'B', [1, 2]),
    item('6.12', 'C', [1]),
    item('8.1', 'B', [measured('1_1', 1, '', '', { ...written, reported: 'alone' }), 1]),
    item('8.2', 'C', [1]),
    item('8.3', 'B', [1, 2]),
    item('8.4', 'B', [1]),
    item('8.5', 'B', [1]),
    item('8.6', 'C', [1]),
    item('8.7', 'B', [1, 2, 3]),
    item('8.8', 'C', [1]),
    item('8.9', 'B', [1]),
    item('8.10', 'B', [1]),
    item('8.11', 'A', [1]),
    item('8.12', 'A', [1]),
    item('8.13', 'A', [1]),
  ],
})

/**
 * Both prefill sources take these codes, so they are kept once. The lists they are spread into mix
 * single field codes with names of whole sections, such as 'facts' or 'sampling'. The register
 * adds only the facts; the self-check also brings items, landings, currents and notes.
 */
const cover = ['SYDWMC', 'SBDM', 'JYRQ', 'XCJYRQ']

/** What the installer has measured the inspector confirms from the papers. */
const confirmed = alike(['P2_1_3', 'P2_4_1', 'P2_11_1', 'P3_4_1', 'P3_5_1', 'P4_4_1', 'P4_6_1', 'P4_10_1'], { codes: { 1: '4' } })

/** The supervision record of a traction lift with a machine room. */
export const liftRecordJJ = recordForm({
  title: '电梯监督检验原始记录',
  subtitle: '（适用于有机房曳引驱动电梯）',
  category: '曳引与强制驱动电梯',
  reportType: 5,
  selfType: 1,
  regulation: tractionSupervision,
  conclusion: supervisionConclusion,
  sections: [
    supervisionCover,
    section('basis', '检验依据', { fields: [], text: '《电梯监督检验和定期检验规则一曳引与强制驱动电梯》(TSG T7001-2009)(含第1、2、3号修改单)' }),
    reported(conditionsOf(tractionSupervision.notes)),
    instruments,
    facts,
    // A general item may also be confirmed from the papers as a whole.
    withFields(items, (fields) => fields.map((field) => (field.kind === 'mark' && field.grade === 'C' ? { ...field, offers: '1234' } : field))),
    appendix('entries', '抽查层站记录表', {
      name: 'sampling',
      headings: ['项目', '层站'],
      fields: [
        text('F1_1', '6.6(B)门的运行与导向', { ...sampled, copiedTo: ['F1_2', 'F1_3', 'F1_4', 'F1_5'] }),
        text('F1_2', '6.7(B)自动关闭层门装置', sampled),
        text('F1_3', '6.8(B)紧急开锁装置', sampled),
        text('F1_4', '6.9(1)(B)门的锁紧', sampled),
        text('F1_5', '6.10(2)(B)门的闭合', sampled),
      ],
    }),
    supervisionLandings,
    currents,
    reported(notes),
  ],
  saving: supervisionSaving,
  views: supervisionTractionViews,
  prefill: {
    presets: {},
    asks: ['selfCheck'],
    sources: {
      selfCheck: { takes: [...cover, 'GJX', 'instruments', 'facts', 'items', 'sampling', 'landings', 'currents', 'notes'], onlyTold: true, namesLift: true, fields: confirmed },
      register: {
        takes: [...cover, 'facts'],
        onlyTold: true,
        fields: { KZFS: { codes: { 6: '5', 8: '7' } }, KMFX: { codes: { 3: '2' } }, TDFS: { codes: { 3: '4', 4: '5', 5: '3' } } },
      },
    },
  },
})
