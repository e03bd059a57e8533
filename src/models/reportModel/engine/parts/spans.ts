interface Cell {
  columns: number
  rows: number
}

/** No table of a record is as wide. A browser that follows cells further to the right is busy for minutes. */
const widest = 100

/** The same rows, with cells that end where the table does. */
export function endSpans<Kind extends Cell>(table: Kind[][]): Kind[][] {
  /** The row at which each column is free again below the cells above it. */
  const free: number[] = []
  return table.map((row, top) => {
    let column = 0
    return row.map((cell) => {
      while (free[column]! > top) column++
      const columns = Math.max(1, Math.min(cell.columns, widest - column))
      // 0 is a cell that reaches down to the last row.
      const rows = column < widest ? Math.min(cell.rows || Infinity, table.length - top) : 1
      for (const end = column + columns; column < end; column++) free[column] = Math.max(free[column] ?? 0, top + rows)
      return { ...cell, columns, rows }
    })
  })
}
