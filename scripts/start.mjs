// `npm start`: installs what is missing, builds the app and serves it together with the practice server.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { claim, installPackages, root, run } from './install.mjs'

/** The wanted port, or the next one that nobody uses. */
async function freePort(port) {
  const probe = createServer().listen(port, 'localhost')
  try {
    await once(probe, 'listening')
  } catch (error) {
    if (error.code === 'EADDRINUSE') return freePort(port + 1)
    throw error
  }
  await new Promise((resolve) => probe.close(resolve))
  return port
}

installPackages()
const release = claim('build')
if (!run('npx vite build --logLevel warn')) process.exit(1)
release()

const PORT = await freePort(Number(process.env.PORT) || 8080)
const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { cwd: root, stdio: 'inherit', env: { ...process.env, PORT } })
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
server.on('exit', (code) => process.exit(code ?? 0))
