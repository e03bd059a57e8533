/*
 * Builds the periodic form of escalators and moving walks, and works out from its own list of
 * items which values start as not measured. The items are declared first because the presets are
 * derived from them: results listed as confirmed start as '4', and measured values start as '/',
 * except those beside the results that every inspection measures. Both maps are merged into the
 * presets of the form. The self-check and the register then supply values under the rules given
 * for each field, and the same two objects serve for the stored copies.
 */
import { escalator } from '../clauses/escalator'
import { periodicConclusion } from '../engine/form/conclusions'
import { options, recordOnly, required, text } from '../engine/form/fields'
import { recordForm } from '../engine/form/form'
import { confirmable, item, measured } from '../engine/form/items'
import { alike, type Source } from '../engine/form/prefill'
import { section, type Item } from '../engine/form/sections'
import { conditionsOf, escalatorVariety, instruments, notes, periodicCover, usedByFirm, usedFacts, usedInstruments } from './blocks'
import { periodicEscalatorViews } from './escalatorViews'

/** A measured value that the record's view, where it is missing, sets so many blanks apart from its label. */
const spaced = (blanks: number, ...[ending, sub, label, unit, extra]: Parameters<typeof measured>) =>
  measured(ending, sub, label, unit, { ...extra, blank: `${label}${' '.repeat(blanks)}_ ${unit}` })

/** A gap beside the steps. The record's view doesn't part its value from the unit, and may write its sign otherwise. */
const gap = (ending: string, label: string, most: number, recorded = label) =>
  measured(ending, 1, label, 'mm', { most, reported: true, recordedAround: [`${recorded} `, 'mm'], blank: `${recorded} _ mm` })

/**
 * Kept as a plain list, not written inside the section, because seldomMeasured walks through its
 * fields. The helpers build the text shown for a missing value: spaced(3, '1_1', 1, '宽度', 'mm')
 * gives 宽度, three blanks, then "_ mm". In 4.6 the last gap passes its own recorded label, so the
 * record's view writes "h max=" where the form has "hmax=". Units differ within one result, as in
 * 3.2 with 宽度 in mm and 纵深 in m, so a limit has to be given in the unit of its own value.
 */
