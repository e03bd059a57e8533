import { appStorage, pageStorage } from '@/host/storage'

/** The session keys that a login writes, with what the other windows read when a value is empty. */
const sessionDefaults = {
  tokenVq: '0',
  staffIdVq: '0',
  staffNameVq: '0',
  regionCodeVq: '0',
  regionNameVq: '0',
  unitIdVq: '0',
  unitNameVq: '0',
  unitAddrVq: '0',
  unitZipVq: '',
  unitTelVq: '',
} as const

type SessionKey = keyof typeof sessionDefaults
export const sessionKeys = Object.keys(sessionDefaults) as SessionKey[]

/** A session value as every window reads it. */
export const session = (key: SessionKey) => pageStorage.get(key)

/** Copies the session from app storage to where the windows read them. */
export function mirrorSession() {
  for (const key of sessionKeys) pageStorage.set(key, appStorage.get(key) || sessionDefaults[key])
}

/** The keys that end with the session; the rest is overwritten by the next login. */
export const loginKeys = ['tokenVq', 'staffIdVq', 'staffNameVq', 'regionCodeVq', 'regionNameVq', 'unitIdVq', 'unitNameVq'] as const

/** The address of a file that the server named by its path. */
export const serverFile = (path: string) => pageStorage.get('vqServer') + path
