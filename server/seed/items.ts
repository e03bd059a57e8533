import { inRegion36 } from './agencies.ts'
import type { Lift } from './lifts.ts'
import { between } from './pick.ts'

/** As the forms' names have it: DJ periodic, JJ supervision. */
export type Inspection = 'DJ' | 'JJ'

/**
 * What a form judges: an item's class and number with its sub-items, "B2_8:2,4-6" for 2.8（2）, （4）, （5） and （6）;
 * behind the bar the measured values.
 */
const traction = {
  DJ: 'B1_4:1-5 C2_5:1 B2_6:2 B2_9:2-4 C2_10:2 C2_11:1 C3_4:3-4 C3_5:3-4 B3_7:1-2 B3_10:1 C3_11:1 C3_12:1,3 B3_14:2 B3_15:3-5 C4_1:1-2 C4_3:3 B4_5:1-2 C4_6:2 B4_8:1-2 C4_9:1 C4_10:1 C5_1:1 C5_2:1 C5_3:1-3 B5_5:1 C5_6:1 C6_3:1-2 C6_4:1 B6_5:1 B6_6:1 B6_7:1 B6_8:1 B6_9:1-2 B6_10:1-2 B6_11:1-2 C6_12:1-2 C8_1:1 C8_2:1 B8_3:1-2 B8_4:2 B8_5:1 C8_6:1 B8_7:1-3 B8_9:1 B8_10:1 B8_11:1 B8_12:1 B8_13:1|2_1_1_1=1.2 2_1_1_2=1.5 2_1_1_3=70 2_1_3_1=0.9 2_1_3_2=2.0 2_9_4_1=2028-06 2_11_1_1=5.0 2_11_1_2=2.5 2_11_1_3=2.5 3_7_1_1=0.12 3_15_5_1=0.25 5_1_1_1=96 6_3_1_1=4 6_3_1_2=5 6_3_1_3=5 6_3_2_1=28 6_9_1_1=8 6_9_2_1=8 6_12_1_1=7 6_12_1_2=8',
  JJ: 'A1_1:1-3,4_1_1-14,5-6 A1_2:1-7 A1_3:1-7 B1_4:1-5 C2_2:1 C2_5:1-3 B2_9:1-4 C2_10:1-2 C2_11:1 B2_12:1-2 B2_13:1-2 C3_1:1 C3_2:1-2 C3_4:1-4 C3_5:1-4 C3_6:1-4 B3_7:1-2 C3_8:1 C3_9:1-2 B3_10:1 C3_11:1 C3_12:1-4 C3_13:1-3 B3_14:1-2 B3_15:1-5 B3_16:1 C4_1:1-3 C4_2:1-4 C4_3:1-3 C4_4:1 B4_5:1-2 C4_6:1-2 C4_7:1-2 B4_8:1-2 C4_9:1 C4_10:1 B4_11:1-2 C5_1:1 C5_2:1 C5_3:1-3 B5_5:1 C5_6:1 C6_1:1 C6_2:1 C6_3:1-2 C6_4:1 B6_5:1 B6_6:1 B6_7:1 B6_8:1 B6_9:1-2 B6_10:1-2 B6_11:1-2 C6_12:1 B8_1:1 C8_2:1 B8_3:1-2 B8_4:1 B8_5:1 C8_6:1 B8_7:1-3 C8_8:1 B8_9:1 B8_10:1 A8_11:1 A8_12:1 A8_13:1|2_11_1_1=5.0 2_11_1_2=2.5 2_11_1_3=2.5 3_4_1_1=1.8 3_4_1_2=0.6 3_5_1_1=0.5 3_5_1_2=0.5 3_7_1_1=0.12 4_4_1_1=60 4_6_1_1=2.1 4_10_1_1=1000 4_10_1_2=1100 6_9_1_1=8 6_9_2_1=8 8_1_1_1=0.46',
}

