/*
 * Turns ten current readings into two smooth curves over the load and draws them on a canvas grid.
 * The curves and the load labels take their horizontal positions from the same two tables, so a
 * mark stands under its point. The drawing paints background, band, grid and curves in that order,
 * since later paint covers earlier paint.
 */
import { numberOf } from '../form/results'

/** Lines and rows of the grid, and its width in steps of 5 % load. */
const grids = { coarse: { columns: 10, rows: 11, steps: 10 }, fine: { columns: 30, rows: 20, steps: 6 } }
type Grid = keyof typeof grids

/** Where the loads 30, 40, 45, 50 and 60 % stand. */
const places = [0, 2, 3, 4, 6]

/**
 * Load 45 is place 3: 30% from the left in the coarse grid, 50% in the fine one, whose 6 steps end
 * at load 60.
 */
export const loadMarks = (grid: Grid) => [30, 40, 45, 50, 60].map((load, index) => ({ load, left: `${(places[index]! * 100) / grids[grid].steps}%` }))

interface Curve {
  start: [number, number]
  /** Control point and end of each arc. */
  arcs: [number, number, number, number][]
}

/** The two curves of the balance test, up then down; undefined while a reading is missing or no number. */
export function currentCurves(width: number, height: number, currents: string[], grid: Grid = 'coarse'): Curve[] | undefined {
  const values = currents.map((current) => (current ? numberOf(current) : NaN))
  if (values.length < 10 || values.some(Number.isNaN)) return undefined
  // The 2 A on top keep the peak off the upper edge, and the divisor above 0 when the readings are
  // all 0.
  const scale = height / (Math.max(...values) + 2)
  const x = (point: number) => (places[point]! * width) / grids[grid].steps
  return [0, 1].map((direction) => {
    const series = values.filter((_, index) => index % 2 === direction)
    // Canvas y grows downwards. With 0.48 in place of 0.5 the control point lies a little below
    // the middle of its chord, so the arc sags.
    return {
      start: [0, height - series[0]! * scale],
      arcs: series.slice(1).map((value, index) => [
        (x(index) + x(index + 1)) / 2,
        height - 0.48 * (series[index]! + value) * scale,
        x(index + 1),
        height - value * scale,
      ]),
    }
  })
}

export function drawChart(context: CanvasRenderingContext2D, width: number, height: number, currents: string[], grid: Grid) {
  const { columns, rows } = grids[grid]
  const [column, row] = [width / columns, height / rows]
  if (currents.length) {
    context.fillStyle = '#efeff4'
    context.fillRect(0, 0, width, height)
  }
  if (grid === 'coarse') {
    // The band covers steps 2 to 4, the loads from 40 to 50 %.
    context.fillStyle = '#ddd'
    context.fillRect(2 * column, 0, 2 * column, height)
  }
  context.lineWidth = 0.5
  context.strokeStyle = '#000'
  context.beginPath()
  for (let line = 1; line < columns; line += 1) {
    context.moveTo(line * column, 0)
    context.lineTo(line * column, height)
  }
  for (let line = 1; line < rows; line += 1) {
    context.moveTo(0, line * row)
    context.lineTo(width, line * row)
  }
  context.stroke()

  // Without a full set of readings the grid stays without curves.
  currentCurves(width, height, currents, grid)?.forEach(({ start, arcs }, direction) => {
    context.strokeStyle = direction ? '#32CD32' : '#FF0000'
    context.beginPath()
    context.moveTo(...start)
    for (const arc of arcs) context.quadraticCurveTo(...arc)
    context.stroke()
  })
}
