import { defineComponent, onBeforeUnmount } from 'vue'
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { askBeforeLeaving } from '@/host/askBeforeLeaving'
import { runUndrawn } from '@/host/undrawnWindows'
import { findWindow, frames, openWindow } from '@/host/windows'
import { Refusal } from '../../../../../server/operation.ts'
import { operations } from '../../../../../server/operations.ts'
import { other } from '../../../../../server/other.ts'
import { documentOf, takeStep } from '../../../../../server/road.ts'
import { createState, type LiftRow, type Staff } from '../../../../../server/state.ts'
import { liftRecordDJ } from '../../140000/periodicTraction'
import type { LandingField, Values } from '../form/fields'
import { recordForm, vary, withItems } from '../form/form'
import { cellsOf } from '../form/landings'
import { inFirstDays } from '../form/meanings'
import { inOtherLetters } from '../form/otherLetters'
import { fetchDraft, storeDraft } from './drafts'
import { useOpenedRecord } from './opening'
import { enter, mayDiscard, settle } from './recordState'
import { leave, returnRecord, saveRecord, submitToAuditor, submitToVerifier } from './saving'

/**
 * People act at random on one record, while answers get lost and phones end the app without a word.
 * Nothing that a person has entered may disappear without his having seen it.
 */

interface Entry {
  place: string
  value: string
  /** The draft on the phone has it, too. */
  stored?: boolean
}

/** A phone, and what it and its owner remember when the app has ended. */
interface Phone {
  name: string
  owner: Staff
  online: boolean
  storage: Map<string, string>
  draft?: Values
  /** The lift as the task sheet has last shown it. */
  lift: LiftRow
  /** Hears when the phone hides the app. */
  app: EventTarget
  page?: ReturnType<typeof openPage>
  /** The record as the server has last told it, and what was sent since without an answer. */
  known: Values[]
  knownBefore: Values[]
  /** The turn in which it was last asked, and whether it has told anything new then, or in the ones before that came to nothing. */
  asked?: number
  hasNews?: boolean
  cameToNothing?: boolean
  /** What was entered here, as long as the server has not told it. */
  entered: Entry[]
  /** What the page has shown, with its place. */
  seen: Set<string>
}

const { sections, ...parts } = vary(liftRecordDJ, { change: { XCJYRQ: { preset: '2099-01' } } })
/** A short form makes quick walks. */
const short = withItems(
  recordForm({ ...parts, sections: sections.filter(({ kind }) => ['cover', 'items', 'landings', 'notes'].includes(kind)) }),
  liftRecordDJ.items.filter(({ number }) => number === '2.8'),
)
/** Region 320000 leaves the page open after its submission. */
const staying = vary(short, { saving: { staysAfterSubmission: true } })
let form = short
const table = form.byCode.get('F2') as LandingField

/** Where people enter something: a result, a text, a date in place of a month, and two cells of the table. */
const places = ['P2_8_4', 'F4', 'XCJYRQ', 'F2 61', 'F2 62']

/** What an entry says, line by line: the server writes it in other letters. */
const read = (entry = '') => entry.trim().split(/\r?\n/).map((line) => (/^[\d.]+$/.test(line) ? String(Number(line)) : line)).join('\n')

function at(values: Values, place: string): string {
  const [code = '', cell] = place.split(' ')
  const { [code]: value = '' } = served === operations ? inFirstDays(form, values) : values
  return read(cell ? cellsOf(table, value)[Number(cell)] : value)
}

/** The phones, and the one whose turn it is. */
let phones: Phone[] = []
let phone: Phone
let turn = 0
let log: string[] = []
let fault = ''

let { random, pick } = choices(1)
const chance = (part: number) => random() < part

// What a page meets on its phone.

vi.mock('@/host/storage', () => {
  const storage = {
    get: (key: string) => phone.storage.get(key) ?? '',
    set: (key: string, value: string) => void phone.storage.set(key, value),
    remove: (key: string) => void phone.storage.delete(key),
  }
  return { appStorage: storage, pageStorage: storage }
})
vi.mock('@/common/reportTables', () => ({
  createTable: async () => undefined,
  firstRow: async (name: string) => ({ liftAllReport: phone.draft, taskZjReport: selfCheck.fields })[name],
  replaceRows: async (_: string, __: object, [row]: Values[]) => void (phone.draft = row),
  deleteRows: async () => void (phone.draft = undefined),
}))
vi.mock('@/host/dialogs', () => ({
  toast(text: string) {
    if (text) log.push(`  ${text}`)
    const { [text]: stage = lift.stage } = arrivals
    if (stage !== lift.stage && !hasEnded()) fault ||= `${phone.name} reads "${text}", and the lift stands at ${lift.stage}`
  },
  async alertDialog(text: string, title: string) {
    log.push(`  ${text}`)
    // The page has not shown what it was told.
    if (title === '已提交校核') phone.known = phone.knownBefore
    else if (!phone.hasNews) fault ||= `${phone.name} is stopped by a change that nobody has made`
  },
  confirmDialog: (question: string, _: string, buttons: [string, string]) => answer(question, buttons),
  mayLose: (question: string, action: string) => answer(question, ['继续填写', action]),
  waiting: (work: () => Promise<unknown>) => work(),
}))
vi.mock('@/host/http', () => ({ post: (path: string, body: URLSearchParams) => request(path.trim(), body) }))

