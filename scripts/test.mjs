import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { chromiumPath } from './chromium.mjs'
import { phoneFolder, phoneSettings } from './phoneApp.mjs'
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

/** Each test of a run, and whether it passed. A run that broke off before it could write its report is one failure. */
async function outcomes(name, args) {
  const report = `test-results/${name.replaceAll(' ', '-')}.json`
  const ok = await check(
    name,
    'vitest',
    ['run', ...args, '--reporter=default', '--reporter=json', `--outputFile=${report}`],
    { CHROMIUM_PATH: chromium },
  )
  const files = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')).testResults : []
  const found = files.flatMap(({ name: file, status, message, assertionResults: tests }) => {
    // Where the preparations of a file failed, none of its tests has run.
    const unprepared = status === 'failed' && !tests.some(test => test.status === 'failed')
    if (unprepared && !tests.length) return [{ file, test: file, passed: false, why: message }]
    return tests
      .filter(test => unprepared || ['passed', 'failed'].includes(test.status))
      .map(({ fullName: test, status, failureMessages: [why = message] }) => {
        return { file, test, passed: status === 'passed', why }
      })
  })
  if (!ok && found.every(({ passed }) => passed)) found.push({ test: name, passed: false, why: 'broke off' })
  return found
}

/**
 * A busy machine can make one of hundreds of journeys stumble. Those few are tried again one by one, when the machine
 * is quiet, and are listed.
 */
async function journeys() {
  const config = ['--config', 'vitest.journeys.config.ts']
  const first = await outcomes('journeys', config)
  const stumbled = first.filter(({ file, passed }) => file && !passed)
  let second = []
  if (stumbled.length && stumbled.length < 12) {
    const files = new Set(stumbled.map(({ file }) => file))
    const names = stumbled.map(({ test }) => test.replace(/[^\p{L}\p{N} ]/gu, '.')).join('|')
    second = await outcomes('journeys again', [...config, ...files, '-t', names, '--maxWorkers', '1'])
  }
  for (const { file, test, passed, why } of first) {
    const recovered = !passed && second.some(one => one.passed && one.file === file && one.test === test)
    if (recovered) console.log(`  only at the second try: ${test}\n    ${why.split('\n', 4).join('\n    ')}`)
    count(passed || recovered)
  }
}

const quietBuild = ['build', '--logLevel', 'warn']
const built = check('build', 'vite', quietBuild)
// After the first one, which makes the sandbox's keys.
const builtForPhones = built.then(() =>
  check('build for phones', 'vite', [...quietBuild, '--outDir', phoneFolder], phoneSettings),
)
const unit = outcomes('unit', []).then(tests => tests.forEach(({ passed }) => count(passed)))
// These need a core each, and the journeys leave some.
const checks = [
  check('types', 'vue-tsc', ['--noEmit']).then(count),
  check('lint', 'eslint', ['.', '--max-warnings', '0']).then(count),
  check('format', 'prettier', ['--check', '.']).then(count),
  check('phone projects', 'tsx', ['scripts/phone-projects.ts']).then(count),
]
await Promise.all([unit, built.then(count), builtForPhones.then(count)])
if (await built) await journeys()
await Promise.all(checks)
console.log(`${Math.round((Date.now() - started) / 1000)} s`)
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