/** The forms by inspection and kind of lift. */
const lists: Record<string, string> = {
  DJ1: `C2_1:1-3 B2_7:2-5 B2_8:2,4,6-9 ${traction.DJ}`,
  DJ2: `C2_1:1-2 B2_7:2-4 B2_8:2,4-9 C7_1:2,4 C7_2:2-3 C7_3:2-5 C7_4:2 ${traction.DJ}`,
  DJ3: 'B1_4:1-5 C2_2:1 C2_3:1 B2_5:1 C2_6:1 B2_7:1 C2_9:1 C2_10:1 C2_14:1-2 B2_15:1 C3_1:1 C3_2:1-2 B3_4:1 C3_5:1 C4_1:1 B4_2:1-3 C4_3:1 C4_4:1 C4_5:1 B4_6:1 C4_7:1 C5_1:1 B6_1:1 B6_2:1 B6_3:1-2 B6_4:1-2 B6_5:1-2 B6_6:1 B6_7:1-2 B6_8:1-2 B6_9:1 B6_10:1 B6_11:1-2 B6_12:1-2 B6_13:1-2 C7_1:1-3 C7_2:1-3 C8_1:1 C8_2:1 B9_1:1 B10_2:1 B10_3:1-2|3_2_1_1-2=/ 3_2_2_1-2=/ 3_4_1_1-2=/ 3_5_1_1-2=/ 4_1_1_1=/ 4_2_1_1-2=/ 4_2_2_1=/ 4_2_3_1-3=/ 4_3_1_1=/ 4_4_1_1=/ 4_6_1_1=3 4_6_1_2=5 4_6_1_3=3 4_7_1_1-7=/ 5_1_1_1-2=/ 8_2_1_1=/ 10_2_1_1=/ 10_3_1_1=0.4 10_3_2_1=0.4',
  DJ4: 'B1_4:1-5 C2_1:1-3 B2_3:2 B2_5:2-4 B2_6:4,6 B2_8:2-3 C2_9:2 C3_3:2-3 B3_5:1 C3_7:1,3 C3_8:1-2 B3_9:2 B4_3:1 C4_4:1-2 C4_5:1-2 C4_6:1 B4_7:2 C5_1:1 C5_2:1 B5_4:1 C5_5:1 C6_2:1 B6_3:1 B6_4:1 B6_5:1 B6_6:1 B6_7:1-3 B6_8:1-2 B7_1:2 B7_2:1 C7_4:1 B7_5:1-2 C7_6:1 B7_7:1|5_1_1_1=96 6_2_1_1=4',
  JJ1: `C2_1:1-3 C2_3:1-3 C2_4:1 B2_6:1-4 B2_7:1-5 B2_8:1-4,6-11 ${traction.JJ}`,
  JJ2: `C2_1:1-2 C2_3:1-2 B2_6:1-3 B2_7:1-4 B2_8:1-11 C7_1:1-4 C7_2:1-3 C7_3:1-5 C7_4:1-2 ${traction.JJ}`,
  JJ3: 'A1_1:1-3,4_1_1-9,5-6 A1_2:1-7 A1_3:1-6 B1_4:1-5 C2_1:1-2 C2_2:1 C2_3:1 C2_4:1 B2_5:1 C2_6:1 B2_7:1 B2_8:1-2 C2_9:1 C2_10:1 B2_11:1 C2_12:1 C2_13:1 C2_14:1-2 B2_15:1-2 C3_1:1 C3_2:1-2 C3_3:1 B3_4:1 C3_5:1 C3_6:1 C4_1:1 B4_2:1-3 C4_3:1 C4_4:1 C4_5:1 B4_6:1 C4_7:1 C5_1:1 B6_1:1 B6_2:1 B6_3:1-2 B6_4:1-2 B6_5:1-2 B6_6:1 B6_7:1-2 B6_8:1-2 B6_9:1 B6_10:1 B6_11:1-2 B6_12:1-2 B6_13:1-2 C7_1:1-3 C7_2:1-3 C8_1:1 C8_2:1 B9_1:1 B9_2:1 C10_1:1 C10_2:1 B10_3:1-2|3_4_1_1=2.4 4_2_1_1=1000 4_2_2_1=30 4_2_3_1=60 4_6_1_1=3 4_6_1_2=5 4_6_1_3=3 6_9_1_1=0.3 10_3_1_1=0.4 10_3_1_2=0.5 10_3_2_1=0.4',
  JJ4: 'A1_1:1-3,4_1_1-9,5-7 A1_2:1-7 A1_3:1-6 B1_4:1-5 C2_1:1-4 C2_2:1 B2_3:1-4 C2_4:1 B2_5:1-4 B2_6:1-6 B2_7:1-4 B2_8:1-2 C2_9:1-2 C3_1:1 C3_2:1-2 C3_3:1-3 C3_4:1 B3_5:1 C3_6:1-2 C3_7:1-4 C3_8:1-2 B3_9:1-2 C3_10:1 B4_1:1 C4_2:1 B4_3:1 C4_4:1-2 C4_5:1-2 C4_6:1 B4_7:1-2 C4_8:1 C5_1:1 C5_2:1 C5_3:1-2 B5_4:1 C5_5:1 C6_1:1 C6_2:1 B6_3:1 B6_4:1 B6_5:1 B6_6:1 B6_7:1-3 B6_8:1-2 C6_9:1 B7_1:1 B7_2:1 B7_3:1 C7_4:1 A7_5:1-2 C7_6:1 B7_7:1',
}

