import type { Staff, State } from './state.ts'

/** The form fields of a request; absent ones read as undefined, never as the text "undefined". */
export type Fields = Partial<Record<string, string>>

/** What the server does for one path: it returns the reply's data, or refuses. */
export type Operation = (fields: Fields, staff: Staff, state: State, upload?: Buffer) => unknown

export type Operations = Record<string, Operation>

export class Refusal extends Error {}

/** Ends the operation with a reply that tells the user why. */
export function refuse(message: string): never {
  throw new Refusal(message)
}

/** One page of a list, in the form that every list of the app reads. */
export function paged<Row>(all: Row[], { page, pageSize }: Fields) {
  const size = Number(pageSize) || 10
  const start = ((Number(page) || 1) - 1) * size
  return { rows: all.slice(start, start + size), total: all.length }
}

/** True when one of the texts holds what was searched for; an empty search finds everything. */
export function matches(search: string | undefined, ...texts: unknown[]) {
  const wanted = search?.trim().toLowerCase()
  return !wanted || texts.some((text) => String(text ?? '').toLowerCase().includes(wanted))
}
