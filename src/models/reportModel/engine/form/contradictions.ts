import { failuresOf } from './failedItems'
import type { Read } from './fields'
import type { RecordForm } from './form'
import { nameOf } from './repeatedItems'

/** Where a person has concluded otherwise than what was found leads to, by the names of the items. */
export interface Contradictions {
  /** What failed, where the results fail the lift and a person lets it pass. */
  conclusion: string[]
  /** Items that haven't failed, though something below them has. */
  items: string[]
}

/** What contradicts the conclusion and the results of a record. */
export function contradictions(form: RecordForm, read: Read): Contradictions {
  const failed = form.items.filter((item) => failuresOf(item, read).length)
  const isOverruled = read('JYJL') === '1' && form.conclusion(form, read).JYJL === '2'
  const names = (items: typeof failed) => items.map((item) => nameOf(item, read))
  return { conclusion: isOverruled ? names(failed) : [], items: names(failed.filter(({ code }) => !['', '2'].includes(read(code)))) }
}
