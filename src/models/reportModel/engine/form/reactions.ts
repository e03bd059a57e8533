import { readerOf, type Field, type MarkField, type Read, type Values } from './fields'
import type { EntryForm } from './form'
import { settledResults } from './judges'
import { measuringReaction, numberingReaction, startsReaction } from './landingReactions'
import { pairReaction } from './pairs'

/** Tells the person what can't be, or what of his is replaced. */
export type Say = (message: string) => void

/** What follows from an entry: whenever a person changes one of these fields, the others take these values. */
export interface Reaction {
  of: string[]
  /** `was` reads the record as it stood before the entry. */
  sets: (read: Read, was: Read, say: Say) => Values
  /** Holds of every record that is sent, whatever another program has stored. */
  whenSent?: boolean
}

const emptied = (codes: string[]): Values => Object.fromEntries(codes.map((code) => [code, '']))

/** What an entry brings along besides results. */
function fromEntry(field: Field): Reaction[] {
  if (field.kind === 'landings') return [...(field.floors ? [numberingReaction(field)] : []), measuringReaction(field)]
  if (field.kind !== 'text' && field.kind !== 'date') return []
  const { code, copiedTo } = field
  const opens = field.kind === 'text' ? field.opens : undefined
  const copies = (read: Read) => (field.kind === 'text' || read(code) ? copiedTo! : [])
  return [
    ...(copiedTo ? [{ of: [code], sets: (read: Read) => Object.fromEntries(copies(read).map((copy) => [copy, read(code)])) }] : []),
    ...(opens ? [{ of: [code], sets: (read: Read, was: Read) => (read(code) === was(code) ? {} : emptied(opens)) }] : []),
  ]
}

/** The same for a result that is still open. */
const ifOpen = ({ of, sets }: Reaction): Reaction => ({
  of,
  sets: (read, was, say) => Object.fromEntries(Object.entries(sets(read, was, say)).filter(([code]) => !read(code))),
})

/**
 * The results conclude anew whenever one is judged, but what a person has concluded is not replaced unseen. His "不合格" stays
 * while no result changes but to ×. His "合格" doesn't stay: below a × that he has let pass, a value may have got worse.
 */
const concluding =
  (form: Omit<EntryForm, 'reactions'>, results: string[]): Reaction['sets'] =>
  (read, was, say) => {
    const concluded = form.conclusion(form, read)
    const [chosen, now] = [was('JYJL'), concluded.JYJL]
    if (chosen === '2' && results.every((code) => [was(code), '2'].includes(read(code)))) return { ...concluded, JYJL: chosen }
    const isReplaced = chosen && now && now !== chosen && form.conclusion(form, was).JYJL !== chosen
    if (isReplaced) say(`您选的结论已按检验结果改为“${now === '1' ? '合格' : '不合格'}”，请核对!`)
    return concluded
  }

/** All that follows from the entries of a form, in the order in which one thing follows from another. */
export function reactionsOf(form: Omit<EntryForm, 'reactions'>): Reaction[] {
  const results = form.fields.filter((field): field is MarkField => field.kind === 'mark' && !field.box && Boolean(field.above || field.grade))
  const codes = results.map((field) => field.code)
  const settled = settledResults(form.fields)
  const paired = results.flatMap((field) => (field.pair ? [pairReaction(field.code, field.pair)] : []))
  return [
    ...form.fields.flatMap(fromEntry),
    ...settled,
    ...paired,
    ...form.fields.flatMap((field) => (field.kind === 'landings' && field.floors ? [startsReaction(field)] : [])),
    { of: codes, sets: concluding(form, codes) },
    // What a form fills in by itself judges only what is open above it, and concludes nothing.
    ...(form.rules ? [...form.rules, ...settled.map(ifOpen), ...paired] : []),
  ]
}

/** All that a person's entry changes in the record. What names a field that the form lacks changes nothing. */
export function change(form: EntryForm, record: Values, code: string, value: string, say: Say = () => undefined): Values {
  const changed: Values = { [code]: value }
  const now = { ...record, ...changed }
  const [read, was] = [readerOf(now), readerOf(record)]
  for (const { of, sets } of form.reactions) {
    if (!of.some((name) => name in changed)) continue
    for (const [name, result] of Object.entries(sets(read, was, say))) if (form.byCode.has(name)) now[name] = changed[name] = result
  }
  return changed
}
