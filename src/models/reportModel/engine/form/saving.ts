type Request = 'add' | 'update' | 'report'

/** Who has a record's page open. */
export type Mode = 'new' | 'inspector' | 'verifier'

/** How a record of this form is sent, and what the page offers for it. */
export interface Saving {
  /** What the buttons call the record that the device keeps, where it keeps one. */
  draftName?: '记录' | '报告'
  /** What to say where the device keeps none. */
  draftMissing?: string
  /** Which of them get their number in a year that a person chooses. */
  numbered: ('record' | 'report')[]
  /** Keys that the requests of this form do not carry. */
  omits: Record<Request, string[]>
  /** Keys that a request carries only where they say something: a server may take an empty one for a value. */
  omitsEmpty?: string[]
  /** The report carries the whole record, its own fields blank, in place of chosen keys. */
  wholeReport?: boolean
  /** And it names the inspector as its sender, not the verifier who generates it. */
  sentAsInspector?: boolean
  /** Updates tell the form's page too, and who saves a record that names no inspector. */
  tellsOrigin?: boolean
  /** What the submission for audit asks for, where that isn't the conclusion and the next inspection date. */
  auditAsks?: 'conclusion' | 'everything'
  /** What to say where nobody was chosen to verify a record. */
  verifierMissing?: string
  /** Messages that end with the wide "！", on a new record and on a changed one. */
  wide?: { new: string[]; changed: string[] }
  /** A verification date that the record already has stays when the verifier submits it. */
  stampsOnlyWhenEmpty?: boolean
  /** Why a new record or a changed one isn't saved while results are missing; without it they are only highlighted. */
  resultsMissing?: { new: string; changed: string }
  /** A verifier corrects the record himself: it doesn't go back to its inspector. */
  staysWithVerifier?: boolean
  /** The page offers to copy its record, by its code on the server, as it stands or its results alone, and to paste that of another lift. */
  copies?: 'code' | 'entries' | 'results'
  /** But its verifier is offered neither. */
  uncopiedByVerifier?: boolean
  /** An inspector's "修改记录" submits the record to its verifier, once there is one and nothing is missing. */
  savingSubmits?: boolean
  /** Who may save the record without passing it on, where that isn't everybody. A colleague always may: he can't pass it on. */
  savesAlone?: Mode[]
  /** The server's types of these records and reports have numbers of their own. */
  ownTypes?: boolean
  /** The inspector's submission of an existing record reads as a save, and leaves the page open for corrections until the verifier has saved. */
  staysAfterSubmission?: boolean
}

export type SavingChanges = Partial<Omit<Saving, 'omits'>> & { omits?: Partial<Saving['omits']> }

/** The same for another form, told by what differs. What a request omits stands in place of what the base omits. */
export const varySaving = (saving: Saving, { omits, ...changes }: SavingChanges): Saving => ({
  ...saving,
  ...changes,
  omits: { ...saving.omits, ...omits },
})
