import { postAjax, type Answer } from '@/common/postAjax'
import { waiting } from '@/host/dialogs'
import { textOf } from '@/host/text'
import type { AppWindow } from '@/host/windows'
import type { Values } from '../engine/form/fields'
import { findPeriodicReport, type Stored } from '../engine/record/archive'
import { insists, learn, refused, replaceStored, startAnew, traceOf, type Knowing } from '../engine/record/sending'
import type { Letter } from './letters'
import { findLetter, letterRequest, writtenIn } from './requests'

/** A letter on the page that writes it. */
export interface LetterState extends Knowing {
  letter: Letter
  page: AppWindow
  /** The server holds it already. */
  exists: boolean
  values: Values
  /** What the inspector has entered and not saved. */
  entered: Values
  unsaved: boolean
}

/** Shows a letter of the server. */
export async function showLetter(state: LetterState, stored: Stored) {
  Object.assign(state.values, textsOf(stored))
  state.known = await traceOf(writtenIn(state.letter, state.values))
}

const textsOf = (stored: Stored): Values => Object.fromEntries(Object.entries(stored).map(([code, value]) => [code, textOf(value)]))

/** Why the user unit can't be told what the letter concludes, or ''. */
function contradiction({ concludes, title }: Letter, conclusion: string): string {
  if (!concludes || !conclusion || conclusion === concludes) return ''
  return `检验报告的结论为${conclusion === '1' ? '合格' : '不合格'}，不能出具${title}`
}

/** The trace of the letter that the server holds by now; '' without any. A save without an answer may have arrived. */
async function findStanding(state: LetterState): Promise<Answer<string>> {
  const { letter, page, values } = state
  const code = page.param('reportCode')
  const [report, answer] = await Promise.all([letter.concludes && findPeriodicReport(code), findLetter(letter, code)])
  if (report) {
    if (!report.ok) return { ...report, data: undefined }
    const reason = contradiction(letter, textOf(report.data?.JYJL))
    if (reason) return refused(reason)
  }
  // A server may refuse to show what there isn't.
  if (!answer.ok && (state.exists || answer.why !== 'refused')) return { ...answer, data: undefined }
  state.exists = Boolean(answer.data)
  if (!answer.data) return { ok: true, data: '', message: '' }
  const standing = textsOf(answer.data)
  const written = writtenIn(letter, standing)
  // What others have filled in since goes back as it is.
  for (const [code, value] of Object.entries(standing)) if (!(code in written)) values[code] = value
  return { ok: true, data: await traceOf(written), message: '' }
}

async function mayReplace({ letter, page }: LetterState): Promise<boolean> {
  if (await insists()) return true
  startAnew(page, { [letter.existing]: true })
  return false
}

export const saveLetter = (state: LetterState) =>
  replaceStored(state, {
    find: () => findStanding(state),
    async save() {
      const { letter, page, values, exists } = state
      learn(state, await traceOf(writtenIn(letter, values)))
      return waiting(() => postAjax(...letterRequest(letter, page, values, exists)), exists ? '修改中...' : '保存中...')
    },
    mayReplace: () => mayReplace(state),
  })
