import type { Keypad, LandingField, LandingJudge, Read, Values } from './fields'
import type { Reaction } from './reactions'
import { numberOf } from './results'

/** A table that an earlier layout of the form stored as markup. */
export const isStoredTable = (stored: string) => stored.includes('thead')

/** What the page shows in the place of the car door's number. */
const carDoor = '轿门'

/** Whether the table has a cell in that place, as the page keeps it and once sent it. Others begin with the first landing's number. */
const isLaidOut = ({ rows, columns, byLanding }: LandingField, pieces: string[]) => pieces.length % (byLanding ? rows.length + 1 : columns) === 0

function piecesOf(table: LandingField, stored: string): string[] {
  const pieces = stored.split(',')
  if (!table.floors) return pieces
  // Behind a number the cell too many is the last one: so tables of other programs were once sent back.
  const leads = isLaidOut(table, pieces) && (table.byLanding || ['', carDoor].includes(pieces[0]!))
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

/** How many columns this lift needs: the car door's and one for each landing. */
export const shownColumns = ({ columns, floors }: LandingField, read: Read) =>
  floors ? Math.min(Math.max(Math.floor(numberOf(read(floors))) || 0, 0) + 1, columns) : columns

/** Cells of this lift that a save asks for: the landing numbers, what starts with a mark, and what the documents leave to be measured. */
export const asksFor = ({ rows, floors }: LandingField, row: number) => Boolean(floors) && (row === 0 || Boolean(rows[row - 1]?.starts ?? rows[row - 1]?.sparedBy))

/** Whether a cell that a save asks for is empty. */
export function lacksCells(table: LandingField, read: Read): boolean {
  const stored = read(table.code)
  if (!table.floors || isStoredTable(stored)) return false
  const cells = cellsOf(table, stored)
  const shown = shownColumns(table, read)
  return [0, ...table.rows].some((_, row) => asksFor(table, row) && rowCells(table, cells, row).slice(0, shown).includes(''))
}

/** The table as it is sent: one that nobody has changed as it came; in others a landing that the lift doesn't have reads "/". */
export function sentTable(table: LandingField, read: Read): string {
  const stored = read(table.code)
  if (!table.floors || isStoredTable(stored) || !isLaidOut(table, stored.split(','))) return stored
  const shown = shownColumns(table, read)
  return cellsOf(table, stored).map((cell, index) => (index % table.columns < shown ? cell : '/')).slice(1).join(',')
}

/** The keys row by row, a letter each. */
export const keypadRows: Record<Keypad, string[]> = {
  ticks: ['×√/C'],
  digits: ['12345/⌫', '67890.C'],
  signed: ['12345-⌫', '67890.C'],
  both: ['12345/⌫', '67890.C√'],
}

const marks = ['√', '×', '/']

/** What a key of the keypad makes of a cell. A mark stands alone. */
export function pressKey(cell: string, key: string): string {
  if (key === 'C') return ''
  if (key === '⌫') return cell.slice(0, -1)
  return marks.includes(key) || marks.includes(cell) ? key : cell + key
}

/** What was measured in some cells. Others have a mark, or nothing. */
export const numbersIn = (cells: string[]) => cells.filter(Boolean).map(numberOf).filter((number) => !Number.isNaN(number))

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

/** What the cells of a new record would read. Nothing is measured where the documents suffice, or where there is nothing. */
const startingCells = (table: LandingField, read: Read) =>
  cellsOf(table, emptyTable(table)).map((cell, index) => {
    const documents = table.rows[Math.floor(index / table.columns) - 1]?.sparedBy
    return documents && ['1', '3'].includes(read(documents)) ? '/' : cell
  })

/** Cells without an entry follow the documents, but not at a landing without a door, whose number is "/". */
export const startsReaction = (table: LandingField): Reaction => ({
  of: [table.code, table.floors!, ...table.rows.flatMap((row) => row.sparedBy ?? [])],
  sets(read, was) {
    const stored = read(table.code)
    if (isStoredTable(stored)) return {}
    const cells = cellsOf(table, stored)
    const [before, now] = [was, read].map((state) => startingCells(table, state))
    // The landings that a lift doesn't have are sent as "/", too: in a table as it came they start anew.
    const had = isLaidOut(table, was(table.code).split(',')) ? table.columns : shownColumns(table, was)
    const follows = (cell: string, column: number, start?: string) => column >= had || (cells[column] !== '/' && cell === start)
    return { [table.code]: cells.map((cell, index) => (follows(cell, index % table.columns, before![index]) ? now![index] : cell)).join(',') }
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
