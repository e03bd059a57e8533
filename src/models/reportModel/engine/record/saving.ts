import { getNowFormatDate } from '@/common/dates'
import type { Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { alertDialog, toast } from '@/host/dialogs'
import { findWindow } from '@/host/windows'
import { checkForAudit, checkRecord, type Check } from '../form/check'
import { deleteDraft, mayDropDraft } from './drafts'
import { uploadDrawings } from './drawings'
import { reloadSaved } from './loading'
import { reader, type RecordState } from './recordState'
import type { RecordContext } from './requests'
import { insists, knows, learn, replaceStored, sendStep, startAnew } from './sending'
import { findStanding, recordTrace } from './standing'

const done = { ok: true, data: null, message: '' } as const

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

/** Leaves the choice to whoever would replace what somebody else has changed; a report is only made of what its verifier has seen. */
async function mayReplace({ mode, page, kind, code }: RecordState): Promise<boolean> {
  if (mode === 'verifier') await alertDialog('该记录在本页打开后有改动。请核对重新加载的记录，再继续。', '内容有改动')
  else if (await insists()) return true
  findWindow(kind.picker)?.close()
  findWindow(kind.sheet)?.reload()
  startAnew(page, { [kind.recordCode]: code })
  return false
}

interface People {
  verifier: string
  verifiedOn: string
  auditor: string
}

function store(state: RecordState, people: People): Promise<Answer<unknown>> {
  const { form, kind: { archive }, code, key, year } = state
  const record = [form, reader(state), context(state)] as const
  return code ? archive.update(...record, { code, key, ...people }) : archive.add(...record, { year, verifier: people.verifier })
}

/** Sends a record with the people of this step alone; the verifier's saves carry the verifier's own name and date. */
async function send(state: RecordState, chosenVerifier?: string, auditor = ''): Promise<boolean> {
  const verifying = state.mode === 'verifier'
  const stamped = auditor && state.form.saving.stampsOnlyWhenEmpty && state.verifiedOn
  const verifiedOn = verifying ? stamped || getNowFormatDate() : ''
  let arrived = ''
  const answer = await replaceStored(state, {
    async find() {
      const { code, verifier } = state
      const found = await findStanding(state)
      if (found.data && knows(state, found.data) && (!code || (state.verifier && state.verifier !== verifier))) {
        // An upload or a submission without an answer has arrived, and its draft has done its work.
        arrived = found.data
        state.unsaved = true
        await deleteDraft(state)
      }
      return found
    },
    async save() {
      const failure = await uploadDrawings(state)
      if (failure) return failure
      const sent = await recordTrace(state.form, state.values)
      const verifier = verifying ? state.verifier : (chosenVerifier ?? state.submittedTo)
      learn(state, sent)
      // What has arrived as it stands may be with its verifier by now, and is not sent again.
      const answer = arrived === sent && verifier === state.verifier ? done : await store(state, { verifier, verifiedOn, auditor })
      if (!answer.ok) return answer
      Object.assign(state, { known: sent, verifiedOn, unsaved: false })
      // Before another tap can follow.
      await deleteDraft(state)
      return answer
    },
    mayReplace: () => mayReplace(state),
  })
  if (!answer.ok) toast(answer.message)
  return answer.ok
}

/** "上传记录" and "修改记录": saves the record and names nobody anew. */
export async function saveRecord(state: RecordState) {
  if (state.form.saving.savingSubmits && state.mode === 'inspector' && state.handler) return submitToVerifier(state)
  if (!(await passes(state, checkRecord(state.form, reader(state), state.mode, state.submittedTo || undefined)))) return
  if (state.mode === 'new') return addRecord(state, '')
  if (await send(state)) await goOn(state)
}

/** "提交校核": the inspector's record goes to the chosen verifier. */
export async function submitToVerifier(state: RecordState) {
  const verifier = state.handler
  if (!(await passes(state, checkRecord(state.form, reader(state), state.mode, verifier)))) return
  if (state.mode === 'new') return addRecord(state, verifier)
  if (!(await send(state, verifier))) return
  if (state.form.saving.staysAfterSubmission) {
    state.submittedTo = verifier
    return goOn(state)
  }
  toast('提交校核成功!')
  leave(state)
}

/** "提交审核": the verifier's record becomes a report for the chosen auditor. */
export async function submitToAuditor(state: RecordState) {
  const auditor = state.handler
  if (!(await passes(state, checkForAudit(state.form, reader(state), auditor)))) return
  if (!(await send(state, '', auditor))) return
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
  if (!(await send(state, verifier))) return
  toast(state.kind.words.added)
  findWindow(state.kind.picker)?.close()
  findWindow(state.kind.sheet)?.reload()
  leave(state)
}

async function goOn(state: RecordState) {
  await reloadSaved(state)
  toast(state.kind.words.changed)
}

/** Closes the page, whatever it holds, and shows the list that it came from anew. */
export function leave(state: RecordState) {
  const { page, kind, mode } = state
  state.unsaved = false
  const opener = mode === 'verifier' ? kind.verification : mode === 'inspector' || page.param('modalFlag') ? kind.sheet : kind.picker
  findWindow(opener)?.reload()
  page.close()
}
