/*
 * Builds the page in ./form into a temporary folder, serves it and has the browser evaluate calls
 * to measure and storing, which that page makes global. The numbers that come back turn into rows,
 * and the time of the bare table sets the limit for the page with the same form.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import type { Bench, Measurement } from '../scripts/bench.ts'
import { startServer } from '../server/main.ts'

/**
 * The keys are pasted into the measure call, so each must also be a key of forms in form/form.ts;
 * the values only name the rows.
 */
const forms = { periodic: 'Periodic form', supervision: 'Supervision form', doubled: 'Periodic form with twice its items' }

/** Forms, each beside a bare table of the same controls. */
const form: Bench = async ({ browser }) => {
  const dist = mkdtempSync(join(tmpdir(), 'form-bench-'))
  await build({
    configFile: fileURLToPath(new URL('../vite.config.ts', import.meta.url)),
    root: fileURLToPath(new URL('./form', import.meta.url)),
    build: { outDir: dist },
    logLevel: 'error',
  })
  const server = await startServer({ dist })
  /** In a page of its own: what another form has left behind takes time too. */
  async function measured<T>(what: string) {
    const page = await browser.newPage({ viewport: { width: 844, height: 390 } })
    await page.goto(server.url)
    const times = (await page.evaluate(what)) as T
    await page.context().close()
    return times
  }
  try {
    const rows: Measurement[] = []
    for (const [form, name] of Object.entries(forms)) {
      const { bare, page, tap } = await measured<Record<'bare' | 'page' | 'tap', number>>(`measure('${form}')`)
      // The page's limit follows from the bare table of the same run: 40.3 ms there allows
      // Math.round(80.6) = 81 ms here.
      rows.push(
        { name: `${name}: a bare table with the same controls`, value: bare, unit: 'ms' },
        { name: `${name}: the page before its items, mounted`, value: page, unit: 'ms', limit: Math.round(2 * bare) },
        { name: `${name}: a tap until the page shows its results`, value: tap, unit: 'ms', limit: 2 },
      )
    }
    const draft = await measured<Record<'time' | 'longest', number>>('storing()')
    return [
      ...rows,
      { name: 'Form: storing a draft', value: draft.time, unit: 'ms', limit: 50 },
      { name: 'Form: longest frame while storing drafts', value: draft.longest, unit: 'ms', limit: 50 },
    ]
  } finally {
    // Runs after a failed measurement too, and ends the server before the folder that it serves is
    // deleted.
    await server.close()
    rmSync(dist, { recursive: true, force: true })
  }
}

export default form
