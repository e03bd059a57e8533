import { toRaw } from 'vue'
import { getNowFormatDate } from '@/common/dates'
import type { Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { alertDialog, confirmDialog, mayLose, toast } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { findWindow } from '@/host/windows'
import { checkForAudit, checkRecord, type Check } from '../form/check'
import { contradictions } from '../form/contradictions'
import { enter } from '../form/entered'
import type { Values } from '../form/fields'
import { entryAt } from '../form/places'
import { isSame, reconcile } from '../form/reconcile'
import { hiddenEntries } from '../form/sent'
import type { Stored } from './archive'
import { deleteDraft, mayDropDraft } from './drafts'
import { uploadDrawings } from './drawings'
import { reloadSaved, showRecord } from './loading'
import { entriesOf, showEntries } from './putAside'
import { mayPassOn, reader, type RecordState } from './recordState'
import type { RecordContext } from './requests'
import { contestedFirst, replaceStored, sendStep, stopped } from './sending'
import { findLift, findStanding, storedValues } from './standing'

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
  const isContested = Object.keys(state.contested).length > 0
  state.missing = new Set(missing)
  toast(isContested ? contestedFirst : stop)
  return !isContested && !stop && (await mayLeaveOut(state)) && mayDropDraft(state, '上传')
}

/** No server is told of landings that the lift doesn't have. A slip in their number must not cost what was found there. */
async function mayLeaveOut(state: RecordState): Promise<boolean> {
  const count = hiddenEntries(state.form, reader(state))
  return !count || mayLose(`层站数以外的层门还填写了 ${count} 处，上传后不再保留。确定上传吗？`, '上传', state.page)
}

