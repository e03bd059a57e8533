// `npx tsx scripts/package.ts key.pem`: writes the built app's pages as update.pkg, with its signature beside it. Phones
// install them only when their config.json names the key: it prints the `packageKey` that has to stand there.
import { createPrivateKey, createPublicKey, sign, type KeyObject } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import type { PagePackage } from '../src/host/package.ts'
import { builtFiles } from './serviceWorker.ts'

export function packPages(dist: string): Buffer {
  const files: PagePackage = {}
  for (const { path, address, type } of builtFiles(dist)) {
    // The server keeps the settings itself.
    if (address === 'config.json') continue
    files[address] = { type, content: readFileSync(path).toString('base64') }
  }
  return Buffer.from(JSON.stringify(files))
}

/** What stands in the file beside a package. */
export const signatureOf = (bytes: Buffer, key: KeyObject) => sign('sha256', bytes, { key, dsaEncoding: 'ieee-p1363' }).toString('base64')

/** The public half as config.json names it under `packageKey`. */
export const publicKeyOf = (key: KeyObject) => createPublicKey(key).export({ type: 'spki', format: 'der' }).toString('base64')

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const key = createPrivateKey(readFileSync(process.argv[2]!))
  const bytes = packPages('dist')
  writeFileSync('update.pkg', bytes)
  writeFileSync('update.pkg.sig', signatureOf(bytes, key))
  console.log(`update.pkg, update.pkg.sig\npackageKey: ${publicKeyOf(key)}`)
}
