import { postAjax, type Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import { storedLift, storedSelfCheck } from '@/common/taskStore'
import { mayLose, toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { withItems } from '../form/form'
import { askedSources, prefillValues, type Source, type SourceName } from '../form/prefill'
import { codesIn, sectionOf } from '../form/sections'
import { accepted } from '../form/stored'
import { found, recordPath, type Stored } from './archive'
import { drawCurrents, reader, recount, type RecordState } from './recordState'
import { noteOthers, signForStaff } from './staff'
import { fetchOwn, ownersOf, storedValues } from './standing'

/** Fills a page that has just opened. */
export const startRecord = (state: RecordState) => (state.mode === 'new' && !state.kind.archive.ownItems ? prefill(state) : loadRecord(state))

async function loadRecord(state: RecordState) {
  const { ownItems } = state.kind.archive
  const answer = await waiting(() => (ownItems && !state.code ? ownItems.begin(state.page, state.form) : fetchOwn(state)))
  const stored = answer.data
  if (!stored) {
    state.trouble = answer.message || (answer.ok ? '没有找到该记录' : '')
    toast(state.trouble)
    state.loading = 'failed'
    return
  }
  showRecord(state, stored)
}

/** After a save that leaves the page open, it goes on from what the server holds. Without an answer, that is what was sent. */
export async function reloadSaved(state: RecordState) {
  const { data } = await waiting(() => fetchOwn(state), { page: state.page })
  if (data) showRecord(state, data)
  return data
}

export function showRecord(state: RecordState, stored: Stored) {
  const { ownItems } = state.kind.archive
  if (ownItems) state.form = withItems(state.form, ownItems.of(stored, state.form))
  const values = storedValues(state.form, stored)
  noteOthers(state, stored, values)
  Object.assign(state.values, values)
  Object.assign(state, {
    known: [{ ...state.values }],
    contested: {},
    liftId: textOf(stored.LIFTID),
    ...ownersOf(stored),
    verifiedOn: textOf(stored.JHRQ),
    loading: 'done',
    showsDraft: false,
    unsaved: false,
    withheld: false,
  })
  // The inspector's next submission goes to the same verifier unless another is chosen.
  if (state.mode === 'inspector') state.handler ||= state.verifier
  drawCurrents(state)
  void signForStaff(state)
}

/** What the server is asked for each source that it holds; a lift without a self-check report has no code to ask for. */
const questions: Partial<Record<SourceName, (state: RecordState) => [path: string, fields: Fields] | undefined>> = {
  selfCheck({ page, kind }) {
    const code = page.param('testCode')
    return code ? [recordPath, { REPORTCODE: code, REPORTTYPE: kind.selfCheckType, unitId: '' }] : undefined
  },
  register: ({ liftId }) => ['/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByLiftId', { liftId }],
  task: ({ page }) => ['/hqlx/mobvrmo/VqMtaskInfo/queryVqMobMtaskInfoById', { tinfoId: page.param('tinfoId'), tastState: 1, staffId: session('staffIdVq') }],
}

/** What the device keeps of each source for work without a network. A report that the task no longer names has gone. */
const copies: Partial<Record<SourceName, (state: RecordState) => Promise<Stored | undefined>>> = {
  storedSelfCheck: async ({ page, liftId, form }) => (page.param('testCode') ? storedSelfCheck(liftId, form.selfType) : undefined),
  storedRegister: ({ liftId }) => storedLift(liftId),
}

/**
 * Takes over what is known of the lift from the first of the form's sources that knows it. The device's copies stand in for a server
 * that doesn't answer at all: once it has, they may be older than what it has told.
 */
async function prefill(state: RecordState) {
  const { prefill } = state.form
  let copy = await waiting(() => storedPrefill(state))
  let known = false
  for (const [name, source] of askedSources(prefill)) {
    const isDue = source.besides ? known || prefill.asksOn : !known
    const question = isDue && questions[name]?.(state)
    if (!question) continue
    const answer = found(await waiting(() => postAjax<Stored | null>(...question, copy && patienceWithCopy)))
    if (!answer.ok && answer.why !== 'refused') {
      if (copy) takeOver(state, ...copy)
      else toast(answer.message)
      break
    }
    copy = undefined
    if (answer.data) {
      takeOver(state, source, answer.data)
      known = true
      if (source.namesLift) state.liftId = textOf(answer.data.LIFTID) || state.liftId
    } else if (prefill.unknown) toast(prefill.unknown)
  }
  state.known = [{ ...state.values }]
  state.loading = 'done'
  void signForStaff(state)
}

/** Milliseconds that the server has where the device knows the lift as well. */
const patienceWithCopy = 8000

async function storedPrefill(state: RecordState): Promise<[Source, Stored] | undefined> {
  try {
    for (const [name, source] of askedSources(state.form.prefill)) {
      const copy = await copies[name]?.(state)
      if (copy) return [source, copy]
    }
  } catch (error) {
    console.error(error)
  }
  return undefined
}

/** The instruments that the inspector used last time. */
export async function historyYQSB(state: RecordState) {
  const answer = await postAjax<Stored | null>('/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateYQSB', { REPORTTYPE: 3, staffId: session('staffIdVq') })
  if (!answer.ok && answer.why !== 'refused') return toast(answer.message)
  const history = answer.data
  if (!history || !Object.keys(history).length) return toast('尚无设备仪器历史记录!')
  const fields = sectionOf(state.form, 'instruments')?.rows.flatMap((row) => row.fields) ?? []
  const used = Object.fromEntries(fields.map((field) => [field.code, accepted(field, textOf(history[field.code]), reader(state))]))
  const isTyped = fields.some(({ kind, code }) => kind === 'text' && state.values[code] && state.values[code] !== used[code])
  if (isTyped && !(await mayLose('表中填写的仪器名称和备注会被历史记录替换，确定获取吗？', '获取', state.page))) return
  Object.assign(state.values, used)
  state.unsaved = true
  toast('设备仪器历史记录获取成功!')
}

function takeOver(state: RecordState, source: Source, data: Stored) {
  const told = prefillValues(state.form, source, data)
  Object.assign(state.values, told)
  // The register knows no results.
  if (!source.takes.includes('items')) return
  state.selfChecked = state.form.items.some(({ code }) => told[code])
  recount(state)
  state.curve = codesIn(state.form, 'currents').map((code) => textOf(data[code]))
}
