import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

export const root = new URL('..', import.meta.url)

/** Ends the command with a line that says what to do. */
export function stop(message) {
  console.error(message)
  process.exit(1)
}

/** Runs a command in the project folder and tells whether it succeeded; its output goes to the screen, and nothing waits for a key. */
export const run = (command) => spawnSync(command, { cwd: root, shell: true, stdio: ['ignore', 'inherit', 'inherit'] }).status === 0

/** Runs a command that installs something. Its output stays away unless it fails: then what to do comes back, after the output's end. */
export function install(what, command) {
  console.log(`Installing ${what} ...`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const { status, stdout } = spawnSync(`(${command}) 2>&1`, { cwd: root, shell: true, stdio: ['ignore', 'pipe', 'inherit'], encoding: 'utf8', env, maxBuffer: 1e8 })
  if (status === 0) return
  const offline = /ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ENETUNREACH|ETIMEDOUT|Could not resolve|Temporary failure/.test(stdout)
  if (offline) return `There is no network to fetch ${what} from: connect this computer, and run the command again.`
  return `${stdout.trimEnd().split('\n').slice(-10).join('\n')}\nInstalling ${what} has failed: mend this, and run the command again.`
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    // It runs, and belongs to somebody else.
    return error.code === 'EPERM'
  }
}

/** Lets one process at a time do a work in this folder, until it ends or calls what is returned. */
export function claim(work) {
  const file = new URL(`.cache/${work}.pid`, root)
  mkdirSync(new URL('.', file), { recursive: true })
  try {
    writeFileSync(file, String(process.pid), { flag: 'wx' })
  } catch {
    const pid = Number(readFileSync(file, 'utf8'))
    // A container gives its processes the same numbers each time: its own one is left from before.
    if (pid !== process.pid && isRunning(pid)) {
      stop(`Another command (process ${pid}) is busy with the ${work} in this folder: run this one again when it has ended.\nIf that process is something else, delete .cache/${work}.pid.`)
    }
    // It was killed and left its mark behind.
    rmSync(file, { force: true })
    return claim(work)
  }
  const release = () => {
    rmSync(file, { force: true })
    // By the end of this process the mark may be another's.
    process.off('exit', release)
  }
  process.once('exit', release)
  return release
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
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) stop(`Node ${process.versions.node} is too old: install Node 20.19 or later.`)
  const release = claim('packages')
  const installed = packagesIn('node_modules/.package-lock.json')
  const complete = Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
  const failure = complete ? undefined : install('the packages', 'npm ci --include=dev --no-audit --no-fund --loglevel error --fetch-retry-mintimeout 1000')
  if (failure) stop(failure)
  release()
}