const listen: EventTarget['addEventListener'] = (...listener) => phone.app.addEventListener(...listener)
vi.stubGlobal('document', { addEventListener: listen })
vi.stubGlobal('addEventListener', listen)
vi.stubGlobal('setInterval', (act: () => void) => {
  const clock = new AbortController()
  phone.app.addEventListener('clock', act, clock)
  return clock
})
vi.stubGlobal('clearInterval', (clock: AbortController) => clock.abort())
// What a page does a second later would happen in another phone's turn on a busy machine. Its clock does the same.
const soon = setTimeout
vi.stubGlobal('setTimeout', (act: () => void, ms = 0) => (ms < 1000 ? soon(act, ms) : undefined))

const tick = () => new Promise(setImmediate)

/** Between two of its steps the phone hides the app and ends it, or dies. What still runs then reaches neither the phone nor the server. */
async function end() {
  await tick()
  if (hasEnded()) return
  phone.app.dispatchEvent(new Event(turn % 3 ? 'visibilitychange' : 'clock'))
  phone = { ...phone, storage: new Map(phone.storage), online: false }
}
const hasEnded = () => !phones.includes(phone)

async function answer(question: string, [no, yes]: [string, string]): Promise<boolean> {
  if (hasEnded()) return false
  const given = chance(0.05) ? 'the app ends' : pick([no, yes])
  log.push(`  ${question} ${given}`)
  if (given === 'the app ends') await end()
  if (given !== yes) return false
  // Some answers let entries go: those of a draft that the page doesn't show, or those that no draft has.
  if (question.includes('本页没有获取过')) phone.entered = phone.entered.filter((entry) => !entry.stored || isShown(entry))
  else if (/不再保留|不能恢复|替换|确定返回/.test(question)) phone.entered = phone.entered.filter((entry) => entry.stored)
  return true
}

const noNetwork = new Error('no network')
vi.spyOn(console, 'error').mockImplementation((...about) => void (about.includes(noNetwork) || (fault ||= about.join(' '))))

async function request(path: string, body: URLSearchParams) {
  if (hasEnded()) throw noNetwork
  const fields = Object.fromEntries(body)
  if (phone.asked !== turn) Object.assign(phone, { asked: turn, hasNews: phone.hasNews && phone.cameToNothing, cameToNothing: false })
  const reply = phone.online && chance(0.97) ? operate(path, fields) : undefined
  if (reply && chance(0.97)) {
    if (fields.REPORTCODE === lift.recordCode) hear(recordOf())
    return { status: 200, body: reply }
  }
  phone.cameToNothing = true
  log.push(`  ${path.slice(path.lastIndexOf('/') + 1)} ${reply ? 'is answered in vain' : 'never arrives'}`)
  if (fields.JYRY && fields.REPORTTYPE === String(form.reportType)) {
    phone.known.push(fields)
    // The server may hold the month that it was sent so.
    phone.seen.add(`XCJYRQ${at(inFirstDays(form, fields), 'XCJYRQ')}`)
  }
  if (chance(0.3)) await end()
  throw noNetwork
}

function hear(record: Values) {
  phone.hasNews ||= JSON.stringify(record) !== JSON.stringify(phone.known[0])
  phone.knownBefore = phone.known
  phone.known = [record]
}

// The practice server, with one lift.

let served = operations
const state = createState()
const lift = state.rows.find((row) => row.lift.unitId.startsWith('32'))!
const untouched = { ...lift }
const selfCheck = documentOf(state, lift.testCode) as { fields: Values }
Object.assign(state, { rows: [lift], lifts: [lift.lift], tasks: [lift.task], sites: [] })
const [inspector, verifier, auditor, , colleague] = state.staff.filter(({ unitId }) => unitId === lift.lift.unitId) as [Staff, Staff, Staff, Staff, Staff]

const recordOf = () => ({ ...documentOf(state, lift.recordCode)?.fields }) as Values

