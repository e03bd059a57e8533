/** What a regulation says, by the number of its items and sub-items. The forms name numbers; the words stand once, in clauses. */
export interface Clause {
  /** The short title, as the report prints it. */
  title: string
  /** The requirement in full, as the record shows it to the inspector. */
  text: string
  /** "★" may be left out on older lifts, "☆" applies to newer ones; printed before the title. */
  mark?: '★' | '☆'
  /** What it says before its check points, where those are judged one by one. */
  common?: string
  /** The sub-item whose result judges this one too, where an item has no other for it. */
  within?: string
}

export interface ClauseItem {
  title: string
  mark?: '★' | '☆'
  /** By sub-item number. */
  subs: Record<string, Clause>
}

/** The fixed texts that the papers print around the items. */
export interface Notes {
  /** Closes the inspection conditions of the record. */
  conditions: string
  /** Below the item table of the record, of the report and of the firm's self-check report. */
  items: string[]
  /** The block "注 意 事 项" of the report. */
  report: string[]
  /** The conditions of the inspection and of the firm's self-check, ticked by JCTJ1 and those after it. */
  selfCheckConditions: string[]
}

export interface Regulation {
  notes: Notes
  chapters: Record<number, string>
  items: Record<string, ClauseItem>
}
