/** A record is one flat map from field codes to texts. */
export type Values = Record<string, string>

/** Reads a field of the record in its latest state; a field without a value, or with blanks alone, reads as ''. */
export type Read = (code: string) => string

export const readerOf = (values: Values): Read => (code) => {
  const value = values[code] ?? ''
  return value.trim() && value
}

/** Item classes: key items (B), general items (C), and A on escalator supervision forms. */
export type Grade = 'A' | 'B' | 'C'

interface Common {
  code: string
  label: string
  /** What a new record starts with. */
  preset?: string | (() => string)
  /** A save stops while it is empty. */
  required?: boolean
  /** The report made from the record lacks this value. */
  recordOnly?: boolean
}

export interface TextField extends Common {
  kind: 'text'
  length?: number
  lines?: boolean
  /** Its end counts as well: the page gives it a whole row. */
  wide?: boolean
  readonly?: boolean
  /** The form's own text, not the record's: it is neither loaded nor drafted. */
  printed?: boolean
  unit?: string
  placeholder?: string
  /** A phone shows its keys for numbers, or those for telephone numbers, and a key for what these lack: "/", or the minus of a signed number. */
  number?: boolean | 'tel' | 'signed'
  /** What is typed becomes its first number, with at most two decimals. */
  twoDecimals?: boolean
  /** Nothing is saved while it holds anything but a whole number from 1 upwards, or from 0. */
  whole?: boolean | 'orZero'
  /** Sent and stored without white space at both ends. */
  trimmed?: boolean
  /** The result that an entry judges at once; an empty one leaves it open. */
  judges?: { result: string; by: (entry: string) => string }
  /** What conforms without exception. Beyond it nothing fails by itself, but whoever lets it pass is asked. */
  least?: number
  most?: number
  /** The results that another entry leaves to be judged anew. */
  opens?: string[]
  /** Fields that take over each entry. */
  copiedTo?: string[]
  /** Fields that count only beside this name: without it none is sent, and a save asks for it where they say something. */
  names?: string[]
  /** The result beside which a measured value stands. */
  beside?: string
  /** The report shows this measured value too, or shows it in place of the result. */
  reported?: boolean | 'alone'
  /** Printed right behind its label, without a blank. */
  joined?: boolean
  /** What a paper prints before and behind it, letter for letter, in place of label and unit. */
  around?: [before: string, behind: string]
  /** The same on the record's view alone. */
  recordedAround?: [before: string, behind: string]
  /** What the record's view shows for a missing measured value, where that isn't label, underscore and unit. */
  blank?: string
}

export interface DateField extends Common {
  kind: 'date'
  /** Fields that take over each date. */
  copiedTo?: string[]
  picker: 'day' | 'month' | 'year'
  /** Without a date, its picker opens a year after the inspection. */
  yearAhead?: boolean
  /** What a cancelled picker leaves: nothing, or "/" for "no such date". */
  cancelled: '' | '/'
}

interface Option {
  code: string
  text: string
}

export interface OptionsField extends Common {
  kind: 'options'
  /** In the order in which the page shows them. */
  options: Option[]
  /** Once chosen, it can only be changed. */
  stays?: boolean
  /** The report carries the option's text in place of its code, or these words for some codes. */
  reportsText?: true | Values
}

export interface TickField extends Common {
  kind: 'tick'
}

/** Several texts or ticks in one value, joined by commas. */
export interface ListField extends Common {
  kind: 'list'
  entries: string[]
  ticked?: boolean
}

/** A signature drawn on the screen, known by its uploaded file, whose address is kept beside it; until then it is the picture itself. */
export interface DrawingField extends Common {
  kind: 'drawing'
  picture: string
  /** Whose stored signature serves until somebody draws one. */
  signer?: 'inspector' | 'verifier'
}

/** What the page and its drafts keep beside the record. No request sends it by itself. */
export interface KeptField extends Common {
  kind: 'kept'
}

/** The results that an item is judged by twice. Marked items ("※") may be judged on site whatever the documents say. */
export interface Pair {
  documents: string
  site: string
  starred?: boolean
}

/** A choice of marks: 1 "√", 2 "×", 3 "/", 4 "Δ", on some forms also 5 "○". */
export interface MarkField extends Common {
  kind: 'mark'
  offers: string
  /** Set on an item's own result. */
  grade?: Grade
  /** The result into which this one rolls up; set on sub-items and on what stands below them. */
  above?: string
  /** Follows from two results, one by the documents and one on site, in place of what stands below it. */
  pair?: Pair
  /** The result on site of this pair: that of the documents leaves it some choices only. */
  siteOf?: Pair
  /** The clause that this result judges, as the regulation's item counts it. */
  clause?: string
  /** Judged by a measured value or by the results below it, without a control of its own. */
  hidden?: boolean
  /** May stay empty without a highlight. */
  optional?: boolean
  /** One box that each tap moves on to the next mark. It only notes a mark: nothing follows from it. */
  box?: boolean
  /** Codes that stand for another sign here than elsewhere. */
  signs?: Record<string, string>
}