function operate(path: string, fields: Values) {
  const [record, report] = [recordOf(), lift.reportCode]
  try {
    // This one holds a month as its first day.
    const reply = served[path]!(served === operations ? inFirstDays(form, fields) : fields, phone.owner, state) ?? null
    const data = served === operations && fields.REPORTCODE === lift.recordCode && path.includes('/query') ? inOtherLetters(form, reply as Values, choices(turn)) : reply
    if (!path.includes('/query')) judgeSave(record)
    if (lift.reportCode && lift.reportCode !== report) judgeReport()
    return structuredClone({ flag: '1', data, message: '' })
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return { flag: '0', data: null, message: error.message }
  }
}

// What must never happen.

/** What a step says once it is done, and where the lift stands then. */
const arrivals: Record<string, number> = { '提交校核成功!': 3, '提交审核成功!': 4, '记录退回成功!': 2 }

/** What the page showed when its button was tapped. */
let shown: Values = {}

/** Who replaces something must have seen it. */
function judgeSave(before: Values) {
  const now = recordOf()
  for (const place of places) {
    const [was, is] = [at(before, place), at(now, place)]
    if (was && was !== is && !phone.seen.has(place + was)) fault ||= `${phone.name} has replaced ${place} "${was}" by "${is}" and never seen it`
  }
  if (now.P2_8_4 === '2' && now.JYJL === '1') fault ||= `${phone.name} lets the lift pass with ×`
}

function judgeReport() {
  const report = documentOf(state, lift.reportCode)!.fields as Values
  for (const code of ['P2_8_4', 'JYJL']) if (report[code] !== shown[code]) fault ||= `the report says ${code} "${report[code]}", and its verifier has seen "${shown[code]}"`
}

/** Notes of two people may both stay. */
const says = (stored: string | undefined, { value }: Entry) => read(stored).split('\n').includes(value)
const holds = (values: Values, contested: Values, entry: Entry) => says(at(values, entry.place), entry) || says(contested[entry.place], entry)
const isShown = (entry: Entry) => phone.page !== undefined && holds(phone.page.record.values, phone.page.record.contested, entry)
const isKept = (kept: Values, entry: Entry) => holds(kept, (JSON.parse(kept.origin!) as { contested: Values }).contested, entry)

/** What was entered is on the page, on the phone or on the server. */
function judgeEntered() {
  const putAside = [...phone.storage.values()].filter((text) => text.startsWith('{')).map((text) => (JSON.parse(text) as { entries: Values }).entries)
  const kept = [...putAside, ...(phone.draft ? [phone.draft] : [])]
  phone.entered = phone.entered.filter((entry) => {
    const isHere = isShown(entry) || kept.some((values) => isKept(values, entry))
    if (!isHere && !says(at(recordOf(), entry.place), entry)) fault ||= `${phone.name} has lost ${entry.place} "${entry.value}"`
    return isHere && phone.known.some((record) => !says(at(record, entry.place), entry))
  })
}

// The page without its looks, and what people do there.

function openPage() {
  const record = useOpenedRecord(form)
  const { page, mode } = record
  askBeforeLeaving(page, () => record.unsaved && !record.withheld, '填写的内容尚未上传或存储，确定返回吗？', () => leave(record))
  return {
    record,
    enter() {
      const place = pick(places)
      const [code = '', cell] = place.split(' ')
      const was = at(record.values, place)
      // Not every server clears a result.
      const days = ['2099-01-01', '2099-01-02'].filter((day) => day !== was)
      const value = place === 'XCJYRQ' ? pick(days) : place === 'P2_8_4' ? pick(['1', '2', '3', ...(served === operations ? [''] : [])].filter((mark) => mark !== was)) : String(turn)
      log.push(`  ${place} "${was}" "${value}"`)
      // He sees what he replaces; only a note that waits beside it stays.
      phone.entered = phone.entered.filter((entry) => entry.place !== place || (place === 'F4' ? !says(was, entry) : !isShown(entry)))
      // A landing has its number before anything is found there.
      const column = Number(cell) % table.columns
      if (cell && !at(record.values, `${code} ${column}`)) enter(record, `${code} ${column}`, String(column))
      enter(record, place, value)
      // Who puts back what was there has entered nothing, and what he takes back makes room for what others find.
      if (value && phone.known.some((record) => at(record, place) !== value)) phone.entered.push({ place, value })
    },
    settle() {
      for (const [place, value] of Object.entries(record.contested)) {
        const now = at(record.values, place)
        const decision = pick([now, value, ...(place === 'F4' ? [`${now}\n${value}`] : [])])
        log.push(`  ${place} "${now}" or "${value}": "${decision}"`)
        phone.entered = phone.entered.filter((entry) => entry.place !== place || says(decision, entry))
        settle(record, place, decision === now ? undefined : decision)
      }
    },
    save: () => saveRecord(record),
    submit() {
      if (mode === 'verifier') record.handler = auditor.staffId
      else if (!record.inspector || record.inspector === phone.owner.staffId) record.handler = verifier.staffId
      return mode === 'verifier' ? submitToAuditor(record) : submitToVerifier(record)
    },
    async returnRecord() {
      if (mode !== 'verifier' || !(await mayDiscard(record, '修改的内容尚未保存，退回后不再保留，确定退回吗？', '退回'))) return
      await returnRecord(record)
    },
    async store() {
      const { draft } = phone
      await storeDraft(record)
      if (phone.draft !== draft) for (const entry of phone.entered) entry.stored ||= isShown(entry)
    },
    fetch: () => fetchDraft(record),
    reload: () => record.loading === 'done' || page.reload(),
    leave: () => frames.find(({ window }) => window.id === phone.name)!.backAction!(),
    end,
  }
}
const actions = ['enter', 'enter', 'enter', 'settle', 'save', 'submit', 'returnRecord', 'store', 'fetch', 'reload', 'leave', 'end'] as const

