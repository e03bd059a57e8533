import type { Clause, ClauseItem, Regulation } from '../engine/form/regulation'
import { pointed } from './papers'
import { chapters1To4 } from './tractionChapters1To4'
import { chapters5To8 } from './tractionChapters5To8'
import { machineRoomlessNotes, periodicNotes, supervisionNotes } from './tractionNotes'

const items: Regulation['items'] = Object.fromEntries(
  Object.entries({ ...chapters1To4, ...chapters5To8 }).map(([number, item]) => [number, { ...item, subs: pointed(item.subs) }]),
)

/**
 * TSG T7001-2009 with its amendments 1 to 3, as the supervision of a new, altered or repaired traction lift goes through it.
 * A sub-item without a title stands alone under the title of its item.
 */
export const tractionSupervision: Regulation = {
  notes: supervisionNotes,
  chapters: {
    1: '技术资料',
    2: '机房(机器设备间)及相关设备',
    3: '井道及相关设备',
    4: '轿厢与对重',
    5: '悬挂装置补偿装置及旋转部件防护',
    6: '轿门与层门',
    7: '无机房电梯附加检验项目',
    8: '试验',
  },
  items,
}

const older = { mark: '★' } as const
const newer = { mark: '☆' } as const
/** The only sub-item that the periodic inspection keeps stands under a title of its own. */
const alone = { title: '' }
const also = (number: string, words: string) => ({ text: items[number]!.subs[1]!.text + words })

/** What is different for a lift in use about an item, and about its sub-items. */
const inUse: Record<string, [item: Partial<ClauseItem>, subs?: Record<string, Partial<Clause>>]> = {
  '2.5': [{ title: '(1) 照明、照明开关' }, { 1: alone }],
  '2.6': [{ title: '(2)主开关与照明等电路的控制关系' }, { 2: alone }],
  '2.7': [{}, { 5: older }],
  '2.8': [{}, { 6: newer, 7: newer, 8: newer, 9: { ...newer, title: '(9)自动救援操作装置[不含2.8(9)①]' } }],
  '2.10': [{ title: '（2） 接地连接' }, { 2: alone }],
  '3.14': [{ title: '(2) 限速器绳张紧装置的电气安全装置' }, { 2: alone }],
  '4.3': [{ title: '(3) 安全窗(门)电气安全装置' }, { 3: alone }],
  '4.6': [{ title: '(2) 轿厢超面积载货电梯的控制条件' }, { 2: alone }],
  '6.6': [{ title: '门的运行和导向' }],
  '6.11': [newer],
  '7.4': [{ title: '(2) 附加检修控制装置' }, { 2: alone }],
  '8.2': [older],
  '8.4': [{ title: '(2) 轿厢限速器－安全钳试验' }, { 2: alone }],
  '8.7': [{}, { 3: { text: '轿厢空载，按照(1)的应急救援程序实施操作，能够安全、及时地解救被困人员。' } }],
  '8.11': [{}, { 1: also('8.11', '轮槽的磨损可能影响曳引能力时进行。') }],
  '8.12': [{ title: '静态曳引检查' }],
  '8.13': [{}, { 1: also('8.13', '由维护保养单位每5年试验一次，检验人员现场观察；仅适用于乘客电梯。') }],
}

/** The same regulation, as the periodic inspection goes through it. */
export const traction: Regulation = {
  ...tractionSupervision,
  notes: periodicNotes,
  items: Object.fromEntries(
    Object.entries(items).map(([number, item]) => {
      const [own, subs = {}] = inUse[number] ?? [{}]
      return [number, { ...item, ...own, subs: Object.fromEntries(Object.entries(item.subs).map(([sub, clause]) => [sub, { ...clause, ...subs[sub] }])) }]
    }),
  ),
}

export const tractionMachineRoomless: Regulation = { ...traction, notes: machineRoomlessNotes }
