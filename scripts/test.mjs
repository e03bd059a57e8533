// `npm test`: installs what is missing, then the type check, the rule tests and the browser tests.
import { readFileSync, rmSync } from 'node:fs'
import { claim, installPackages, root, run } from './install.mjs'

process.env.CI = 'true'

/** Runs a project's tests and counts them. What could not even start, a file or the whole run, is one failure. */
function runTests(project) {
  const report = `test-results/${project}.json`
  const fine = run(`npx vitest run --project ${project} --reporter=default --reporter=json --outputFile.json=${report}`)
  let passed = 0
  let failed = 0
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(new URL(report, root), 'utf8'))
    const broken = testResults.filter((file) => file.status === 'failed' && !file.assertionResults.some((test) => test.status === 'failed'))
    passed = numPassedTests
    failed = numFailedTests + broken.length
  } catch {
    // Without a report the run itself has failed.
  }
  return { passed, failed: fine ? failed : Math.max(failed, 1) }
}

installPackages()
claim('tests')
rmSync(new URL('test-results', root), { recursive: true, force: true })
const { installChromium } = await import('./chromium.mjs')
installChromium()

const typesFit = run('npx vue-tsc --noEmit')
const rules = runTests('rules')
const browser = runTests('browser')
const passed = rules.passed + browser.passed
const failed = rules.failed + browser.failed

if (!typesFit) console.log('The type check failed.')
process.exitCode = typesFit && passed && !failed ? 0 : 1
console.log(`${passed} passed, ${failed} failed`)
