/*
 * Works out which fields one entry overwrites and returns only those, leaving the record passed in
 * as it is. A text hands on to the result it judges, a mark updates its groups and then the
 * conclusion, and a landing cell joins that path through the result of its row.
 */
import { conclude } from './conclusions'
import type { Values } from './fields'
import type { RecordForm } from './form'
import { cellsOf, judgeLandings } from './landings'
import { resultRollUp } from './results'

/**
 * All that a person's entry changes in the record: the field itself, the results that it judges,
 * the items above them and the conclusion.
 */
export function change(form: RecordForm, record: Values, code: string, value: string): Values {
  const changed: Values = { [code]: value }
  // What was just set wins over the record, even when empty, so roll-ups and the conclusion see
  // this entry.
  const read = (name: string) => changed[name] ?? record[name] ?? ''
  const field = form.byCode.get(code)

  if (field?.kind === 'text') {
    for (const copy of field.copiedTo ?? []) changed[copy] = value
    if (!field.judges || !form.byCode.has(field.judges.result)) return changed
    return { ...changed, ...change(form, { ...record, ...changed }, field.judges.result, field.judges.by(value)) }
  }
  if (field?.kind !== 'mark' || field.box || !(field.groups || field.grade)) return changed
  for (const group of field.groups ?? []) {
    // An undefined roll-up leaves the stored result of the group alone.
    const rolled = resultRollUp((form.groups.get(group) ?? []).map(read))
    if (rolled !== undefined) changed[group] = rolled
  }
  return { ...changed, ...conclude(form, read) }
}

/** The same for one cell of the landing table. */
export function changeCell(form: RecordForm, record: Values, cell: number, entry: string): Values {
  const table = form.landings
  const cells = cellsOf(table, record[table.code] ?? '')
  cells[cell] = entry
  const changed: Values = { [table.code]: cells.join(',') }
  // The first `columns` cells belong to no row, hence the minus 1: with 5 columns, cell 7 gives
  // row 0 and cell 3 gives -1, which judges nothing.
  const result = table.rows[Math.floor(cell / table.columns) - 1]?.judges
  if (!result || !form.byCode.has(result)) return changed

  const read = (name: string) => changed[name] ?? record[name] ?? ''
  const results = judgeLandings(table, result, cells, read)
  for (const [name, value] of Object.entries(results)) if (form.byCode.has(name)) changed[name] = value
  return { ...changed, ...change(form, { ...record, ...changed }, result, results[result] ?? '') }
}
