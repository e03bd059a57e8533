import type { Fields } from './operation.ts'

/** What the next calls of an operation meet, for trying how the app bears it. */
export interface Mishap {
  path: string
  how: 'refuse' | 'fail' | 'delay' | 'expire'
  message?: string
  ms?: number
  times?: number
}

export class Practice {
  calls: { path: string; fields: Fields }[] = []
  private mishaps: (Mishap & { times: number })[] = []

  arrange(mishap: Mishap) {
    this.mishaps.push({ ...mishap, times: mishap.times ?? 1 })
  }

  /** Notes a call, without its passwords, and says what it is to meet. */
  meet(path: string, fields: Fields): Mishap | undefined {
    this.calls.push({ path, fields: Object.fromEntries(Object.entries(fields).filter(([name]) => !/passwd/i.test(name))) })
    const mishap = this.mishaps.find((one) => one.path === path && one.times > 0)
    if (mishap) mishap.times--
    return mishap
  }
}
