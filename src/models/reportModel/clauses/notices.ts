/** The notices of every report. `basis` is the regulation, `firm` gets a copy beside the agency and the user. */
export const reportNotices = (basis: string, firm: string) => [
  `1.本报告依据${basis}及其第1、2、3号修改单出具。`,
  '2.本报告应当由计算机打印输出，或者用钢笔、签字笔填写，字迹工整，涂改无效。',
  '3.本报告无检验、编制、审核、批准人员签字，无检验机构核准证号或者无检验专用章的，无效。',
  `4.本报告一式三份，由检验机构、${firm}和使用单位分别保存。`,
  '5.受检单位对检验结论有异议的，应当在收到报告之日起15日内，向检验机构提出书面意见。',
  '6.本报告仅对检验时的电梯状况负责。',
]
