/*
 * Derives the escalator's printed papers from those of the traction lift, giving only what
 * differs: titles, the facts listed, the measured values and the wording of the self-check.
 */
import { text } from '../engine/form/fields'
import { varyViews } from '../engine/form/views'
import { periodicTractionViews } from './periodicTractionViews'

/**
 * The first entry of this list names the regulation. The self-check below puts its own in that
 * place and keeps the rest through slice(1), so the regulation must stay first in the traction
 * views.
 */
const { basis } = periodicTractionViews.selfCheck

/** How the papers of an escalator or a moving walk are printed: as those of a traction lift, but for this. */
export const periodicEscalatorViews = varyViews(periodicTractionViews, {
  record: { requirements: {} },
  report: {
    title: '自动扶梯与自动人行道定期检验报告',
    subtitle: '',
    lift: [
      ...['SBPZ', 'XH', 'CPBH', 'ZZRQ', 'ZZDWMC', 'SYDWDM', 'SYDJZBH', 'SBSYDD', 'DWNBH', 'AQGLRY', 'GZRQ', 'GZDWMC', 'WBDWMC'],
      ...['MYSD', 'MYKD', 'QXJD', 'SSNL', 'TSGD', 'SYQCD'],
    ],
    // Compares words, not codes, because SBPZ is reported as its text. Any text other than 自动人行道,
    // even an empty one, leads to P10_3_2.
    lacks: (variety) => (variety === '自动人行道' ? 'P10_3_1' : 'P10_3_2'),
  },
  selfCheck: {
    title: '在用电梯年度自行检查记录——自动扶梯与自动人行道',
    subtitle: '',
    technical: [text('PP', '品牌'), ...['CPBH', 'XH', 'ZZRQ', 'MYSD', 'MYKD', 'QXJD', 'SSNL', 'TSGD', 'SYQCD', 'DDJXH', 'DDJGL', 'ZDQXS']],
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
