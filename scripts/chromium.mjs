import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'
import { install, stop } from './install.mjs'

const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']

function starts(program) {
  try {
    execFileSync(program, ['--version'], { stdio: 'ignore' })
    return true
  } catch {
    return false
  }
}

/**
 * The browser for the tests: the one on PATH, else the browser driver's own download.
 * @returns {string | undefined}
 */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const programs = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [...programs, chromium.executablePath()].find((program) => existsSync(program) && starts(program))
}

/** Installs a browser when there is none: Debian's package where this is allowed, else the driver's download. */
export function installChromium() {
  if (findChromium()) return
  let failure
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    // What Debian recommends beside it would upgrade the machine, and any other session bus than dbus-x11 start services on it.
    failure = install('Chromium', 'apt-get update && apt-get install -y --no-install-recommends chromium fonts-noto-cjk dbus-x11')
  }
  if (!findChromium()) failure = install('Chromium', 'npx playwright-core install chromium') ?? failure
  if (!findChromium()) stop(`${failure ?? 'The browser tests need Chromium.'}\nYou can also install Chromium yourself, so that it is on PATH.`)
}
