import { getNowFormatDate } from '@/common/dates'
import { distance } from '../140000/tractionJudges'
import { text } from '../engine/form/fields'
import { vary, type RecordForm } from '../engine/form/form'
import { item, measured } from '../engine/form/items'
import type { Wording } from '../engine/form/results'
import { installerReport, storedControl } from './firmReport'
import { supervisionLandings } from './landings'
import { regionalRecord, wholeRecord } from './record'
import { currents, finer } from './traction'
import { plainWording } from './wording'

const several = { number: false, required: false, length: 100 }

/** What the region measures otherwise than region 140000. */
const others = [
  item('3.6', 'C', [1, 2, 3, measured('3_1', 3, '实测', 'mm', several), 4, measured('4_1', 4, '实测', 'mm', several)]),
  item('3.7', 'B', [1, measured('1_1', 1, '最大值', 'm', { ...distance, reported: true })]),
  item('8.1', 'B', [1, () => text('F3_1_1', '平衡系数', { length: 20, number: true, required: true, beside: 'P8_1_1', reported: true })]),
]

/** The region's supervision record of a traction lift without a machine room. */
export function supervisionMachineRoomless(base: RecordForm): RecordForm {
  const form = regionalRecord(base, {
    items: vary(base, { items: others }).items.map((entry) => finer(entry)),
    appendices: [currents, supervisionLandings],
    selfCheck: installerReport(base),
    prefill: {
      presets: {},
      sources: { selfCheck: { takes: ['SYDWMC', 'SBDM', 'facts'], fields: {}, onlyTold: true } },
      unknown: '获取自检报告信息失败,请联系开发人员',
    },
  })
  return vary(wholeRecord(form), {
    change: {
      JYRQ: { preset: getNowFormatDate },
      confirmResult: { options: [{ code: '1', text: '符合检验条件' }, { code: '2', text: '不符合检验条件' }] },
    },
    saving: { uncopiedByVerifier: true, omitsEmpty: ['JHRY'] },
    views: { selfCheck: storedControl(form) },
  })
}

/** Where there is a machine room, reports strike out what there is none of. */
const struckOut: Wording = (entry, read) => {
  const { own, sub } = plainWording(entry, read)
  return { own, sub: (code) => (code === '3' ? '—' : sub(code)) }
}

/** The region's supervision record of a traction lift with a machine room. */
export const supervisionTraction = (base: RecordForm): RecordForm => vary(supervisionMachineRoomless(base), { views: { report: { wording: struckOut } } })
