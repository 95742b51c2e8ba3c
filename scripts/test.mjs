import { spawn } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import { chromiumPath } from './chromium.mjs'
import { bin, installPackages } from './setup.mjs'

const started = Date.now()
installPackages()
const chromium = chromiumPath()
rmSync('test-results', { recursive: true, force: true })

let passed = 0
let failed = 0
const count = ok => (ok ? passed++ : failed++)

function check(name, command, args, env = {}) {
  return new Promise(resolve => {
    const child = spawn(bin(command), args, { env: { ...process.env, ...env } })
    let output = ''
    child.stdout.on('data', text => (output += text))
    child.stderr.on('data', text => (output += text))
    child.on('close', status => {
      console.log(`${status ? '✗' : '✓'} ${name}`)
      if (status) console.log(output)
      resolve(status === 0)
    })
  })
}

/** Counts the tests themselves; a run that broke off before it could write its report counts as one failure. */
async function tests(name, args) {
  const report = `test-results/${name}.json`
  const ok = await check(
    name,
    'vitest',
    ['run', ...args, '--reporter=default', '--reporter=json', `--outputFile=${report}`],
    {
      CHROMIUM_PATH: chromium,
    },
  )
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
    passed += numPassedTests
    failed += numFailedTests || (ok ? 0 : 1)
    for (const { status, fullName, failureMessages } of testResults.flatMap(file => file.assertionResults))
      if (status === 'passed' && failureMessages.length)
        console.log(
          `  only at the second try: ${fullName}\n    ${failureMessages[0].split('\n', 4).join('\n    ')}`,
        )
  } catch {
    failed++
  }
}

const built = check('build', 'vite', ['build', '--logLevel', 'warn'])
await Promise.all([
  check('types', 'vue-tsc', ['--noEmit']).then(count),
  check('lint', 'eslint', ['.', '--max-warnings', '0']).then(count),
  check('format', 'prettier', ['--check', '.']).then(count),
  tests('unit', []),
  built.then(count),
])
// A busy machine can make one of hundreds of journeys stumble. What stumbled is listed.
if (await built) await tests('journeys', ['--config', 'vitest.journeys.config.ts', '--retry', '1'])
console.log(`${Math.round((Date.now() - started) / 1000)} s`)
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
