/** The text of a value from outside; absent, null and the text "undefined" are all "none". */
export function textOf(value: unknown): string {
  return value === undefined || value === null || value === 'undefined' ? '' : String(value)
}
