import { inject, reactive, toRaw, type InjectionKey } from 'vue'
import { session } from '@/common/session'
import { mayLose, toast } from '@/host/dialogs'
import { useWindow, type AppWindow } from '@/host/windows'
import { isEmpty, objection } from '../form/check'
import { readerOf, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { change } from '../form/reactions'
import type { Mode } from '../form/saving'
import { codesIn } from '../form/sections'
import { blankValues } from '../form/stored'
import { kindOf, type InspectionKind } from './kinds'
import type { Knowing } from './sending'

/** An open record: its values, the people it names, and what the page must know of it. */
export interface RecordState extends Knowing {
  form: RecordForm
  page: AppWindow
  kind: InspectionKind
  mode: Mode
  /** The code of an existing record. */
  code: string
  values: Values
  /** Nothing is saved before the record or its pre-fill has been read. A record that did not come may show its draft. */
  loading: 'running' | 'done' | 'failed' | 'draft'
  /** Why the record did not load. */
  trouble: string
  /** Entries that no server and no draft holds yet. */
  unsaved: boolean
  /** What the page showed before anybody entered anything. */
  began: Values
  /** The page holds what the device's draft does, or what followed from it. */
  showsDraft: boolean
  /** Fields that the last save lacked. */
  missing: Set<string>
  liftId: string
  /** The server's key of the record. */
  key: string
  inspector: string
  verifier: string
  verifiedOn: string
  /** Whom the next submission names. */
  handler: string
  /** The verifier who has got the record from this page, where that stays open. */
  submittedTo: string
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
    began: {},
    showsDraft: false,
    missing: new Set<string>(),
    liftId: page.param('liftId'),
    key: '',
    inspector: code ? '' : session('staffIdVq'),
    verifier: '',
    verifiedOn: '',
    handler: '',
    submittedTo: '',
    known: '',
    year: '',
    curve: [],
  }) as RecordState
}

export const reader = ({ values }: RecordState) => readerOf(toRaw(values))

/** Whether the last save lacked a field that is still empty, or wrong. */
export function isMissing({ missing, values, form }: RecordState, code: string) {
  if (!missing.has(code)) return false
  const field = form.byCode.get(code)!
  const read = readerOf(values)
  return isEmpty(field, read) || objection(field, read) !== ''
}

/** A person's entry: the only thing that judges. */
export function enter(state: RecordState, code: string, value: string) {
  Object.assign(state.values, change(state.form, toRaw(state.values), code, value, toast))
  state.unsaved = true
}

/** Asks before unsaved entries go. */
export const mayDiscard = async ({ unsaved }: RecordState, question: string, action: string) => !unsaved || mayLose(question, action)

export function recount(state: RecordState) {
  Object.assign(state.values, state.form.conclusion(state.form, reader(state)))
}

export function drawCurrents(state: RecordState) {
  state.curve = codesIn(state.form, 'currents').map((code) => state.values[code] ?? '')
}
