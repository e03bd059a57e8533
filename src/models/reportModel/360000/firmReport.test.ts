import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { windowKey, type AppWindow } from '@/host/windows'
import SelfCheckView from '../engine/paper/SelfCheckView.vue'
import { loadForm } from '../pages'

vi.mock('@/common/session', () => ({ session: () => '' }))
vi.stubGlobal('ResizeObserver', class {})

const stored = vi.hoisted(() => ({}) as Record<string, string>)
vi.mock('../engine/paper/paper', async (original) => {
  const { openPaper, ...others } = await original<typeof import('../engine/paper/paper')>()
  return { ...others, openPaper: (...paper: Parameters<typeof openPaper>) => Object.assign(openPaper(...paper), { stored }) }
})

const page = new Proxy({}, { get: () => () => '' }) as AppWindow

it.each([
  ['DJ', '2', '并联控制'], ['DJ', '集选，带司机', '集选，带司机'], ['DJWu', '8', '8'], ['JJ', '集选，带司机', '集选，带司机'], ['JJWu', '1', '集选控制'],
] as const)('the report of a firm (%s) whose lift has the control "%s" says %s, and how far the car is from the wall', async (name, KZFS, control) => {
  Object.assign(stored, { KZFS, P3_7_1_1: '0.123' })
  const html = await renderToString(createSSRApp(SelfCheckView, { form: await loadForm('360000', name) }).provide(windowKey, page))
  expect(html.match(/data-field="KZFS"[^>]*>([^<]*)</)?.[1]).toBe(control)
  expect(html).toContain('0.123')
}, 60_000)

it.each(['140000', '320000', '360000', '510000', '650000'])("prints the class of an installer in region %s beside a lift's documents of use, not that of the record", async (region) => {
  const form = await loadForm(region, 'JJWu')
  const html = await renderToString(createSSRApp(SelfCheckView, { form }).provide(windowKey, page))
  const classes = html.split('class="grade">').map((row) => [row[0], /\d+\.\d+ /.exec(row)?.[0].trim()])
  expect([form.items.find(({ number }) => number === '1.4')!.printedGrade, ...['1.3', '1.4', '2.1'].map((item) => classes.find(([, number]) => number === item)?.[0])]).toEqual(['A', 'A', 'B', 'C'])
}, 60_000)
