/*
 * Derives the form for lifts without a machine room from the periodic traction form, so a change
 * to that form reaches this one too. It drops two results, gives 2.8 again with result 5 added,
 * and brings in the items of chapter 7. Changes are addressed by code, so a code renamed in the
 * base must be renamed here as well. For a stored self-check, the variety is found by turning the
 * register's code into a name and the name into 1 or 2; an unlisted name gives an empty value.
 */
import { liftName } from '@/common/dictionary'
import { tractionMachineRoomless } from '../clauses/traction'
import { text } from '../engine/form/fields'
import { vary } from '../engine/form/form'
import { item } from '../engine/form/items'
import { replaced } from '../engine/form/views'
import { liftRecordDJ } from './periodicTraction'

/** The device keeps a self-check report with the register's code of the lift's name. */
const varietyByName: Record<string, string> = { 曳引式乘客电梯: '1', 曳引式载货电梯: '2' }

/**
 * The base's own lists are needed below, because replaced() works on a whole list and the views
 * must hand back all its entries, not just the one that differs.
 */
const { selfCheck } = liftRecordDJ.views

/** The periodic record of a traction lift without a machine room. */
export const liftRecordDJWu = vary(liftRecordDJ, {
  subtitle: '（适用于无机房曳引驱动电梯）',
  selfType: 2,
  regulation: tractionMachineRoomless,
  drop: ['P2_1_3', 'P2_7_5'],
  items: [
    item('2.8', 'B', [2, 4, 5, 6, 7, 8, 9]),
    item('7.1', 'C', [2, 4]),
    item('7.2', 'C', [2, 3]),
    item('7.3', 'C', [2, 3, 4, 5]),
    item('7.4', 'C', [2]),
  ],
  change: {
    CPBH: { required: true },
    P3_7_1_1: { blank: undefined },
    P6_12_1_1: { blank: '最小值  _ mm' },
    P6_12_1_2: { blank: '最小值  _ mm' },
  },
  saving: { draftName: '报告', omits: { add: ['UNQUALIFIED'], update: ['UNQUALIFIED', 'SBLB'] } },
  prefill: {
    sources: { storedSelfCheck: { GZRQ: {}, GZDWMC: {}, SBPZ: { codes: (code) => varietyByName[liftName(code)] ?? '' } } },
  },
  views: {
    record: { titles: { 7: '无机房电梯附加项目' } },
    report: { subtitle: '（格式：适用于无机房曳引驱动电梯）', signers: ['编制：', '审核：', '批准：'] },
    selfCheck: {
      subtitle: '（适用于无机房曳引驱动电梯）',
      identity: replaced(selfCheck.identity, text('SBLB', '设备类别')),
      technical: replaced(selfCheck.technical, text('DZZDYXYCJL', '对中最大允许越程距离(mm)')),
      measured: replaced(selfCheck.measured, text('P2_11_1_2', '照明 、安全', { unit: 'MΩ', beside: 'P2_11_1', joined: true })),
      results: { P3_7_2: 'P3_7_1', P6_12_2: '' },
    },
  },
})
