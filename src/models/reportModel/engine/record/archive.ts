import { postAjax, type Answer, type Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import type { AppWindow } from '@/host/windows'
import type { RecordForm } from '../form/form'
import type { Item } from '../form/sections'
import { flatRecord } from '../form/stored'
import { addBody, reportBody, updateBody } from './requests'

export type Stored = Record<string, unknown>
type Reply = Promise<Answer<unknown>>
type Found = Promise<Answer<Stored | null>>

/** The server's operations on the records of an inspection, and on the reports made of them. */
export interface Archive {
  /** What it holds under a code, in the codes of the forms. */
  find: (form: RecordForm, code: string, type: number, unitId?: string) => Found
  add: (...record: Parameters<typeof addBody>) => Reply
  update: (...record: Parameters<typeof updateBody>) => Reply
  report: (...record: [...Parameters<typeof reportBody>, code: string]) => Reply
  /** Where not all records have the same items: what a new one starts from, and the items that a record names. */
  ownItems?: { begin: (page: AppWindow, form: RecordForm) => Found; of: (stored: Stored, form: RecordForm) => Item[] }
}

const templates = '/hqlx/vrmo/VqTestReportTemplate'
export const recordPath = `${templates}/queryVqTestReportTemplateByMap`

/** What the server has found. It counts whatever flag it comes with, and an object without keys is nothing. */
export const found = (answer: Answer<Stored | null>, read = (stored: Stored) => stored): Answer<Stored | null> =>
  answer.data && Object.keys(answer.data).length ? { ok: true, data: read(answer.data), message: '' } : ({ ...answer, data: answer.ok ? null : undefined } as Answer<null>)

export const findTemplate = async (question: Fields): Found => found(await postAjax<Stored | null>(recordPath, question), flatRecord)

/** The report of a periodic inspection. */
export const findPeriodicReport = (code: string) => findTemplate({ REPORTCODE: code, unitId: session('unitIdVq'), REPORTTYPE: 2 })

export const reportTemplates: Archive = {
  find: (_, code, type, unitId = session('unitIdVq')) => findTemplate({ REPORTCODE: code, unitId, REPORTTYPE: type }),
  add: (...record) => postAjax(`${templates}/addVqTestReportTemplate`, addBody(...record)),
  update: (...record) => postAjax(`${templates}/updateVqTestReportTemplate`, updateBody(...record)),
  report: (form, read, context, steps) => postAjax(`${templates}/addVqTestReportTemplate`, reportBody(form, read, context, steps)),
}
