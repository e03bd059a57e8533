/*
 * Draws reports for which nothing is stored and checks which labels and units remain. Mounted
 * hooks do not run in server rendering, so the load that showPaper registers never fetches a
 * record.
 */
import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { windowKey, type AppWindow } from '@/host/windows'
import { loadForm } from '../../pages'
import ReportView from './ReportView.vue'

vi.mock('@/common/session', () => ({ session: () => '' }))
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => '' } }))

const page = new Proxy({}, { get: () => () => '' }) as AppWindow
/**
 * measuredText puts its `missing` sign between label and unit: '_' gives '直径比 _ %', while ''
 * leaves two spaces in a row. Both spellings are listed, so each report must show the right one
 * and not the other.
 */
const texts = ['检验机构地址：', '邮政编码：', '联系电话：', '最大值 _ m', '直径比 _ %', '直径比  %', '最大值  mm']
const agency = texts.slice(0, 3)

it.each<[string, Parameters<typeof loadForm>[1], string[]]>([
  ['140000', 'DJ', [...agency, '最大值 _ m']],
  ['140000', 'DJZW', ['直径比  %', '最大值  mm']],
  ['320000', 'DJZW', ['直径比  %', '最大值  mm']],
  ['140000', 'JJ', [...agency, '最大值 _ m']],
  ['320000', 'JJ', ['最大值 _ m']],
  ['320000', 'JJWu', [...agency, '最大值 _ m']],
])('the report %s %s, where it tells nothing of its agency and of what was measured, prints no more than %j', async (region, name, printed) => {
  const html = await renderToString(createSSRApp(ReportView, { form: await loadForm(region, name) }).provide(windowKey, page))
  // The angle brackets demand an element with exactly this text, and the filter keeps the order of
  // texts, which printed must follow.
  expect(texts.filter((text) => html.includes(`>${text}<`))).toEqual(printed)
  // The first of them loads the forms, which takes long on a busy machine.
}, 60_000)
