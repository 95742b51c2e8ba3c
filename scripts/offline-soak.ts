import { spawnSync } from 'node:child_process'

// npm run soak -- 20 1000: so many rounds, each with another seed and so many records
const [rounds = 20, records = 1000] = process.argv.slice(2).map(Number)
const begin = Math.floor(Date.now() / 1000) % 1_000_000

for (let seed = begin; seed < begin + rounds; seed++) {
  const { status } = spawnSync('node_modules/.bin/vitest', ['run', 'src/app/queues', '--reporter=dot'], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, SEED: `${seed}`, SOAK: `${records}` },
  })
  console.log(`${status ? '✗' : '✓'} seed ${seed}, ${records} records`)
  if (status) process.exit(1)
}
