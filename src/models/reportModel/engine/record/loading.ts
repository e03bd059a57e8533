import { postAjax } from '@/common/postAjax'
import { session } from '@/common/session'
import { storedLift, storedSelfCheck } from '@/common/taskStore'
import { toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { prefillValues, type Source } from '../form/prefill'
import { drawCurrents, recount, type RecordState } from './recordState'
import { accepted, loadedValues } from '../form/stored'

type Stored = Record<string, unknown>

const recordPath = '/hqlx/vrmo/VqTestReportTemplate/queryVqTestReportTemplateByMap'

/** Fills a page that has just opened. */
export const startRecord = (state: RecordState) => (state.mode === 'new' ? prefill(state) : loadRecord(state))

export async function loadRecord(state: RecordState) {
  const { form } = state
  const shown = state.loading
  state.loading = 'running'
  const answer = await waiting(() => postAjax<Stored | null>(recordPath, { REPORTCODE: state.code, unitId: session('unitIdVq'), REPORTTYPE: form.reportType }))
  const stored = answer.data
  if (!stored) {
    toast(answer.message || (answer.ok ? '没有找到该记录' : ''))
    state.loading = shown === 'draft' ? 'draft' : 'failed'
    return
  }
  Object.assign(state.values, loadedValues(form, stored))
  Object.assign(state, {
    liftId: textOf(stored.LIFTID),
    key: textOf(stored.TRTID),
    inspector: textOf(stored.JYRY),
    verifier: textOf(stored.JHRY),
    verifiedOn: textOf(stored.JHRQ),
    inspectedOn: textOf(stored.JYRQ),
    loading: 'done',
    unsaved: false,
  })
  // The inspector's next submission goes to the same verifier unless another is chosen.
  if (state.mode === 'inspector' && state.verifier) state.handler = state.verifier
  drawCurrents(state)
}

/** Takes over what is known of the lift: the firm's self-check report, else the register; offline, their copies. */
async function prefill(state: RecordState) {
  const { form, page } = state
  const { prefill: sources } = form
  Object.assign(state.values, sources.presets)
  const copy = await waiting(() => storedPrefill(state))
  const selfCheck = { REPORTCODE: page.param('testCode'), REPORTTYPE: 1, unitId: '' }
  const answer = await waiting(() => postAjax<Stored | null>(recordPath, selfCheck, copy && patienceWithCopy))
  if (answer.data) takeOver(state, sources.selfCheck, answer.data)
  else if (answer.ok || answer.why === 'refused') await prefillFromRegister(state)
  else if (answer.why === 'failed' && copy) takeOver(state, ...copy)
  state.loading = 'done'
}

async function prefillFromRegister(state: RecordState) {
  const answer = await waiting(() => postAjax<Stored | null>('/hqlx/vrmo/VqTestReportTemplate/queryTestReportInfoByLiftId', { liftId: state.liftId }))
  if (answer.data) takeOver(state, state.form.prefill.register, answer.data)
  else if (!answer.ok && answer.why === 'failed') toast(answer.message)
}

/** Milliseconds that the server has where the device knows the lift as well. */
const patienceWithCopy = 8000

async function storedPrefill({ form, liftId }: RecordState): Promise<[Source, Stored] | undefined> {
  try {
    const report = await storedSelfCheck(liftId, form.selfType)
    if (report) return [form.prefill.storedSelfCheck, report]
    const lift = await storedLift(liftId)
    if (lift) return [form.prefill.storedRegister, lift]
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
  const fields = state.form.instruments.flatMap((row) => row.fields)
  Object.assign(state.values, Object.fromEntries(fields.map((field) => [field.code, accepted(field, textOf(history[field.code]))])))
  state.unsaved = true
  toast('设备仪器历史记录获取成功!')
}

function takeOver(state: RecordState, source: Source, data: Stored) {
  Object.assign(state.values, prefillValues(state.form, source, data))
  // The register knows no results.
  if (!source.takes.includes('items')) return
  recount(state)
  state.curve = state.form.currents.map((field) => textOf(data[field.code]))
}
