import { options, text } from '../engine/form/fields'
import type { RecordForm } from '../engine/form/form'
import { inMarks, inWords } from '../engine/form/results'
import { sectionOf, type Item } from '../engine/form/sections'
import { signature, type Views } from '../engine/form/views'
import { supervisionLandings } from './landings'
import { explained } from './record'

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
      ...[signature('EDITOR', '编制'), text('EDITDATE', '')],
      ...[signature('SHR', '审核'), text('SHRQ', '')],
      // Whoever reviews it also approves it.
      ...[signature('SHR', '批准'), text('SHRQ', '')],
      text('RELEASEDATE', '盖章日期'),
    ],
    technical: lift.slice(technical),
    basis: [],
    incomparable: true,
    codes: {},
    wording: inWords,
    measured: items.flatMap((item) => item.fields).filter((field) => field.kind === 'text').filter((field) => field.reported),
    appendices: {},
  }
}

/** How the installer's report is printed: as in region 140000, with the doors of each landing and the situations that it explains. */
export const installerReport = ({ views: { selfCheck } }: RecordForm): Views['selfCheck'] => ({
  ...selfCheck,
  cover: ['SGDWMC', ...selfCheck.cover, text('EDITDATE', '编制日期'), text('SHRQ', '审核日期')],
  technical: [...selfCheck.technical, { ...explained, label: '需要说明的情况' }],
  incomparable: true,
  unreturnable: true,
  codes: {},
  wording: inMarks,
  appendices: { ...selfCheck.appendices, landings: '附录2 层门检查记录' },
  table: supervisionLandings,
})
