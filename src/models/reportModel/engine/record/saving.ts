import { getNowFormatDate } from '@/common/dates'
import type { Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { toast, waiting } from '@/host/dialogs'
import { findWindow } from '@/host/windows'
import { conclusionMissing, requiredFieldsYz, type Check } from '../form/check'
import { secondInspector } from '../form/fields'
import { deleteDraft, mayDropDraft } from './drafts'
import { reader, type RecordState } from './recordState'
import type { RecordContext } from './requests'
import { sendStep } from './sending'
import { findUploaded } from './uploaded'

const context = (state: RecordState): RecordContext => ({
  staffId: session('staffIdVq'),
  unitId: session('unitIdVq'),
  regionCode: session('regionCodeVq'),
  sinfoId: state.page.param('sinfoId'),
  liftId: state.liftId,
  reportUrl: state.page.param('reportUrl'),
  inspector: state.inspector || (state.form.saving.tellsOrigin ? session('staffIdVq') : ''),
})

/** Shows what a record lacks. True when it may be sent. */
async function passes(state: RecordState, { missing, stop }: Check): Promise<boolean> {
  if (state.loading !== 'done') {
    toast('记录尚未加载成功，不能保存')
    return false
  }
  state.missing = new Set(missing)
  toast(stop)
  return !stop && mayDropDraft(state, '上传')
}

/** The check of a whole record; `verifier` is '' when a submission names none. */
function complete(state: RecordState, verifier?: string) {
  const { form: { byCode, saving: { resultsMissing, verifierMissing } } } = state
  if (verifier === '' && verifierMissing) return passes(state, { missing: ['handler'], stop: verifierMissing })
  if (state.mode === 'new' && byCode.has(secondInspector) && !state.values[secondInspector]) return passes(state, { missing: [secondInspector], stop: '请选择检验人员!' })
  return passes(state, requiredFieldsYz(state.form, reader(state), verifier, resultsMissing?.[state.mode === 'new' ? 'new' : 'changed']))
}

/** Sends a record. Once the server holds it, its draft goes, before another tap can follow. */
const send = (state: RecordState, save: () => Promise<Answer<unknown>>) =>
  waiting(async () => {
    const answer = await sendStep(save)
    if (answer.ok) await deleteDraft(state)
    return answer
  })

/** "上传记录" and "修改记录": saves the record and names nobody anew. */
export async function saveRecord(state: RecordState) {
  if (state.form.saving.savingSubmits && state.mode === 'inspector' && state.handler) return submitToVerifier(state)
  if (!(await complete(state))) return
  if (state.mode === 'new') return addRecord(state, '')
  if (await updateRecord(state, state.submittedTo, '')) toast(state.kind.words.changed)
}

/** "提交校核": the inspector's record goes to the chosen verifier. */
export async function submitToVerifier(state: RecordState) {
  const verifier = state.handler
  if (!(await complete(state, verifier))) return
  if (state.mode === 'new') return addRecord(state, verifier)
  if (!(await updateRecord(state, verifier, ''))) return
  if (state.form.saving.staysAfterSubmission) {
    state.submittedTo = verifier
    return toast(state.kind.words.changed)
  }
  toast('提交校核成功!')
  leave(state)
}

/** "提交审核": the verifier's record becomes a report for the chosen auditor. */
export async function submitToAuditor(state: RecordState) {
  const auditor = state.handler
  const { auditAsks } = state.form.saving
  const conclusion = conclusionMissing(state.form, reader(state), auditor, '请选择审核人!', auditAsks === 'conclusion' ? ['JYJL'] : undefined)
  if (!(await (auditAsks === 'everything' && auditor ? complete(state) : passes(state, conclusion)))) return
  if (!(await updateRecord(state, '', auditor))) return
  const agency = {
    JYJGMC: session('unitNameVq'),
    JYJGDZ: session('unitAddrVq'),
    JYJGYZBM: session('unitZipVq'),
    JYJGLXDH: session('unitTelVq'),
  }
  const { form, kind, code, year, key, verifier, verifiedOn } = state
  const steps = { year, key, verifier, verifiedOn, auditor, agency }
  const answer = await sendStep(() => kind.archive.report(form, reader(state), context(state), steps, code))
  if (!answer.ok) return toast(answer.message)
  toast('提交审核成功!')
  leave(state)
}

async function addRecord(state: RecordState, verifier: string) {
  if (state.unanswered && !(await findUploaded(state))) return
  if (state.code) {
    if (!(await updateRecord(state, verifier, ''))) return
  } else {
    const steps = { year: state.year, verifier }
    const answer = await send(state, () => state.kind.archive.add(state.form, reader(state), context(state), steps))
    if (!answer.ok) {
      state.unanswered ||= answer.why === 'failed'
      return toast(answer.message)
    }
  }
  toast(state.kind.words.added)
  findWindow(state.kind.picker)?.close()
  findWindow(state.kind.sheet)?.reload()
  leave(state)
}

/** Sends the record with the staff of this step alone; the verifier's saves carry the verifier's own name and date. */
async function updateRecord(state: RecordState, chosenVerifier: string, auditor: string): Promise<boolean> {
  const verifying = state.mode === 'verifier'
  const standing = auditor && state.form.saving.stampsOnlyWhenEmpty ? state.verifiedOn : ''
  const steps = {
    code: state.code,
    key: state.key,
    verifier: verifying ? state.verifier : chosenVerifier,
    verifiedOn: verifying ? standing || getNowFormatDate() : '',
    auditor,
  }
  const answer = await send(state, () => state.kind.archive.update(state.form, reader(state), context(state), steps))
  if (!answer.ok) {
    toast(answer.message)
    return false
  }
  if (verifying) state.verifiedOn = steps.verifiedOn
  state.unsaved = false
  return true
}

/** Closes the page, whatever it holds, and shows the list that it came from anew. */
export function leave(state: RecordState) {
  const { page, kind, mode } = state
  state.unsaved = false
  const opener = mode === 'verifier' ? kind.verification : mode === 'inspector' || page.param('modalFlag') ? kind.sheet : kind.picker
  findWindow(opener)?.reload()
  page.close()
}
