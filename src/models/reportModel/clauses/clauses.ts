/** What a regulation says, by the number of its items and sub-items. The forms name numbers; the words stand here once. */
export interface Clause {
  /** The short title, as the report prints it. */
  title: string
  /** The requirement in full, as the record shows it to the inspector. */
  text: string
  /** "★" may be left out on older lifts, "☆" applies to newer ones; printed before the title. */
  mark?: '★' | '☆'
}

export interface ClauseItem {
  title: string
  mark?: '★' | '☆'
  /** By sub-item number. */
  subs: Record<number, Clause>
}

export interface Regulation {
  chapters: Record<number, string>
  items: Record<string, ClauseItem>
}
