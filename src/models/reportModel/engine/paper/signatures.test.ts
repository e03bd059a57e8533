import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { windowKey, type AppWindow } from '@/host/windows'
import { liftRecordDJ as form } from '../../140000/periodicTraction'
import ReportView from './ReportView.vue'

vi.mock('@/common/session', () => ({ session: () => '' }))
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => '' } }))
vi.mock('../parts/Signature.vue', () => ({ default: ({ staff }: { staff: string }) => `signed by ${staff}` }))

/** When the report was signed, which the server's answer tells. */
const dates = vi.hoisted(() => ({}) as Record<string, string>)
vi.mock('./paper', async (original) => {
  const { openPaper, ...others } = await original<typeof import('./paper')>()
  const stored = { EDITOR: 'verifier', CHECKER: 'auditor', APPROVER: 'approver' }
  return { ...others, openPaper: (...paper: Parameters<typeof openPaper>) => Object.assign(openPaper(...paper), { stored: { ...stored, ...dates } }) }
})

const page = new Proxy({}, { get: () => () => '' }) as AppWindow

async function signers() {
  const html = await renderToString(createSSRApp(ReportView, { form }).provide(windowKey, page))
  return [...html.matchAll(/signed by (\w+)/g)].map(([, staff]) => staff)
}

it('shows on a report the signatures of those who have signed, not of those who are to', async () => {
  expect(await signers()).toEqual(['verifier'])
  dates.CHECKDATE = '2026-01-02'
  expect(await signers()).toEqual(['verifier', 'auditor'])
  dates.APPROVEDATE = '2026-01-03'
  expect(await signers()).toEqual(['verifier', 'auditor', 'approver'])
}, 60_000)
