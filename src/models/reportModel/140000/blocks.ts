import { instrumentNames } from '@/common/codeTexts'
import { day, month, options, recordOnly, required, text, tick, type Field, type LandingField, type LandingRow, type OptionsField } from '../engine/form/fields'
import type { Notes } from '../engine/form/regulation'
import type { Saving } from '../engine/form/saving'
import { appendix, section, withFields, type Instrument, type Section } from '../engine/form/sections'

export const hasOrNot: [number, string][] = [[1, '有'], [2, '无']]

/** The same section on a form whose report says all that stands in it, or all but some fields. */
export const reported = <S extends Section>(section: S, but?: RegExp) =>
  withFields(section, (fields) => fields.map((field) => ({ ...field, recordOnly: but?.test(field.code) }))) as S

export const supervisionCover = section('cover', '', {
  fields: [
    text('SYDWMC', '使用单位名称'),
    text('SBDM', '设备代码'),
    text('JYRQ', '检验日期', { length: 10, readonly: true }),
    day('XCJYRQ', '下次检验日期', { yearAhead: true }),
    options('JYJL', '检验结论', [[1, '合格'], [2, '不合格']]),
    text('GJX', '本次检验使用的工具箱', { length: 10 }),
  ],
})

export const periodicCover = (category: string) =>
  section('cover', '', {
    fields: [
      text('SBDM', '设备代码'),
      text('SYDWMC', '使用单位名称'),
      text('SBLB', '设备类别', { readonly: true, printed: true, preset: category, recordOnly: true }),
      day('XCJYRQ', '下次检验日期', { yearAhead: true }),
      ...recordOnly(text('BNUM', 'B类项目', { length: 5 }), text('CNUM', 'C类项目', { length: 5 })),
      options('JYJL', '检验结论', [[1, '合格'], [2, '不合格']]),
      text('GJX', '本次检验使用的工具箱', { length: 10, recordOnly: true }),
    ],
  })

/** It ends with the building's number. */
export const address = (code: string, label: string) => text(code, label, { wide: true })

/** Who made, uses and maintains a lift in use. */
export const usedFacts = required(
  text('XH', '型号'),
  text('CPBH', '产品编号'),
  month('ZZRQ', '制造日期'),
  text('ZZDWMC', '制造单位名称'),
  ...recordOnly(address('SYDWDZ', '使用单位地址')),
  address('SBSYDD', '设备使用地点'),
  text('SYDWDM', '使用单位代码'),
  text('SYDJZBH', '使用登记证编号'),
  text('AQGLRY', '安全管理人员'),
  ...recordOnly(text('YHLXDH', '使用单位联系电话')),
  text('DWNBH', '单位内编号'),
  day('GZRQ', '改造日期'),
  text('GZDWMC', '改造单位名称'),
  text('WBDWMC', '维护保养单位名称'),
  ...recordOnly(text('WBDWLXR', '维护保养单位联系人'), text('WBLXDH', '维保联系电话'), text('YJJYDH', '应急救援电话')),
)

/** The same fields, some of them with something else. */
export const differing = <F extends Field>(fields: F[], codes: string[], difference: Partial<F>) =>
  fields.map((field) => (codes.includes(field.code) ? { ...field, ...difference } : field))

/** Who made, installs, uses and maintains a lift under supervision. `words` are those of the kind of work in its report. */
export const supervisedFacts = (words: OptionsField['reportsText'] = true) => [
  text('XH', '型号'),
  text('ZZDWMC', '制造单位名称'),
  text('CPBH', '产品编号'),
  month('ZZRQ', '制造日期'),
  text('SGDWMC', '施工单位名称'),
  text('SGDWXKZBH', '施工单位许可证明文件编号'),
  options('SGLB', '施工类别', [[1, '安装'], [4, '移装'], [2, '改造'], [3, '重大修理']], { reportsText: words }),
  address('SYDWDZ', '使用单位地址'),
  address('SBSYDD', '安装地点'),
  text('SYDWDM', '使用单位代码'),
  text('SYDJZBH', '使用登记证编号'),
  text('AQGLRY', '安全管理人员'),
  text('YHLXDH', '使用单位联系电话', { number: 'tel' }),
  text('DWNBH', '单位内编号'),
  text('YJJYDH', '应急救援电话', { number: 'tel' }),
  text('WBDWMC', '维护保养单位名称'),
  text('WBDWLXR', '维护保养单位联系人'),
  text('WBLXDH', '维保联系电话', { number: 'tel' }),
]