/** "signed" digits have "-" in the place of "/", and "text" has the phone's own keyboard. */
export type Keypad = 'ticks' | 'digits' | 'signed' | 'both' | 'text'

export interface LandingRow {
  label: string
  keypad: Keypad
  /** The result or the item that the row is about, alone or with others. Its cells judge that where the table has a judge for it. */
  about?: string
  /** What its cells start with, the first of them for the car door. */
  starts?: [car: string, landing: string]
  /** The result by the documents: only where these don't suffice is the row measured. */
  sparedBy?: string
}

export interface LandingJudge {
  /** The measured value that takes the largest number of the cells, or the smallest. */
  value?: string
  takes?: 'smallest'
  /** The field that its limit follows: with another entry there, what was measured is judged anew. */
  limitedBy?: string
  by: (cells: string[], taken: number | undefined, read: Read) => string
}

export interface LandingField extends Common {
  kind: 'landings'
  columns: number
  /** The field that tells the number of landings; the first column then is the car door, and a save asks for some rows. */
  floors?: string
  /** What the row of landing numbers is typed with, where that isn't "digits". */
  numbers?: Keypad
  /** Its keypad stays open after a mark, as it does after a digit. */
  staysOpen?: boolean
  /** Stored landing by landing, not row by row. */
  byLanding?: boolean
  /** Sent as nothing while nothing stands in it: another program judges the lift anew by any table that comes. */
  onlyFilled?: boolean
  rows: LandingRow[]
  judges: Record<string, LandingJudge>
  /** What rows must keep to that judge nothing: whoever passes the record on is asked about what doesn't. A row without an entry here must have no ×. */
  noted?: Record<string, LandingJudge>
}

export type Field = TextField | DateField | OptionsField | TickField | MarkField | LandingField | ListField | DrawingField | KeptField

/** Whether a field has no room beside another one on the page. */
export const needsRow = (field: Field) => field.kind === 'options' || (field.kind === 'text' && Boolean(field.lines || field.wide))

/** Fields without a label of their own continue the cell before them. */
export function inCells<F extends { label: string }>(fields: F[]): F[][] {
  const cells: F[][] = []
  for (const field of fields) {
    if (field.label || !cells.length) cells.push([field])
    else cells.at(-1)!.push(field)
  }
  return cells
}

type Extra<F extends Field> = Partial<Omit<F, 'kind' | 'code' | 'label'>>

/** Codes come as numbers and as texts, with and without a leading zero. */
export const isChosen = (value: string, code: string) => value.trim() !== '' && Number(value) === Number(code)

export const optionText = (field: OptionsField, value: string) => field.options.find((option) => isChosen(value, option.code))?.text ?? ''

/** Where a form that asks for two inspectors keeps the second one. */
export const secondInspector = 'JYRY2'

/** The inspectors that a record names, each of them once. The first is in charge of it. */
export const inspectorsIn = (named: string) => [...new Set(named.split(','))]

export const text = (code: string, label: string, extra: Extra<TextField> = {}): TextField => ({ kind: 'text', code, label, length: 50, ...extra })

export const day = (code: string, label: string, extra: Extra<DateField> = {}): DateField => ({ kind: 'date', code, label, picker: 'day', cancelled: '/', ...extra })

export const month = (code: string, label: string, extra: Extra<DateField> = {}): DateField => ({ kind: 'date', code, label, picker: 'month', cancelled: '', ...extra })

/** One of a few codes; the pairs stand in the order of the page, which need not be that of the codes. */
export const options = (code: string, label: string, choices: [number, string][], extra: Extra<OptionsField> = {}): OptionsField => ({
  kind: 'options',
  code,
  label,
  options: choices.map(([choice, words]) => ({ code: String(choice), text: words })),
  ...extra,
})

export const tick = (code: string, label: string, extra: Extra<TickField> = {}): TickField => ({ kind: 'tick', code, label, preset: '1', ...extra })

export const required = <F extends Field[]>(...fields: F) => fields.map((field) => ({ ...field, required: true })) as F

export const recordOnly = <F extends Field[]>(...fields: F) => fields.map((field) => ({ ...field, recordOnly: true })) as F
