/** Small texts that survive restarts, in two kinds: the app's own, and those that all windows read. */
const storage = (prefix: string) => ({
  get: (key: string) => localStorage.getItem(prefix + key) ?? '',
  set: (key: string, value: string) => localStorage.setItem(prefix + key, value),
  remove: (key: string) => localStorage.removeItem(prefix + key),
  keys: () => Object.keys(localStorage).filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length)),
})

/** Writes all of it or, where the storage is full, nothing. */
export function writeWhole(write: () => void) {
  const before: Record<string, string> = { ...localStorage }
  try {
    write()
  } catch (error) {
    for (const key of Object.keys(localStorage)) if (localStorage.getItem(key) !== before[key]) localStorage.removeItem(key)
    for (const [key, text] of Object.entries(before)) if (localStorage.getItem(key) === null) localStorage.setItem(key, text)
    throw error
  }
}

export const appStorage = storage('app.')
export const pageStorage = storage('page.')
