import type { LandingField, LandingJudge, Read } from './fields'
import type { Judge } from './judges'
import { cellsOf, isStoredTable, rowCells, shownColumns, startingCells } from './landings'
import type { Reaction } from './reactions'
import { numberOf } from './results'

/** Keypads with signed numbers have "-" in the place of "/". */
const isNothing = (cell: string) => cell === '/' || cell === '-'

/** What was measured in some cells. Others have a mark, or nothing; "-12" is a slip. */
export const numbersIn = (cells: string[]) => cells.filter(Boolean).map(numberOf).filter((number) => number >= 0)

/** What stands in the rows about a result. */
const cellsAbout = (table: LandingField, result: string, read: Read) => {
  const cells = cellsOf(table, read(table.code))
  return table.rows.flatMap(({ about }, index) => (about === result ? rowCells(table, cells, index + 1) : []))
}

/** The same without "/" and "-". */
const entriesIn = (cells: string[]) => cells.map((cell) => (isNothing(cell) ? '' : cell))

function takenFrom(cells: string[], { takes }: LandingJudge): number | undefined {
  const numbers = numbersIn(cells)
  if (!numbers.length) return undefined
  return takes === 'smallest' ? Math.min(...numbers) : Math.max(...numbers)
}

/** The rows that judge a result, and the field that their limit follows. "/" and "-" concern only a result that is still open. */
export function rowsJudge(table: LandingField, result: string, judge = table.judges[result]!): Judge {
  const { limitedBy = '' } = judge
  const find = (entries: string[], read: Read) => judge.by(entries, takenFrom(entries, judge), read)
  return {
    of: limitedBy ? [table.code, limitedBy] : [table.code],
    sees(read) {
      const cells = cellsAbout(table, result, read)
      return [...(read(result) ? entriesIn(cells) : cells), numbersIn(cells).length ? read(limitedBy) : ''].join()
    },
    finds: (read) => find(entriesIn(cellsAbout(table, result, read)), read),
    failsAnew(read, was) {
      const before = cellsAbout(table, result, was)
      return find(entriesIn(cellsAbout(table, result, read)).map((cell, index) => (cell === before[index] ? '' : cell)), read) === '2'
    },
  }
}

/** Measured values that take the largest or the smallest number of their rows. */
export const measuringReaction = (table: LandingField): Reaction => ({
  of: [table.code],
  sets: (read, was) =>
    Object.fromEntries(
      Object.entries(table.judges).flatMap(([result, judge]) => {
        const [now, before] = [read, was].map((state) => entriesIn(cellsAbout(table, result, state))) as [string[], string[]]
        return judge.value && String(now) !== String(before) ? [[judge.value, String(takenFrom(now, judge) ?? '')]] : []
      }),
    ),
})

/** A landing's number numbers those above it, but for landings without one. There is no landing 0. */
export const numberingReaction = (table: LandingField): Reaction => ({
  of: [table.code],
  sets(read, was) {
    const [cells = [], before = []] = [read, was].map((state) => cellsOf(table, state(table.code)))
    const entered = rowCells(table, cells, 0).findIndex((cell, column) => cell !== before[column])
    let number = parseInt(cells[entered] ?? '')
    if (Number.isNaN(number)) return {}
    for (let column = entered + 1; column < shownColumns(table, read); column++) {
      if (isNothing(cells[column]!)) continue
      number = number === -1 ? 1 : number + 1
      cells[column] = String(number)
    }
    return { [table.code]: cells.join(',') }
  },
})

/** Cells that nobody has filled in follow the documents. At a landing with "/" or "-" for its number there is no door to look at, and they read "/". */
export const startsReaction = (table: LandingField): Reaction => ({
  of: [table.code, ...table.rows.flatMap((row) => row.sparedBy ?? [])],
  sets(read, was) {
    const stored = read(table.code)
    if (isStoredTable(stored)) return {}
    const startsIn = (state: Read) => {
      const numbers = rowCells(table, cellsOf(table, state(table.code)), 0)
      return startingCells(table, state).map((cell, index) => (index >= table.columns && isNothing(numbers[index % table.columns]!) ? '/' : cell))
    }
    const [before, now] = [was, read].map(startsIn)
    return { [table.code]: cellsOf(table, stored).map((cell, index) => (cell === before![index] ? now![index] : cell)).join(',') }
  },
})

/** Rows that take ticks: one cross fails them. */
export const noCross: LandingJudge = { by: (cells) => (cells.includes('×') ? '2' : '1') }

/** Unless one number or a cross fails the rows, an entry that is neither number nor tick leaves their result open. */
function measuredResult(fails: boolean, cells: string[]): string {
  const entries = cells.filter((cell) => cell && cell !== '√')
  if (fails || entries.includes('×')) return '2'
  return numbersIn(entries).length < entries.length ? '' : '1'
}

/** Rows that take numbers: one above the limit fails them. */
export const atMost = (limit: number): LandingJudge['by'] => (cells, largest = limit) => measuredResult(largest > limit, cells)

/** Rows that take numbers: one below the limit fails them. */
export const atLeast = (limit: number): LandingJudge['by'] => (cells, smallest = limit) => measuredResult(smallest < limit, cells)

/** The table holds what does not conform: any entry fails, but a tick conforms. */
export const anyEntryFails: LandingJudge['by'] = (cells) => (cells.some((cell) => cell && cell !== '√') ? '2' : '1')
