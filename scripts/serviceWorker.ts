import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

/** The built app's files, each with the address that the app keeps it under. */
export const builtFiles = (dist: string) =>
  readdirSync(dist, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => file !== 'sw.js' && statSync(join(dist, file)).isFile())
    .sort()
    // The launch page is kept under the address that people open.
    .map((file) => ({ path: join(dist, file), address: file === 'index.html' ? './' : file }))

/** Writes the service worker beside the built app, with the list of its files and a version made from their contents. */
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
      const files = builtFiles(dist)
      const hash = createHash('sha256').update(code)
      for (const { path, address } of files) hash.update(address).update(readFileSync(path))
      const head = `const version = '${hash.digest('hex').slice(0, 12)}'\nconst files = ${JSON.stringify(files.map(({ address }) => address))}\n`
      writeFileSync(join(dist, 'sw.js'), head + code)
    },
  }
}
