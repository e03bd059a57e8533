import type { ListField } from './fields'

/** The entries of a joined value, as many as the field has. */
export function partsOf({ entries }: ListField, stored: string): string[] {
  const parts = stored.split(',')
  return entries.map((_, index) => parts[index] ?? '')
}

/** The joined value with another entry. A comma within it would part it in two. */
export function withPart(field: ListField, stored: string, index: number, entry: string): string {
  const parts = partsOf(field, stored)
  parts[index] = entry.replaceAll(',', '，')
  return parts.join(',')
}
