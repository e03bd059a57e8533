import { inAYear } from '@/common/dates'
import type { Field, KeptField, ListField, OptionsField } from '../engine/form/fields'
import { recordForm, type RecordForm } from '../engine/form/form'
import { alike, type Source } from '../engine/form/prefill'
import type { Reaction } from '../engine/form/reactions'
import type { Saving } from '../engine/form/saving'
import { appendix, section, sectionOf, type Item, type Section } from '../engine/form/sections'
import type { Views } from '../engine/form/views'
import { secondInspector } from '../engine/record/staff'
import { firmReport } from './firmReport'
import { site } from './site'
import { wording } from './wording'

const second: KeptField = { kind: 'kept', code: secondInspector, label: '检验人员', recordOnly: true }

const toolbox: OptionsField = {
  kind: 'options', code: 'GJX', label: '工具箱', options: [1, 2, 3, 4].map((box) => ({ code: String(box), text: `0${box}` })),
}
const reinspected: ListField = { kind: 'list', code: 'CHECK_REMARK', label: '复检方式', entries: ['现场复检', '资料复检', '其他'], ticked: true, preset: ',,', recordOnly: true }
const explained: ListField = { kind: 'list', code: 'F5', label: '', entries: ['1', '2', '3', '4', '5'], preset: ',,,,', recordOnly: true }

const registered: Source['fields'] = { REMARK: { kept: true }, DWNBH: { always: '/' }, ...alike(['GZRQ', 'GZDWMC'], { orElse: '/' }) }

/** The register's 0 is no value. */
export const unlessZero = { codes: (told: string) => (Number(told) === 0 ? '' : told) }

/** The task names the firm that maintains the lift now. */
const task: Source = { takes: ['WBDWMC'], fields: { WBDWMC: { as: 'unitName' } }, onlyTold: true, besides: true }

/** What one kind of lift has that the others don't. */
interface Own {
  draftName: Saving['draftName']
  tools?: Field[]
  items: Item[]
  appendices?: Section[]
  rules?: Reaction[]
  /** What the register calls or counts otherwise than the form. */
  register: Source['fields']
  /** What the maintenance firm's report says otherwise. */
  firm: Partial<Views['selfCheck']>
}

/** The region's periodic record of any lift, from that of region 140000. */
export function periodicRecord(base: RecordForm, { draftName, tools = [], items, appendices = [], rules, register, firm }: Own): RecordForm {
  const [cover, facts] = [sectionOf(base, 'cover')!, sectionOf(base, 'facts')!]
  return recordForm({
    ...base,
    conclusion: 'dualColumn',
    sections: [
      {
        ...cover,
        fields: [
          ...cover.fields
            .filter((field) => !['BNUM', 'CNUM', 'GJX'].includes(field.code))
            .map((field) => (field.code === 'XCJYRQ' ? { ...field, preset: inAYear } : field)),
          second,
        ],
      },
      sectionOf(base, 'basis')!,
      section('entries', '检验工具与资料', { name: 'tools', fields: [toolbox, ...tools, reinspected] }),
      site,
      { ...facts, fields: facts.fields.filter((field) => !field.recordOnly) },
      section('items', '', { items }),
      appendix('entries', '需要说明的情况', { name: 'explained', fields: [explained] }),
      ...appendices,
    ],
    rules,
    saving: {
      draftName,
      numbered: ['record', 'report'],
      auditAsks: 'conclusion',
      resultsMissing: { new: '请将检验项选择完整!', changed: '请将检验项选择完整!' },
      omits: { add: ['UNQUALIFIED', 'SBLB'], update: ['UNQUALIFIED'], report: ['UNQUALIFIED'] },
    },
    prefill: {
      presets: {},
      sources: { register: { takes: ['SBDM', 'SYDWMC', 'facts', ...Object.keys(register)], fields: { ...registered, ...register } }, task },
    },
    views: { ...base.views, report: { ...base.views.report, wording }, selfCheck: { ...firmReport(base), ...firm } },
  })
}
