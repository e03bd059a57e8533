/** What every regulation asks for in the same words. */
export const workers = '施工现场作业人员持有特种设备作业人员证。'
export const workRecords = '有施工过程记录和自检报告，检查和试验项目齐全、内容完整，施工和验收手续齐全。'

/** The papers that 1.1(4) asks for. The record judges each of them, the report all in one. */
export const certificates = (papers: string[]) =>
  Object.fromEntries(papers.map((paper, index) => [`4.${index + 1}`, { title: `(4)${String.fromCodePoint(0x2460 + index)}`, text: `有${paper}。` }]))
