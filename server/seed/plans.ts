import type { Stage } from '../road.ts'
import type { LiftRow } from '../state.ts'
import type { KindName } from './kinds.ts'
import type { Lift } from './lifts.ts'

/** One lift of a planned task: its kind, the state of its self-check report, how far its inspection has come. */
interface PlannedLift {
  kind: KindName
  /** What sets it apart from any other of its kind. */
  machine?: Partial<Lift>
  isCheck?: LiftRow['isCheck']
  stage?: Stage
  /** The row names no form, so that the inspector picks a template. */
  picker?: boolean
  /** The sub-items that failed. */
  failed?: string[]
  sheet?: '1' | '2' | '3'
}

export interface Plan {
  lifts: PlannedLift[]
  /** What a supervision task watches: 1 an installation, 2 an alteration. */
  constType?: '1' | '2'
  /** How many days ago the work was done. */
  ago?: number
}

const lifts = (kind: KindName, count: number, more: Partial<PlannedLift> = {}) => Array.from({ length: count }, (): PlannedLift => ({ kind, ...more }))

const allKinds = ['machineRoom', 'machineRoomLess', 'escalator', 'dumbwaiter'] as const

const twoFailed = ['P2_8_4', 'P3_12_1']
const sixFailed = ['P2_8_4', 'P2_1_1', 'P2_5_1', 'P3_12_1', 'P4_1_1', 'P5_2_1']

/** The first tasks are the same in every agency, so that each region can be tried in the same way. */
export const plans: Plan[] = [
  { lifts: lifts('machineRoom', 1, { machine: { floors: 12 } }) },
  { lifts: lifts('machineRoomLess', 1) },
  {
    lifts: [
      ...(['1', '0', '2', '3', '4', ''] as const).map((isCheck): PlannedLift => ({ kind: 'machineRoom', isCheck })),
      { kind: 'machineRoom', picker: true },
      { kind: 'machineRoomLess', picker: true },
      { kind: 'machineRoomLess', isCheck: '' },
    ],
  },
  {
    lifts: [
      { kind: 'machineRoom' },
      ...([2, 3, 4, 5, 6] as const).map((stage): PlannedLift => ({ kind: 'machineRoom', stage })),
      ...([2, 3, 4, 5, 6] as const).map((stage): PlannedLift => ({ kind: 'machineRoomLess', stage })),
    ],
  },
  { lifts: [{ kind: 'escalator' }, { kind: 'escalator', machine: { liftName: '8' } }, { kind: 'escalator', isCheck: '' }] },
  { lifts: [{ kind: 'dumbwaiter' }, { kind: 'dumbwaiter', isCheck: '' }] },
  {
    ago: 20,
    lifts: [
      { kind: 'machineRoom', stage: 6, sheet: '1' },
      { kind: 'machineRoom', stage: 6, failed: sixFailed },
      { kind: 'machineRoomLess', stage: 6, failed: twoFailed, sheet: '3' },
      { kind: 'machineRoom', stage: 6, failed: twoFailed, sheet: '2' },
      { kind: 'escalator', stage: 6 },
      { kind: 'dumbwaiter', stage: 6 },
    ],
  },
  {
    constType: '1',
    lifts: [
      { kind: 'machineRoom' },
      { kind: 'machineRoomLess' },
      { kind: 'machineRoom', picker: true },
      ...([2, 3, 4, 5] as const).flatMap((stage): PlannedLift[] => [{ kind: 'machineRoom', stage }, { kind: 'machineRoomLess', stage }]),
    ],
  },
  { constType: '2', lifts: [...allKinds.map((kind): PlannedLift => ({ kind, picker: true })), { kind: 'machineRoom', isCheck: '' }] },
  { constType: '1', ago: 35, lifts: allKinds.map((kind) => ({ kind, stage: 6 })) },
  {
    constType: '1',
    lifts: [{ kind: 'escalator' }, { kind: 'dumbwaiter' }, { kind: 'escalator', stage: 2 }, { kind: 'dumbwaiter', stage: 2 }],
  },
]

/** The first region also has a full day's list, a large building and a whole estate. */
export const morePlans: Plan[] = [
  { lifts: lifts('machineRoom', 20) },
  { lifts: lifts('machineRoom', 200) },
  ...Array.from({ length: 12 }, (_, index): Plan => ({ lifts: lifts(index % 3 ? 'machineRoom' : 'machineRoomLess', 1 + (index % 4)) })),
  ...Array.from({ length: 11 }, (_, index): Plan => ({ ago: 30 + index * 9, lifts: lifts('machineRoom', 1 + (index % 2), { stage: 6 }) })),
]