/** Asks whoever passes on a record that contradicts itself whether he stands by it, with one question that names it all. */
async function standsBy(state: RecordState): Promise<boolean> {
  // He has answered, and tries again because there was no network.
  if (state.stoodBy && isSame(state.form, state.stoodBy, state.values)) return true
  const { conclusion, items, unexplained, places } = contradictions(state.form, reader(state))
  const doubts = [
    conclusion.length && `结论选为“合格”，按检验结果应为不合格：${conclusion.join('、')}。`,
    items.length && `${items.join('、')} 记有不合格内容，但没有判为不合格。`,
    unexplained.length && `${unexplained.join('、')} 判为不合格，但没有记下不合格内容。`,
  ].filter(Boolean)
  if (!doubts.length) return true
  if (await confirmDialog(doubts.join('\n'), '请核对', ['返回核对', '仍要提交'], state.page)) {
    state.stoodBy = { ...state.values }
    return true
  }
  // The page leads to the first of them.
  state.missing = new Set(places)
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

const says = ({ form }: RecordState, stored: Stored, values: Values) => isSame(form, values, storedValues(form, stored))

/** A new record isn't new any more where somebody else's stands. */
function joinStanding(state: RecordState) {
  if (state.mode !== 'new') return
  state.mode = 'inspector'
  findWindow(state.kind.picker)?.close()
  findWindow(state.kind.sheet)?.reload()
}

/** Shows the record as somebody else has left it. */
function takeOver(state: RecordState, stored: Stored) {
  const entries = entriesOf(state)
  const { unsaved, showsDraft, latest, known, contested } = toRaw(state)
  joinStanding(state)
  showRecord(state, stored)
  if (latest) {
    // Who then takes his latest entry back has changed nothing, whatever others have concluded there.
    const before = reconcile(state.form, { values: latest.before, known, contested }, { ...state.values }).values
    state.latest = { ...latest, before, after: enter(state.form, before, latest.place, entryAt(state.form, latest.after, latest.place)) }
  }
  showEntries(state, entries)
  Object.assign(state, { unsaved, showsDraft })
}

/** Tells an inspector whose record was submitted meanwhile what becomes of his entries. */
const withVerifierNote = '这份记录已经提交校核，退回之前只有校核人可以修改。您填写的内容留在本机，退回后可以继续。'

/** What becomes of an inspector's save: a submission that had no answer may have arrived, and any other leaves the record to its verifier. */
type Outlook = 'open' | 'arrived' | 'withheld'

const expected = (data: Outlook) => ({ ...done, data })

async function outlookOf(state: RecordState, stored: Stored, chosenVerifier?: string): Promise<Answer<Outlook>> {
  const { form, mode, verifier, known, values } = state
  if (!verifier || mode === 'verifier') return expected('open')
  if (known.length > 1 && chosenVerifier === verifier && says(state, stored, values)) return expected('arrived')
  if (form.saving.staysAfterSubmission && !textOf(stored.JHRQ)) return expected('open')
  // A record that has come back may still name its verifier: only the task tells, and without its answer nothing is sent.
  const lift = await findLift(state)
  return lift.ok ? expected(textOf(lift.data?.jhry) ? 'withheld' : 'open') : { ...lift, data: undefined }
}

/** Sends a record with the people of this step alone; the verifier's saves carry the verifier's own name and date. */
async function send(state: RecordState, chosenVerifier?: string, auditor = ''): Promise<boolean> {
  const { form, mode } = state
  const stamped = auditor && form.saving.stampsOnlyWhenEmpty && state.verifiedOn
  const verifiedOn = mode === 'verifier' ? stamped || getNowFormatDate() : ''
  let outlook = 'open' as Outlook
  const answer = await replaceStored<Stored>(state, {
    // Nothing comes between the look at the record and its save.
    async find() {
      const failure = await uploadDrawings(state)
      if (failure) return failure
      const standing = await findStanding(state)
      if (!standing.data) return standing
      const answer = await outlookOf(state, standing.data, chosenVerifier)
      if (!answer.ok) return { ...answer, data: undefined }
      outlook = answer.data
      return outlook === 'withheld' ? stopped : standing
    },
    isKnown: (stored) => state.known.some((record) => says(state, stored, record)),
    takeOver: (stored) => takeOver(state, stored),
    async save() {
      const verifier = mode === 'verifier' ? state.verifier : (chosenVerifier ?? state.submittedTo)
      const answer = outlook === 'arrived' ? done : await store(state, { verifier, verifiedOn, auditor })
      if (!answer.ok) return answer
      state.verifiedOn = verifiedOn
      await deleteDraft(state)
      return answer
    },
  })
  if (outlook === 'withheld') {
    state.withheld = true
    joinStanding(state)
    await alertDialog(withVerifierNote, '已提交校核', state.page)
  } else if (!answer.ok) toast(answer.message)
  return answer.ok
}

/** Whether "修改记录" passes the record on: it lacks nothing that its chosen verifier needs. */
function submitsBySaving(state: RecordState): boolean {
  const { form, mode, handler } = state
  if (!form.saving.savingSubmits || mode !== 'inspector' || !handler || !mayPassOn(state)) return false
  return !checkRecord(form, reader(state), mode, handler).stop
}

/** "上传记录" and "修改记录": saves the record and names nobody anew. */
export async function saveRecord(state: RecordState) {
  if (submitsBySaving(state)) return submitToVerifier(state)
  if (!(await passes(state, checkRecord(state.form, reader(state), state.mode, state.submittedTo || undefined)))) return
  if (state.mode === 'new') return addRecord(state, '')
  if (await send(state)) await goOn(state)
}

/** "提交校核": the inspector's record goes to the chosen verifier. */
export async function submitToVerifier(state: RecordState) {
  const verifier = state.handler
  if (!(await passes(state, checkRecord(state.form, reader(state), state.mode, verifier))) || !(await standsBy(state))) return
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
  if (!(await passes(state, checkForAudit(state.form, reader(state), auditor))) || !(await standsBy(state))) return
  if (!(await send(state, '', auditor))) return
  const agency = {
    JYJGMC: session('unitNameVq'),
    JYJGDZ: session('unitAddrVq'),
    JYJGYZBM: session('unitZipVq'),
    JYJGLXDH: session('unitTelVq'),
  }
  const { form, kind, code, year, key, verifier, verifiedOn } = state
  const steps = { year, key, verifier, verifiedOn, auditor, agency }
  const answer = await sendStep(state.page, () => kind.archive.report(form, reader(state), context(state), steps, code))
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

/** Closes the page and shows the list that it came from anew. Of what the page holds, the device keeps only what waits for a withheld record. */
export function leave(state: RecordState) {
  const { page, kind, mode } = state
  state.unsaved &&= state.withheld
  const opener = mode === 'verifier' ? kind.verification : mode === 'inspector' || page.param('modalFlag') ? kind.sheet : kind.picker
  findWindow(opener)?.reload()
  page.close()
}
