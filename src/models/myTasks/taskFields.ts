import { withoutTime } from '@/common/dates'
import { constTypeZJ, deviceTypeZJ, starGrade, testPropZJ } from '@/common/dictionary'
import { textOf } from '@/host/text'

interface TaskField {
  name: string
  label: string
  /** The text of a code. */
  text?: (code: string) => string
  /** A text that may be corrected, with the length that the server keeps. */
  limit?: number
  /** A date that may be chosen anew. */
  date?: true
  /** How much of a line it takes, in sixths; half a line unless said. */
  sixths?: 2 | 4 | 6
}

export const taskSections: { title: string; fields: TaskField[] }[] = [
  {
    title: '使用单位及安装、维保单位信息',
    fields: [
      { name: 'userName', label: '使用单位:', limit: 50, sixths: 6 },
      { name: 'mangDept', label: '管理部门:', limit: 100 },
      { name: 'userMob', label: '联系人、电话:', limit: 50 },
      { name: 'userCode', label: '组织机构代码:', limit: 50, sixths: 4 },
      { name: 'regionName', label: '所属行政区域:', sixths: 2 },
      { name: 'userAddr', label: '使用单位地址:', limit: 50, sixths: 6 },
      { name: 'unitName', label: '安装、维保单位:', sixths: 6 },
      { name: 'starGrade', label: '维保星级:', text: starGrade },
      { name: 'rescTel', label: '救援电话:' },
      { name: 'constType', label: '施工类别:', text: constTypeZJ },
      { name: 'maintnLic', label: '许可证编号:' },
      { name: 'unitTel', label: '联系人、电话:', sixths: 6 },
    ],
  },
  {
    title: '检验申请及受理信息',
    fields: [
      { name: 'totalLift', label: '总台数:' },
      { name: 'applDate', label: '申请日期:' },
      { name: 'deviceType', label: '设备类型:', text: deviceTypeZJ },
      { name: 'testProp', label: '检验性质:', text: testPropZJ },
      { name: 'orgName', label: '检验部门:' },
      { name: 'rtestDate', label: '预约检验日期:', date: true },
    ],
  },
  {
    title: '检验部门完成情况',
    fields: [
      { name: 'staffName', label: '部门负责人:' },
      { name: 'distrManName', label: '任务分配人:' },
      { name: 'distrDate', label: '分配日期:' },
      { name: 'resvDate', label: '预约日期:', date: true },
      { name: 'checkedLift', label: '已检台数:' },
      { name: 'uncheckedNumber', label: '未检台数:' },
      { name: 'unreason', label: '未检原因:', sixths: 6 },
      { name: 'finishDate', label: '完成日期:' },
    ],
  },
]

export type Task = Record<string, string>

const whole = (value: unknown) => parseInt(textOf(value)) || 0

/** A task record of the server or of the device as texts, with the number of lifts that are left. */
export function taskTexts(record: { totalLift?: unknown; checkedLift?: unknown }): Task {
  const texts = Object.entries(record).filter(([, value]) => typeof value !== 'object')
  return {
    ...Object.fromEntries(texts.map(([name, value]) => [name, textOf(value)])),
    uncheckedNumber: String(whole(record.totalLift) - whole(record.checkedLift)),
  }
}

/** Whose fields a sheet lets the user change. */
export type Edits = 'texts and dates' | 'dates'

export const isEditable = ({ date, limit }: TaskField, edits?: Edits) => !!(edits && (date || (limit && edits !== 'dates')))

/** What "修改" sends of a task: its texts as they show. */
export const editedFields = (task: Task, edits: Edits) =>
  Object.fromEntries(
    taskSections
      .flatMap(({ fields }) => fields)
      .filter((field) => isEditable(field, edits))
      .map(({ name, limit, date }) => [name, date ? withoutTime(task[name] ?? '') : (task[name] ?? '').slice(0, limit)]),
  )

