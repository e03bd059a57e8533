// `npm run bench`: runs every bench/*.bench.ts on the built app and prints what it measured next to its limit.
// `npm run bench launch` runs only those with this in their name.
import { readdirSync } from 'node:fs'
import buildApp from '../tests/build.ts'
import { startApp, type App } from '../tests/app.ts'

export interface Measurement {
  name: string
  value: number
  unit: string
  /** The value may not be higher; a measurement without a limit only informs. */
  limit?: number
}
export type Bench = (app: App) => Promise<Measurement[]>

const [wanted = ''] = process.argv.slice(2)
const folder = new URL('../bench/', import.meta.url)
const removeApp = buildApp()
const rounded = (value: number, unit: string) => `${Math.round(value * 10) / 10} ${unit}`
try {
  for (const file of readdirSync(folder).filter((name) => name.includes(wanted) && name.endsWith('.bench.ts'))) {
    const { default: bench } = (await import(new URL(file, folder).href)) as { default: Bench }
    const app = await startApp()
    for (const { name, value, unit, limit } of await bench(app).finally(app.close)) {
      const within = limit === undefined || value <= limit
      if (!within) process.exitCode = 1
      console.log(name.padEnd(72), rounded(value, unit).padStart(12), limit === undefined ? '' : `  of ${rounded(limit, unit)}${within ? '' : '  TOO HIGH'}`)
    }
  }
} finally {
  removeApp()
}
