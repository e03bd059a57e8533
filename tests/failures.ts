/*
 * After a failed test, saves a screenshot and a text file for each phone that is still open, and
 * prints the last few errors and calls to the console.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { afterEach } from 'vitest'
import { calls, phones } from './app'

const folder = 'test-results'

/** A failed test leaves what each of its phones showed, the errors there, and what the server was asked. */
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return
  mkdirSync(folder, { recursive: true })
  const name = task.name.replace(/[^\p{L}\p{N}]+/gu, '-').slice(0, 60)
  for (const [index, [page, { app, errors }]] of [...phones].entries()) {
    const file = `${folder}/${name}-${index + 1}`
    // A page that can't be captured adds its reason to the errors. So this has to come before the
    // text is written, which then still appears.
    await page.screenshot({ path: `${file}.png`, timeout: 5000 }).catch((error: Error) => errors.push(error.message))
    const asked = (await calls(app).catch(() => [])).map(({ path, fields }) => `${path} ${JSON.stringify(fields)}`)
    writeFileSync(`${file}.txt`, [page.url(), '', 'Errors', ...errors, '', 'Asked', ...asked].join('\n'))
    const last = asked.slice(-5).map((call) => call.slice(0, 160))
    console.log([`${file}.png, .txt`, ...errors.slice(-5).map((error) => error.slice(0, 300)), 'The server was asked last:', ...last].join('\n  '))
  }
})
