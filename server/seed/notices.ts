import type { Agency } from './agencies.ts'
import { day, personName } from './pick.ts'

export interface Notice {
  receiverId: string
  unitId: string
  releaseTitle: string
  releaseDate: string
  staffName: string
  releaseCont: string
}

const subjects: [title: string, text: string][] = [
  ['关于做好元旦春节期间电梯安全检查的通知', '请各检验部门提前与使用单位联系，优先安排医院、车站、商场等人员密集场所的电梯检验，发现重大隐患立即报告。'],
  ['检验仪器年度检定安排', '万用表、绝缘电阻仪、照度计请于本月底前交质量管理部统一送检。送检期间请使用备用仪器，并在原始记录中填写实际使用的仪器编号。'],
  ['原始记录填写质量抽查情况通报', '本季度抽查原始记录六十份。主要问题：测量值漏填、下次检验日期未选择、备注未说明不合格项的具体情况。请校核人员严格把关。'],
  ['关于更新定期检验原始记录格式的说明', '新格式自下月一日起使用，旧格式的草稿请在此之前上传。'],
  ['高温天气现场检验安全提示', '机房温度超过四十摄氏度时暂停检验，携带饮用水，两人同行，严禁单独进入井道。'],
  ['自动扶梯专项检查工作安排', '重点检查梳齿板、扶手带速度偏差和附加制动器，检查结果随检验报告一并上传。'],
  ['检验人员继续教育报名通知', '本年度继续教育采用线上学习，请于本周五前在部门负责人处报名。'],
  ['关于电梯使用登记资料核对的通知', '受理任务后请先核对设备代码、使用登记证编号和安全管理人员电话，不一致的及时通知使用单位更正。'],
  ['井道作业防坠落培训', '培训内容包括安全带使用、层门三角钥匙管理和应急联络，地点在三楼会议室。'],
  ['系统维护公告', '本周日二十二时至次日二时进行系统维护，期间无法上传记录，请先在本地存储。'],
  ['关于规范检验结论反馈的通知', '检验不合格的，现场出具检验意见通知书，并由使用单位签收。'],
  ['老旧小区电梯隐患排查', '使用十五年以上的电梯请逐台检查制动器和门锁装置，排查清单请在月底前汇总。'],
]

export const seedNotices = (agency: Agency): Notice[] =>
  Array.from({ length: 23 }, (_, index) => {
    const [title, text] = subjects[index % subjects.length]!
    return {
      receiverId: `${agency.regionCode}${100 + index}`,
      unitId: agency.unitId,
      releaseTitle: index < subjects.length ? title : `${title}（续）`,
      releaseDate: day(-2 - index * 6),
      staffName: personName(300 + (index % 4)),
      releaseCont: text,
    }
  })
