import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { extname, join, resolve } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

const types: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
}

/** The built app's files, each with the address that the app keeps it under. */
export const builtFiles = (dist: string) =>
  readdirSync(dist, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => !/^sw\b/.test(file) && statSync(join(dist, file)).isFile())
    .sort()
    // The launch page is kept under the address that people open.
    .map((file) => ({ path: join(dist, file), address: file === 'index.html' ? './' : file, type: types[extname(file)] ?? 'application/octet-stream' }))

/**
 * Writes the service worker beside the built app, with the list of its files and a version made from their contents.
 * Beside it lies all that the launch doesn't fetch, in one compressed file for a phone's first visit.
 */
export function serviceWorker(source: string): Plugin {
  let dist = ''
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(config) {
      dist = resolve(config.root, config.build.outDir)
    },
    writeBundle() {
      const code = readFileSync(source, 'utf8')
      const launchPage = readFileSync(join(dist, 'index.html'), 'utf8')
      const hash = createHash('sha256').update(code)
      const packed: Buffer[] = []
      const files = builtFiles(dist).map(({ path, address, type }) => {
        const bytes = readFileSync(path)
        hash.update(address).update(bytes)
        const launches = address === './' || address === 'config.json' || (address.startsWith('assets/') && launchPage.includes(address))
        if (launches) return [address]
        packed.push(bytes)
        return [address, type, bytes.length]
      })
      const version = hash.digest('hex').slice(0, 12)
      writeFileSync(join(dist, `sw-${version}.bin`), gzipSync(Buffer.concat(packed), { level: 9 }))
      writeFileSync(join(dist, 'sw.js'), `const version = '${version}'\nconst files = ${JSON.stringify(files)}\n${code}`)
    },
  }
}
