import { vary } from '../engine/form/form'
import { item } from '../engine/form/items'
import { items, liftRecordJJ } from './supervisionTraction'

/** The supervision record of a traction lift without a machine room. */
export const liftRecordJJWu = vary(liftRecordJJ, {
  subtitle: '（适用于无机房曳引驱动电梯）',
  selfType: 2,
  sections: [items],
  drop: ['P2_1_3', 'P2_3_3', 'P2_4', 'P2_6_4', 'P2_7_5'],
  items: [
    item('1.4', 'A', [1, 2, 3, 4, 5]),
    item('2.8', 'B', [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11]),
    item('7.1', 'C', [1, 2, 3, 4]),
    item('7.2', 'C', [1, 2, 3]),
    item('7.3', 'C', [1, 2, 3, 4, 5]),
    item('7.4', 'C', [1, 2]),
  ],
  views: { selfCheck: { subtitle: '（适用于无机房安装、改造、重大修理）', grades: { '1.4': 'B' } } },
})
