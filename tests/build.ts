import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Builds the app once, into a folder of its own that the harness finds by APP_DIST; returns what removes it. */
export default function buildApp() {
  const dist = mkdtempSync(join(tmpdir(), 'lift-app-'))
  execFileSync('npx', ['vite', 'build', '--bypass-lock', '--logLevel', 'warn', '--emptyOutDir', '--outDir', dist], {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, NODE_ENV: 'production' },
  })
  process.env.APP_DIST = dist
  return () => rmSync(dist, { recursive: true, force: true })
}
