import type { LandingField, LandingRow, Values } from '../engine/form/fields'
import { cellsOf, emptyTable, rowCells, shownColumns } from '../engine/form/landings'
import type { Reaction } from '../engine/form/reactions'
import { numberOf } from '../engine/form/results'
import { appendix } from '../engine/form/sections'

const ticks = (label: string, car = '√'): LandingRow => ({ label, keypad: 'ticks', starts: [car, '√'] })
const gap = (label: string): LandingRow => ({ label, keypad: 'digits' })

const rows: LandingRow[] = [
  gap('6.3(1)门扇之间间隙'),
  gap('6.3(1)门扇与立柱间隙'),
  gap('6.3(1)门扇与门楣间隙'),
  gap('6.3(1)门扇与地坎间隙'),
  ticks('6.6(1)门的运行和导向'),
  ticks('6.7(1)自动关闭层门装置', '/'),
  ticks('6.8(1)紧急开锁装置', '/'),
  ticks('6.9(2)门锁紧元件啮合'),
  ticks('6.9(3)门锁电气触点'),
  ticks('6.9(4)门锁紧的保持'),
  ticks('6.10(1)门的闭合'),
  gap('6.12门刀与层门地坎间隙'),
  gap('6.12门锁滚轮与轿门地坎间隙'),
]

const table: LandingField = {
  kind: 'landings', code: 'F2', label: '层门检验记录表', columns: 41, floors: 'CZMS1', numbers: 'signed', rows, judges: {},
  preset: () => emptyTable(table), required: true, recordOnly: true,
}

/** What was found at the doors: the car's and one for each landing, up to 40. */
export const landings = appendix('landings', '层门检验记录表', { fields: [table] })

/** The same table in the maintenance firm's report. */
export const firmsLandings = appendix('landings', '', { fields: [{ ...table, code: 'F5' }] })

/** The largest and smallest gaps that the report tells; without a number there is neither. */
export const gaps: Reaction = {
  of: ['F2', 'CZMS1'],
  sets(read) {
    const cells = cellsOf(table, read('F2'))
    const numbers = (from: number, to: number) =>
      rows.slice(from, to).flatMap((_, index) => rowCells(table, cells, from + index + 1).slice(0, shownColumns(table, read))).filter(Boolean).map(numberOf).filter((gap) => !Number.isNaN(gap))
    const text = (found: number[], take: (...found: number[]) => number) => (found.length ? String(take(...found)) : '')
    const [doors, sills] = [numbers(0, 4), numbers(11, 13)]
    return { P6_3_1_1: text(doors, Math.max), P6_12_1_1: text(sills, Math.min), P6_12_1_2: text(sills, Math.max) }
  },
}

/** A count that the table has no room for is refused. */
export const floors: Reaction = {
  of: ['CZMS1'],
  sets(read, _, say): Values {
    const count = numberOf(read('CZMS1'))
    if (count >= 0 && count <= 40) return {}
    say('输入的层数必须在40层之内!')
    return { CZMS1: '0' }
  },
}
