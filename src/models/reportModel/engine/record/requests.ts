import { inspectorsIn, secondInspector, type OptionsField, type Read, type Values } from '../form/fields'
import { failedItems } from '../form/failedItems'
import type { RecordForm } from '../form/form'
import type { Saving } from '../form/saving'
import { sentValues } from '../form/sent'

/** What a request says beside the fields of the form: who asks, for which lift row, from which page. */
export interface RecordContext {
  staffId: string
  unitId: string
  regionCode: string
  sinfoId: string
  liftId: string
  reportUrl: string
  /** The inspector whose record it is. */
  inspector: string
}

/** Every key of a new record in the order of the form. */
function recordKeys(form: RecordForm): string[] {
  const codes = form.fields.filter((field) => field.kind !== 'kept').map((field) => field.code)
  const firstItem = codes.indexOf(form.items[0]!.fields[0]!.code)
  return [
    ...['REPORTCODE', 'staffId', 'unitId', 'regionCode', 'sinfoId', 'LIFTID', 'MODEURL', 'REPORTTYPE', 'selfType'],
    ...codes.slice(0, firstItem),
    ...['JYRY', 'JHRY'],
    ...codes.slice(firstItem),
    'UNQUALIFIED',
  ]
}

/** What a request of this form carries of the values. */
function carried({ saving: { omits, omitsEmpty = [] } }: RecordForm, request: keyof Saving['omits'], values: Values): Values {
  return Object.fromEntries(Object.entries(values).filter(([key, value]) => !omits[request].includes(key) && (value || !omitsEmpty.includes(key))))
}

const shared = (form: RecordForm, read: Read, context: RecordContext): Values => ({
  staffId: context.staffId,
  unitId: context.unitId,
  regionCode: context.regionCode,
  sinfoId: context.sinfoId,
  LIFTID: context.liftId,
  REPORTTYPE: String(form.reportType),
  selfType: String(form.selfType),
  ...sentValues(form, read),
  JYRY: inspectorsIn([context.inspector, read(secondInspector)].filter(Boolean).join()).join(),
  UNQUALIFIED: failedItems(form, read),
})

/** A new record. `year` asks the server for a record code of that year. */
export function addBody(form: RecordForm, read: Read, context: RecordContext, steps: { year: string; verifier: string }): Values {
  const values = { ...shared(form, read, context), REPORTCODE: steps.year, MODEURL: context.reportUrl, JHRY: steps.verifier }
  return carried(form, 'add', Object.fromEntries(recordKeys(form).map((key) => [key, values[key as keyof typeof values] ?? ''])))
}

/** What a record on its way says of the step that it takes. */
export interface Steps {
  /** The server's key of the record. */
  key: string
  verifier: string
  verifiedOn: string
  auditor: string
}

/** An existing record, with the staff of the step that saves it. */
export function updateBody(form: RecordForm, read: Read, context: RecordContext, steps: Steps & { code: string }): Values {
  return carried(form, 'update', {
    ...shared(form, read, context),
    ...(form.saving.tellsOrigin && { MODEURL: context.reportUrl }),
    REPORTCODE: steps.code,
    JHRY: steps.verifier,
    JHRQ: steps.verifiedOn,
    CHECKER: steps.auditor,
    TRTID: steps.key,
  })
}

interface ReportSteps extends Steps {
  year: string
  agency: { JYJGMC: string; JYJGDZ: string; JYJGYZBM: string; JYJGLXDH: string }
}

/** The words of a choice in the report. */
function reportedText({ options, reportsText }: OptionsField, code: string): string {
  const other = typeof reportsText === 'object' ? reportsText[code] : undefined
  return other ?? options.find((option) => option.code === code)?.text ?? ''
}

/** The report that a verified record becomes: its chosen keys or all of them, some codes as words, and the agency. */
export function reportBody(form: RecordForm, read: Read, context: RecordContext, steps: ReportSteps): Values {
  const { wholeReport, sentAsInspector } = form.saving
  const values: Values = { ...shared(form, read, context), ...steps.agency }
  for (const field of form.fields) {
    if (field.recordOnly && wholeReport) values[field.code] = ''
    else if (field.recordOnly) delete values[field.code]
    else if (field.kind === 'options' && field.reportsText) values[field.code] = reportedText(field, values[field.code]!)
  }
  return carried(form, 'report', {
    ...values,
    ...(wholeReport && { TRTID: steps.key, JHRQ: steps.verifiedOn }),
    ...((!wholeReport || sentAsInspector) && { staffId: context.inspector }),
    REPORTCODE: steps.year,
    MODEURL: context.reportUrl.replace(/Record(\w+)(\.html)?$/, 'Report$1.html'),
    REPORTTYPE: String(form.reportType - 1),
    JHRY: steps.verifier,
    JYRY: context.inspector,
    EDITOR: context.inspector,
    CHECKER: steps.auditor,
  })
}
