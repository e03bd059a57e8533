/*
 * Describes the printed papers of escalators and moving walks as differences from those of a
 * traction lift, which supply whatever is not named here. Both reports use lacks to leave out one
 * stopping distance: P10_3_1 for a moving walk, P10_3_2 for any other variety, an empty one
 * included.
 */
import { text } from '../engine/form/fields'
import { varyViews } from '../engine/form/views'
import { periodicTractionViews } from './periodicTractionViews'
import { supervisionTractionViews } from './supervisionTractionViews'

/**
 * Only the first entry, the rules for the kind of lift, is replaced below; the rest is shared.
 */
const { basis } = periodicTractionViews.selfCheck

/**
 * Shared by both reports and the self-check, so a code added here appears on all three.
 */
const technical = ['MYSD', 'MYKD', 'QXJD', 'SSNL', 'TSGD', 'SYQCD']

/** Of the stopping distances a report shows that of its own variety. */
const lacks = (variety: string) => (variety === '自动人行道' ? 'P10_3_1' : 'P10_3_2')

/** The papers of an escalator or a moving walk are printed as those of a traction lift, but for this. */
export const periodicEscalatorViews = varyViews(periodicTractionViews, {
  record: { requirements: {} },
  report: {
    title: '自动扶梯与自动人行道定期检验报告',
    subtitle: '',
    lift: [
      ...['SBPZ', 'XH', 'CPBH', 'ZZRQ', 'ZZDWMC', 'SYDWDM', 'SYDJZBH', 'SBSYDD', 'DWNBH', 'AQGLRY', 'GZRQ', 'GZDWMC', 'WBDWMC'],
      ...technical,
    ],
    lacks,
  },
  selfCheck: {
    title: '在用电梯年度自行检查记录——自动扶梯与自动人行道',
    subtitle: '',
    technical: [text('PP', '品牌'), 'CPBH', 'XH', 'ZZRQ', ...technical, 'DDJXH', 'DDJGL', 'ZDQXS'],
    basis: ['《电梯监督检验和定期检验规则—自动扶梯与自动人行道》（TSG T7005－2012）', ...basis.slice(1)],
    unlisted: '线锤',
    codes: { SBDM: { 1: '3310', 2: '3320' } },
    measured: ['P4_6_1_1', 'P4_6_1_2', 'P4_6_1_3', 'P10_3_1_1', 'P10_3_2_1'],
    titles: {},
    results: {},
    appendices: { notes: '附录 记事栏' },
    landings: [],
  },
})

/**
 * The signers are those of the periodic traction report, although the rest builds on the
 * supervision views.
 */
export const supervisionEscalatorViews = varyViews(supervisionTractionViews, {
  record: { code: '', headings: ['项目及类别', '检验项目及其内容(要点)'] },
  report: {
    title: '自动扶梯与自动人行道监督检验报告',
    code: '',
    lift: ['SBPZ', 'XH', 'ZZDWMC', 'CPBH', 'ZZRQ', 'SGDWMC', 'SGDWXKZBH', 'SGLB', 'SBSYDD', 'SYDJZBH', 'SYDWMC', 'WBDWMC', ...technical],
    signers: periodicTractionViews.report.signers,
    onlyKnown: true,
    lacks,
  },
})
