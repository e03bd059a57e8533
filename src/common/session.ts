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
  unitAddrVq: '',
  unitZipVq: '',
  unitTelVq: '',
} as const

type SessionKey = keyof typeof sessionDefaults
export const sessionKeys = Object.keys(sessionDefaults) as SessionKey[]

/** Who has opened the windows here. Another tab of the browser shares the storage, and may log somebody else in. */
let owner: string | undefined

export const isOwner = (staffId: string) => staffId === (owner ?? pageStorage.get('staffIdVq'))

/** A session value as every window reads it; '' once the owner is no longer logged in, so that nothing is written in another's name. */
export const session = (key: SessionKey) => (isOwner(pageStorage.get('staffIdVq')) ? pageStorage.get(key) : '')

/** Copies the session from app storage to where the windows read it. */
export function mirrorSession() {
  for (const key of sessionKeys) pageStorage.set(key, appStorage.get(key) || sessionDefaults[key])
  owner = pageStorage.get('staffIdVq')
}

/** The keys that end with the session; the rest is overwritten by the next login. */
export const loginKeys = ['tokenVq', 'staffIdVq', 'staffNameVq', 'regionCodeVq', 'regionNameVq', 'unitIdVq', 'unitNameVq'] as const

/** The address of a file that the server named by its path. Without the slash, "@" in a path could lead to another host. */
export const serverFile = (path: string) => `${pageStorage.get('vqServer')}/${path.replace(/^\/+/, '')}`