const items: Item[] = [
  item('1.4', 'B', [1, 2, 3, 4, 5]),
  item('2.2', 'C', [1]),
  item('2.3', 'C', [1]),
  item('2.5', 'B', [1]),
  item('2.6', 'C', [1]),
  item('2.7', 'B', [1]),
  item('2.9', 'C', [1]),
  item('2.10', 'C', [1]),
  item('2.14', 'C', [1, 2]),
  item('2.15', 'B', [1]),
  item('3.1', 'C', [1]),
  item('3.2', 'C', [
    1, spaced(3, '1_1', 1, '宽度', 'mm'), spaced(3, '1_2', 1, '纵深', 'm'),
    2, spaced(3, '2_1', 2, '高出', 'mm'), spaced(3, '2_2', 2, '外缘', 'mm'),
  ]),
  item('3.4', 'B', [1, spaced(4, '1_1', 1, '高度', 'm', { reported: true }), spaced(3, '1_2', 1, '缘下', 'mm', { reported: true })]),
  item('3.5', 'C', [1, spaced(3, '1_1', 1, '水平', 'mm', { least: 80 }), spaced(3, '1_2', 1, '垂直', 'mm', { least: 25 })]),
  item('4.1', 'C', [1, spaced(3, '1_1', 1, '开口', 'mm', { most: 8 })]),
  item('4.2', 'B', [
    1, spaced(3, '1_1', 1, '高度', 'mm', { reported: true }), spaced(3, '1_2', 1, '长度', 'mm', { reported: true }),
    2, spaced(3, '2_1', 2, '高度', 'mm', { reported: true }),
    3, spaced(3, '3_1', 3, '距离', 'mm', { reported: true }), spaced(3, '3_2', 3, '间距', 'mm', { reported: true }), spaced(3, '3_3', 3, '高度', 'mm', { reported: true }),
  ]),
  item('4.3', 'C', [1, spaced(3, '1_1', 1, '凸出', 'mm', { most: 3 })]),
  item('4.4', 'C', [1, spaced(2, '1_1', 1, '空隙', 'mm', { most: 4 })]),
  item('4.5', 'C', [1]),
  item('4.6', 'B', [
    confirmable(1),
    gap('1_1', '水平间隙：△max=', 4), gap('1_2', '间隙总和：Σmax=', 7), gap('1_3', '垂直间隙：hmax=', 4, '垂直间隙：h max='),
  ]),
  item('4.7', 'C', [
    1,
    measured('1_1', 1, '②', 'mm'), spaced(2, '1_2', 1, '③刚性', 'mm'), spaced(2, '1_3', 1, '③柔性', 'mm'), measured('1_4', 1, '④', 'mm'),
    measured('1_5', 1, '⑤', 'mm'), measured('1_6', 1, '⑥', '°'), measured('1_7', 1, '⑦', 'mm'),
  ]),
  item('5.1', 'C', [1, spaced(2, '1_1', 1, '深度', 'mm', { least: 4 }), spaced(2, '1_2', 1, '间隙', 'mm', { most: 4 })]),
  item('6.1', 'B', [1]),
  item('6.2', 'B', [1]),
  item('6.3', 'B', [1, 2]),
  item('6.4', 'B', [1, 2]),
  item('6.5', 'B', [1, 2]),
  item('6.6', 'B', [1]),
  item('6.7', 'B', [1, 2]),
  item('6.8', 'B', [1, 2]),
  item('6.9', 'B', [1]),
  item('6.10', 'B', [1]),
  item('6.11', 'B', [1, 2]),
  item('6.12', 'B', [1, 2]),
  item('6.13', 'B', [1, 2]),
  item('7.1', 'C', [1, 2, 3]),
  item('7.2', 'C', [1, 2, 3]),
  item('8.1', 'C', [1]),
  item('8.2', 'C', [1, spaced(2, '1_1', 1, '最大值', 's')]),
  item('9.1', 'B', [1]),
  item('10.2', 'B', [confirmable(1), spaced(2, '1_1', 1, '偏差', '%', { least: 0, most: 2 })], 'C'),
  item('10.3', 'B', [1, measured('1_1', 1, '', 'm', { least: 0.2, most: 1.5, reported: true }), 2, measured('2_1', 2, '', 'm', { least: 0.2, most: 1.7, reported: true })]),
]

/** Confirmed from the papers unless the inspector measures them, whatever the firm found. */
const confirmed = ['P3_2_1', 'P3_2_2', 'P3_5_1', 'P4_1_1', 'P4_3_1', 'P4_4_1', 'P4_7_1', 'P5_1_1', 'P8_2_1', 'P10_2_1']
/** What every inspection measures: the gaps at the skirt and the stopping distances. */
const alwaysMeasured = ['P4_6_1', 'P10_3_1', 'P10_3_2']
/**
 * The values measured in the items, less those beside a result in alwaysMeasured. P3_2_1_1 stands
 * beside P3_2_1 and is included; P4_6_1_1 stands beside P4_6_1 and is left out, so it gets no '/'
 * as its preset. A text field with nothing in beside would be included as well, since the list
 * can't contain undefined. A new measured value is picked up here by itself, but the '4' of its
 * result has to be added to confirmed by hand: the values of 3.4 and 4.2 start as '/' though their
 * results aren't in that list.
 */
const seldomMeasured = items.flatMap((entry) => entry.fields).filter((field) => field.kind === 'text' && !alwaysMeasured.includes(field.beside!))

/**
 * Both sources take these two codes besides their sections, so a code added here is taken from the
 * self-check and from the register alike.
 */
const identity = ['SBDM', 'SYDWMC']

