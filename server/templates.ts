/*
 * Combines each purpose with each kind of lift into a form template, computed anew from the unit
 * id at every call.
 */
import { formPage, kinds } from './seed/kinds.ts'

const purposes = [
  { modeType: '3', page: 'liftRecordDJ', name: '定期检验原始记录' },
  { modeType: '5', page: 'liftRecordJJ', name: '安装监督检验原始记录' },
  { modeType: '9', page: 'liftRecordJJ', name: '改造重大修理监督检验原始记录' },
]

/**
 * Keyed by a kind's `folder`; a kind missing here would get a name that begins with "undefined".
 */
const names: Record<string, string> = { YYYJF: '有机房曳引驱动电梯', YYWJF: '无机房曳引驱动电梯', ZDFT: '自动扶梯与自动人行道', ZWDT: '杂物电梯' }

/** The form templates that an agency may use: one of each purpose for each kind of lift. */
export function templatesOf(unitId: string) {
  // Ids depend on the order of both lists: for region 140100, the third purpose and second kind
  // give 14010021.
  const regionCode = unitId.slice(0, 6)
  return purposes.flatMap(({ modeType, page, name }, purpose) =>
    Object.values(kinds).map((kind, index) => ({
      modeId: `${regionCode}${purpose}${index}`,
      modeName: names[kind.folder] + name,
      modeType,
      modeUrl: formPage({ unitId, kind }, page),
      regionCode,
      remarks: `适用于${names[kind.folder]}`,
      insertTime: '2024-03-01 09:00:00',
      updateTime: '2026-01-05 09:00:00',
    })),
  )
}