export const supervisionSaving: Saving = {
  draftName: '记录',
  numbered: [],
  wholeReport: true,
  auditAsks: 'conclusion',
  omitsEmpty: ['JHRQ'],
  omits: { add: ['REPORTCODE', 'UNQUALIFIED'], update: ['UNQUALIFIED'], report: [] },
}

const instrument = (name: string, row: number, preset: string): Instrument => ({
  name,
  fields: [
    { kind: 'mark', code: `YQSB${row}_1`, label: name, offers: '13', preset },
    text(`YQSB${row}_2`, `${name} 备注`),
  ],
})

const freeInstrument = (row: number): Instrument => ({
  name: '',
  fields: [
    text(`YQSB${row}`, `仪器${row} 名称`, { length: 20, names: [`YQSB${row}_1`, `YQSB${row}_2`] }),
    { kind: 'mark', code: `YQSB${row}_1`, label: `仪器${row} 使用状况`, offers: '13', optional: true },
    text(`YQSB${row}_2`, `仪器${row} 备注`),
  ],
})

/** The instruments of every inspection, and rows for others. */
export const instruments = section('instruments', '主要检验仪器设备', {
  rows: [
    // The first eight are used each time.
    ...instrumentNames.map((name, index) => instrument(name, index + 1, index < 8 ? '1' : '3')),
    ...[14, 15, 16, 17].map(freeInstrument),
  ],
})

/** The same where a row without a name is sent as it stands. */
export const plainInstruments = withFields(instruments, (fields) => fields.map((field) => ({ ...field, names: undefined }))) as typeof instruments

/** The marks that tell which of the named instruments were used. */
export const usedInstruments = instruments.rows.filter((row) => row.name).map((row) => row.fields[0]!.code)

/** What a firm's self-check report tells of them: only which it used, the first of them as YQSB1. */
export const usedByFirm = Object.fromEntries(usedInstruments.map((code) => [code, { as: code.replace(/_1$/, ''), codes: { 2: '', 3: '' }, onlyTold: true }]))

const escalators: Record<string, string> = { 7: '1', 8: '2' }

/** The register numbers an escalator and a moving walk among all lifts; any other variety is neither. */
export const escalatorVariety = { codes: (variety: string) => escalators[variety] ?? '' }

/** The change that lets a new record start with all of them in use. */
export const allInUse = Object.fromEntries(usedInstruments.map((code) => [code, { preset: '1' }]))

/** The conditions that a regulation's notes name, all met until the inspector says otherwise. */
export const conditionsOf = ({ selfCheckConditions }: Notes) =>
  section('conditions', '整机检验条件', { fields: recordOnly(...selfCheckConditions.map((text, index) => tick(`JCTJ${index + 1}`, text))) })

const loads = ['30%', '40%', '45%', '50%', '60%']

export const currents = appendix('currents', '平衡系数测试记录表', {
  fields: loads.flatMap((load, index) => [
    text(`F3_${index * 2 + 1}`, `${load} 上行`, { length: 20, number: true }),
    text(`F3_${index * 2 + 2}`, `${load} 下行`, { length: 20, number: true }),
  ]),
})

/** What does not conform, landing by landing. */
export const landingTable = (rows: LandingRow[], extra: Partial<LandingField> = {}) =>
  appendix('landings', '不合格数据记录表', {
    fields: [{ kind: 'landings', code: 'F2', label: '不合格数据记录表', columns: 10, rows, judges: {}, preset: ','.repeat(10 * rows.length + 9), ...extra }],
  })

export const notes = appendix('notes', '记事栏', { fields: [text('F4', '记事栏', { length: undefined, lines: true, trimmed: true, recordOnly: true })] })
