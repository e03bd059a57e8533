import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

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
      const files = readdirSync(dist, { recursive: true, encoding: 'utf8' })
        .map((file) => file.replaceAll('\\', '/'))
        .filter((file) => file !== 'sw.js' && statSync(join(dist, file)).isFile())
        .sort()
      const hash = createHash('sha256').update(code)
      for (const file of files) hash.update(file).update(readFileSync(join(dist, file)))
      // The launch page is kept under the address that people open.
      const addresses = files.map((file) => (file === 'index.html' ? './' : file))
      const head = `const version = '${hash.digest('hex').slice(0, 12)}'\nconst files = ${JSON.stringify(addresses)}\n`
      writeFileSync(join(dist, 'sw.js'), head + code)
    },
  }
}
