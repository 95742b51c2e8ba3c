import { spawn } from 'node:child_process'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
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
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'))
    passed += numPassedTests
    failed += numFailedTests || (ok ? 0 : 1)
  } catch {
    failed++
  }
}

/** The first screen's scripts: what the page itself names, and nothing that comes later. */
function firstLoad() {
  const page = readFileSync('dist/index.html', 'utf8')
  const scripts = new Set([...page.matchAll(/(?:src|href)="\/(assets\/[^"]+\.js)"/g)].map(match => match[1]))
  for (const script of scripts)
    for (const [, name] of readFileSync(`dist/${script}`, 'utf8').matchAll(
      /(?:from|import)"\.\/([^"]+\.js)"/g,
    ))
      scripts.add(`assets/${name}`)
  const first = readdirSync('dist/assets').filter(name => /^(index|login)-.*\.js$/.test(name))
  for (const name of first) if (/pages\/comm\/(index|login)/.test(name)) scripts.add(`assets/${name}`)
  return [...scripts].reduce((sum, script) => sum + gzipSync(readFileSync(`dist/${script}`)).length, 0) / 1000
}

const built = check('build', 'vite', ['build', '--logLevel', 'warn'])
await Promise.all([
  check('types', 'vue-tsc', ['--noEmit']).then(count),
  check('lint', 'eslint', ['.', '--max-warnings', '0']).then(count),
  check('format', 'prettier', ['--check', '.']).then(count),
  tests('unit', []),
  built.then(count),
])
if (await built) {
  const size = firstLoad()
  console.log(
    `${size < 150 ? '✓' : '✗'} first load: ${size.toFixed(1)} KB of scripts, compressed (at most 150)`,
  )
  count(size < 150)
  await tests('journeys', ['--config', 'vitest.journeys.config.ts'])
}
console.log(`${Math.round((Date.now() - started) / 1000)} s`)
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
