/*
 * Describes the printed papers of a dumbwaiter as differences from those of a traction lift.
 * varyViews lays them over the traction views, so what is not named here follows any change made
 * there. In the lists a plain string is the code of a field of the record, while text, options and
 * signature define a field that only the paper has.
 */
import { options, text } from '../engine/form/fields'
import { signature, varyViews } from '../engine/form/views'
import { periodicTractionViews } from './periodicTractionViews'
import { supervisionTractionViews } from './supervisionTractionViews'

/**
 * The first entry names the rules for the kind of lift and is replaced below; the others are
 * shared. The order of the traction list therefore matters.
 */
const { basis } = periodicTractionViews.selfCheck

/** The papers of a dumbwaiter are printed as those of a traction lift, but for this. */
export const periodicDumbwaiterViews = varyViews(periodicTractionViews, {
  record: { requirements: {} },
  report: {
    title: '杂物电梯定期检验报告',
    subtitle: '',
    lift: [
      ...['SBPZ', 'XH', 'CPBH', 'ZZRQ', 'ZZDWMC', 'SYDWMC', 'SYDWDM', 'SYDJZBH', 'SBSYDD', 'DWNBH', 'AQGLRY', 'YHLXDH', 'GZRQ', 'GZDWMC', 'WBDWMC', 'YJJYDH'],
      ...['EDZZL', 'EDSD', 'CZMS1', 'CZMS2', 'CZMS3', 'KZFS', 'MZYL'],
    ],
    onlyKnown: true,
    missing: '',
  },
  selfCheck: {
    title: '在用电梯年度自行检查报告——杂物电梯',
    subtitle: '',
    cover: ['SBDM', 'SYDWMC', 'SBSYDD', 'DWNBH', signature('ZJRY', '自检人员'), text('ZJRQ', '自检日期'), text('ZJDWYJ', '自检单位')],
    identity: [
      ...['SYDWMC', 'SYDWDZ', 'SYDWDM', 'SBDM', 'SYDJZBH', 'SBLB', 'SBPZ', 'SBSYDD', 'DWNBH', 'AQGLRY', 'YHLXDH', 'ZZDWMC'],
      ...['WBDWMC', 'WBDWLXR', 'WBLXDH', 'YJJYDH', 'GZRQ', 'GZDWMC'],
      options('ZJJL', '自检结论', [[1, '合格'], [2, '不合格']]),
      signature('ZJRY', '自检人员'),
      signature('SHR', '审核人'),
    ],
    technical: [
      ...['CPBH', 'XH', 'ZZRQ', 'EDZZL', 'EDSD', 'CZMS1', 'CZMS2', 'CZMS3', 'KZFS', 'KMFX', 'XGZZGG', 'DSXS', 'KMFS', 'QDFS', 'MZYL', 'JXCCK', 'JXCCS', 'JXCCG'],
    ],
    basis: ['《电梯监督检验和定期检验规则——杂物电梯》（TSG T7006-2012）', ...basis.slice(1)],
    incomparable: true,
    codes: {},
    measured: ['P5_1_1_1', 'P6_2_1_1'],
    titles: {},
    results: {},
    appendices: { notes: '附录 记事栏' },
    landings: [],
  },
})

/**
 * The list of lift facts is extended, not written anew as in the periodic report, so a fact added
 * for traction lifts appears here too.
 */
export const supervisionDumbwaiterViews = varyViews(supervisionTractionViews, {
  record: { headings: ['项类及类型', '检验项目及其内容(要点)'] },
  report: { title: '杂物电梯监督检验报告', lift: [...supervisionTractionViews.report.lift, 'MZYL'] },
})
