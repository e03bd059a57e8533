import { traction } from '../clauses/traction'
import { day, month, options, recordOnly, required, text, tick, type LandingJudge, type LandingRow } from '../engine/form/fields'
import { item, judgedOnly, measured, recordForm, type Instrument, type Item } from '../engine/form/form'
import { anyEntryFails, noCross } from '../engine/form/landings'
import type { Source } from '../engine/form/prefill'
import { numberOf } from '../engine/form/results'
import { periodicTractionViews } from './periodicTractionViews'

const hasOrNot: [number, string][] = [[1, '有'], [2, '无']]

const instrument = (name: string, row: number, preset: string): Instrument => ({
  name,
  fields: [
    { kind: 'mark', code: `YQSB${row}_1`, label: name, offers: '13', preset },
    text(`YQSB${row}_2`, '备注'),
  ],
})

const freeInstrument = (row: number): Instrument => ({
  name: '',
  fields: [
    text(`YQSB${row}`, '仪器设备名称', { length: 20 }),
    { kind: 'mark', code: `YQSB${row}_1`, label: '使用状况', offers: '13', optional: true },
    text(`YQSB${row}_2`, '备注'),
  ],
})

const usual = ['温湿度计', '万用表或钳型电流表', '绝缘电阻仪', '便携式照明灯', '钢卷尺', '钢直尺', '游标卡尺', '塞尺']
const rare = ['常用电工工具', '计时器', '线锤', '照度计', '其他']

/** The distance between car and well wall, in metres. */
function judgeDistance(entry: string): string {
  const metres = numberOf(entry)
  if (metres > 0.15) return '2'
  if (metres >= 0) return '1'
  return entry === '/' ? '3' : '2'
}

/** The engagement of a door lock, in millimetres. */
const judgeEngagement = (entry: string) => (numberOf(entry) < 7 ? '2' : '1')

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
  item('3.7', 'B', [measured('1_1', 1, '最大值', 'm', { judges: { result: 'P3_7_1', by: judgeDistance }, reported: true, blank: '最大值  _ m' }), judgedOnly(1), 2]),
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
  item('5.1', 'C', [1, measured('1_1', 1, '直径比', '%')]),
  item('5.2', 'C', [1]),
  item('5.3', 'C', [1, 2, 3]),
  item('5.5', 'B', [1]),
  item('5.6', 'C', [1]),
  item('6.3', 'C', [1, 2, measured('1_1', 1, '最大值', 'mm'), measured('2_1', 2, '最大值', 'mm')]),
  item('6.4', 'C', [1]),
  item('6.5', 'B', [1]),
  item('6.6', 'B', [1]),
  item('6.7', 'B', [1]),
  item('6.8', 'B', [1]),
  item('6.9', 'B', [
    1,
    measured('1_1', 1, '', '', { placeholder: '请输入', recordOnly: true, judges: { result: 'P6_9_1', by: judgeEngagement } }),
    2,
    measured('2_1', 2, '', '', { placeholder: '请输入', recordOnly: true }),
  ]),
  item('6.10', 'B', [1, 2]),
  item('6.11', 'B', [1, 2]),
  item('6.12', 'C', [1, 2, measured('1_1', 1, '最小值', 'mm'), measured('1_2', 2, '最小值', 'mm')]),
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

const landingRows: LandingRow[] = [
  { label: '6.6(B)门的运行和导向', keypad: 'ticks', judges: 'P6_6_1' },
  { label: '6.7(B)自动关闭层门装置', keypad: 'ticks', judges: 'P6_7_1' },
  { label: '6.8(B)紧急开锁装置', keypad: 'ticks', judges: 'P6_8_1' },
  { label: '6.9(B)门的锁紧', keypad: 'both', judges: 'P6_9_1' },
  { label: '6.10(B)门的闭合', keypad: 'ticks', judges: 'P6_10_2' },
  { label: '6.3(C)门门扇与门扇间隙', keypad: 'digits', judges: 'P6_3_1' },
  { label: '6.3(C)门门扇与门套间隙', keypad: 'digits', judges: 'P6_3_1' },
  { label: '6.3(C)门下端与门坎间隙', keypad: 'digits', judges: 'P6_3_1' },
  { label: '6.3(C)最不利点门间隙', keypad: 'digits', judges: 'P6_3_2' },
  { label: '6.12(C)门刀与层门地坎间隙', keypad: 'digits', judges: 'P6_12_1' },
  { label: '6.12(C)门锁滚轮与轿门地坎间隙', keypad: 'digits', judges: 'P6_12_2' },
]

