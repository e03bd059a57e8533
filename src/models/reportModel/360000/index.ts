import type { Region } from '../pages'

/** Region 360000 judges general items in two columns, looks finer and signs more. Each kind of lift is loaded by itself. */
export default {
  DJ: async (form) => (await import('./periodicTraction')).periodicTraction(form),
  DJWu: async (form) => (await import('./periodicTraction')).periodicMachineRoomless(form),
  DJZW: async (form) => (await import('./periodicDumbwaiter')).periodicDumbwaiter(form),
  JJ: async (form) => (await import('./supervisionTraction')).supervisionTraction(form),
  JJWu: async (form) => (await import('./supervisionTraction')).supervisionMachineRoomless(form),
  DJZd: async (form) => (await import('./periodicEscalator')).periodicEscalator(form),
} satisfies Region
