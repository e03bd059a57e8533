/*
 * Defines the periodic form of traction lifts with a machine room, which also serves as the base
 * that the form without a machine room is derived from. Items, facts, landings and currents become
 * sections of one form, and codes are what link them to the presets, the sources and the views.
 * Presets start some results as '4', confirmed from the papers, with their values as '/'. The
 * self-check source comes in two variants, made by spreading one common object: a fresh one that
 * sets the currents to '/', and a stored one that doesn't. Renaming or dropping a code here
 * therefore affects the derived form too.
 */
import { traction } from '../clauses/traction'
import { periodicConclusion } from '../engine/form/conclusions'
import { day, options, recordOnly, required, text } from '../engine/form/fields'
import { recordForm } from '../engine/form/form'
import { item, judgedOnly, measured } from '../engine/form/items'
import { alike, type Source } from '../engine/form/prefill'
import { appendix, section, type Item } from '../engine/form/sections'
import { conditionsOf, currents, differing, hasOrNot, instruments, notes, periodicCover, usedByFirm, usedFacts, usedInstruments } from './blocks'
import { periodicTractionViews } from './periodicTractionViews'
import { distance, engagement, leastEngagement } from './tractionJudges'
import { landings } from './tractionLandings'

/**
 * What ties a measured value to its result is the second argument of measured(), not the digits of
 * its code. In 6.12 the value '1_2' belongs to result 2, so its code is P6_12_1_2 while its result
 * is P6_12_2; the presets and the form without a machine room use exactly these codes. The order
 * of a list is free: 3.7 puts the value before its result, and 6.3 puts both values after both
 * results. The values of 6.9 have neither label nor unit and take their limits from
 * tractionJudges, so the bounds aren't to be found here.
 */
const items: Item[] = [
  item('1.4', 'B', [1, 2, 3, 4, 5]),
  item('2.1', 'C', [1, 2, 3]),
  item('2.5', 'C', [1]),
  item('2.6', 'B', [2]),
  item('2.7', 'B', [2, 3, 4, 5]),
  item('2.8', 'B', [2, 4, 6, 7, 8, 9]),
  item('2.9', 'B', [2, 3, 4]),
  item('2.10', 'C', [2]),
  item('2.11', 'C', [1]),
  item('3.4', 'C', [3, 4]),
  item('3.5', 'C', [3, 4]),
  item('3.7', 'B', [measured('1_1', 1, '最大值', 'm', { ...distance, reported: true, blank: '最大值  _ m' }), judgedOnly(1), 2]),
  item('3.10', 'B', [1]),
  item('3.11', 'C', [1]),
  item('3.12', 'C', [1, 3]),
  item('3.14', 'B', [2]),
  item('3.15', 'B', [3, 4, 5]),
  item('4.1', 'C', [1, 2]),
  item('4.3', 'C', [3]),
  item('4.5', 'B', [1, 2]),
  item('4.6', 'C', [2]),
  item('4.8', 'B', [1, 2]),
  item('4.9', 'C', [1]),
  item('4.10', 'C', [1]),
  item('5.1', 'C', [1, measured('1_1', 1, '直径比', '%', { least: 90 })]),
  item('5.2', 'C', [1]),
  item('5.3', 'C', [1, 2, 3]),
  item('5.5', 'B', [1]),
  item('5.6', 'C', [1]),
  item('6.3', 'C', [1, 2, measured('1_1', 1, '最大值', 'mm', { most: 10 }), measured('2_1', 2, '最大值', 'mm', { most: 45 })]),
  item('6.4', 'C', [1]),
  item('6.5', 'B', [1]),
  item('6.6', 'B', [1]),
  item('6.7', 'B', [1]),
  item('6.8', 'B', [1]),
  item('6.9', 'B', [
    1,
    measured('1_1', 1, '', '', { placeholder: '请输入', recordOnly: true, ...engagement }),
    2,
    measured('2_1', 2, '', '', { placeholder: '请输入', recordOnly: true, least: leastEngagement }),
  ]),
  item('6.10', 'B', [1, 2]),
  item('6.11', 'B', [1, 2]),
  item('6.12', 'C', [1, 2, measured('1_1', 1, '最小值', 'mm', { least: 5 }), measured('1_2', 2, '最小值', 'mm', { least: 5 })]),
  item('8.1', 'C', [1]),
  item('8.2', 'C', [1]),
  item('8.3', 'B', [1, 2]),
  item('8.4', 'B', [2]),
  item('8.5', 'B', [1]),
  item('8.6', 'C', [1]),
  item('8.7', 'B', [1, 2, 3]),
  item('8.9', 'B', [1]),
  item('8.10', 'B', [1]),
  item('8.11', 'B', [1]),
  item('8.12', 'B', [1]),
  item('8.13', 'B', [1]),
]

