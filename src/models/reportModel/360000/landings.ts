import { doorGaps } from '../140000/tractionJudges'
import type { LandingField, LandingRow, Values } from '../engine/form/fields'
import { atLeast, atMost, numbersIn } from '../engine/form/landingReactions'
import { cellsOf, emptyTable, isStoredTable, rowCells, shownColumns } from '../engine/form/landings'
import type { Reaction } from '../engine/form/reactions'
import { numberOf } from '../engine/form/results'
import { appendix, type SectionOf } from '../engine/form/sections'

const ticks = (label: string, car = '√'): LandingRow => ({ label, keypad: 'ticks', starts: [car, '√'] })
const gaps = (labels: string[], sparedBy?: string) => labels.map((label): LandingRow => ({ label, keypad: 'digits', sparedBy }))

const doors = ['6.3(1)门扇之间间隙', '6.3(1)门扇与立柱间隙', '6.3(1)门扇与门楣间隙', '6.3(1)门扇与地坎间隙']
const sills = ['6.12门刀与层门地坎间隙', '6.12门锁滚轮与轿门地坎间隙']
const seen = [
  ticks('6.6(1)门的运行和导向'),
  ticks('6.7(1)自动关闭层门装置', '/'),
  ticks('6.8(1)紧急开锁装置', '/'),
  ticks('6.9(2)门锁紧元件啮合'),
  ticks('6.9(3)门锁电气触点'),
  ticks('6.9(4)门锁紧的保持'),
  ticks('6.10(1)门的闭合'),
]

/** What was found at the doors: the car's and one for each landing, up to 40. */
export function doorTable(rows: LandingRow[], typing: Pick<LandingField, 'numbers' | 'staysOpen'> = {}) {
  const table: LandingField = {
    kind: 'landings', code: 'F2', label: '层门检验记录表', columns: 41, floors: 'CZMS1', numbers: 'signed', ...typing,
    // Each row begins with the number of its item.
    rows: rows.map((row) => ({ ...row, about: row.label.replace(/^(\d+)\.(\d+).*/, 'P$1_$2') })),
    judges: {}, noted: { P6_1: { by: atMost(35) }, P6_2: doorGaps, P6_3: doorGaps, P6_12: { takes: 'smallest', by: atLeast(5) } },
    preset: () => emptyTable(table), required: true, recordOnly: true,
  }
  return appendix('landings', '层门检验记录表', { fields: [table] })
}

export const landings = doorTable([...gaps(doors), ...seen, ...gaps(sills)])
const [table] = landings.fields

/** Under supervision each door is measured, unless the documents suffice. */
export const supervisionLandings = doorTable([...gaps(['6.1门地坎距离'], 'Z6_1'), ...gaps(doors, 'Z6_3'), ...seen, ...gaps(sills, 'Z6_12')], { staysOpen: true })

/** The same table in the maintenance firm's report, which writes it landing by landing. */
export const firmsLandings = appendix('landings', '', { fields: [{ ...table, code: 'F5', byLanding: true }] })

type Taken = (labels: string[], take: (...numbers: number[]) => number) => string

/** What the numbers in some rows come to; without a number or a landing there is nothing. A table that was stored as markup tells nothing anew. */
export const measuredIn = ({ fields: [table] }: SectionOf<'landings'>, values: (taken: Taken) => Values): Reaction => ({
  of: [table.code, 'CZMS1'],
  whenSent: true,
  sets(read) {
    const stored = read(table.code)
    if (isStoredTable(stored)) return {}
    const cells = cellsOf(table, stored)
    return values((labels, take) => {
      const shown = shownColumns(table, read)
      if (shown < 2) return ''
      const numbers = numbersIn(table.rows.flatMap(({ label }, index) => (labels.includes(label) ? rowCells(table, cells, index + 1).slice(0, shown) : [])))
      return numbers.length ? String(take(...numbers)) : ''
    })
  },
})

/** The largest and smallest gaps that the report tells. */
export const widest = measuredIn(landings, (taken) => ({
  P6_3_1_1: taken(doors, Math.max),
  P6_12_1_1: taken(sills, Math.min),
  P6_12_1_2: taken(sills, Math.max),
}))

/** What can't be a number of landings becomes 0. A higher building keeps its own, though the table has no room for all of them. */
export const floors: Reaction = {
  of: ['CZMS1'],
  sets(read, _, say): Values {
    const count = numberOf(read('CZMS1'))
    if (count >= 0 && count <= 40) return {}
    say('输入的层数必须在40层之内!')
    return count > 40 ? {} : { CZMS1: '0' }
  },
}
