import { DJYQSB } from '@/common/codeTexts'
import { postAjax, postJson } from '@/common/postAjax'
import { session } from '@/common/session'
import { textOf } from '@/host/text'
import { reportedFailures } from '../form/failedItems'
import type { Read, Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { instrumentSentence } from '../form/instruments'
import { formItems, itemValues, repeatedItems, sentItems, type RepeatedItem } from '../form/repeatedItems'
import { codesIn, sectionOf } from '../form/sections'
import { findPeriodicReport, findTemplate, found, type Archive, type Stored } from './archive'
import type { RecordContext, Steps } from './requests'

const resource = '/hqlx/vrmo/VqReviewReportMode'

/** How a request tells records (7) from reports (6). */
const typed = ({ saving }: RecordForm, type: number) => (saving.ownTypes ? { type: type === 7 ? 2 : 1 } : { reportType: type })

/** What a re-inspection repeats, in small letters, with its items as a list. */
function body(form: RecordForm, read: Read, context: RecordContext) {
  const { staffId, unitId, regionCode, sinfoId, liftId, reportUrl, inspector } = context
  const entries: Values = Object.fromEntries(codesIn(form, 'entries').map((code) => [code.toLowerCase(), read(code).trim()]))
  return {
    staffId, unitId, regionCode, sinfoId, liftId,
    modeurl: reportUrl,
    ...typed(form, form.reportType),
    ...entries,
    vqFailProjectModeList: sentItems(form, read),
    jyry: inspector,
  }
}

const stepKeys = ({ key, verifier, auditor }: Steps, code: string) => ({ fjId: key, reportCode: code, jhry: verifier, checker: auditor })

/** A stored re-inspection in the codes of the forms. */
function inFormCodes(stored: Stored): Stored {
  const items = ((stored.vqFailProjectModeList ?? []) as Stored[]).map(({ p0, p1, p2, p3, p4 }): RepeatedItem => ({
    p0: textOf(p0), p1: textOf(p1), p2: textOf(p2), p3: textOf(p3), p4: textOf(p4),
  }))
  const entries = Object.entries(stored).map(([name, value]) => [name.toUpperCase(), value])
  return { ...Object.fromEntries(entries), staffId: stored.staffId, TRTID: stored.fjId, items, ...itemValues(items) }
}

/** The instruments that a report lists; where its form has no list of them, what it prints in its place. */
const instrumentsOf = (report: Stored, form?: RecordForm) =>
  DJYQSB(report as Values) || (form && !sectionOf(form, 'instruments') ? instrumentSentence(form, (code) => textOf(report[code])) : '')

/** What the report of the failed inspection says of the lift, and its failed items. */
function fromReport(report: Stored, { repeats }: RecordForm): Stored {
  const items = repeatedItems(reportedFailures(report, repeats))
  const taken = ['SBDM', 'SYDWMC', 'SBPZ', 'SYDJZBH', 'DWNBH', 'SBSYDD', 'XCJYRQ'].map((code) => [code, report[code]])
  return { ...Object.fromEntries(taken), YQSB: instrumentsOf(report, repeats), XCJYTJ: '1', items, ...itemValues(items) }
}

/** Re-inspections have a resource of their own, which takes JSON. */
export const reinspections: Archive = {
  async find(form, code, type) {
    // Where types are the region's own, the code alone finds the paper.
    const question = { reportCode: code, ...(!form.saving.ownTypes && { reportType: type, unitId: session('unitIdVq') }) }
    return found(await postAjax<Stored | null>(`${resource}/queryVqReviewReportModeById`, question), inFormCodes)
  },
  add: (form, read, context, { verifier }) => postJson(`${resource}/addVqReviewReportMode`, { ...body(form, read, context), jhry: verifier }),
  update: (form, read, context, steps) =>
    postJson(`${resource}/updateVqReviewReportMode`, { ...body(form, read, context), ...stepKeys(steps, steps.code) }),
  report: (form, read, context, steps, code) =>
    postJson(`${resource}/addVqReviewReportMode`, {
      ...body(form, read, context),
      ...stepKeys(steps, code),
      ...typed(form, form.reportType - 1),
      modeurl: context.reportUrl.replace(/[^/]*$/, 'liftReportFJ.html'),
      jyjl: read('JYJL') === '1' ? '复检合格' : '复检不合格',
    }),
  ownItems: {
    async begin(page, form) {
      const code = page.param('reportCode')
      const answer = await (form.saving.ownTypes ? findTemplate({ REPORTCODE: code }) : findPeriodicReport(code))
      return answer.data ? { ...answer, data: { ...fromReport(answer.data, form), LIFTID: page.param('liftId'), JYRY: session('staffIdVq') } } : answer
    },
    of: (stored, { repeats }) => formItems(stored.items as RepeatedItem[], repeats),
  },
}
