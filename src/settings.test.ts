import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

it('lists every setting in .env.example', () => {
  const read = readFileSync('src/settings.ts', 'utf8').matchAll(/\b(?:text|list)\(\s*'(\w+)'/g)
  const listed = readFileSync('.env.example', 'utf8')
  const names = [...read].map(match => `VITE_${match[1]}=`)
  expect(names.length).toBeGreaterThan(40)
  expect(names.filter(name => !listed.includes(`# ${name}`))).toEqual([])
})
