/*
 * Builds the supervision form of escalators and moving walks, used for the inspection of works and
 * not for the yearly one. Facts and items are declared first and then set between the shared
 * blocks for cover, conditions, instruments and notes. Unlike the periodic form, it presets no
 * results and names no stored sources: a self-check is asked for, and the register supplies the
 * cover and the facts. Saving starts from the rules shared by supervision forms and adds two flags
 * of its own.
 */
import { escalatorSupervision } from '../clauses/escalator'
import { escalatorConclusion } from '../engine/form/conclusions'
import { options, required, text } from '../engine/form/fields'
import { recordForm } from '../engine/form/form'
import { certificates, confirmable, item, measured } from '../engine/form/items'
import { alike } from '../engine/form/prefill'
import { section } from '../engine/form/sections'
import { conditionsOf, escalatorVariety, instruments, notes, reported, supervisedFacts, supervisionCover, supervisionSaving } from './blocks'
import { supervisionEscalatorViews } from './escalatorViews'

/**
 * Limits the length only. Fields with these options aren't declared as numbers, in contrast to the
 * periodic form, where MYSD and TSGD are held to two decimals.
 */
const short = { length: 11 }
/**
 * For quantities given without decimals. QXJD spreads this and replaces the flag with 'orZero', as
 * a moving walk may lie level and have an angle of 0.
 */
const whole = { length: 11, whole: true }
/**
 * For results whose finding is entered as words or several figures. number: false lifts the
 * numeric check of a measured value, so such a value carries no limits, and its label and unit are
 * left empty.
 */
const written = { placeholder: '请输入', number: false }
/** Stopping distances, at whatever speed. */
const stops = { least: 0.2, most: 1.5 }

/**
 * All fields are required, REMARK too, and it has no preset text here, so the inspector has to
 * enter something. ZDQXS and the two motor fields aren't confined to the record, as they are in
 * the periodic form. The argument of supervisedFacts supplies the wording for code 3.
 */
const facts = section('facts', '信息表', {
  technicalFrom: 'MYSD',
  fields: required(
    options('SBPZ', '设备品种', [[1, '自动扶梯'], [2, '自动人行道']], { reportsText: true }),
    ...supervisedFacts({ 3: '大修' }),
    text('MYSD', '名义速度(m/s)', short),
    text('MYKD', '名义宽度(mm)', whole),
    text('QXJD', '倾斜角(°)', { ...whole, whole: 'orZero' }),
    text('SSNL', '输送能力(P/h)', whole),
    text('TSGD', '提升高度(m)', short),
    text('SYQCD', '使用区长度(m)', short),
    text('DDJXH', '电动机型号'),
    text('DDJGL', '电动机功率(kW)', short),
    options('ZDQXS', '制动器型式', [[1, '机电式'], [2, '非机电式']]),
    text('REMARK', '备注', { length: 500, lines: true }),
  ),
})

/**
 * In 1.1 the certificates take the place of a plain result 4, so they must stay between 3 and 5 to
 * keep the order of the clause. In 10.3 both distances under result 1 may reach 1.5 m, while
 * result 2 overrides the upper limit with 1.7: a stop of 1.6 m fails the first and passes the
 * second. The override works only because most comes after the spread of stops.
 */
