/*
 * Rebuilds a record of region 140000 for this region. regionalRecord lays out the sections in a
 * fixed order, cover first, and puts the parts of one kind of lift in their places. wholeRecord
 * can then be applied to its result: it swaps the saving settings and the wording, adds the agency
 * to the cover and marks the sections as reported. It relies on the cover coming first.
 */
import { session } from '@/common/session'
import { differing, reported } from '../140000/blocks'
import { resultsMissing } from '../engine/form/check'
import { text, type Field, type ListField, type OptionsField } from '../engine/form/fields'
import { recordForm, type RecordForm } from '../engine/form/form'
import type { Reaction } from '../engine/form/reactions'
import type { Saving } from '../engine/form/saving'
import { appendix, section, sectionOf, type Item, type Section, type SectionOf } from '../engine/form/sections'
import { varyViews, type Views } from '../engine/form/views'
import { site } from './site'
import { plainWording, wording } from './wording'

const toolbox: OptionsField = {
  kind: 'options', code: 'GJX', label: '工具箱', options: [1, 2, 3, 4].map((box) => ({ code: String(box), text: `0${box}` })), required: true,
}
/**
 * The preset has one comma fewer than there are entries: two for three here, four for five below.
 */
const reinspected: ListField = { kind: 'list', code: 'CHECK_REMARK', label: '复检方式', entries: ['现场复检', '资料复检', '其他'], ticked: true, preset: ',,', recordOnly: true }
export const explained: ListField = { kind: 'list', code: 'F5', label: '', entries: ['1', '2', '3', '4', '5'], preset: ',,,,', recordOnly: true }

/** Here no save takes a record without them. */
export const allResults = { new: resultsMissing, changed: resultsMissing }

/** What one kind of record has that the others don't. */
export interface OwnParts extends Partial<Pick<RecordForm, 'saving' | 'prefill'>> {
  cover?: Field[]
  tools?: Field[]
  items: Item[]
  appendices?: Section[]
  rules?: Reaction[]
  /**
   * Left out, the self-check view of the base stays.
   */
  selfCheck?: Views['selfCheck']
}

/** The region's record of any lift, from that of region 140000. */
export function regionalRecord(base: RecordForm, { cover: besides = [], tools = [], items, appendices = [], selfCheck, ...own }: OwnParts): RecordForm {
  // The base has to contain both sections, and `basis` too; the assertions only quiet the type
  // checker.
  const [cover, facts] = [sectionOf(base, 'cover')!, sectionOf(base, 'facts')!]
  // What `own` brings, such as saving or prefill, replaces the base's as a whole. GJX is taken off
  // the cover because the toolbox below uses the same code.
  return recordForm({
    ...base,
    ...own,
    sections: [
      { ...cover, fields: [...cover.fields.filter((field) => !['BNUM', 'CNUM', 'GJX'].includes(field.code)), ...besides] },
      { ...sectionOf(base, 'basis')!, recorded: undefined },
      section('entries', '检验工具与资料', { name: 'tools', fields: [toolbox, ...tools, reinspected] }),
      site,
      // The table of landings has a column for each.
      { ...facts, fields: differing(facts.fields.filter((field) => !field.recordOnly), ['CZMS1'], { whole: true }) },
      section('items', '', { items }),
      appendix('entries', '需要说明的情况', { name: 'explained', fields: [explained] }),
      ...appendices,
    ],
    views: { ...base.views, report: { ...base.views.report, wording }, selfCheck: selfCheck ?? base.views.selfCheck },
  })
}

/**
 * The preset is a function, so the name is read from the session when it is asked for and not when
 * the module loads.
 */
const agency = text('JYJGMC', '检验机构名称', { readonly: true, printed: true, preset: () => session('unitNameVq') })

const saving: Saving = {
  draftName: '记录',
  draftMissing: '尚无本地数据',
  tellsOrigin: true,
  numbered: ['report'],
  auditAsks: 'everything',
  verifierMissing: '请先选择校核人',
  resultsMissing: allResults,
  copies: 'entries',
  omits: { add: ['REPORTCODE', 'UNQUALIFIED'], update: ['JHRQ', 'CHECKER', 'UNQUALIFIED'], report: ['JYJGDZ', 'JYJGYZBM', 'JYJGLXDH'] },
}

/** A record that becomes a report as it stands, and that can be copied to other lifts. */
export function wholeRecord(form: RecordForm): RecordForm {
  // The cast checks nothing at run time: with another section in front, the agency would end up
  // there.
  const [cover, ...others] = form.sections as [SectionOf<'cover'>, ...Section[]]
  return recordForm({
    ...form,
    saving,
    sections: [{ ...cover, fields: [...cover.fields, agency] }, ...others].map((section) => reported(section)),
    views: varyViews(form.views, { report: { wording: plainWording, onlyKnown: true } }),
  })
}
