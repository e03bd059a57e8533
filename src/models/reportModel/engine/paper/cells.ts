import { textOf } from '@/host/text'
import { inCells, optionText, type MarkField, type Read, type TextField, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import type { Item } from '../form/sections'
import { inWords, jyResult, toldMeasure, type Wording } from '../form/results'
import { told } from '../form/stored'
import type { ShownField } from '../form/views'

/** A label with its values. */
interface Cell {
  label: string
  fields: ShownField[]
  /** Takes the whole line where others stand in pairs. */
  wide: boolean
}

const needsLine = (field: ShownField) => (field.kind === 'options' && field.options.length > 3) || (field.kind === 'text' && field.lines === true)

/** The cells of a printed table, in pairs; one that finds no partner gets the whole line. */
export function pairedCells(fields: ShownField[]): Cell[] {
  const cells = inCells(fields).map((cell): Cell => ({ label: cell[0]!.label, fields: cell, wide: needsLine(cell[0]!) }))
  let alone: Cell | undefined
  for (const cell of cells) {
    if (cell.wide && alone) alone.wide = true
    alone = cell.wide || alone ? undefined : cell
  }
  if (alone) alone.wide = true
  return cells
}

/** A measured value between its label and its unit; `missing` stands for none. */
export function measuredText({ label, unit = '', joined, around }: TextField, measured: string, missing: string): string {
  const value = toldMeasure(measured)
  if (around) return around.join(value)
  return label || unit ? `${label}${label && !joined ? ' ' : ''}${value || missing} ${unit}` : value
}

/** What the record's page shows of a measured value. */
export const recordedText = (field: TextField, value: string) => (value ? field.recordedAround?.join(value) : field.blank) ?? measuredText(field, value, '_')

/** One line of an item: a result, with the measured values that stand above it. */
interface Line {
  /** The clause that it judges, as the regulation's item counts it. */
  clause: string
  result: MarkField
  measured: TextField[]
}

/**
 * A result without a control is shown only where its item has no other; otherwise its value stands above the next one.
 * In short, a result stands for all those below it.
 */
export function linesOf(item: Item, measured: TextField[] = item.fields.filter((field) => field.kind === 'text'), short = false): Line[] {
  const all = item.fields.filter((field): field is MarkField => field.kind === 'mark' && field.above !== undefined)
  const results = short ? all.filter((field) => !all.some(({ code }) => code === field.above)) : all
  const visible = results.filter((field) => !field.hidden || (short && all.some(({ above }) => above === field.code)))
  const shown = visible.length ? visible : results
  const place = (code: string | undefined) => results.findIndex((field) => field.code === code)
  const lineFor = ({ beside }: TextField) => shown.find((field) => place(field.code) >= place(beside)) ?? shown.at(-1)
  return shown.map((result) => ({
    clause: result.clause ?? '',
    result,
    measured: measured.filter((field) => place(field.beside) >= 0 && lineFor(field) === result),
  }))
}

/**
 * What a paper says at a line of an item: what was found there. What was judged as a whole is told at the item, and only a single
 * line repeats its ×. A measured × is passed at the item where its line has no control. Lines that a paper leaves out count, too.
 */
export function lineResult(item: Item, { code, hidden }: MarkField, read: Read): string {
  const [only, ...others] = linesOf(item, [], true)
  const [found, conclusion] = [read(code), read(item.code)]
  if (others.length || only?.result.code !== code) return found
  return conclusion === '2' || (hidden && found === '2' && conclusion) ? conclusion : found
}

/** How one report prints its items otherwise than another. */
export interface ReportStyle {
  wording?: Wording
  missing?: string
  measured?: TextField[]
  /** Results that are left out, with ''. */
  results?: Values
}

/** An item as a report tells it, line by line. */
export function reportedItem(form: RecordForm, item: Item, read: Read, { wording = inWords, measured, results = {} }: ReportStyle) {
  const reported = item.fields.filter((field) => field.kind === 'text').filter((field) => field.reported)
  const lacking = form.views.report.lacks?.(read('SBPZ'))
  const lines = linesOf(item, measured ?? reported, true).filter(({ result: { code } }) => code !== lacking && results[code] !== '')
  const { own, sub } = wording(item, read)
  return { own, lines: lines.map((line) => ({ ...line, said: sub(lineResult(item, line.result, read)) })) }
}

/** The firm's landing table: one row a landing, as many as the lift has stops. */
export function landingCells(stored: string, stops: string, columns: number): string[][] {
  const pieces = stored.split(',')
  // No building has more; a mistyped number must not fill the page.
  const count = Math.min(Math.floor(Number(stops)) || 0, 300)
  return Array.from({ length: Math.max(count, 0) }, (_, row) => Array.from({ length: columns }, (_, column) => pieces[row * columns + column] ?? ''))
}

export interface ComparisonReply {
  contrasts?: string[] | null
  reportMap?: Record<string, unknown> | null
  zjContrasts?: string[] | null
}

/**
 * The fields that differ, with what the other source says. Where that one names its fields otherwise, the reply adds the names of ours;
 * elsewhere the other values may stand beside more fields than the reply lists.
 */
export function differences({ contrasts, reportMap, zjContrasts }: ComparisonReply): Record<string, string> {
  const listed = contrasts?.length ? [...contrasts, ...Object.keys(reportMap ?? {})] : []
  const codes = zjContrasts?.length ? zjContrasts : listed
  return Object.fromEntries(codes.map((code) => [code, told(code, textOf(reportMap?.[code]))]))
}

/** What the other source says, as the cell would show it. */
export function otherText(field: ShownField, other: string): string {
  if (field.kind === 'mark') return jyResult(other)
  return field.kind === 'options' ? optionText(field, other) : other
}
