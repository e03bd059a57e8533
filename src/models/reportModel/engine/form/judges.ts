import type { Field, MarkField, Read, TextField, Values } from './fields'
import { rowsJudge } from './landingReactions'
import type { Reaction } from './reactions'
import { resultRollUp } from './results'

/** What judges a result beside a person: a measured value, rows of the table of landings, or the results below it. */
export interface Judge {
  of: string[]
  /** What it goes by. An entry that leaves this as it was doesn't concern it. */
  sees: (read: Read) => string
  /** The result that it comes to: '' while it can't tell, undefined where it leaves the result as it is. */
  finds: (read: Read) => string | undefined
  /** Whether something fails here that didn't before: that concerns all results above it, be they × already or passed since. */
  failsAnew: (read: Read, was: Read) => boolean
  /** The results below: a tap there takes the place of an earlier one on the result itself. */
  isBelow?: boolean
}

const failed = '2'

function valueJudge({ code, judges }: TextField): Judge {
  const finds = (read: Read) => read(code) && judges!.by(read(code))
  return { of: [code], sees: (read) => read(code), finds, failsAnew: (read, was) => read(code) !== was(code) && finds(read) === failed }
}

const belowJudge = (codes: string[], judgesOf: (code: string) => Judge[]): Judge => ({
  of: codes,
  sees: (read) => codes.map(read).join(),
  finds: (read) => resultRollUp(codes.map(read)),
  failsAnew: (read, was) => codes.some((code) => read(code) === failed && (was(code) !== failed || judgesOf(code).some((judge) => judge.failsAnew(read, was)))),
  isBelow: true,
})

/**
 * What a result is after an entry. A × stands until what gave it is corrected, or until a person taps the result itself;
 * without one, the judge whom the entry concerns decides.
 */
const settling = ({ code, hidden }: MarkField, judges: Judge[]): Reaction => ({
  of: judges.flatMap((judge) => judge.of),
  sets(read, was): Values {
    const judge = judges.findLast(({ sees, failsAnew }) => sees(read) !== sees(was) || failsAnew(read, was))
    if (!judge) return {}
    const fails = (state: Read) => judges.some(({ finds }) => finds(state) === failed)
    if (fails(read)) return { [code]: failed }
    const found = judge.finds(read)
    const hadFailed = was(code) === failed
    const isPersons = hadFailed && !hidden && !fails(was)
    if (isPersons && !(judge.isBelow && found !== undefined)) return {}
    // Nobody could explain a × whose judge has nothing to say any more.
    return found === undefined && !hadFailed ? {} : { [code]: found ?? '' }
  },
})

/** Every result that has judges, the lowest first. */
export function settledResults(fields: Field[]): Reaction[] {
  const results = fields.filter((field): field is MarkField => field.kind === 'mark' && !field.box)
  const measured = fields.filter((field): field is TextField => field.kind === 'text' && field.judges !== undefined)
  const tables = fields.filter((field) => field.kind === 'landings')
  const parts = new Map<string, MarkField[]>()
  for (const result of results) if (result.above) parts.set(result.above, [...(parts.get(result.above) ?? []), result])
  const below = (code: string) => parts.get(code) ?? []
  /** A result that nobody can set stands for those below it. */
  const sources = (code: string): string[] => below(code).flatMap((mark) => (mark.hidden && below(mark.code).length ? sources(mark.code) : mark.code))
  const height = (code: string): number => Math.max(0, ...below(code).map((mark) => 1 + height(mark.code)))
  const judgesOf = (code: string): Judge[] => [
    ...measured.filter(({ judges }) => judges!.result === code).map(valueJudge),
    ...tables.filter(({ judges }) => judges[code]).map((table) => rowsJudge(table, code)),
    ...(below(code).length ? [belowJudge(sources(code), judgesOf)] : []),
  ]
  return results
    .map((result) => ({ result, judges: judgesOf(result.code), height: height(result.code) }))
    .filter(({ judges }) => judges.length)
    .sort((a, b) => a.height - b.height)
    .map(({ result, judges }) => settling(result, judges))
}
