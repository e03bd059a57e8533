import { inject, type InjectionKey } from 'vue'
import type { Values } from '../form/fields'

/** What a control needs of the page around it. */
interface Surroundings {
  values: Values
  /** Whether the last save lacked a field that is still empty, or somebody else's entry stands there. */
  isMissing: (code: string) => boolean
  /** By place, what this person had entered where somebody else's entry stands now. */
  contested: () => Values
  /** That entry in words, where it is a whole row. */
  tell?: (place: string) => string
  /** He decides on an entry, or leaves the one that stands there. */
  settle: (place: string, entry?: string) => void
  /** Takes what a person has entered. */
  enter: (place: string, entry: string) => void
}

export const entriesKey: InjectionKey<Surroundings> = Symbol('entries')

export const useEntries = () => inject(entriesKey)!
