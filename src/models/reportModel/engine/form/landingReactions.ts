import type { LandingField, LandingJudge, Read, Values } from './fields'
import { cellsOf, isStoredTable, rowCells, shownColumns, startingCells } from './landings'
import type { Reaction } from './reactions'
import { numberOf } from './results'

/** What was measured in some cells. Others have a mark, or nothing; "-12" is a slip, for "-" stands for nothing too. */
export const numbersIn = (cells: string[]) => cells.filter(Boolean).map(numberOf).filter((number) => number >= 0)

/** The results and measured values that follow from the rows which judge this result. */
function judgeLandings(table: LandingField, result: string, cells: string[], read: Read): Values {
  const judge = table.judges[result]
  if (!judge) return {}
  const judged = table.rows.flatMap((row, index) => (row.judges === result ? rowCells(table, cells, index + 1) : []))
  const numbers = numbersIn(judged)
  const taken = numbers.length ? (judge.takes === 'smallest' ? Math.min(...numbers) : Math.max(...numbers)) : undefined
  return {
    ...(judge.value ? { [judge.value]: taken === undefined ? '' : String(taken) } : {}),
    [result]: judge.by(judged, taken, read),
  }
}

/** Judges the results whose rows an entry has changed, or the limit of what was measured there; the others stay as a person may have set them. */
export const landingReaction = (table: LandingField): Reaction => ({
  of: [table.code, ...Object.values(table.judges).flatMap((judge) => judge.limitedBy ?? [])],
  sets(read, was) {
    const [now, before] = [read, was].map((state) => cellsOf(table, state(table.code)))
    const changed = table.rows.filter(({ judges = '' }, index) => {
      const [cells, earlier] = [now!, before!].map((state) => rowCells(table, state, index + 1))
      const { limitedBy } = table.judges[judges] ?? {}
      return String(cells) !== String(earlier) || (limitedBy && read(limitedBy) !== was(limitedBy) && numbersIn(cells!).length)
    })
    const results = new Set(changed.flatMap((row) => row.judges ?? []))
    return Object.assign({}, ...[...results].map((result) => judgeLandings(table, result, now!, read)))
  },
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
      if (cells[column] === '/' || cells[column] === '-') continue
      number = number === -1 ? 1 : number + 1
      cells[column] = String(number)
    }
    return { [table.code]: cells.join(',') }
  },
})

/** Cells without an entry follow the documents, but not at a landing without a door, whose number is "/". */
export const startsReaction = (table: LandingField): Reaction => ({
  of: table.rows.flatMap((row) => row.sparedBy ?? []),
  sets(read, was) {
    const stored = read(table.code)
    if (isStoredTable(stored)) return {}
    const cells = cellsOf(table, stored)
    const [before, now] = [was, read].map((state) => startingCells(table, state))
    const follows = (cell: string, index: number) => cells[index % table.columns] !== '/' && cell === before![index]
    return { [table.code]: cells.map((cell, index) => (follows(cell, index) ? now![index] : cell)).join(',') }
  },
})

/** Rows that take ticks: one cross fails them. */
export const noCross: LandingJudge = { by: (cells) => (cells.includes('×') ? '2' : '1') }

/** Unless one number fails the rows, an entry that is none leaves their result open. */
function measuredResult(fails: boolean, cells: string[]): string {
  const entries = cells.filter((cell) => !['', '/', '-', '√'].includes(cell))
  if (fails) return '2'
  return numbersIn(entries).length < entries.length ? '' : '1'
}

/** Rows that take numbers: one above the limit fails them. */
export const atMost = (limit: number): LandingJudge['by'] => (cells, largest = limit) => measuredResult(largest > limit, cells)

/** Rows that take numbers: one below the limit fails them. */
export const atLeast = (limit: number): LandingJudge['by'] => (cells, smallest = limit) => measuredResult(smallest < limit, cells)

/** The table holds what does not conform: any entry fails, but "/" says nothing and a tick conforms. */
export function anyEntryFails(cells: string[]): string {
  if (cells.some((cell) => cell !== '' && cell !== '/' && cell !== '√')) return '2'
  return cells.includes('√') ? '1' : ''
}
