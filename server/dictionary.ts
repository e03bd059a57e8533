/*
 * Turns the table of texts into one flat list of code entries when the module loads, and answers
 * the dictionary query with that whole list, whatever fields are sent.
 */
import type { Operations } from './operation.ts'

/** The texts of each category, in the order of their codes, which count from 1. */
const texts: Record<string, string> = {
  liftName: '曳引式乘客电梯 曳引式载货电梯 液压乘客电梯 液压载货电梯 杂物电梯 病床电梯 自动扶梯 自动人行道 强制驱动载货电梯 防爆电梯 消防员电梯',
  liftType: '曳引与强制驱动电梯 液压驱动电梯 自动扶梯与自动人行道 其他类型电梯',
  liftBrand: '月芽 竹影 麦穗 石榴 橘灯 木棉 苔花 鹿鸣',
  starGrade: '一星 二星 三星 四星 五星',
  maintcCycle: '半月 季度 半年 年度',
  maintcState: '待维保 维保中 待确认 已完成 已超期',
  testProp: '定期检验 监督检验 复检',
  deviceType: '曳引与强制驱动电梯 自动扶梯与自动人行道 杂物电梯',
  constType: '安装 改造 重大修理 移装',
  tastState: '申请 受理 费用审核 财务确认 转分配 分配 处理 归档 作废 挂起',
  contrlType: '集选控制 并联控制 群控 信号控制 按钮控制 按钮控制 手柄开关操控 手柄开关操控',
  doorDirect: '中分 左旁开 右旁开 垂直',
  doorType: '自动 手动',
  dragType: '交流调压调频调速 交流调压调速 交流单速 直流调速 交流双速',
  bufferType: '耗能型 线性蓄能型 非线性蓄能型',
  clampType: '渐进式 楔块型瞬时式 滚柱型瞬时式',
  weightClamp: '无 渐进式 瞬时式',
  compType: '补偿链 补偿缆 补偿绳 无',
  isResd: '是 否',
  motorType: '永磁同步电动机 交流异步电动机 直流电动机',
  safeWin: '有 无',
  suspDevice: '钢丝绳 包覆带 链条',
  tractorType: '无齿轮曳引机 蜗轮蜗杆曳引机 行星齿轮曳引机',
  tractrpProp: '1:1 2:1 4:1',
  unitType: '安装 改造 维修 维护保养',
  unitGrade: 'A级 B级 C级',
  urgentState: '待抢修 抢修中 已完成',
  grabState: '待抢单 已抢单 已完成',
  sex: '男 女',
}

/**
 * The place in the row makes the code: `isResd` gives 是 the dKey "1" and 否 "2". A new text
 * therefore belongs at the end of its row, may hold no space, and a repeated one, as in
 * `contrlType`, has to stay to keep the later codes in place.
 */
const entries = Object.entries(texts).flatMap(([dCode, values]) =>
  values.split(' ').map((dValue, index) => ({ dCode, dKey: String(index + 1), dValue })),
)

export const dictionary: Operations = {
  '/hqlx/sys/QlxDictPart/queryQlxDictPart': () => entries,
}
