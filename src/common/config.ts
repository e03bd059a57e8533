import { fetchPatiently, isOverdue } from '@/host/http'

/** The settings that a person may change on the server without a rebuild. */
interface Config {
  generalServerBase: string
  areaServerBase: string
  TEL: string
  /** The map service's access key; without one the map pages show the address and the coordinates. */
  mapKey: string
  /** Where a map starts that knows no place yet: latitude and longitude. */
  mapCentre: [number, number]
  /** The socket server's address; without one nothing connects. */
  WSSERVER: string
  /** The public key that new versions are checked with (base 64 of its SPKI form); without one none is installed. */
  packageKey: string
}

export const config: Config = { generalServerBase: '', areaServerBase: '', TEL: '', mapKey: '', mapCentre: [37.87, 112.55], WSSERVER: '', packageKey: '' }

/** Reads config.json at start; when it stays away, as it was last time. A server base left empty means the address that served the app. */
export async function loadConfig() {
  const fresh = fetchPatiently('config.json', { cache: 'no-cache' }).catch(() => undefined)
  const response = (await isOverdue(fresh, 1000)) ? await fetch('config.json', { cache: 'force-cache' }).catch(() => undefined) : await fresh
  const stored = (await response?.json().catch(() => undefined)) as Partial<Config> | undefined
  Object.assign(config, stored)
  // Paths begin with a slash of their own.
  for (const base of ['generalServerBase', 'areaServerBase'] as const) config[base] = config[base].replace(/\/+$/, '') || location.origin
}
