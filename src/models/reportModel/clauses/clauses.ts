/** What a regulation says, by the number of its items and sub-items. The forms name numbers; the words stand here once. */
export interface Clause {
  /** The short title, as the report prints it. */
  title: string
  /** The requirement in full, as the record shows it to the inspector. */
  text: string
  /** "★" may be left out on older lifts, "☆" applies to newer ones; printed before the title. */
  mark?: '★' | '☆'
  /** What it says before its check points, where those are judged one by one. */
  common?: string
}

export interface ClauseItem {
  title: string
  mark?: '★' | '☆'
  /** By sub-item number. */
  subs: Record<string, Clause>
}

/** The fixed texts that the papers print around the items. */
export interface Notes {
  /** Closes the inspection conditions of the record. */
  conditions: string
  /** Below the item table of the record, of the report and of the firm's self-check report. */
  items: string[]
  /** The block "注 意 事 项" of the report. */
  report: string[]
  /** The conditions of the inspection and of the firm's self-check, ticked by JCTJ1 and those after it. */
  selfCheckConditions: string[]
}

/** The notices of every report. `basis` is the regulation, `firm` gets a copy beside the agency and the user. */
export const reportNotices = (basis: string, firm: string) => [
  `1.本报告依据${basis}及其第1、2、3号修改单出具。`,
  '2.本报告应当由计算机打印输出，或者用钢笔、签字笔填写，字迹工整，涂改无效。',
  '3.本报告无检验、编制、审核、批准人员签字，无检验机构核准证号或者无检验专用章的，无效。',
  `4.本报告一式三份，由检验机构、${firm}和使用单位分别保存。`,
  '5.受检单位对检验结论有异议的，应当在收到报告之日起15日内，向检验机构提出书面意见。',
  '6.本报告仅对检验时的电梯状况负责。',
]

export interface Regulation {
  notes: Notes
  chapters: Record<number, string>
  items: Record<string, ClauseItem>
}
