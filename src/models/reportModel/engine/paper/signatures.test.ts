import { createSSRApp, type Component } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { windowKey, type AppWindow } from '@/host/windows'
import { liftRecordDJ } from '../../140000/periodicTraction'
import { reinspectionForm } from '../../reinspection/reinspection'
import ReinspectionReport from '../../reinspection/ReinspectionReport.vue'
import type { Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import ReportView from './ReportView.vue'

vi.mock('@/common/session', () => ({ session: () => '' }))
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => '' } }))
vi.mock('../parts/Signature.vue', () => ({ default: ({ staff }: { staff: string }) => `signed by ${staff}` }))

/** Whom the report names, and when it was signed. */
const stored = vi.hoisted(() => ({}) as Record<string, string>)
vi.mock('./paper', async (original) => {
  const { openPaper, showPaper, ...others } = await original<typeof import('./paper')>()
  return {
    ...others,
    openPaper: (...paper: Parameters<typeof openPaper>) => Object.assign(openPaper(...paper), { stored }),
    showPaper: (...paper: Parameters<typeof showPaper>) => Object.assign(showPaper(...paper), { stored }),
  }
})

const named = { EDITOR: 'verifier', CHECKER: 'auditor' }
const approver = { APPROVER: 'approver' }
const [audited, approved] = [{ CHECKDATE: '2026-01-02' }, { APPROVEDATE: '2026-01-03' }]

it.each<[string, Component, RecordForm, flag: string, says: Values, string[]]>([
  ['a report that waits for its auditor', ReportView, liftRecordDJ, '1', approver, ['verifier']],
  ['one that waits for its approver', ReportView, liftRecordDJ, '1', { ...approver, ...audited }, ['verifier', 'auditor']],
  ['an approved one', ReportView, liftRecordDJ, '1', { ...approver, ...audited, ...approved }, ['verifier', 'auditor', 'approver']],
  ['a re-inspection that waits for its auditor', ReinspectionReport, reinspectionForm('140000'), '1', {}, ['verifier']],
  ['one that he has returned', ReinspectionReport, reinspectionForm('140000'), '1', { CHECKDATE: '' }, ['verifier']],
  ['one before his approver', ReinspectionReport, reinspectionForm('140000'), '3', approver, ['verifier', 'auditor']],
  ['an approved re-inspection', ReinspectionReport, reinspectionForm('140000'), '1', { ...approver, ...audited, ...approved }, ['verifier', 'auditor', 'approver']],
  ['one whose server dates nothing', ReinspectionReport, reinspectionForm('140000'), '1', approver, ['verifier', 'auditor', 'approver']],
])('shows on %s the signatures of those who have signed it as it stands', async (_, view, form, flag, says, signers) => {
  for (const code of Object.keys(stored)) delete stored[code]
  Object.assign(stored, named, says)
  const page = new Proxy({}, { get: () => (name: string) => (name === 'reportFalg' ? flag : '') }) as AppWindow
  const html = await renderToString(createSSRApp(view, { form }).provide(windowKey, page))
  expect([...html.matchAll(/signed by (\w+)/g)].map(([, staff]) => staff)).toEqual(signers)
}, 60_000)
