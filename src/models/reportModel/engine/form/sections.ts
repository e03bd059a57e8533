import type { Field, Grade, LandingField, MarkField, TextField, TickField } from './fields'

export interface Item {
  /** As the regulation counts it, such as "2.8". */
  number: string
  code: string
  /** The class that it counts as. */
  grade: Grade
  /** The class that papers print. */
  printedGrade: Grade
  /** The item's own result, then its sub-items and measured values in the order of the record. */
  fields: (MarkField | TextField)[]
}

export interface Instrument {
  /** The printed name; the rows without one have a field for it. */
  name: string
  fields: (TextField | MarkField)[]
}

interface Heading {
  /** What a difference between forms calls the section. */
  name: string
  title: string
  /** Counted as "附录1", "附录2" and so on. */
  appendix?: boolean
}

interface Contents {
  /** What the inspection is about, its dates, conclusion and people. */
  cover: { fields: Field[] }
  /** The regulation; `recorded` is its name on the read-only record, where that is another. */
  basis: { fields: []; text: string; recorded?: string }
  conditions: { fields: TickField[] }
  instruments: { rows: Instrument[] }
  /** The lift's data; the technical ones stand under a heading of their own. */
  facts: { fields: Field[]; technicalFrom: string }
  items: { items: Item[] }
  /** A few labelled entries; a paper may print them under two headings. */
  entries: { fields: Field[]; headings?: [string, string] }
  landings: { fields: [LandingField] }
  /** The motor currents of the balance test, up and down in turn for each load. A fine grid has a line for each per cent. */
  currents: { fields: TextField[]; fine?: boolean }
  notes: { fields: [TextField] }
}

export type Kind = keyof Contents
export type SectionOf<K extends Kind> = Heading & { kind: K } & Contents[K]
/** A part of a form: a component for each kind draws it, to be filled in or to be read. */
export type Section = { [K in Kind]: SectionOf<K> }[Kind]

/** A section that differences between forms call by its kind, unless `contents` names it. */
export const section = <K extends Kind>(kind: K, title: string, contents: Contents[K] & Partial<Heading>): SectionOf<K> =>
  Object.assign({ kind, title, name: kind as string }, contents)

export const appendix = <K extends Kind>(kind: K, title: string, contents: Contents[K] & Partial<Heading>): SectionOf<K> =>
  Object.assign(section(kind, title, contents), { appendix: true })

export function fieldsIn(section: Section): Field[] {
  switch (section.kind) {
    case 'instruments':
      return section.rows.flatMap((row) => row.fields)
    case 'items':
      return section.items.flatMap((item) => item.fields)
    default:
      return section.fields
  }
}

/** The codes of a section's fields, by its name. */
export const codesIn = ({ sections }: { sections: Section[] }, name: string) =>
  sections.filter((section) => section.name === name).flatMap(fieldsIn).map((field) => field.code)

/** A clause as papers number it: "(3)", and "(4)②" for the second of what stands below the fourth. */
export function clauseNumber(clause = ''): string {
  const [sub, point] = clause.split('.')
  return `(${sub})${point ? String.fromCodePoint(0x245f + Number(point)) : ''}`
}

/** The section with its fields changed or left out by `each`. An instrument without any goes too, and an item without its own result. */
export function withFields(section: Section, each: <F extends Field>(fields: F[]) => F[]): Section {
  const kept = <Row extends { fields: (TextField | MarkField)[] }>(rows: Row[]) =>
    rows.map((row) => ({ ...row, fields: each(row.fields) })).filter((row) => row.fields.length)
  switch (section.kind) {
    case 'instruments':
      return { ...section, rows: kept(section.rows) }
    case 'items':
      return { ...section, items: kept(section.items).filter((item) => item.fields.some(({ code }) => code === item.code)) }
    default:
      return { ...section, fields: each<Field>(section.fields) } as Section
  }
}

/** The form's first section of a kind, if it has one. */
export const sectionOf = <K extends Kind>({ sections }: { sections: Section[] }, kind: K) =>
  sections.find((section) => section.kind === kind) as SectionOf<K> | undefined

/** The heading of a section, with its number among the appendices. */
export function headingOf({ sections }: { sections: Section[] }, { appendix, title, name }: Section): string {
  if (!appendix) return title
  const appendices = sections.filter((section) => section.appendix)
  return `附录${appendices.findIndex((section) => section.name === name) + 1} ${title}`
}
