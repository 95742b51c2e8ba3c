import { readFileSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { phoneFaults } from '../scripts/phone'

it('lists every setting in .env.example', () => {
  const read = readFileSync('src/settings.ts', 'utf8').matchAll(/\b(?:text|address|list)\(\s*'(\w+)'/g)
  const listed = readFileSync('.env.example', 'utf8')
  const names = [...read].map(match => `VITE_${match[1]}=`)
  expect(names.length).toBeGreaterThan(40)
  expect(names.filter(name => !listed.includes(`# ${name}`))).toEqual([])
})

it('makes no app for phones that would ask the phone itself in place of a server', async () => {
  vi.resetModules()
  for (const name of ['SERVER', 'TOOL_SERVER', 'AGREEMENT_HOST'])
    vi.stubEnv(`VITE_${name}`, 'https://one.example')
  vi.stubEnv('VITE_OCR', 'texts.example/read')
  vi.stubEnv('VITE_GEOCODING', 'http://places.example')
  vi.stubEnv('VITE_DPQ_DOWNLOAD', 'http://apps.example')
  vi.stubEnv('VITE_MAP_DOWNLOADS', '{"map": "/map"}')
  const faults = (await phoneFaults('ios')).map(fault => fault.split(' ')[0])
  vi.unstubAllEnvs()
  const wrong = ['APP_STORE_PAGE', 'WEATHER', 'OCR', 'GEOCODING', 'MAP_DOWNLOADS']
  expect(faults).toEqual(expect.arrayContaining(wrong.map(name => `VITE_${name}`)))
  for (const name of ['VITE_SERVER', 'VITE_DPQ_DOWNLOAD']) expect(faults).not.toContain(name)
})