/** The largest gap that a hand may open, by the way the doors open: centre or side. */
const widestGap: Record<string, number> = { 1: 45, 2: 30 }

const atLeastFive: LandingJudge['by'] = (_, smallest) => (smallest !== undefined && smallest < 5 ? '2' : '1')

const landingJudges: Record<string, LandingJudge> = {
  P6_6_1: noCross,
  P6_7_1: noCross,
  P6_8_1: noCross,
  P6_10_2: noCross,
  P6_9_1: { by: anyEntryFails },
  P6_3_1: { value: 'P6_3_1_1', by: anyEntryFails },
  P6_3_2: {
    value: 'P6_3_2_1',
    by(cells, largest, read) {
      const limit = widestGap[read('KMFX')]
      return limit === undefined ? anyEntryFails(cells) : largest !== undefined && largest > limit ? '2' : '1'
    },
  },
  P6_12_1: { value: 'P6_12_1_1', takes: 'smallest', by: atLeastFive },
  P6_12_2: { value: 'P6_12_1_2', takes: 'smallest', by: atLeastFive },
}

const loads = ['30%', '40%', '45%', '50%', '60%']

const selfCheck: Source = {
  takes: ['identity', 'conditions', 'instruments', 'equipment', 'items', 'currents', 'notes'],
  leaves: ['REMARK'],
  codes: { SBDM: { 1: '3110', 2: '3120' } },
}

const register: Source = {
  takes: ['identity', 'equipment'],
  leaves: ['REMARK', 'ZDJYCZZZ', 'NLHKJNZZ', 'ICKXT', 'UCMPYXYDJL'],
  slashed: ['GZRQ', 'GZDWMC'],
  fixed: { XSQXCQRRQ: '/', ZDSYRQ: '/' },
  codes: {
    KZFS: { 5: '5', 6: '5', 7: '6', 8: '6' },
    KMFX: { 1: '1', 2: '2', 3: '2', 4: '3' },
    TDFS: { 4: '5', 5: '4' },
  },
}

