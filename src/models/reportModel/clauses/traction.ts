import type { Regulation } from './clauses'
import { chapters1To4 } from './tractionChapters1To4'
import { chapters5To8 } from './tractionChapters5To8'
import { periodicNotes, supervisionNotes } from './tractionNotes'

const items = { ...chapters1To4, ...chapters5To8 }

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

/** An item of which the periodic inspection keeps one sub-item, under a title of its own. */
const alone = (title: string, sub: number, text: string) => ({ title, subs: { [sub]: { title: '', text } } })

/** The same for a lift in use: fewer requirements, of which two hold only under a condition. */
export const traction: Regulation = {
  ...tractionSupervision,
  notes: periodicNotes,
  items: {
    ...items,
    '2.5': alone('(1) 照明、照明开关', 1, items['2.5'].subs[1].text),
    '2.6': alone('(2)主开关与照明等电路的控制关系', 2, items['2.6'].subs[2].text),
    '2.10': alone('（2） 接地连接', 2, items['2.10'].subs[2].text),
    '3.14': alone('(2) 限速器绳张紧装置的电气安全装置', 2, items['3.14'].subs[2].text),
    '4.3': alone('(3) 安全窗(门)电气安全装置', 3, items['4.3'].subs[3].text),
    '4.6': alone('(2) 轿厢超面积载货电梯的控制条件', 2, items['4.6'].subs[2].text),
    '7.4': alone('(2) 附加检修控制装置', 2, items['7.4'].subs[2].text),
    '8.4': alone('(2) 轿厢限速器－安全钳试验', 2, items['8.4'].subs[2].text),
    '8.11': alone(items['8.11'].title, 1, `${items['8.11'].subs[1].text}轮槽的磨损可能影响曳引能力时进行。`),
    '8.13': alone(items['8.13'].title, 1, `${items['8.13'].subs[1].text}仅适用于乘客电梯。`),
  },
}
