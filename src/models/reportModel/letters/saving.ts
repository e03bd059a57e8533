import { postAjax, type Answer } from '@/common/postAjax'
import { textOf } from '@/host/text'
import type { AppWindow } from '@/host/windows'
import { readerOf, type Values } from '../engine/form/fields'
import { isSame, type Entries } from '../engine/form/reconcile'
import { broughtBack } from '../engine/form/refill'
import { fieldValues } from '../engine/form/sent'
import { findPeriodicReport, type Stored } from '../engine/record/archive'
import { refused, replaceStored } from '../engine/record/sending'
import { findLift, isReplaced } from '../engine/record/standing'
import { fieldsOf, writtenForm, type Letter } from './letters'
import { findLetter, letterRequest } from './requests'

/** A letter on the page that writes it. */
export interface LetterState extends Entries {
  letter: Letter
  page: AppWindow
  /** The server holds it already. */
  exists: boolean
  unsaved: boolean
}

const textsOf = (stored: Stored): Values => Object.fromEntries(Object.entries(stored).map(([code, value]) => [code, textOf(value)]))

/** Shows a letter as the server holds it, or as nobody has written it yet. */
export function showLetter(state: LetterState, stored: Stored) {
  Object.assign(state.values, textsOf(stored))
  Object.assign(state, { known: [{ ...state.values }], contested: {} })
}

/** Whoever chooses an option empties what belongs to another one, unless that waits for a decision. */
export function clearUnchosen({ letter, values, contested }: LetterState, choice: string) {
  for (const { code, of } of fieldsOf(letter)) {
    if (of?.[0] !== choice || [values[choice], contested[choice]].includes(of[1])) continue
    values[code] = ''
    delete contested[code]
  }
}

/** Goes on with what the inspector had entered before. */
export function showEntries(state: LetterState, entries: Entries) {
  const form = writtenForm(state.letter)
  const [shown = {}] = state.known
  const own = { ...entries, values: fieldValues(form.fields, readerOf(entries.values)) }
  const { values, known, contested } = broughtBack(form, own, state.known, state.exists)
  const isChanged = (code: string) => (values[code] ?? '') !== (shown[code] ?? '')
  const isWritten = (code: string) => contested[code] || (values[code] && isChanged(code))
  // Who has written something for an option means that option.
  const meant = fieldsOf(state.letter).flatMap(({ code, of }) => (of && isWritten(code) && values[of[0]] !== of[1] ? [of] : []))
  Object.assign(state.values, values)
  Object.assign(state, { known, contested: { ...contested, ...Object.fromEntries(meant) } })
  for (const { code } of form.fields) if (isChanged(code)) clearUnchosen(state, code)
}

/** Why the user unit can't be told anew what the letter concludes, or ''. */
function contradiction({ concludes, title }: Letter, conclusion: string): string {
  if (!concludes || !conclusion || conclusion === concludes) return ''
  return `检验报告的结论为${conclusion === '1' ? '合格' : '不合格'}，不能出具${title}`
}

/** The letter that the server holds by now; null without any. A save without an answer may have arrived. */
async function findStanding(state: LetterState): Promise<Answer<Stored | null>> {
  const { letter, page, values } = state
  const code = page.param('reportCode')
  const [report, answer, lift] = await Promise.all([findPeriodicReport(code), findLetter(letter, code), findLift(state)])
  if (!lift.ok && lift.why !== 'refused') return { ...lift, data: undefined }
  if (!report.data || isReplaced(lift.data?.reportCode, code)) return report.ok ? refused('检验报告已经撤回或重新生成，请返回任务单查看') : report
  // A server may refuse to show what there isn't.
  if (!answer.ok && (state.exists || answer.why !== 'refused')) return answer
  state.exists = Boolean(answer.data)
  // One that the report has outgrown can still be corrected.
  const reason = state.exists ? '' : contradiction(letter, textOf(report.data.JYJL))
  if (reason) return refused(reason)
  // What others have filled in since goes back as it is.
  const { byCode } = writtenForm(letter)
  for (const [name, value] of Object.entries(textsOf(answer.data ?? {}))) if (!byCode.has(name)) values[name] = value
  return { ok: true, data: answer.data ?? null, message: '' }
}

export const saveLetter = (state: LetterState) =>
  replaceStored<Stored>(
    state,
    {
      find: () => findStanding(state),
      isKnown: (stored) => state.known.some((known) => isSame(writtenForm(state.letter), known, textsOf(stored))),
      takeOver(stored) {
        const { values, known, contested } = state
        const entries = { values: { ...values }, known, contested }
        showLetter(state, stored)
        showEntries(state, entries)
      },
      save: () => postAjax(...letterRequest(state.letter, state.page, state.values, state.exists)),
    },
    state.exists ? '修改中...' : '保存中...',
  )