/** The periodic record of a traction lift with a machine room: the base of all traction forms. */
export const liftRecordDJ = recordForm({
  title: '电梯定期检验原始记录',
  subtitle: '（适用于有机房曳引驱动电梯）',
  category: '曳引与强制驱动电梯',
  basis: '《电梯监督检验和定期检验规则一曳引与强制驱动电梯》(TSG T7001-2009)(含第1、2、3号修改单)',
  reportType: 3,
  selfType: 1,
  regulation: traction,
  conclusion: 'periodic',
  header: [
    text('SBDM', '设备代码'),
    text('SYDWMC', '使用单位名称'),
    text('SBLB', '设备类别', { readonly: true, preset: '曳引与强制驱动电梯', recordOnly: true }),
    day('XCJYRQ', '下次检验日期'),
    ...recordOnly(text('BNUM', 'B类项目', { length: 5 }), text('CNUM', 'C类项目', { length: 5 })),
    options('JYJL', '检验结论', [[1, '合格'], [2, '不合格']]),
  ],
  toolbox: text('GJX', '本次检验使用的工具箱', { length: 10, recordOnly: true }),
  conditions: recordOnly(
    tick('JCTJ1', '1、机房的空气温度保持在5℃～40℃之间；'),
    tick('JCTJ2', '2、电源输入电压波动在额定电压值±7％的范围内；'),
    tick('JCTJ3', '3、环境空气中没有腐蚀性和易燃性气体及导电尘埃；'),
    tick('JCTJ4', '4、检验现场（主要指机房、井道、轿顶、底坑）清洁，没有与电梯工作无关的物品和设备，基站、相关层站等检验现场放置表明正在进行检验的警示牌；'),
    tick('JCTJ5', '5、对井道进行了必要的封闭。'),
  ),
  instruments: [
    ...usual.map((name, index) => instrument(name, index + 1, '1')),
    ...rare.map((name, index) => instrument(name, index + 9, '3')),
    ...[14, 15, 16, 17].map(freeInstrument),
  ],
  equipment: [
    options('SBPZ', '设备品种', [[1, '曳引驱动乘客电梯'], [2, '曳引驱动载货电梯']], { required: true, reportsText: true }),
    ...required(text('XH', '型号')),
    text('CPBH', '产品编号'),
    ...required(month('ZZRQ', '制造日期'), text('ZZDWMC', '制造单位名称')),
    ...recordOnly(...required(text('SYDWDZ', '使用单位地址'))),
    ...required(text('SBSYDD', '设备使用地点'), text('SYDWDM', '使用单位代码'), text('SYDJZBH', '使用登记证编号'), text('AQGLRY', '安全管理人员')),
    ...recordOnly(...required(text('YHLXDH', '使用单位联系电话'))),
    ...required(text('DWNBH', '单位内编号'), day('GZRQ', '改造日期'), text('GZDWMC', '改造单位名称'), text('WBDWMC', '维护保养单位名称')),
    ...recordOnly(...required(text('WBDWLXR', '维护保养单位联系人'), text('WBLXDH', '维保联系电话'), text('YJJYDH', '应急救援电话'))),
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
  items,
  sampling: recordOnly(
    text('F1_1', '6.6(B)门的运行和导向', { length: 20, copiedTo: ['F1_2', 'F1_3', 'F1_5'] }),
    text('F1_2', '6.7(B)自动关闭层门装置', { length: 20 }),
    text('F1_3', '6.8(B)紧急开锁装置', { length: 20 }),
    text('F1_5', '6.10(2)(B)门的闭合', { length: 20 }),
  ),
  landings: { kind: 'landings', code: 'F2', label: '不合格数据记录表', columns: 10, rows: landingRows, judges: landingJudges, preset: ','.repeat(119), recordOnly: true },
  currents: recordOnly(
    ...loads.flatMap((load, index) => [
      text(`F3_${index * 2 + 1}`, `${load} 上行`, { length: 20, preset: '/', number: true }),
      text(`F3_${index * 2 + 2}`, `${load} 下行`, { length: 20, preset: '/', number: true }),
    ]),
  ),
  notes: text('F4', '记事栏', { length: undefined, lines: true, trimmed: true, recordOnly: true }),
  reportPage: 'liftReportDJ',
  draftName: '记录',
  omits: { add: [], update: [], report: [] },
  views: periodicTractionViews,
  prefill: {
    presets: {
      P5_1_1: '4', P5_1_1_1: '/',
      P6_3_1: '4', P6_3_1_1: '/', P6_3_2: '4', P6_3_2_1: '/',
      P6_12_1: '4', P6_12_2: '4', P6_12_1_1: '/', P6_12_1_2: '/',
    },
    // The firm's currents are shown as curves, but the inspector measures anew.
    selfCheck: { ...selfCheck, fixed: Object.fromEntries(loads.flatMap((_, index) => [[`F3_${index * 2 + 1}`, '/'], [`F3_${index * 2 + 2}`, '/']])) },
    register,
    storedSelfCheck: { ...selfCheck, leaves: ['REMARK', 'P6_9_1_1', 'P6_9_2_1'], slashed: ['GZRQ', 'GZDWMC'] },
    storedRegister: { ...register, fixed: { ...register.fixed, GZRQ: '/', GZDWMC: '/' } },
  },
})
