/*
 * Builds the notes for three uses of one regulation from shared builders. The periodic set is the
 * base, and the other two spread it and replace what differs, so an edit there reaches them unless
 * they override that field.
 */
import type { Notes } from '../engine/form/regulation'
import { reportNotices } from './notices'

const basis = '《电梯监督检验和定期检验规则—曳引与强制驱动电梯》(TSG T7001-2009)'

const conditions = (room: string) => [
  `1、${room}的空气温度保持在5℃～40℃之间；`,
  '2、电源输入电压波动在额定电压值±7％的范围内；',
  '3、环境空气中没有腐蚀性和易燃性气体及导电尘埃；',
  `4、检验现场（主要指${room}、井道、轿顶、底坑）清洁，没有与电梯工作无关的物品和设备，基站、相关层站等检验现场放置表明正在进行检验的警示牌；`,
  '5、对井道进行了必要的封闭。',
]

/**
 * Without an argument, note 2 ends right after 不作要求.
 */
const items = (handwheel = '') => [
  '注1：曳引轮轮槽的磨损可能影响曳引能力时[见2.7(3)]，应当进行8.11的试验；轿厢面积超过规定的载货电梯，还应当进行8.12的试验。',
  `注2：标有★的项目，对允许按照GB7588-1995及更早期标准生产的电梯可以不作要求${handwheel}。`,
  '注3：标有☆的项目，适用于按照TSG T7001-2009（含第2号修改单）实施监督检验的电梯。',
]

export const periodicNotes: Notes = {
  conditions: '电梯设计文件对温度、湿度、电压、环境空气等条件另有专门规定的，检验现场应当符合其规定。',
  items: items('，其中2.7(5)仅指可拆卸盘车手轮的电气安全装置'),
  report: reportNotices(basis, '维护保养单位'),
  selfCheckConditions: conditions('机房'),
}

/** Without a machine room there is no 2.7(5). */
export const machineRoomlessNotes: Notes = { ...periodicNotes, items: items() }

/**
 * Only `conditions` is kept from the periodic notes.
 */
export const supervisionNotes: Notes = {
  ...periodicNotes,
  items: [],
  report: reportNotices(basis, '施工单位'),
  selfCheckConditions: conditions('机房（机器设备间）'),
}