const items = section('items', '', {
  items: [
    item('1.1', 'A', [1, 2, 3, ...certificates(4, 9), 5, 6]),
    item('1.2', 'A', [1, 2, 3, 4, 5, 6, 7]),
    item('1.3', 'A', [1, 2, 3, 4, 5, 6]),
    item('1.4', 'B', [1, 2, 3, 4, 5]),
    item('2.1', 'C', [1, 2]),
    item('2.2', 'C', [1]),
    item('2.3', 'C', [1]),
    item('2.4', 'C', [1]),
    item('2.5', 'B', [1]),
    item('2.6', 'C', [1]),
    item('2.7', 'B', [1]),
    item('2.8', 'B', [1, 2]),
    item('2.9', 'C', [1]),
    item('2.10', 'C', [1]),
    item('2.11', 'B', [1]),
    item('2.12', 'C', [1]),
    item('2.13', 'C', [1]),
    item('2.14', 'C', [1, 2]),
    item('2.15', 'B', [1, 2]),
    item('3.1', 'C', [1]),
    item('3.2', 'C', [1, 2]),
    item('3.3', 'C', [1]),
    item('3.4', 'B', [1, measured('1_1', 1, '', '', written)]),
    item('3.5', 'C', [1]),
    item('3.6', 'C', [1]),
    item('4.1', 'C', [1]),
    item('4.2', 'B', [1, measured('1_1', 1, '', '', written), 2, measured('2_1', 2, '', '', written), 3, measured('3_1', 3, '', '', written)]),
    item('4.3', 'C', [1]),
    item('4.4', 'C', [1]),
    item('4.5', 'C', [1]),
    item('4.6', 'B', [confirmable(1), measured('1_1', 1, '△max=', 'mm', { most: 4 }), measured('1_2', 1, 'Σmax=', 'mm', { most: 7 }), measured('1_3', 1, 'hmax=', 'mm', { most: 4 })]),
    item('4.7', 'C', [1]),
    item('5.1', 'C', [1]),
    item('6.1', 'B', [1]),
    item('6.2', 'B', [1]),
    item('6.3', 'B', [1, 2]),
    item('6.4', 'B', [1, 2]),
    item('6.5', 'B', [1, 2]),
    item('6.6', 'B', [1]),
    item('6.7', 'B', [1, 2]),
    item('6.8', 'B', [1, 2]),
    item('6.9', 'B', [1, measured('1_1', 1, '', '', written)]),
    item('6.10', 'B', [1]),
    item('6.11', 'B', [1, 2]),
    item('6.12', 'B', [1, 2]),
    item('6.13', 'B', [1, 2]),
    item('7.1', 'C', [1, 2, 3]),
    item('7.2', 'C', [1, 2, 3]),
    item('8.1', 'C', [1]),
    item('8.2', 'C', [1]),
    item('9.1', 'B', [1]),
    item('9.2', 'B', [confirmable(1)]),
    item('10.1', 'C', [1]),
    item('10.2', 'C', [1]),
    item('10.3', 'B', [1, measured('1_1', 1, '空载', 'm', stops), measured('1_2', 1, '有载', 'm', stops), 2, measured('2_1', 2, '空载', 'm', { ...stops, most: 1.7 })]),
  ],
})

/** The supervision record of an escalator or a moving walk. */
export const liftRecordJJZd = recordForm({
  title: '自动扶梯与自动人行道',
  subtitle: '监督检验原始记录',
  category: '自动扶梯与自动人行道',
  reportType: 5,
  selfType: 3,
  regulation: escalatorSupervision,
  conclusion: escalatorConclusion,
  sections: [
    supervisionCover,
    section('basis', '检验依据', { fields: [], text: '《电梯监督检验和定期检验规则一自动扶梯与自动人行道》(TSGT7005-2012)(含第1、2、3号修改单)' }),
    reported(conditionsOf(escalatorSupervision.notes)),
    instruments,
    facts,
    items,
    reported(notes),
  ],
  saving: { ...supervisionSaving, savingSubmits: true, sentAsInspector: true },
  views: supervisionEscalatorViews,
  prefill: {
    presets: {},
    asks: ['selfCheck'],
    sources: {
      selfCheck: { takes: ['cover', 'conditions', 'instruments', 'facts', 'items', 'notes'], onlyTold: true, fields: {} },
      register: { takes: ['cover', 'facts'], onlyTold: true, fields: { ...alike(['JYJL', 'SGLB'], { kept: true }), SBPZ: escalatorVariety, QXJD: { as: 'QXJ' } } },
    },
  },
})
