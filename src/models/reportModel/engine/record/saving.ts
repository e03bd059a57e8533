import { toRaw } from 'vue'
import { getNowFormatDate } from '@/common/dates'
import type { Answer } from '@/common/postAjax'
import { session } from '@/common/session'
import { alertDialog, confirmDialog, mayLose, toast, waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { findWindow } from '@/host/windows'
import { checkForAudit, checkRecord, type Check } from '../form/check'
import { contradictions } from '../form/contradictions'
import { enter } from '../form/entered'
import type { Values } from '../form/fields'
import { entryAt } from '../form/places'
import { isHeld, isKnown, isSame, reconcile } from '../form/reconcile'
import { withoutGaps } from '../form/rows'
import { hiddenEntries } from '../form/sent'
import type { Stored } from './archive'
import { deleteDraft, mayDropDraft } from './drafts'
import { uploadDrawings } from './drawings'
import { reloadSaved, showRecord } from './loading'
import { entriesOf, showEntries } from './putAside'
import { checked, mayPassOn, reader, type RecordState } from './recordState'
import type { RecordContext } from './requests'
import { contestedFirst, entriesNote, refused, replaceStored, sendStep, stopped } from './sending'
import { signForStaff } from './staff'
import { fetchRecord, findLift, findStanding, holderOf, isReplaced, storedValues, type Row } from './standing'
import { checkReport } from './workflow'

const done = { ok: true, data: null, message: '' } as const

const context = (state: RecordState): RecordContext => ({
  staffId: session('staffIdVq'),
  unitId: session('unitIdVq'),
  regionCode: session('regionCodeVq'),
  sinfoId: state.page.param('sinfoId'),
  liftId: state.liftId,
  reportUrl: state.page.param('reportUrl'),
  // An earlier program didn't name an inspector without a signature.
  inspector: state.inspector || (state.mode !== 'verifier' || state.form.saving.tellsOrigin ? session('staffIdVq') : ''),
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

/** What a page shows of its record, and what becomes of that where others have changed it. */
const shownRecord = (state: RecordState) => ({
  isKnown: (stored: Stored) => isKnown(state.form, state.known, storedValues(state.form, stored)),
  takeOver: (stored: Stored) => takeOver(state, stored),
})

/** Tells who saves a record that has moved on meanwhile what becomes of his entries. */
const movedOn = {
  inspector: ['这份记录已经提交校核，退回之前只有校核人可以修改。您填写的内容留在本机，退回后可以继续。', '已提交校核'],
  /** It doesn't come back from its verifier. */
  forGood: ['这份记录已经提交校核，不再退回，只有校核人可以修改。需要更正的内容，请告诉校核人。', '已提交校核'],
  verifier: ['这份记录已经生成检验报告，退回之前不能修改。您填写的内容留在本机，退回后可以继续。', '已提交审核'],
} as const

/** What becomes of a save: a step that had no answer may have arrived, and any other leaves the record to whoever has it now. */
type Outlook = 'open' | 'arrived' | 'withheld'

/** Whom a save passes the record on to. */
interface Next {
  verifier?: string
  auditor?: string
}

function outlookOf(state: RecordState, stored: Stored, lift: Row, { verifier, auditor }: Next): Outlook {
  const { form, mode, kind, known, values, reported } = state
  if (mode === 'verifier') {
    const stage = Number(textOf(lift.stastState))
    const isReported = isReplaced(lift[kind.reported], state.report)
    // The row of a re-inspection may not tell how far it has come, but it names the report.
    if (!stage) return reported && isReported ? 'withheld' : 'open'
    // A server may move the lift on with the record that names its auditor, and the report has yet to come.
    if (stage < 4 || (stage === 4 && state.namesAuditor && !isReported)) return 'open'
    return reported && reported.auditor === auditor && isSame(form, reported.values, values) ? 'arrived' : 'withheld'
  }
  const holder = holderOf(stored, lift)
  if (!holder) return 'open'
  if (known.length > 1 && verifier === holder && isHeld(form, values, storedValues(form, stored))) return 'arrived'
  return form.saving.staysAfterSubmission && !textOf(stored.JHRQ) && !textOf(lift[kind.reported]) ? 'open' : 'withheld'
}

/** Sends a record with the people of this step alone; the verifier's saves carry the verifier's own name and date. */
async function send(state: RecordState, next: Next = {}): Promise<Outlook | ''> {
  const { form, mode, kind } = state
  const { auditor = '' } = next
  const stamped = auditor && form.saving.stampsOnlyWhenEmpty && state.verifiedOn
  const verifiedOn = mode === 'verifier' ? stamped || getNowFormatDate(true) : ''
  let outlook = 'open' as Outlook
  const answer = await replaceStored<Stored>(state, {
    ...shownRecord(state),
    // Nothing comes between the look at the record and its save.
    async find() {
      // Another's signature doesn't go out because somebody was faster than the answer, or had no network when the page opened.
      const signed = signForStaff(state)
      const failure = await uploadDrawings(state)
      if (failure) return failure
      // Both at once, as over a weak signal each answer takes its time.
      const asked = state.code ? fetchRecord(state, state.code) : undefined
      const lift = await findLift(state)
      // Not every server tells a verifier of the task, and his record names him.
      if (!lift.ok && !(mode === 'verifier' && lift.why === 'refused')) return { ...lift, data: undefined }
      const standing = await findStanding(state, lift.data, asked)
      if (!standing.data) return standing
      await signed
      outlook = outlookOf(state, standing.data, lift.data ?? {}, next)
      if (outlook === 'withheld') return stopped
      // Nothing is sent any more. A server may have kept what an empty entry was to replace.
      if (outlook === 'arrived') return done
      state.report = textOf(lift.data?.[kind.reported])
      if (mode !== 'verifier' && lift.data) state.submittedTo = holderOf(standing.data, lift.data)
      return standing
    },
    async save() {
      // The page may not have known that it lies with somebody, and then it lacks no more than its submission did.
      const { missing = [], stop = '' } = state.submittedTo ? checkRecord(form, checked(state), mode, state.submittedTo) : {}
      if (stop) {
        state.missing = new Set(missing)
        return refused(stop)
      }
      const verifier = mode === 'verifier' ? state.verifier : next.verifier || state.submittedTo
      if (auditor) state.namesAuditor = true
      const answer = outlook === 'arrived' ? done : await store(state, { verifier, verifiedOn, auditor })
      if (!answer.ok) return answer
      state.verifiedOn = verifiedOn
      await deleteDraft(state)
      return answer
    },
  })
  if (outlook === 'withheld') {
    const moved = mode === 'verifier' ? mode : form.saving.staysWithVerifier ? 'forGood' : 'inspector'
    state.withheld = moved !== 'forGood'
    const [text, title] = movedOn[moved]
    joinStanding(state)
    await alertDialog(text, title, state.page)
  } else if (!answer.ok) toast(answer.message)
  return answer.ok ? outlook : ''
}

/** Whether "修改记录" passes the record on: it lacks nothing that its chosen verifier needs. */
function submitsBySaving(state: RecordState): boolean {
  const { form, mode, handler } = state
  if (!form.saving.savingSubmits || mode !== 'inspector' || !handler || !mayPassOn(state)) return false
  return !checkRecord(form, checked(state), mode, handler).stop
}

/** "上传记录" and "修改记录": saves the record and names nobody anew. */
export async function saveRecord(state: RecordState) {
  if (submitsBySaving(state)) return submitToVerifier(state)
  if (!(await passes(state, checkRecord(state.form, checked(state), state.mode)))) return
  if (state.mode === 'new') return addRecord(state, '')
  const [before = {}] = toRaw(state).known
  if (await send(state)) await goOn(state, before)
}

/** "提交校核": the inspector's record goes to the chosen verifier. */
export async function submitToVerifier(state: RecordState) {
  const verifier = state.handler
  if (!(await passes(state, checkRecord(state.form, checked(state), state.mode, verifier))) || !(await standsBy(state))) return
  if (state.mode === 'new') return addRecord(state, verifier)
  const [before = {}] = toRaw(state).known
  if (!(await send(state, { verifier }))) return
  if (state.form.saving.staysAfterSubmission) {
    state.submittedTo = verifier
    return goOn(state, before)
  }
  toast('提交校核成功!')
  leave(state)
}

/** "提交审核": the verifier's record becomes a report for the chosen auditor. */
export async function submitToAuditor(state: RecordState) {
  const auditor = state.handler
  if (!(await passes(state, checkForAudit(state.form, checked(state), auditor))) || !(await standsBy(state))) return
  const outlook = await send(state, { auditor })
  if (!outlook) return
  if (outlook === 'arrived') return passedOn(state)
  const agency = {
    JYJGMC: session('unitNameVq'),
    JYJGDZ: session('unitAddrVq'),
    JYJGYZBM: session('unitZipVq'),
    JYJGLXDH: session('unitTelVq'),
  }
  const { form, kind, code, year, key, verifier, verifiedOn } = state
  const steps = { year, key, verifier, verifiedOn, auditor, agency }
  const values = { ...state.values }
  const answer = await sendStep(state.page, () => kind.archive.report(form, reader(state), context(state), steps, code))
  if (answer.ok) return passedOn(state)
  // It may have arrived all the same.
  state.reported = answer.why === 'failed' ? { values, auditor } : undefined
  toast(answer.message)
}

function passedOn(state: RecordState) {
  toast('提交审核成功!')
  leave(state)
}

/** "记录退回": the record goes back to its inspector, as its verifier has read it. */
export async function returnRecord(state: RecordState, reason = '') {
  if (state.loading !== 'done') return toast('记录尚未加载成功，不能退回')
  const shown = { ...shownRecord(state), find: () => findStanding(state), note: () => entriesNote(state) }
  if (await checkReport('returnRecord', state.page, state.kind, { reason, shown })) leave(state)
}

async function addRecord(state: RecordState, verifier: string) {
  if (!(await send(state, { verifier }))) return
  toast(state.kind.words.added)
  findWindow(state.kind.picker)?.close()
  findWindow(state.kind.sheet)?.reload()
  leave(state)
}

async function goOn(state: RecordState, before: Values) {
  const sent = withoutGaps(state.form, state.values)
  // A record that lies with somebody may stay there, whoever was chosen since.
  const asked = state.submittedTo ? waiting(() => findLift(state), { page: state.page }) : undefined
  const stored = await reloadSaved(state)
  const lift = await asked
  const holder = stored && lift?.data && holderOf(stored, lift.data)
  if (holder) Object.assign(state, { submittedTo: holder, handler: holder })
  const uncleared = state.form.fields.map(({ code }) => code).filter((code) => before[code] && !sent[code] && state.values[code] === before[code])
  state.uncleared = Object.fromEntries(uncleared.map((code) => [code, before[code]!]))
  if (!uncleared.length) return toast(state.kind.words.changed)
  state.missing = new Set(uncleared)
  toast(`有 ${uncleared.length} 处清除的内容服务器仍然保留，已经标出，请核对。`)
}

/** Closes the page and shows the list that it came from anew. Of what the page holds, the device keeps only what waits for a withheld record. */
export function leave(state: RecordState) {
  const { page, kind, mode } = state
  state.unsaved &&= state.withheld
  const opener = mode === 'verifier' ? kind.verification : mode === 'inspector' || page.param('modalFlag') ? kind.sheet : kind.picker
  findWindow(opener)?.reload()
  page.close()
}
