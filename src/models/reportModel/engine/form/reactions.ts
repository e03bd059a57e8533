import { readerOf, type Field, type MarkField, type Read, type Values } from './fields'
import type { RecordForm } from './form'
import { landingReaction, numberingReaction, startsReaction } from './landingReactions'
import { pairReaction } from './pairs'
import { resultRollUp } from './results'

/** What follows from an entry: whenever a person changes one of these fields, the others take these values. */
export interface Reaction {
  of: string[]
  /** `was` reads the record as it stood before the entry; `say` tells the person what can't be. */
  sets: (read: Read, was: Read, say: (message: string) => void) => Values
  /** Holds of every record that is sent, whatever another program has stored. */
  whenSent?: boolean
}

function fromEntry(field: Field): Reaction[] {
  if (field.kind === 'landings') return [...(field.floors ? [numberingReaction(field)] : []), landingReaction(field)]
  if (field.kind !== 'text' && field.kind !== 'date') return []
  const { code, copiedTo } = field
  const judges = field.kind === 'text' ? field.judges : undefined
  const copies = (read: Read) => (field.kind === 'text' || read(code) ? copiedTo! : [])
  return [
    ...(copiedTo ? [{ of: [code], sets: (read: Read) => Object.fromEntries(copies(read).map((copy) => [copy, read(code)])) }] : []),
    ...(judges ? [{ of: [code], sets: (read: Read) => ({ [judges.result]: judges.by(read(code)) }) }] : []),
  ]
}

/** Each result that has others below it follows from those, the lowest first. */
function rollUps(marks: MarkField[]): Reaction[] {
  const below = new Map<string, MarkField[]>()
  for (const mark of marks) if (mark.above) below.set(mark.above, [...(below.get(mark.above) ?? []), mark])
  const height = (code: string): number => Math.max(0, ...(below.get(code) ?? []).map((mark) => 1 + height(mark.code)))
  /** A result that nobody can set stands for those below it. */
  const sources = (code: string): string[] => below.get(code)!.flatMap((mark) => (mark.hidden && below.has(mark.code) ? sources(mark.code) : mark.code))
  const lowestFirst = [...below.keys()].map((code) => ({ code, height: height(code) })).sort((a, b) => a.height - b.height)
  return lowestFirst.map(({ code }) => {
    const of = sources(code)
    return {
      of,
      sets(read) {
        const rolled = resultRollUp(of.map(read))
        return rolled === undefined ? {} : { [code]: rolled }
      },
    }
  })
}

/** The same for a result that is still open. */
const ifOpen = ({ of, sets }: Reaction): Reaction => ({
  of,
  sets: (read, was, say) => Object.fromEntries(Object.entries(sets(read, was, say)).filter(([code]) => !read(code))),
})

/** All that follows from the entries of a form, in the order in which one thing follows from another. */
export function reactionsOf(form: Omit<RecordForm, 'reactions'>): Reaction[] {
  const results = form.fields.filter((field): field is MarkField => field.kind === 'mark' && !field.box && Boolean(field.above || field.grade))
  const rolledUp = rollUps(results)
  const paired = results.flatMap((field) => (field.pair ? [pairReaction(field.code, field.pair)] : []))
  return [
    ...form.fields.flatMap(fromEntry),
    ...rolledUp,
    ...paired,
    ...form.fields.flatMap((field) => (field.kind === 'landings' && field.floors ? [startsReaction(field)] : [])),
    { of: results.map((field) => field.code), sets: (read) => form.conclusion(form, read) },
    // What a form fills in by itself judges only what is open above it, and concludes nothing.
    ...(form.rules ? [...form.rules, ...rolledUp.map(ifOpen), ...paired] : []),
  ]
}

/** All that a person's entry changes in the record. What names a field that the form lacks changes nothing. */
export function change(form: RecordForm, record: Values, code: string, value: string, say: (message: string) => void = () => undefined): Values {
  const changed: Values = { [code]: value }
  const was = readerOf(record)
  const read: Read = (name) => changed[name] ?? was(name)
  for (const { of, sets } of form.reactions) {
    if (!of.some((name) => name in changed)) continue
    for (const [name, result] of Object.entries(sets(read, was, say))) if (form.byCode.has(name)) changed[name] = result
  }
  return changed
}
