// `npm test`: installs what is missing, then the type check, the rule tests and the browser tests.
import { readFileSync, rmSync } from 'node:fs'
import { installPackages, root, run } from './install.mjs'

process.env.CI = 'true'
const report = new URL('test-results/report.json', root)

function succeeds(command) {
  try {
    run(command)
    return true
  } catch {
    return false
  }
}

/** Counts the tests of the report; a file that could not even be loaded counts as one failure. */
function count() {
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
    const broken = testResults.filter((file) => file.status === 'failed' && !file.assertionResults.some((test) => test.status === 'failed'))
    return { passed: numPassedTests, failed: numFailedTests + broken.length }
  } catch {
    return { passed: 0, failed: 0 }
  }
}

installPackages()
const { installChromium } = await import('./chromium.mjs')
installChromium()
rmSync(report, { force: true })

const typesFit = succeeds('npx vue-tsc --noEmit')
const testsPass = succeeds('npx vitest run --reporter=default --reporter=json --outputFile.json=test-results/report.json')
const { passed, failed } = count()

if (!typesFit) console.log('The type check failed.')
if (!testsPass && !failed) console.log('The test run ended with an error.')
process.exitCode = typesFit && testsPass && passed && !failed ? 0 : 1
console.log(`${passed} passed, ${failed} failed`)
