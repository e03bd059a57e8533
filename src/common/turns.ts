/** The latest request wins: each takes its turn, and drops its answer unless that is still the last turn taken. */
export function turns() {
  let last = 0
  return () => {
    const turn = ++last
    return () => turn === last
  }
}
