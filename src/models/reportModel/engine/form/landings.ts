import type { Keypad, LandingField, Read } from './fields'
import { numberOf } from './results'

/** A table that an earlier layout of the form stored as markup. */
export const isStoredTable = (stored: string) => stored.includes('thead')

/** What the page shows in the place of the car door's number. */
const carDoor = '轿门'

/** The stored cells, with that of the car door in front. Servers keep the table without it; the page and an earlier version have it, which shows in the length. */
function piecesOf({ rows, columns, floors, byLanding }: LandingField, stored: string): string[] {
  const pieces = stored.split(',')
  if (!floors) return pieces
  const isWhole = pieces.length % (byLanding ? rows.length + 1 : columns) === 0
  // With a number in front, the cell too many is the last one: tables of other programs were once sent back like that.
  const leads = isWhole && (byLanding || ['', carDoor].includes(pieces[0]!))
  return [carDoor, ...(leads ? pieces.slice(1) : pieces)]
}

/** All cells of the table: the row of landing numbers, then row by row. */
export function cellsOf(table: LandingField, stored: string): string[] {
  const { columns, byLanding } = table
  const height = table.rows.length + 1
  const pieces = isStoredTable(stored) ? [] : piecesOf(table, stored)
  const place = (cell: number) => (byLanding ? (cell % columns) * height + Math.floor(cell / columns) : cell)
  return Array.from({ length: height * columns }, (_, cell) => pieces[place(cell)] ?? '')
}

/** The cells of one row; the first row are the landing numbers. */
export const rowCells = ({ columns }: LandingField, cells: string[], row: number) => cells.slice(row * columns, (row + 1) * columns)

/** The table of a new record: where its width follows from the landings, the first column is the car door's. */
export function emptyTable({ rows, columns, floors }: LandingField): string {
  const starts = [floors ? [carDoor, ''] : ['', ''], ...rows.map((row) => row.starts ?? ['', ''])]
  return starts.flatMap(([car, landing]) => [car, ...Array.from({ length: columns - 1 }, () => landing)]).join(',')
}

/** How many landings the lift has, where the table follows that and the entry is a number. */
const countOf = ({ floors }: LandingField, read: Read) => (floors ? numberOf(read(floors)) : NaN)

/** How many columns this lift needs: the car door's and one for each landing. All of them while nobody can tell. */
export function shownColumns(table: LandingField, read: Read): number {
  const count = countOf(table, read)
  return Number.isNaN(count) ? table.columns : Math.min(Math.max(Math.floor(count), 0) + 1, table.columns)
}

/** How many columns a paper prints: those of the lift, and any beyond them where somebody has found something. */
export function printedColumns(table: LandingField, read: Read): number {
  const { columns } = table
  const told = cellsOf(table, read(table.code)).map((cell, index) => (index >= columns && !['', '/'].includes(cell) ? (index % columns) + 1 : 0))
  return Math.max(shownColumns(table, read), ...told)
}

/** Cells of this lift that a save asks for: the landing numbers, what starts with a mark, and what the documents leave to be measured. */
export const asksFor = ({ rows, floors }: LandingField, row: number) => Boolean(floors) && (row === 0 || Boolean(rows[row - 1]?.starts ?? rows[row - 1]?.sparedBy))

/** Whether a cell that a save asks for is empty. Before there is a number of landings, that is asked for. */
export function lacksCells(table: LandingField, read: Read): boolean {
  const stored = read(table.code)
  if (Number.isNaN(countOf(table, read)) || isStoredTable(stored)) return false
  const cells = cellsOf(table, stored)
  const shown = shownColumns(table, read)
  return [0, ...table.rows].some((_, row) => asksFor(table, row) && rowCells(table, cells, row).slice(0, shown).includes(''))
}

/** What the cells of a new record would read. Nothing is measured where the documents suffice, or where there is nothing. */
export const startingCells = (table: LandingField, read: Read) =>
  cellsOf(table, emptyTable(table)).map((cell, index) => {
    const documents = table.rows[Math.floor(index / table.columns) - 1]?.sparedBy
    return documents && ['1', '3'].includes(read(documents)) ? '/' : cell
  })

/** A stored table as the page keeps it. Landings that the lift doesn't have were sent as "/". They start anew, as on the page "/" would be somebody's entry. */
export function openedTable(table: LandingField, stored: string, read: Read): string {
  const cells = cellsOf(table, stored)
  if (!table.floors) return cells.join(',')
  const starts = startingCells(table, read)
  const count = countOf(table, read)
  const silent = Array.from({ length: table.columns }, (_, column) => cells.every((cell, index) => index % table.columns !== column || ['', '/'].includes(cell)))
  // A number that nobody could read once left a lift no landing at all. Where others say something, one that doesn't has no door.
  const lacking = silent.map((isSilent, column) => isSilent && (Number.isNaN(count) ? silent.slice(1).every(Boolean) : column > count))
  return cells.map((cell, index) => (lacking[index % table.columns] ? starts[index] : cell)).join(',')
}

/** How many cells somebody has filled in at landings that the lift doesn't have by now: no server is told of them. */
export function countHidden(table: LandingField, read: Read): number {
  const starts = startingCells(table, read)
  const shown = shownColumns(table, read)
  const isHidden = (cell: string, index: number) => index >= table.columns && index % table.columns >= shown && !['', '/', starts[index]].includes(cell)
  return isStoredTable(read(table.code)) ? 0 : cellsOf(table, read(table.code)).filter(isHidden).length
}

/** The table as it is sent: a landing that the lift doesn't have reads "/". */
export function sentTable(table: LandingField, read: Read): string {
  const stored = read(table.code)
  if (table.onlyFilled && /^[\s,]*$/.test(stored)) return ''
  if (!table.floors || isStoredTable(stored)) return stored
  const shown = shownColumns(table, read)
  return cellsOf(table, stored).map((cell, index) => (index % table.columns < shown ? cell : '/')).slice(1).join(',')
}

/** The keys row by row, a letter each. */
export const keypadRows: Record<Keypad, string[]> = {
  ticks: ['×√/C'],
  digits: ['12345/⌫', '67890.C'],
  signed: ['12345-⌫', '67890.C'],
  both: ['12345/⌫', '67890.C√'],
  text: [],
}

const marks = ['√', '×', '/']

/** What a key of the keypad makes of a cell. A mark stands alone, and a number has one point and begins with its sign. */
export function pressKey(cell: string, key: string): string {
  if (key === 'C') return ''
  if (key === '⌫') return cell.slice(0, -1)
  if (marks.includes(key) || marks.includes(cell)) return key
  return (key === '.' && cell.includes('.')) || (key === '-' && cell) ? cell : cell + key
}

/** The table with another entry in one of its cells. */
export function withCell(table: LandingField, stored: string, cell: number, entry: string): string {
  const cells = cellsOf(table, stored)
  cells[cell] = entry
  return cells.join(',')
}
