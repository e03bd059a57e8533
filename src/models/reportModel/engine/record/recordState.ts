import { inject, reactive, toRaw, type InjectionKey } from 'vue'
import { session } from '@/common/session'
import { mayLose, toast } from '@/host/dialogs'
import { useWindow, type AppWindow } from '@/host/windows'
import { dated, isEmpty, objection } from '../form/check'
import { enter as enterInto } from '../form/entered'
import { readerOf, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { codesAt, codeAndCell } from '../form/places'
import { decides, type Entries } from '../form/reconcile'
import { entriesIn } from '../form/rows'
import type { Mode } from '../form/saving'
import { codesIn } from '../form/sections'
import { blankValues } from '../form/stored'
import { kindOf, type InspectionKind } from './kinds'

/** An open record: its values, the people it names, and what the page must know of it. */
export interface RecordState extends Entries {
  form: RecordForm
  page: AppWindow
  kind: InspectionKind
  mode: Mode
  /** The code of an existing record. */
  code: string
  /** Nothing is saved before the record or its pre-fill has been read. A record that did not come may show its draft. */
  loading: 'running' | 'done' | 'failed' | 'draft'
  /** Why the record did not load. */
  trouble: string
  /** The place of the latest entry, with the record before and after it. */
  latest?: { place: string; before: Values; after: Values }
  /** Entries that no server and no draft holds yet. */
  unsaved: boolean
  /** The device has no room to put them aside, and has said so. */
  unkept?: boolean
  /** The record lies with its verifier. The device keeps what was entered here, and offers it once that has come back. */
  withheld: boolean
  /** The results are those of a firm's own report, and nobody else's yet. */
  selfChecked: boolean
  /** The page holds what the device's draft does, or what followed from it. */
  showsDraft: boolean
  /** Fields that the last save lacked, or that its person wants to look at again. */
  missing: Set<string>
  /** What the last save had cleared, and the server shows as it was: not every one takes an empty entry. */
  uncleared?: Values
  liftId: string
  /** The server's key of the record. */
  key: string
  inspector: string
  verifier: string
  verifiedOn: string
  /** Others' signatures, which stand until the verifier's own takes their place. */
  others: string[]
  /** Whom the next submission names. */
  handler: string
  /** With whom the record lies, where its page stays open after a submission. */
  submittedTo: string
  /** What a report was made of, and for whom, whose request has had no answer. */
  reported?: { values: Values; auditor: string }
  /** This page has sent the record with its auditor's name. */
  namesAuditor?: boolean
  /** The lift's report, as its row has named it at the last save. */
  report: string
  /** What the person has stood by as it is, though it contradicts itself. */
  stoodBy?: Values
  /** The year of the code that a new record or report gets; the server numbers it by itself without one. */
  year: string
  /** The currents that the chart draws: at first those of the source, then the record's own. */
  curve: string[]
}

export const stateKey: InjectionKey<RecordState> = Symbol('record')

/** The record that the page around a field shows. */
export const useRecord = () => inject(stateKey)!

export function openRecord(form: RecordForm): RecordState {
  const page = useWindow()
  const kind = kindOf(form.reportType)
  const code = page.param(kind.recordCode)
  return reactive({
    form,
    page,
    kind,
    mode: !code ? 'new' : page.param(kind.mode) === '2' ? 'verifier' : 'inspector',
    code,
    values: blankValues(form),
    loading: 'running',
    trouble: '',
    unsaved: false,
    withheld: false,
    known: [blankValues(form)],
    contested: {},
    selfChecked: false,
    showsDraft: false,
    missing: new Set<string>(),
    liftId: page.param('liftId'),
    key: '',
    inspector: code ? '' : session('staffIdVq'),
    verifier: '',
    verifiedOn: '',
    others: [],
    handler: '',
    submittedTo: '',
    report: '',
    year: '',
    curve: [],
  }) as RecordState
}

/** Only the record's own inspector passes it on to a verifier; a record without one is anybody's. */
export const mayPassOn = ({ mode, inspector }: RecordState) => mode !== 'inspector' || !inspector || inspector === session('staffIdVq')

/** What was found of an item needs that item, which may come with the record. */
export const hasItems = ({ loading, kind }: RecordState) => loading !== 'failed' || !kind.archive.ownItems

export const reader = ({ values }: RecordState) => readerOf(toRaw(values))

/** The record as a save is checked. */
export const checked = ({ values, mode, known }: RecordState) => dated(readerOf(values), mode === 'new' ? undefined : known[0]!.XCJYRQ)

/** Whether the last save lacked a field that is still empty, or wrong, or not to be cleared, or another's entry stands there. */
export function isMissing(state: RecordState, code: string) {
  const { missing, form, uncleared = {} } = state
  if (codesAt(state.contested).has(code)) return true
  if (!missing.has(code)) return false
  const field = form.byCode.get(code)!
  const read = checked(state)
  return isEmpty(field, read) || objection(field, read) !== '' || state.values[code] === uncleared[code]
}

/** A person's entry: the only thing that judges. It also decides what somebody else had entered there. */
export function enter(state: RecordState, place: string, entry: string) {
  const { values: now, form, latest } = toRaw(state)
  // Letter by letter, or key by key, it is one change of the record as it stood before, until anything else comes into that.
  const goesOn = latest?.place === place && Object.entries(now).every(([code, value]) => latest.after[code] === value)
  const before = goesOn ? latest.before : { ...now }
  const [code] = codeAndCell(place)
  const after = enterInto(form, before, place, entry, toast)
  Object.assign(state.values, after)
  if (decides(form.byCode.get(code))) delete state.contested[place]
  state.latest = { place, before, after }
  state.unsaved = true
}

/** A person decides where two entries differ: on one of them or on both, or he leaves what stands there. A row comes whole. */
export function settle(state: RecordState, place: string, entry?: string) {
  delete state.contested[place]
  // What he enters then is no correction of what he had entered before.
  delete state.latest
  state.unsaved = true
  if (entry !== undefined) for (const [at, part] of entriesIn(state.form, place, entry)) enter(state, at, part)
}

/** Asks before unsaved entries go. */
export const mayDiscard = async ({ unsaved, page }: RecordState, question: string, action: string) => !unsaved || mayLose(question, action, page)

export function recount(state: RecordState) {
  Object.assign(state.values, state.form.conclusion(state.form, reader(state)))
}

export function drawCurrents(state: RecordState) {
  state.curve = codesIn(state.form, 'currents').map((code) => state.values[code] ?? '')
}
