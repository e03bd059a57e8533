import { liftName } from '@/common/dictionary'
import { postAjax, type Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import type { AppWindow } from '@/host/windows'
import { reportedFailures } from '../engine/form/failedItems'
import { readerOf, type Values } from '../engine/form/fields'
import type { RecordForm } from '../engine/form/form'
import { fieldValues } from '../engine/form/sent'
import { findPeriodicReport, found, type Stored } from '../engine/record/archive'
import { fieldsOf, problems, type Letter } from './letters'

/** Whose letters they are. Region 360000 leaves that to the server. */
const agency = (): Fields => (session('regionCodeVq').startsWith('36') ? {} : { unitId: session('unitIdVq') })

/** The letter of this kind about a report; null when there is none. */
export const findLetter = async ({ type }: Letter, reportCode: string) =>
  found(await postAjax<Stored | null>('/hqlx/vrmo/VqVRMOTestNotice/queryVqNoticeByReportCode', { pReportCode: reportCode, ...agency(), type }))

/** A letter that nobody has written yet. */
export const newLetter = ({ param }: AppWindow): Values => ({
  BJDWMC: param('orgName'),
  SBPZ: liftName(param('SBPZ')),
  SBDM: param('liftCode'),
  JYRY: session('staffIdVq'),
})

/** Finds the form of a paper by the address of its page. */
export type FindForm = (address: unknown) => Promise<RecordForm | undefined>

/** What a letter says of the problems, as the report tells them; '' without any. */
export async function problemsOf(reportCode: string, findForm: FindForm): Promise<string> {
  const { data } = await findPeriodicReport(reportCode)
  // Over a weak signal the form's file may not come.
  const form = await findForm(data?.MODEURL).catch(() => undefined)
  const items = reportedFailures(data ?? {}, form).replace(/[BC:]/g, '')
  return items && problemText(items.split('、'))
}

/** Where the field has no room for all of them, it names the first ones and counts the rest in. */
export function problemText(items: string[], named = items.length): string {
  const text = `该报告${items.slice(0, named).join('、')}${named < items.length ? `等${items.length}` : ''}项存在问题`
  return text.length > problems.length! ? problemText(items, named - 1) : text
}

/** The request that stores a new letter, or changes the one that exists. */
export function letterRequest(letter: Letter, { param }: AppWindow, values: Values, exists: boolean): [path: string, body: Fields] {
  const { resource, key } = letter
  const about = { ...agency(), PREPORTCODE: param('reportCode') }
  const place: Fields = exists ? (key ? { [key]: values[key] ?? '' } : {}) : { LIFTID: param('liftId'), sinfoId: param('sinfoId'), MODEURL: param('url') }
  const entries = fieldValues(fieldsOf(letter), readerOf(values))
  // Earlier programs left out whoever had no signature file.
  return [`/hqlx/vrmo/${resource}/${exists ? 'update' : 'add'}${resource}`, { ...about, ...place, ...entries, JYRY: entries.JYRY || session('staffIdVq') }]
}
