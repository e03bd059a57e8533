import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import type { Bench } from '../scripts/bench.ts'
import { startServer } from '../server/main.ts'

interface Times {
  forms: { name: string; bare: number; whole: number; tap: number }[]
  tapDoubled: number
  draft: { time: number; longest: number }
}

/** Forms, each beside a bare table of the same controls, in one page. */
const form: Bench = async ({ browser }) => {
  const dist = mkdtempSync(join(tmpdir(), 'form-bench-'))
  await build({
    configFile: fileURLToPath(new URL('../vite.config.ts', import.meta.url)),
    root: fileURLToPath(new URL('./form', import.meta.url)),
    build: { outDir: dist },
    logLevel: 'error',
  })
  const server = await startServer({ dist })
  try {
    const page = await browser.newPage({ viewport: { width: 844, height: 390 } })
    await page.goto(server.url)
    const { forms, tapDoubled, draft } = (await page.evaluate('measure()')) as Times
    await page.context().close()
    return [
      ...forms.flatMap(({ name, bare, whole, tap }) => [
        { name: `${name}: a bare table with the same controls`, value: bare, unit: 'ms' },
        { name: `${name}: the whole form, mounted`, value: whole, unit: 'ms', limit: Math.round(3 * bare) },
        { name: `${name}: a tap until the page shows its results`, value: tap, unit: 'ms', limit: 2 },
      ]),
      { name: 'Periodic form: a tap on a form with twice its items', value: tapDoubled, unit: 'ms', limit: 2 },
      { name: 'Form: storing a draft', value: draft.time, unit: 'ms', limit: 50 },
      { name: 'Form: longest frame while storing drafts', value: draft.longest, unit: 'ms', limit: 50 },
    ]
  } finally {
    await server.close()
    rmSync(dist, { recursive: true, force: true })
  }
}

export default form