/** "2_8_4-6" stands for P2_8_4, P2_8_5 and P2_8_6. */
function codes(range: string) {
  const [, start, first, last = first] = /^(.*_)(\d+)(?:-(\d+))?$/.exec(range)!
  return Array.from({ length: Number(last) - Number(first) + 1 }, (_, index) => `P${start}${Number(first) + index}`)
}

/** Read once, as thousands of sample papers are made from them. */
const forms = Object.fromEntries(
  Object.entries(lists).map(([name, list]) => {
    const [items = '', measured = ''] = list.split('|')
    return [name, {
      items: items.split(' ').map((entry) => {
        const [item = '', subs = ''] = entry.slice(1).split(':')
        return { letter: entry[0], item, subs: subs.split(',').flatMap((sub) => codes(`${item}_${sub}`)) }
      }),
      measured: measured.split(' ').filter(Boolean).flatMap((entry) => {
        const [range = '', value = ''] = entry.split('=')
        return codes(range).map((code) => ({ code, value }))
      }),
    }]
  }),
)

const formOf = (lift: Lift, inspection: Inspection) => forms[inspection + lift.kind.selfType]!

/** What many lifts don't have: safety windows, well doors, compensation and working platforms of lifts, hydraulics of dumbwaiters. */
const optional: Record<string, string[]> = {
  1: ['3_4', '3_5', '4_3', '4_6', '5_3', '5_5', '6_4', '8_5', '8_12', '7_1', '7_2', '7_3', '7_4'],
  3: ['2_6', '7_6', '7_7'],
}

/** Every item and sub-item judged and measured, as a lift's form needs it: code → result. */
export function judgedItems(lift: Lift, inspection: Inspection, failed: string[] = []) {
  const seed = Number(lift.liftId)
  // How far it stops is tested on an escalator or on a moving walk.
  const other = lift.liftName === '8' ? 'P10_3_1' : 'P10_3_2'
  // Region 360000 judges a general item by its documents and on site, and describes the ropes in nine values.
  const region36 = inRegion36(lift)
  const { items, measured } = formOf(lift, inspection)
  const results: Record<string, string> = {}
  for (const { letter, item, subs } of items) {
    const none = optional[lift.kind.deviceType]?.includes(item) && between(0, 3, seed + Number(item.replace('_', ''))) > 0
    for (const code of subs) results[code] = failed.includes(code) ? '2' : none || code === other ? '3' : '1'
    const result = subs.some((code) => results[code] === '2') ? '2' : none ? '3' : '1'
    results[`P${item}`] = result
    if (letter === 'C' && region36) Object.assign(results, { [`Z${item}`]: result, [`X${item}`]: result === '2' ? '2' : '3' })
  }
  // The certificates of 1.1（4） have a result of their own.
  if (inspection === 'JJ') results.P1_1_4 = '1'
  for (const { code, value } of measured) results[code] = results[code.replace(/_\d+$/, '')] === '3' ? '/' : value
  if (region36 && lift.kind.deviceType === '1') {
    ['无', '8', '0', '0', '0', '0', '96', '无', '/'].forEach((value, index) => (results[`P5_1_1_${index + 1}`] = value))
    results.F3_1_1 = '0.46'
  }
  return results
}

/** A failed sub-item's entry in a report's list: "2.8（4）:B". */
export function failedEntry(lift: Lift, inspection: Inspection, code: string) {
  const { letter, item } = formOf(lift, inspection).items.find(({ subs }) => subs.includes(code))!
  return `${item.replace('_', '.')}（${code.split('_').at(-1)}）:${letter === 'C' ? 'C' : 'B'}`
}