/**
 * The firm's report can fill nearly the whole form, while the register below supplies only
 * identity and facts. SBDM goes through a code table, 1 to 3310 and 2 to 3320. The self-check view
 * of escalators holds the same pairs, so the two tables must be changed together. The rules
 * written after usedByFirm win where both name the same field.
 */
const selfCheck: Source = {
  takes: [...identity, 'conditions', ...usedInstruments, 'facts', 'items', 'notes'],
  fields: { ...usedByFirm, ...alike(['JCTJ1', 'REMARK'], { kept: true }), SBDM: { codes: { 1: '3310', 2: '3320' } } },
}

/**
 * Fields whose name or codes differ in the register get a rule of their own: QXJD is read from the
 * register's QXJ, and SBPZ goes through the table shared with the supervision form. GZRQ and
 * GZDWMC fall back on '/', which marks them as having nothing to tell and fills fields that are
 * required.
 */
const register: Source = {
  takes: [...identity, 'facts'],
  fields: {
    ...alike(['ZDQXS', 'REMARK'], { kept: true }),
    ...alike(['GZRQ', 'GZDWMC'], { orElse: '/' }),
    SBPZ: escalatorVariety,
    QXJD: { as: 'QXJ' },
  },
}

/**
 * Passed whole as the options of a field. SYQCD doesn't use it: it sets the option number: true
 * instead, and so isn't held to two decimals.
 */
const number = { length: 11, twoDecimals: true }

/** The periodic record of an escalator or a moving walk. */
export const liftRecordDJZd = recordForm({
  title: '自动扶梯与自动人行道定期检验原始记录',
  subtitle: '',
  category: '自动扶梯与自动人行道',
  reportType: 3,
  selfType: 3,
  regulation: escalator,
  conclusion: periodicConclusion,
  sections: [
    periodicCover('自动扶梯与自动人行道'),
    section('basis', '检验依据', {
      fields: [],
      text: '《电梯监督检验和定期检验规则一自动扶梯与自动人行道》(TSGT7005-2012)(含第1、2、3号修改单)',
      recorded: '《电梯监督检验和定期检验规则一自动扶梯与自动人行道》(TSGT7005-2012)(含第1、2号修改单)',
    }),
    conditionsOf(escalator.notes),
    instruments,
    section('facts', '设备基本情况', {
      technicalFrom: 'MYSD',
      fields: required(
        options('SBPZ', '设备品种', [[1, '自动扶梯'], [2, '自动人行道']], { reportsText: true }),
        ...usedFacts,
        text('MYSD', '名义速度(m/s)', number),
        text('MYKD', '名义宽度(mm)', number),
        text('QXJD', '倾斜角(°)', number),
        text('SSNL', '输送能力(P/h)', number),
        text('TSGD', '提升高度(m)', number),
        text('SYQCD', '使用区长度(m)', { length: 11, number: true }),
        ...recordOnly(
          text('DDJXH', '电动机型号'),
          text('DDJGL', '电动机功率(kW)', number),
          options('ZDQXS', '制动器型式', [[1, '机电式'], [2, '非机电式']]),
        ),
        text('REMARK', '备注', {
          length: 500,
          lines: true,
          preset: '使用单位在使用过程中应当加强对该设备的管理和维护，对达到报废标准的易损部件须及时更换。',
        }),
      ),
    }),
    section('items', '', { items }),
    notes,
  ],
  saving: {
    draftName: '报告',
    numbered: ['record', 'report'],
    omits: { add: ['UNQUALIFIED'], update: ['UNQUALIFIED', 'regionCode', 'LIFTID'], report: ['regionCode'] },
  },
  views: periodicEscalatorViews,
  prefill: {
    presets: Object.fromEntries([...confirmed.map((code) => [code, '4']), ...seldomMeasured.map(({ code }) => [code, '/'])]),
    sources: { selfCheck, register, storedSelfCheck: selfCheck, storedRegister: register },
  },
})
