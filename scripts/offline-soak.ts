import { spawnSync } from 'node:child_process'
import { buildPhoneApp } from './setup.mjs'

// npm run soak -- 20 1000: so many rounds of the queue, each with another seed and so many records
// npm run soak -- days 20 7: so many random days on simulated phones, from this seed on
const given = process.argv.slice(2)
const isDays = given[0] === 'days' && !!given.shift()
const [rounds = 20, second] = given.map(Number)
const begin = (isDays && second) || Math.floor(Date.now() / 1000) % 1_000_000
const records = second ?? 1000

const run = (seed: number) =>
  isDays
    ? { args: ['run', '--config', 'vitest.journeys.config.ts'], env: { SEED: `${seed}`, DAYS: '1' } }
    : { args: ['run', 'src/app/queues'], env: { SEED: `${seed}`, SOAK: `${records}` } }

if (isDays) buildPhoneApp()
for (let seed = begin; seed < begin + rounds; seed++) {
  const { args, env } = run(seed)
  const { status } = spawnSync('node_modules/.bin/vitest', [...args, '--reporter=dot'], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, ...env },
  })
  console.log(`${status ? '✗' : '✓'} seed ${seed}${isDays ? '' : `, ${records} records`}`)
  if (status) process.exit(1)
}
