import { version } from '../../package.json'
import { fetchPatiently } from './http'

export const installedVersion = version

/** A new version of the app, as the server hands it out. */
interface AppPackage {
  name: string
  bytes: Uint8Array<ArrayBuffer>
  /** What lies beside the package as a file with ".sig" at its name's end; empty when there is none. */
  signature: string
}

async function fetchFile(address: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const response = await fetchPatiently(address, { cache: 'no-store' })
  return response.status === 200 ? new Uint8Array(await response.arrayBuffer()) : undefined
}

/** Fetches a package and its signature; nothing when the server has none. */
export async function downloadPackage(address: string): Promise<AppPackage | undefined> {
  const bytes = await fetchFile(address)
  if (!bytes) return
  const signature = await fetchFile(`${address}.sig`)
  return { name: address.slice(address.lastIndexOf('/') + 1), bytes, signature: new TextDecoder().decode(signature) }
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text.trim()), (character) => character.charCodeAt(0))

/** True when the owner of the key has signed exactly these bytes (ECDSA, P-256, SHA-256). */
async function isSigned({ bytes, signature }: AppPackage, publicKey: string): Promise<boolean> {
  const ecdsa = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  try {
    const key = await crypto.subtle.importKey('spki', fromBase64(publicKey), ecdsa, false, ['verify'])
    return await crypto.subtle.verify(ecdsa, key, fromBase64(signature), bytes)
  } catch (error) {
    console.error('The package could not be checked:', error)
    return false
  }
}

/**
 * Installs a package that the app's own key has signed; throws when it is refused.
 * Returns false for a whole app, which the device's installer takes over and asks the user about.
 */
export async function installPackage(found: AppPackage, publicKey: string): Promise<boolean> {
  if (!(await isSigned(found, publicKey))) throw new Error('更新包没有通过签名验证')
  if (found.name.endsWith('.apk')) {
    handOver(found)
    return false
  }
  await keepPages(JSON.parse(new TextDecoder().decode(found.bytes)) as PagePackage)
  return true
}

function handOver({ name, bytes }: AppPackage) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(new Blob([bytes], { type: 'application/vnd.android.package-archive' }))
  link.download = name
  link.click()
}

/** The app's files by their addresses, each with its type and its content in base 64. */
export type PagePackage = Record<string, { type: string; content: string }>

/** Puts the files where the service worker looks first. */
async function keepPages(files: PagePackage) {
  const { './': launchPage, ...others } = files
  if (!launchPage) throw new Error('更新包不完整')
  const cache = await caches.open('app-package')
  const keep = (address: string, { type, content }: PagePackage[string]) =>
    cache.put(new URL(address, document.baseURI), new Response(fromBase64(content), { headers: { 'Content-Type': type } }))
  for (const [address, file] of Object.entries(others)) await keep(address, file)
  // The launch page comes last: until it stands, the app stays as it was.
  await keep('./', launchPage)
}
