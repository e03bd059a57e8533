import { options, text, type OptionsField, type TextField } from '../engine/form/fields'
import type { RecordForm } from '../engine/form/form'
import { inMarks, inWords } from '../engine/form/results'
import { sectionOf, type Item } from '../engine/form/sections'
import { replaced, signature, type Views } from '../engine/form/views'
import { supervisionLandings } from './landings'
import { explained } from './record'

const dated = (code: string) => text(code, '', { around: ['日期：', ''] })

/** How the maintenance firm's yearly report on a lift is printed: the same facts and the same table as the inspection's report. */
export function firmReport({ views, sections }: RecordForm, items: Item[]): Views['selfCheck'] {
  const { lift } = views.report
  const technical = lift.indexOf(sectionOf({ sections }, 'facts')!.technicalFrom)
  return {
    ...views.selfCheck,
    cover: ['SYDWMC', 'SBDM', 'SBPZ', text('ZJRQ', '自检日期')],
    identity: [
      ...new Set(['SYDWMC', 'SBDM', ...lift.slice(0, technical)]),
      text('ZJRQ', '自检日期'),
      options('ZJJL', '自检结论', [[1, '合格'], [2, '不合格']]),
      text('GJX', '自检工具'),
      signature('ZJRY', '自检人员'),
      ...[signature('EDITOR', '编制'), dated('EDITDATE')],
      ...[signature('SHR', '审核'), dated('SHRQ')],
      // Whoever reviews it also approves it.
      ...[signature('SHR', '批准'), dated('SHRQ')],
      text('RELEASEDATE', '盖章日期'),
    ],
    technical: lift.slice(technical),
    basis: [],
    incomparable: true,
    codes: {},
    wording: inWords,
    results: {},
    measured: items.flatMap((item) => item.fields).filter((field) => field.kind === 'text').filter((field) => field.reported),
    appendices: {},
  }
}

/** A lift's control as the firm has stored it: in its own words, or by a code of the form, which is told in the form's. */
export function storedControl({ byCode, views: { selfCheck } }: RecordForm): Pick<Views['selfCheck'], 'technical' | 'codes'> {
  const { code, label, options } = byCode.get('KZFS') as OptionsField
  return { technical: replaced(selfCheck.technical, text(code, label)), codes: { [code]: Object.fromEntries(options.map((option) => [option.code, option.text])) } }
}

/** What a traction lift's firm has measured; the ropes are described in one sentence. */
export const firmsMeasured = (concentrated: string): TextField[] =>
  Object.entries<[string, string]>({
    P2_9_4_1: ['下次校验', '前'],
    P2_11_1_1: ['动力电路，实测最小值: ', ' MΩ；'],
    P2_11_1_2: ['照明电路，实测最小值: ', ' MΩ；'],
    P2_11_1_3: ['安全电路，实测最小值: ', ' MΩ；'],
    P3_7_1_1: ['实测（最大）： ', ' （m）'],
    P3_15_5_1: ['最大允许垂直距离： ', ' （m）'],
    P5_1_1_1: ['①变形： ', ' ;'],
    P5_1_1_2: ['②断丝（ ', ''],
    P5_1_1_3: ['股钢丝绳）：均布：', ''],
    P5_1_1_4: [concentrated, ''],
    P5_1_1_5: ['根 /相邻：', ''],
    P5_1_1_6: ['根 /股谷（缝）： ', ' 根'],
    P5_1_1_7: ['③磨损后： ', ' %原公称直径；'],
    P5_1_1_8: ['④锈蚀： ', ''],
    P5_1_1_9: [' / 其他悬挂装置', ''],
    P6_3_1_1: ['实测（最大）： ', '（mm）；'],
    P6_12_1_1: ['实测： ', '~'],
    P6_12_1_2: ['', '（mm）；'],
  }).map(([code, around]) => text(code, '', { around, beside: code.replace(/_\d+$/, '') }))

/** How the installer's report is printed: as in region 140000, with the doors of each landing and the situations that it explains. */
export const installerReport = ({ views: { selfCheck } }: RecordForm): Views['selfCheck'] => ({
  ...selfCheck,
  cover: ['SGDWMC', ...selfCheck.cover, text('EDITDATE', '编制日期'), text('SHRQ', '审核日期')],
  technical: [...selfCheck.technical, { ...explained, label: '需要说明的情况' }],
  incomparable: true,
  unreturnable: true,
  codes: {},
  wording: inMarks,
  // The distance to the wall has another result here.
  measured: replaced(selfCheck.measured, text('P3_7_1_1', '最大值', { unit: 'm', beside: 'P3_7_1' })),
  appendices: { ...selfCheck.appendices, landings: '附录2 层门检查记录' },
  table: supervisionLandings,
})
