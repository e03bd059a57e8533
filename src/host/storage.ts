/** Small texts that survive restarts, in two kinds: the app's own, and those that all windows read. */
const storage = (prefix: string) => ({
  get: (key: string) => localStorage.getItem(prefix + key) ?? '',
  set: (key: string, value: string) => localStorage.setItem(prefix + key, value),
  remove: (key: string) => localStorage.removeItem(prefix + key),
  keys: () => Object.keys(localStorage).filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length)),
})

export const appStorage = storage('app.')
export const pageStorage = storage('page.')
