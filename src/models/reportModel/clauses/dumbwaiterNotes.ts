/*
 * Holds the fixed texts printed around the items of the dumbwaiter papers, for the periodic
 * inspection and for supervision.
 */
import type { Notes } from '../engine/form/regulation'
import { reportNotices } from './notices'

const basis = '《电梯监督检验和定期检验规则——杂物电梯》(TSG T7006-2012)'

export const dumbwaiterNotes: Notes = {
  conditions: '杂物电梯设计文件对湿度、环境空气等条件另有专门规定的，检验现场应当符合其规定。',
  items: ['注：标有★的项目，对允许按照JG 135-2000及更早期标准生产的杂物电梯可以不作要求。'],
  report: reportNotices(basis, '维护保养单位'),
  selfCheckConditions: [
    '1、机房的空气温度和电源输入电压符合杂物电梯设计文件的规定；',
    '2、环境空气中没有腐蚀性和易燃性气体及导电尘埃；',
    '3、检验现场（主要指机房、井道、轿顶、底坑）清洁，没有与杂物电梯工作无关的物品和设备，相关层站等检验现场放置表明正在进行检验的警示牌；',
    '4、对井道进行了必要的封闭。',
  ],
}

/**
 * The overriding keys must follow the spread; the conditions are shared.
 */
export const dumbwaiterSupervisionNotes: Notes = { ...dumbwaiterNotes, items: [], report: reportNotices(basis, '施工单位') }
