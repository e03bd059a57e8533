/*
 * Describes as plain data how one lift's values are printed three times: as the inspector's
 * record, as the report and as the installer's self-check report. A bare string in a list is the
 * code of a field of the form, while text, options and signature stand where a print needs its own
 * label, unit or signer. The supervision form takes the whole object as its views, and regions
 * vary it from there, so an entry changed here can reach their prints too.
 */
import { options, text, type TextField } from '../engine/form/fields'
import { signature, type Views } from '../engine/form/views'

/**
 * Places a measured value beside the result it belongs to. The code defaults to the first
 * measurement, so 'P2_11_1' gives P2_11_1_1; further values, or one kept under another code such
 * as F3_1_1 for P8_1_1, must name theirs. Only a label ending in the full-width colon is joined:
 * '门高：' is, '动力电路' and an empty label are not.
 */
const beside = (result: string, label: string, unit: string, code = `${result}_1`): TextField => text(code, label, { unit, beside: result, joined: label.endsWith('：') })

/**
 * The order is that of printing. Both spreads flatten into one list of codes, so their division
 * has no effect.
 */
const identity = [
  ...['SBPZ', 'XH', 'ZZDWMC', 'CPBH', 'ZZRQ', 'SGDWMC', 'SGDWXKZBH', 'SGLB', 'SYDWDZ', 'SBSYDD', 'SYDWDM', 'SYDJZBH', 'AQGLRY', 'YHLXDH', 'DWNBH'],
  ...['YJJYDH', 'WBDWMC', 'WBDWLXR', 'WBLXDH'],
]

/** The installer leaves no "Δ" where it has measured. */
const measuredItself = Object.fromEntries(['P2_11_1', 'P3_4_1', 'P3_5_1', 'P4_4_1', 'P4_6_1', 'P4_10_1'].map((code) => [code, { 4: '' }]))

/** How the record, the report and the installer's self-check report of a traction lift under supervision are printed. */
export const supervisionTractionViews: Views = {
  record: { code: '对应的报告编号：', verifiedOn: '', headings: ['项类及类别', '检验项目及其内容'], requirements: {}, titles: {} },
  report: {
    title: '电梯监督检验报告',
    subtitle: '',
    code: '报告编号：',
    lift: [
      ...['SBPZ', 'XH', 'ZZDWMC', 'CPBH', 'ZZRQ', 'SGDWMC', 'SGDWXKZBH', 'SGLB', 'SBSYDD', 'SYDJZBH', 'SYDWMC', 'WBDWMC'],
      ...['EDZZL', 'EDSD', text('CZMS1', '层站数', { unit: '层' }), 'CZMS2', 'CZMS3', 'KZFS'],
    ],
    signers: ['编制：', '审核：', '批准：'],
  },
  selfCheck: {
    title: '曳引驱动电梯施工自检报告',
    subtitle: '（适用于有机房安装、改造、重大修理）',
    code: '自检报告编号：',
    cover: [
      'SYDWMC', 'SBDM', text('ZJRQ', '自检日期'), 'SYDJZBH', 'DWNBH',
      signature('staffId', '检验人员'), signature('staffId', '编制'), signature('SHR', '审核'), signature('SHR', '批准'),
    ],
    notices: [
      '1.本报告适用于曳引驱动电梯安装、改造、重大修理的施工自检。',
      '2.检验依据为《电梯监督检验和定期检验规则—曳引与强制驱动电梯》(TSG T7001-2009)、《电梯制造与安装安全规范》(GB7588-2003)以及受检电梯的设计文件。',
      '3.检验结果用“√”表示符合，“×”表示不符合，“/”表示无此项，“Δ”表示资料确认符合；有测量要求的，填写实测数据。',
      '4.检验所用的仪器设备应当在检定或者校准的有效期内。',
      '5.检验现场的温度、湿度、电压、环境空气等条件应当符合电梯设计文件的规定。',
      '6.改造、重大修理的电梯，按照施工所涉及的范围确定检验项目。',
      '7.本报告无检验、编制、审核、批准人员签字的无效。',
      '8.本报告应当由计算机打印输出，或者用钢笔、签字笔填写，字迹工整，涂改无效。',
      '9.本报告一式四份，由检验机构、施工单位、使用单位和维护保养单位分别保存。',
    ],
    identity,
    technical: [
      ...['EDZZL', 'EDSD', 'CZMS1', 'CZMS2', 'CZMS3', 'KZFS', 'KMFX', 'KMFS', 'DDJXH', 'XSQXH', 'QDZJXS', 'QDZJXH', 'XGZZGG', 'XGZZSL', 'HCQXS', 'AQQXS'],
      ...['TDFS', 'ZDJYCZZZ', 'NLHKJNZZ', 'ICKXT', 'UCMPYXYDJL'],
      text('XSQXCQRRQ', '限速器校验现场确认日期'),
      'ZDSYRQ',
      options('ZJJL', '检验结论', [[1, '合格'], [2, '不合格']]),
    ],
    basis: [],
    codes: measuredItself,
    headings: ['检验类别', '项类及类别', '检验项目及其内容', '检验结果', '检验结论'],
    measured: [
      beside('P2_11_1', '动力电路', 'MΩ'),
      beside('P2_11_1', '照明电路', 'MΩ', 'P2_11_1_2'),
      beside('P2_11_1', '电气安全装置电路', 'MΩ', 'P2_11_1_3'),
      beside('P3_4_1', '门高：', 'm'),
      beside('P3_4_1', '门宽：', 'm', 'P3_4_1_2'),
      beside('P3_5_1', '门高：', 'm'),
      beside('P3_5_1', '门宽：', 'm', 'P3_5_1_2'),
      beside('P3_7_2', '最大值', 'm', 'P3_7_1_1'),
      beside('P4_4_1', '', 'mm'),
      beside('P4_6_1', '', 'mm²'),
      beside('P4_10_1', '额载：', 'kg'),
      beside('P4_10_1', '实载：', 'kg', 'P4_10_1_2'),
      beside('P6_9_1', '最小值', 'mm'),
      beside('P8_1_1', '系数：', '', 'F3_1_1'),
    ],
    titles: {},
    results: {},
    appendices: { currents: '附录3 平衡系数测试记录' },
    landings: [],
  },
}
