/*
 * Renders record pages to HTML strings, without a browser, and searches the markup for what a
 * person would find: a control for each field in each pairing of region and form, a measured value
 * as papers print it, and the buttons that a colleague gets on a re-inspection. The mocks stand in
 * for session, server and unsaved entries, so a record counts as loaded once the page starts it.
 * The window is a proxy whose methods return '', except where a test supplies parameters.
 */
import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { windowKey, type AppWindow } from '@/host/windows'
import { formNames, loadForm, regions } from '../../pages'
import type { Field } from '../form/fields'
import { isPrinted } from '../form/stored'
import { reinspectionForm } from '../../reinspection/reinspection'
import type { RecordState } from '../record/recordState'
import { entriesKey } from './entries'
import RecordPage from './RecordPage.vue'
import TextControl from './TextControl.vue'

vi.mock('@/common/session', () => ({ session: () => '', serverFile: () => '' }))
vi.mock('@/common/postAjax', () => ({ postAjax: async () => ({ ok: true, data: null, message: '' }) }))
// Changes the state in place, since the page draws from that same object. The inspector comes from
// the window's parameters: in the last test he is '8' while the session gives '', which makes the
// viewer a colleague.
vi.mock('../record/loading', () => ({ startRecord: async (state: RecordState) => void Object.assign(state, { loading: 'done', inspector: state.page.param('inspector') }) }))
vi.mock('../record/unsaved', () => ({ useUnsaved: () => async () => true }))
// All chapters of the items are drawn at once.
vi.stubGlobal('requestAnimationFrame', (draw: () => void) => Array.from({ length: 20 }, draw))
vi.stubGlobal('ResizeObserver', class {})

const page = new Proxy({}, { get: () => () => '' }) as AppWindow

/** Whether a person finds the field on the page, under its own name or those of its parts. */
function isDrawn(html: string, field: Field) {
  if (field.kind === 'kept' || isPrinted(field) || (field.kind === 'mark' && field.hidden)) return true
  // A list is looked for by its first part, so code A becomes name="A1". The closing quote keeps
  // P4_1 from being found in P4_1_1.
  return html.includes(`name="${field.code}${field.kind === 'list' ? 1 : ''}"`)
}

it.each([['-Infinity', '/'], ['4.5', '4.5']])('shows a measured value that is stored as "%s" as papers do', async (stored, shown) => {
  const field = (await loadForm('360000', 'DJ')).byCode.get('P6_3_1_1')
  const entries = { values: { P6_3_1_1: stored }, isMissing: () => false }
  expect(await renderToString(createSSRApp(TextControl, { field }).provide(entriesKey, entries as never))).toContain(`value="${shown}"`)
})

const forms = Object.keys(regions).flatMap((region) => formNames.map((name) => ({ region, name })))

it.each(forms)('the page of the record $region $name has a place for each field', async ({ region, name }) => {
  const form = await loadForm(region, name)
  const html = await renderToString(createSSRApp(RecordPage, { form }).provide(windowKey, page))
  expect(form.fields.filter((field) => !isDrawn(html, field)).map(({ code }) => code)).toEqual([])
  // The first of them loads the pages, which takes long on a busy machine.
}, 60_000)

it.each(['140000', '320000', '360000'])('in region %s a colleague corrects the record of a re-inspection, and passes it on to nobody', async (region) => {
  const params: Record<string, string> = { repeatCode: 'F1', fjRecordFalg: '1', inspector: '8' }
  // Only param is answered from the table above; other names fall through to a function that
  // returns ''.
  const colleague = new Proxy({ param: (name: string) => params[name] ?? '' }, { get: (own, name) => Reflect.get(own, name) ?? (() => '') }) as AppWindow
  const html = await renderToString(createSSRApp(RecordPage, { form: reinspectionForm(region) }).provide(windowKey, colleague))
  expect(['修改复检记录', '选择校核人', '提交校核'].filter((button) => html.includes(`>${button}</button>`))).toEqual(['修改复检记录'])
})
