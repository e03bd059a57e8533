import { day, options, text, type Field } from '../engine/form/fields'
import { assembled, type EntryForm } from '../engine/form/form'
import { section } from '../engine/form/sections'
import { signature, type ShownField } from '../engine/form/views'

/** A field in the text of a letter. */
export type LetterField = ShownField & {
  /** The inspector reads it: the user unit, the server or the register fills it. */
  given?: true
  /** Belongs to one option of a choice, and is empty with any other. */
  of?: [choice: string, option: string]
}

/** A sentence with fields in it, or a field with its label. */
export type Line = LetterField | (string | LetterField)[]

interface Part {
  heading?: string
  lines: Line[]
  /** Printed, its fields are the columns of a table, which leaves so many rows open below them. */
  openRows?: number
}

/** What the inspector tells the user unit after an inspection. */
export interface Letter {
  /** What the task sheets call it. */
  name: string
  /** What they say where a lift has no such letter to read. */
  none: string
  /** The server's number of this kind of letter, also as the state of a lift whose report has one. */
  type: '1' | '2' | '3'
  /** The server's name of these letters. */
  resource: string
  /** The letter's own key, which a change names, where it has one. */
  key?: string
  page: string
  /** The page parameter that tells that the letter exists. */
  existing: string
  /** The conclusion that it tells, as the lift's report codes it, where it tells one. */
  concludes?: '1' | '2'
  title: string
  parts: Part[]
  note: string
}

/** A sentence that names a date needs it. */
const deadline = day('ZGRQ', '', { cancelled: '', required: true })
const given = (field: ShownField): LetterField => ({ ...field, given: true })

const receiver = text('BJDWMC', '报检单位名称：', { length: 100 })
const count = text('SBNUM', '', { length: 20 })
const stage = options('SCENE', '', [[1, '使用'], [2, '安装'], [3, '修理'], [4, '改造'], [5, '制造']])
const device = [text('SBPZ', '设备名称', { length: 20 }), text('SBDM', '唯一性编号')]
export const problems = text('PUTPROBLEM', '问题描述：', { length: 255, lines: true, trimmed: true })
const inspector = given(signature('JYRY', '检验人员：', 'agency'))
const result = given(text('CLRESULT', ''))

export const letters: Letter[] = [
  {
    name: '工作联络单',
    none: '该电梯没有检验工作联络单!',
    type: '2',
    resource: 'VqVRMOTestLiaison',
    page: 'liftContactSheet',
    existing: 'lldType',
    title: '特种设备检验工作联络单',
    parts: [
      {
        lines: [
          receiver,
          ['经检验,你单位下列', count, '台特种设备在：', stage, '过程中存在以下问题，请于', deadline, '日前完成整改，并将处理结果报检验机构。'],
          ...device,
        ],
      },
      {
        heading: '问题及意见',
        lines: [
          problems,
          options('PUTSTATE', '以上问题未整改结束前，该特种设备应：', [
            [1, '停止使用（在用设备）'],
            [2, '监控使用（电梯或4级压力容器）'],
            [3, '不得流转到下一制造或安装工序（制造、安装设备）'],
            [4, '其它'],
          ]),
          { ...text('OTHERSTATE', '其它：', { length: 20 }), of: ['PUTSTATE', '4'] },
          inspector,
          given(text('JYRQ', '检验日期：')),
        ],
      },
      {
        heading: '接收',
        lines: [given(text('GETSTATE', '接收状态：')), given(text('SJDWJSR', '受检单位主管负责人：')), given(text('SJRQ', '处理日期：'))],
      },
      { heading: '处理结果', lines: [result, given(text('SJDWZGFZR', '受检单位主管负责人：')), given(text('CLRQ', '处理日期：'))] },
    ],
    note: '注：本联络单由经授权的检验人员现场签发。一份由检验机构存档，一份报送特种设备安全监督管理部门，其余交受检单位，其中一份填写处理结果后返回检验机构。',
  },
  {
    name: '意见通知书',
    none: '该电梯没有工作意见通知书!',
    type: '3',
    resource: 'VqVRMOTestNotice',
    page: 'liftOpinionNotice',
    existing: 'tzsType',
    concludes: '2',
    title: '特种设备检验工作意见通知书',
    parts: [
      {
        lines: [receiver, ['经检验,你单位下列', count, '台特种设备在：', stage, '过程中存在以下问题，初步检验结论为不合格。'], ...device],
      },
      {
        heading: '问题及意见',
        lines: [
          problems,
          options('PUTSTATE', '以上设备未整改合格前，该特种设备应：', [[1, '停止使用（在用设备）'], [3, '停止流转到下一制造或安装工序（制造、安装设备）']]),
          inspector,
          day('JYRQ', '检验日期：', { cancelled: '' }),
        ],
      },
      {
        heading: '接收意见',
        lines: [
          given(
            options('GETSTATE', '同意上述检验意见，承诺按期完成整改并报送处理结果，在整改合格前：', [
              [1, '停止使用（在用设备）'],
              [2, '停止流转到下一制造或安装工序（制造、安装设备）'],
            ]),
          ),
          given(text('SJDWJSR', '受检单位接收人：')),
          given(text('SJRQ', '受检日期：')),
        ],
      },
      { heading: '处理结果', lines: [result, given(text('SJDWZGFZR', '受检单位主管负责人：')), given(text('CLRQ', '处理日期：'))] },
    ],
    note: '注：本通知书一式四份，一份由检验机构存档，一份报送特种设备安全监督管理部门，两份交受检单位，其中一份填写处理结果后返回检验机构。',
  },
  {
    name: '结论通知单',
    none: '该电梯没有初步结论通知单!',
    type: '1',
    resource: 'VqVRMOTestCnotice',
    key: 'CNOTEIDD',
    page: 'liftNoticeSheet',
    existing: 'tzdType',
    concludes: '1',
    title: '特种设备检验初步结论通知单',
    parts: [
      {
        lines: [
          receiver,
          [
            '你单位报检的（受检设备名称）', given(text('SBPZ', '')), '设备的现场检验阶段已结束，初步检验结论为合格，结论有效期至',
            deadline, '。',
          ],
        ],
      },
      { lines: [given(text('SBPZ', '设备名称')), given(text('SBDM', '设备的唯一性编号')), text('SBBZ', '备注', { length: 20 })], openRows: 6 },
      {
        lines: [
          ['共计：', count, '台'],
          ['本通知书所述检验结论仅为初步结论，正式的检验结论应以检验报告为准。当超过有效期，且未领取检验报告时，应暂停使用以上设备。'],
          ['特此通知。'],
          given(text('BJDWJSR', '报检单位接收人：')),
          inspector,
          given(text('JSRQ', '接收日期：')),
        ],
      },
    ],
    note: '注：本通知单一式两份，一份由报检单位保存，一份由检验机构存档；内容较多时可另附页。',
  },
]

export const fieldsIn = ({ lines }: Part): LetterField[] => lines.flat().filter((piece) => typeof piece !== 'string')

export const fieldsOf = ({ parts }: Letter) => parts.flatMap(fieldsIn)

const isWritten = (field: LetterField): field is LetterField & Field => !field.given && field.kind !== 'signature'

/** What the inspector writes of a letter. */
export const writtenForm = (letter: Letter): EntryForm =>
  assembled({ sections: [section('entries', '', { fields: fieldsOf(letter).filter(isWritten) })], conclusion: () => ({}) })
