/** For tests that try things at random: the same choices for the same seed. */
export function choices(seed: number) {
  // Neighbouring seeds would begin alike.
  let state = (seed * 7919) % 2147483647
  const random = () => (state = (state * 16807) % 2147483647) / 2147483647
  return { random, pick: <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]! }
}

/** The seeds of such a test: the first ones, or those that `SEEDS=1-2000` asks for. */
export function seeds(count: number): number[] {
  const [first = 1, last = count] = process.env.SEEDS?.split('-').map(Number) ?? []
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}