/** Opens the record from the task sheet, or from the verifier's queue. */
function open() {
  if (phone.online) phone.lift = { ...lift }
  const { recordCode, stage, sinfoId, task, testCode, lift: { liftId }, recordPage } = phone.lift
  const verifies = phone.owner === verifier
  if (!recordCode) phone.known = [selfCheck.fields]
  if (verifies ? stage !== 3 : stage > 2 || (recordCode && !phone.online)) return
  openWindow('record', { sinfoId, tinfoId: task.tinfoId, testCode, liftId, reportUrl: recordPage, origlCode: recordCode, recordFalg: verifies ? 2 : 1 }, { id: phone.name })
}

const Page = defineComponent(() => {
  phone.page = openPage()
  onBeforeUnmount(() => void (phone.page = undefined))
  return () => null
})
runUndrawn(async () => ({ component: Page }))

/** Whatever an action has set off is over. */
async function settled() {
  await tick()
  await tick()
}

async function takeTurn(seed: number) {
  ;({ random, pick } = choices(seed))
  turn++
  // The auditor returns each report, so that the record goes on.
  if (lift.stage === 4) takeStep(state, lift, { from: 4, to: 3, reason: '×' }, auditor)
  const acting = (phone = pick(phones))
  phone.online = chance(0.9)
  const { page } = phone
  shown = { ...page?.record.values }
  for (const place of places) phone.seen.add(place + at(shown, place))
  const action = page ? pick(actions) : 'open'
  log.push(`${phone.name} ${action}`)
  await (action === 'open' ? open() : page![action]())
  await settled()
  if (hasEnded()) {
    findWindow(phone.name)?.close()
    await settled()
    phone = Object.assign(acting, { app: new EventTarget(), page: undefined })
  }
  judgeEntered()
}

/** Takes turns, each told by its seed, up to the first fault. */
async function walk(turns: number[]): Promise<string> {
  for (const { window } of [...frames]) window.close()
  await settled()
  state.documents = [documentOf(state, lift.testCode)!]
  Object.assign(lift, untouched)
  ;[turn, log, fault] = [0, [], '']
  phones = Object.entries({ A: inspector, A2: inspector, B: colleague, V: verifier }).map(([name, owner]) => ({
    name, owner, online: true, lift: untouched, app: new EventTarget(), known: [selfCheck.fields], knownBefore: [], entered: [], seen: new Set(),
    storage: new Map([['vqServer', ' '], ['staffIdVq', owner.staffId]]),
  }))
  for (const seed of turns) if (!fault) await takeTurn(seed)
  return fault
}

/** Leaves out the turns that a fault doesn't need. */
async function shortened(turns: number[]) {
  for (let size = turns.length; size; size >>= 1) {
    for (let start = 0; start < turns.length; ) {
      const fewer = turns.toSpliced(start, size)
      if (await walk(fewer)) turns = fewer
      else start += size
    }
  }
  return turns
}

it.each([
  ['this server', operations, short],
  ['another server', other.operations, short],
  ['this server, where the page stays open', operations, staying],
  ['another server, where the page stays open', other.operations, staying],
])('loses nothing that a person has entered on %s', { timeout: 0 }, async (_, operations, own) => {
  served = operations
  form = own
  for (const seed of seeds(30)) {
    const { random } = choices(seed)
    const turns = Array.from({ length: 200 }, () => Math.ceil(random() * 2 ** 30))
    if (await walk(turns)) expect.fail(`walk ${seed}: ${await walk(await shortened(turns))}\n${log.join('\n')}`)
  }
})