/**
 * Taken from both sources on top of their sections, since these codes identify the lift and its
 * user whatever else a source can tell.
 */
const identity = ['SBDM', 'SYDWMC']
/**
 * Derived from the shared section, so a current added there gets its '/' rule in the fresh
 * self-check without a change here. A list written by hand would let the firm's figure through for
 * any code it forgot.
 */
const currentCodes = currents.fields.map((field) => field.code)

/**
 * The common part of two sources. Each variant spreads this object and then gives fields anew,
 * which replaces the whole of fields, so it has to spread selfCheck.fields again; otherwise the
 * rules for REMARK and SBDM and those in usedByFirm would be lost. The fresh variant adds '/' for
 * the currents. The stored one keeps the two values of 6.9 and lets GZRQ and GZDWMC fall back on
 * '/'.
 */
const selfCheck: Source = {
  takes: [...identity, 'conditions', ...usedInstruments, 'facts', 'items', 'currents', 'notes'],
  fields: { ...usedByFirm, REMARK: { kept: true }, SBDM: { codes: { 1: '3110', 2: '3120' } } },
}

/**
 * The register has finer or differently ordered codes than this form. KZFS 7 and 8 both become 6
 * (手柄开关操纵), and KMFX 2 and 3 both become 2 (旁开), so the distinction is lost on the way in. TDFS
 * swaps 4 and 5: the register's 4 arrives as 5 (直流调速), and its 5 as 4 (交流双速). Leaving out either
 * half of that swap would give two register codes the same meaning. The two dates set to '/' are
 * never taken from the register.
 */
const register: Source = {
  takes: [...identity, 'facts'],
  fields: {
    ...alike(['REMARK', 'ZDJYCZZZ', 'NLHKJNZZ', 'ICKXT', 'UCMPYXYDJL'], { kept: true }),
    ...alike(['GZRQ', 'GZDWMC'], { orElse: '/' }),
    ...alike(['XSQXCQRRQ', 'ZDSYRQ'], { always: '/' }),
    KZFS: { codes: { 5: '5', 6: '5', 7: '6', 8: '6' } },
    KMFX: { codes: { 1: '1', 2: '2', 3: '2', 4: '3' } },
    TDFS: { codes: { 4: '5', 5: '4' } },
  },
}

