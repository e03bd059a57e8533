// Agreed for every page, also for those that are yet to come: what none uses now stays.
import type { Code } from './dictionary'

/** A lookup in a fixed table; a code is compared by its text, exactly. */
function table(texts: Record<string, string>, otherwise = '') {
  const rows = new Map(Object.entries(texts))
  return (code: Code) => rows.get(String(code)) ?? otherwise
}

/** Servers write "no value" as a word now and then; pages show nothing for it. */
export const filterNull = <T>(value: T) => (value === 'undefined' || value === 'null' || value === 'NULL' ? '' : value)

export const tastStateVQ = table({
  1: '申请',
  2: '受理',
  3: '费用审核',
  4: '财务确认',
  5: '转分配',
  6: '分配',
  7: '处理',
  8: '归档',
  9: '作废',
  10: '挂起',
})

const controlModes = { 1: '集选控制', 2: '并联控制', 3: '群控', 4: '信号控制', 5: '按钮控制' }

/** The control mode as periodic records code it. */
export const DJKZFS = table({ ...controlModes, 6: '手柄开关操纵' })
/** The control mode as supervision records code it. */
export const newDJKZFSFy = table({ ...controlModes, 7: '手柄开关操纵' })
/** The control mode as dumbwaiter records code it. */
export const transKZFS = table({ 1: '按钮控制', 2: '集选' })
/** The control mode as self-check reports code it. */
export const zjContrlType = table({ ...controlModes, 6: '按钮控制', 7: '手柄开关操控', 8: '手柄开关操控' })

export const SBPZFy = table({ 1: '曳引驱动乘客电梯', 2: '曳引驱动载货电梯' })

export const SGLBFy = table({ 1: '安装', 2: '改造', 3: '重大修理', 4: '移装' })

export const xieGangChange = (value: Code) => (!value || value === '/' ? '无此项' : value)

/** The instruments of every inspection, in the order of its record. */
export const instrumentNames = [
  '温湿度计',
  '万用表或钳型电流表',
  '绝缘电阻仪',
  '便携式照明灯',
  '钢卷尺',
  '钢直尺',
  '游标卡尺',
  '塞尺',
  '常用电工工具',
  '计时器',
  '线锤',
  '照度计',
  '其他',
]

/** The sentence that names the instruments a record ticks, if any: thirteen fixed ones, then four of free name. */
export function DJYQSB(record: Partial<Record<string, string>>): string {
  const ticked = (number: number) => record[`YQSB${number}_1`] === '1'
  const fixed = instrumentNames.filter((_, index) => ticked(index + 1))
  const free = [14, 15, 16, 17].filter(ticked).map((number) => record[`YQSB${number}`])
  const names = [...fixed, ...free.filter(Boolean)].join('、')
  return names && `${names}。`
}

const picture = (name: string) => `common/img/${name}.png`

/** The card picture of a lift name; '' for a code without one. */
export const liftNameImg = table({
  1: picture('g_yysckdt'),
  2: picture('g_yyszhdt'),
  3: picture('g_yyckdt'),
  4: picture('g_yyzhdt'),
  5: picture('g_zwdt'),
  6: picture('g_bcdt'),
  7: picture('g_zdft'),
  8: picture('g_zdrxd'),
  9: picture('g_qzqdzhdt'),
  10: picture('g_fbdt'),
  11: picture('xfydt'),
})

export const liftTypeImg = table({
  1: picture('yysckdt'),
  2: picture('zdrxd'),
  3: picture('yyzhdt'),
  4: picture('zwdt'),
})

/** The card picture of a report or record type. */
export const testTypeImg = table(
  {
    2: picture('jyreportbg'),
    3: picture('jyreportjl'),
    6: picture('fjreportbg'),
    7: picture('fjjl'),
  },
  picture('zjreportbg'),
)
