import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

export const root = new URL('..', import.meta.url)

/** Runs a command in the project folder; its output goes to the screen, and nothing waits for a key. */
export function run(command, env = {}) {
  execSync(command, { cwd: root, stdio: ['ignore', 'inherit', 'inherit'], env: { ...process.env, ...env } })
}

function packagesIn(file) {
  try {
    return JSON.parse(readFileSync(new URL(file, root), 'utf8')).packages
  } catch {
    return {}
  }
}

/** Installs the packages unless every one that the lock file names is there in its version. */
export function installPackages() {
  const installed = packagesIn('node_modules/.package-lock.json')
  const complete = Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
  if (!complete) run('npm ci --include=dev --no-audit --no-fund --loglevel error')
}
