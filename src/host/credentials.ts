export interface Credential {
  account: string
  digest: string
}

/** What stands on the device: the text encrypted, with a key that this browser uses but hands to nobody. */
interface Sealed {
  key: CryptoKey
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

async function seal(credential: Credential): Promise<Sealed> {
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(JSON.stringify(credential)))
  return { key, iv, data }
}

async function unseal({ key, iv, data }: Sealed): Promise<Credential> {
  return JSON.parse(new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data)))
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

async function inVault<T>(work: (vault: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const opening = indexedDB.open('credentials')
  opening.onupgradeneeded = () => opening.result.createObjectStore('credentials')
  const vault = await settled(opening)
  try {
    return await settled(work(vault.transaction('credentials', 'readwrite').objectStore('credentials')))
  } finally {
    vault.close()
  }
}

/** Browsers encrypt only on safe connections; elsewhere the credential lives no longer than the page. */
const canSeal = () => !!globalThis.crypto?.subtle && 'indexedDB' in globalThis

let held: Credential | undefined
let turn: Promise<unknown> = Promise.resolve()

/** One after another, so that a clear right after a save wins. */
function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const result = turn.then(work)
  turn = result.catch(() => {})
  return result
}

/** The login credential, encrypted at rest. */
export const credentials = {
  save: (credential: Credential) =>
    inTurn(async () => {
      held = credential
      if (!canSeal()) return
      try {
        const sealed = await seal(credential)
        await inVault((vault) => vault.put(sealed, 'login'))
        // A logout in another tab of the browser must clear it here too.
        held = undefined
      } catch (error) {
        console.error('The credential lives only until the app closes:', error)
      }
    }),
  read: () =>
    inTurn(async () => {
      if (held || !canSeal()) return held
      const sealed: Sealed | undefined = await inVault((vault) => vault.get('login'))
      return sealed && unseal(sealed)
    }),
  clear: () =>
    inTurn(async () => {
      held = undefined
      if (canSeal()) await inVault((vault) => vault.delete('login'))
    }),
}
