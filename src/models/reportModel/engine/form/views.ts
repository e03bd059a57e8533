import type { Field, Grade, TextField, Values } from './fields'
import type { RecordForm } from './form'
import type { Wording } from './results'
import type { SectionOf } from './sections'

/** A person's signature, for a paper that gives it a cell of its own. */
interface SignatureField {
  kind: 'signature'
  code: string
  label: string
  /** Where that person works. */
  employer: 'agency' | 'firm'
}

export const signature = (code: string, label: string, employer: SignatureField['employer'] = 'firm'): SignatureField => ({ kind: 'signature', code, label, employer })

export type ShownField = Field | SignatureField

/** A field of the form by its code, or one that only this paper has or labels in its own way. */
type Printed = string | ShownField

/**
 * What the pages that only show a form print otherwise than the form that is filled in.
 * Labels, options and units come from the form's own fields; a text left empty is not printed.
 */
export interface Views {
  record: {
    /** Stands before the record's code. */
    code: string
    /** Stands before the date of the verification. */
    verifiedOn: string
    /** Only the page that fills the record in says when that was. */
    undated?: boolean
    /** The columns of the items and of what they ask for. */
    headings: [items: string, contents: string]
    /** Requirements in other words than on the form, by sub-item. */
    requirements: Values
    /** Chapters that the record calls otherwise than the report, by number. */
    titles: Values
  }
  report: {
    title: string
    subtitle: string
    /** Stands before the report's code. */
    code: string
    /** What the report says of the lift, in its order. */
    lift: Printed[]
    /** Stand before the signatures of those who wrote, audited and approved it. */
    signers: [editor: string, auditor: string, approver: string]
    /** Leaves out the agency's address, postcode and telephone where it has none, label and all. */
    onlyKnown?: boolean
    /** Stands for a missing measured value, where that isn't an underscore. */
    missing?: string
    /** The words for results, where they don't follow from the codes alone. */
    wording?: Wording
    /** The result that concerns other varieties than this one, and that its reports lack. */
    lacks?: (variety: string) => string
  }
  selfCheck: {
    title: string
    subtitle: string
    /** Stands before the report's code. */
    code: string
    /** Without any, the report has no cover. */
    cover: Printed[]
    /** A page of numbered notes behind the cover. */
    notices?: string[]
    identity: Printed[]
    technical: Printed[]
    /** What the check went by; a report that names it also names conditions and instruments. */
    basis: string[]
    /** An instrument that the firm isn't asked for. */
    unlisted?: string
    /** The server has nothing to compare it with. */
    incomparable?: boolean
    /** The inspector only reads it: it doesn't go back to the firm. */
    unreturnable?: boolean
    /** Codes that the firm writes otherwise. */
    codes: Record<string, Values>
    /** Its item table is the report's, in these words. */
    wording?: Wording
    /** The columns of the item table. */
    headings: string[]
    measured: (string | TextField)[]
    /** Items that the firm classes otherwise than the form, by number. */
    grades?: Record<string, Grade>
    /** Chapters and items that the firm calls otherwise than the report, by number. */
    titles: Values
    /** Result cells that show another result of the report, or with '' are left out. */
    results: Values
    /** The appendices that it has, with their headings. */
    appendices: { landings?: string; currents?: string; notes?: string }
    /** The landing table, where it is laid out as the form's. */
    table?: SectionOf<'landings'>
    /** The columns of the landing table. */
    landings: { title: string; shaded?: boolean }[]
  }
}

export type ViewChanges = { [Page in keyof Views]?: Partial<Views[Page]> }

/** The views of another form, told by what differs. */
export const varyViews = (views: Views, changes: ViewChanges): Views => ({
  record: { ...views.record, ...changes.record },
  report: { ...views.report, ...changes.report },
  selfCheck: { ...views.selfCheck, ...changes.selfCheck },
})

/** Every field of the form that these views name. */
export function namedFields({ record, report, selfCheck }: ViewChanges): string[] {
  const printed = [report?.lift, selfCheck?.cover, selfCheck?.identity, selfCheck?.technical, selfCheck?.measured].flatMap((entries) => entries ?? [])
  const codes = printed.filter((entry) => typeof entry === 'string')
  return [...Object.keys(record?.requirements ?? {}), ...codes, ...Object.entries(selfCheck?.results ?? {}).flat()].filter(Boolean)
}

/** The entries with this field in place of the one that had its code. */
export const replaced = <Entry extends Printed>(entries: Entry[], field: Entry & ShownField): Entry[] =>
  entries.map((entry) => ((typeof entry === 'string' ? entry : entry.code) === field.code ? field : entry))

/** The fields in the order of the paper. Those that a form has dropped are missing here too. */
export const printedFields = (form: RecordForm, entries: Printed[]): ShownField[] =>
  entries.flatMap((entry) => (typeof entry === 'string' ? (form.byCode.get(entry) ?? []) : entry))
