import { postAjax, type Answer } from '@/common/postAjax'
import { textOf } from '@/host/text'
import type { AppWindow } from '@/host/windows'
import type { Values } from '../engine/form/fields'
import type { Entries } from '../engine/form/reconcile'
import { findPeriodicReport, type Stored } from '../engine/record/archive'
import { refused, replaceStored } from '../engine/record/sending'
import { fieldsOf, type Letter } from './letters'
import { findLetter, letterRequest, writtenIn } from './requests'

/** A letter on the page that writes it. */
export interface LetterState extends Entries {
  letter: Letter
  page: AppWindow
  /** The server holds it already. */
  exists: boolean
  unsaved: boolean
}

/** Whose entry stands at a place. What only one has changed stays as he left it, and an empty one contests nothing. */
function whoseStands(own: string, other: string, known: string[]): 'own' | 'other' | 'contested' {
  if (own === other || known.every((value) => value === other)) return 'own'
  if (known.every((value) => value === own) || !own) return 'other'
  return other ? 'contested' : 'own'
}

const textsOf = (stored: Stored): Values => Object.fromEntries(Object.entries(stored).map(([code, value]) => [code, textOf(value)]))

/** Shows a letter as the server holds it, or as nobody has written it yet. */
export function showLetter(state: LetterState, stored: Stored) {
  Object.assign(state.values, textsOf(stored))
  Object.assign(state, { known: [{ ...state.values }], contested: {} })
}

/** What belongs to an option is empty with any other, unless that waits for a decision. */
export function clearUnchosen({ letter, values, contested }: LetterState) {
  for (const { code, of } of fieldsOf(letter)) {
    if (!of || [values[of[0]], contested[of[0]]].includes(of[1])) continue
    values[code] = ''
    delete contested[code]
  }
}

/** Goes on with what the inspector had entered before. */
export function showEntries(state: LetterState, entries: Entries) {
  if (state.exists) addEntries(state, entries)
  else refill(state, entries)
  clearUnchosen(state)
}

/** What a new page fills in is nobody's entry: it counts where he had begun with nothing and has left it so. */
function refill(state: LetterState, { values, known: [begun = {}, ...sent] }: Entries) {
  const left = Object.entries(writtenIn(state.letter, values)).filter(([code, entry]) => entry || begun[code])
  Object.assign(state.values, Object.fromEntries(left))
  const [filled, ...sentSince] = state.known
  // The page has yet to see whether what was sent without an answer has arrived.
  state.known = [{ ...filled, ...Object.fromEntries(left.map(([code]) => [code, begun[code] ?? ''])) }, ...sent, ...sentSince]
}

/** What others have written since stands, and his own beside it. */
function addEntries(state: LetterState, { values, known, contested }: Entries) {
  const stored = { ...state.values }
  state.contested = { ...contested }
  for (const [code, own] of Object.entries(writtenIn(state.letter, values))) {
    const whose = whoseStands(own, stored[code] ?? '', known.map((letter) => letter[code] ?? ''))
    if (whose === 'contested') state.contested[code] = own
    else if (whose === 'own') state.values[code] = own
  }
  // Who has written something for an option means that option.
  for (const { code, of } of fieldsOf(state.letter)) {
    const own = state.values[code]
    if (of && own && own !== stored[code] && state.values[of[0]] !== of[1]) state.contested[of[0]] = of[1]
  }
  // Nothing is left to decide where both say the same.
  for (const [code, own] of Object.entries(state.contested)) if (state.values[code] === own) delete state.contested[code]
}

/** Whether two letters say the same of what inspectors write. */
export const isSame = (letter: Letter, one: Values, other: Values) => JSON.stringify(writtenIn(letter, one)) === JSON.stringify(writtenIn(letter, other))

/** Why the user unit can't be told what the letter concludes, or ''. */
function contradiction({ concludes, title }: Letter, conclusion: string): string {
  if (!concludes || !conclusion || conclusion === concludes) return ''
  return `检验报告的结论为${conclusion === '1' ? '合格' : '不合格'}，不能出具${title}`
}

/** The letter that the server holds by now; null without any. A save without an answer may have arrived. */
async function findStanding(state: LetterState): Promise<Answer<Stored | null>> {
  const { letter, page, values } = state
  const code = page.param('reportCode')
  const [report, answer] = await Promise.all([letter.concludes && findPeriodicReport(code), findLetter(letter, code)])
  if (report) {
    if (!report.ok) return report
    const reason = contradiction(letter, textOf(report.data?.JYJL))
    if (reason) return refused(reason)
  }
  // A server may refuse to show what there isn't.
  if (!answer.ok && (state.exists || answer.why !== 'refused')) return answer
  state.exists = Boolean(answer.data)
  // What others have filled in since goes back as it is.
  const written = writtenIn(letter, {})
  for (const [name, value] of Object.entries(textsOf(answer.data ?? {}))) if (!(name in written)) values[name] = value
  return { ok: true, data: answer.data ?? null, message: '' }
}

export const saveLetter = (state: LetterState) =>
  replaceStored<Stored>(
    state,
    {
      find: () => findStanding(state),
      isKnown: (stored) => state.known.some((known) => isSame(state.letter, known, textsOf(stored))),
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