/** The periodic record of a traction lift with a machine room: the base of all traction forms. */
export const liftRecordDJ = recordForm({
  title: '电梯定期检验原始记录',
  subtitle: '（适用于有机房曳引驱动电梯）',
  category: '曳引与强制驱动电梯',
  reportType: 3,
  selfType: 1,
  regulation: traction,
  conclusion: periodicConclusion,
  sections: [
    periodicCover('曳引与强制驱动电梯'),
    section('basis', '检验依据', {
      fields: [],
      text: '《电梯监督检验和定期检验规则一曳引与强制驱动电梯》(TSG T7001-2009)(含第1、2、3号修改单)',
      recorded: '《电梯监督检验和定期检验规则一曳引与强制驱动电梯》(TSG T7001-2009)(含第1、2号修改单)',
    }),
    conditionsOf(traction.notes),
    instruments,
    section('facts', '设备基本情况', {
      technicalFrom: 'EDZZL',
      fields: [
        options('SBPZ', '设备品种', [[1, '曳引驱动乘客电梯'], [2, '曳引驱动载货电梯']], { required: true, reportsText: true }),
        ...differing(usedFacts, ['CPBH'], { required: false }),
        ...required(
          text('EDZZL', '额定载重量(kg)', { length: 20, number: true }),
          text('EDSD', '额定速度(m/s)', { length: 20, number: true }),
          text('CZMS1', '层站门数', { length: 10, unit: '层', number: true }),
          text('CZMS2', '', { length: 10, unit: '站', number: true }),
          text('CZMS3', '', { length: 10, unit: '门', number: true }),
          options('KZFS', '控制方式', [[1, '集选控制'], [2, '并联控制'], [3, '群控'], [4, '信号控制'], [5, '按钮控制'], [6, '手柄开关操纵']], { reportsText: true }),
        ),
        ...recordOnly(
          ...required(
            options('KMFX', '开门方向', [[1, '中分'], [2, '旁开'], [3, '垂直']]),
            options('KMFS', '开门方式', [[1, '自动'], [2, '手动']]),
            text('XGZZGG', '悬挂装置规格'),
            text('XGZZSL', '悬挂装置数量'),
            options('HCQXS', '缓冲器型式', [[1, '耗能型'], [2, '线性蓄能型'], [3, '非线性蓄能型']]),
            options('AQQXS', '安全钳形式', [[1, '渐进式'], [2, '楔块型瞬时式'], [3, '滚柱型瞬时式']]),
            options('TDFS', '拖动方式', [[1, '交流调压调频调速'], [4, '交流双速'], [2, '交流调压调速'], [3, '交流单速'], [5, '直流调速']]),
            options('ZDJYCZZZ', '自动救援操作装置', hasOrNot),
            options('NLHKJNZZ', '能量回馈节能装置', hasOrNot),
            options('ICKXT', 'IC卡系统', hasOrNot),
            text('UCMPYXYDJL', 'UCMP允许移动距离(m)', { number: true }),
            day('XSQXCQRRQ', '限速器现场确认日期'),
            day('ZDSYRQ', '制动试验日期'),
          ),
        ),
        text('REMARK', '备注', {
          length: 500,
          lines: true,
          required: true,
          preset: '使用单位在使用过程中应当加强对该设备的管理和维护，对达到报废标准的钢丝绳等易损部件须及时更换。',
        }),
      ],
    }),
    section('items', '', { items }),
    appendix('entries', '抽查层站记录表', {
      name: 'sampling',
      headings: ['项目', '层站'],
      fields: recordOnly(
        text('F1_1', '6.6(B)门的运行和导向', { length: 20, copiedTo: ['F1_2', 'F1_3', 'F1_5'] }),
        text('F1_2', '6.7(B)自动关闭层门装置', { length: 20 }),
        text('F1_3', '6.8(B)紧急开锁装置', { length: 20 }),
        text('F1_5', '6.10(2)(B)门的闭合', { length: 20 }),
      ),
    }),
    landings,
    { ...currents, fields: recordOnly(...currents.fields).map((field) => ({ ...field, preset: '/' })) },
    notes,
  ],
  saving: { draftName: '记录', numbered: ['record', 'report'], omits: { add: [], update: [], report: [] } },
  views: periodicTractionViews,
  prefill: {
    presets: {
      P5_1_1: '4', P5_1_1_1: '/',
      P6_3_1: '4', P6_3_1_1: '/', P6_3_2: '4', P6_3_2_1: '/',
      P6_12_1: '4', P6_12_2: '4', P6_12_1_1: '/', P6_12_1_2: '/',
    },
    sources: {
      // The firm's currents are shown as curves, but the inspector measures anew.
      selfCheck: { ...selfCheck, fields: { ...selfCheck.fields, ...alike(currentCodes, { always: '/' }) } },
      register,
      storedSelfCheck: {
        ...selfCheck,
        fields: { ...selfCheck.fields, ...alike(['P6_9_1_1', 'P6_9_2_1'], { kept: true }), ...alike(['GZRQ', 'GZDWMC'], { orElse: '/' }) },
      },
      storedRegister: register,
    },
  },
})
