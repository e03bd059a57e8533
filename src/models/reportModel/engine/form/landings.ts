import type { LandingField, LandingJudge, Read, Values } from './fields'
import type { Reaction } from './reactions'
import { numberOf } from './results'

/** A table that an earlier layout of the form stored as markup. */
export const isStoredTable = (stored: string) => stored.includes('thead')

/** All cells of the table: the row of landing numbers, then row by row. */
export function cellsOf(table: LandingField, stored: string): string[] {
  const pieces = isStoredTable(stored) ? [] : stored.split(',')
  return Array.from({ length: (table.rows.length + 1) * table.columns }, (_, index) => pieces[index] ?? '')
}

/** The cells of one row; the first row are the landing numbers. */
export const rowCells = ({ columns }: LandingField, cells: string[], row: number) => cells.slice(row * columns, (row + 1) * columns)

export const emptyTable = (table: LandingField) => ','.repeat((table.rows.length + 1) * table.columns - 1)

/** What a key of the keypad makes of a cell. */
export function pressKey(cell: string, key: string): string {
  if (key === 'C') return ''
  if (key === '⌫') return cell.slice(0, -1)
  // A second tap on a mark is a slip: "√√" would fail the row.
  return cell === key && (key === '√' || key === '/') ? cell : cell + key
}

/** The results and measured values that follow from the rows which judge this result. */
function judgeLandings(table: LandingField, result: string, cells: string[], read: Read): Values {
  const judge = table.judges[result]
  if (!judge) return {}
  const judged = table.rows.flatMap((row, index) => (row.judges === result ? rowCells(table, cells, index + 1) : []))
  const numbers = judged.filter(Boolean).map(numberOf).filter((number) => !Number.isNaN(number))
  const taken = numbers.length ? (judge.takes === 'smallest' ? Math.min(...numbers) : Math.max(...numbers)) : undefined
  return {
    ...(judge.value ? { [judge.value]: taken === undefined ? '' : String(taken) } : {}),
    [result]: judge.by(judged, taken, read),
  }
}

/** Judges the results whose rows an entry has changed; the others stay as a person may have set them. */
export const landingReaction = (table: LandingField): Reaction => ({
  of: [table.code],
  sets(read, was) {
    const [now, before] = [read, was].map((state) => cellsOf(table, state(table.code)))
    const changed = table.rows.filter((_, index) => String(rowCells(table, now!, index + 1)) !== String(rowCells(table, before!, index + 1)))
    const results = new Set(changed.flatMap((row) => row.judges ?? []))
    return Object.assign({}, ...[...results].map((result) => judgeLandings(table, result, now!, read)))
  },
})

/** The table with another entry in one of its cells. */
export function withCell(table: LandingField, stored: string, cell: number, entry: string): string {
  const cells = cellsOf(table, stored)
  cells[cell] = entry
  return cells.join(',')
}

/** Rows that take ticks: one cross fails them. */
export const noCross: LandingJudge = { by: (cells) => (cells.includes('×') ? '2' : '1') }

/** Rows that take numbers: one above the limit fails them. */
export const atMost = (limit: number): LandingJudge['by'] => (_, largest) => (largest !== undefined && largest > limit ? '2' : '1')

/** The table holds what does not conform: any entry fails, but "/" says nothing and a tick conforms. */
export function anyEntryFails(cells: string[]): string {
  if (cells.some((cell) => cell !== '' && cell !== '/' && cell !== '√')) return '2'
  return cells.includes('√') ? '1' : ''
}
