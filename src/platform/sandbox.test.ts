import { beforeEach, expect, it, vi } from 'vitest'

const build = vi.hoisted(() => ({ forSandbox: true, server: 'https://own.example' }))
vi.mock('@/settings', () => ({ settings: build }))

const twoDays = 172_800_000
const kept: Record<string, string> = {}
beforeEach(() => {
  vi.resetModules()
  vi.stubGlobal('location', { href: 'https://app.example/' })
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept[key] ?? null,
    setItem: (key: string, value: string) => void (kept[key] = value),
  })
  vi.stubGlobal('fetch', async (url: string) => {
    const headers = { 'x-sandbox-clock': String(-twoDays), 'x-sandbox-position': '120.1,30.2' }
    return Object.defineProperty(new Response('{}', { headers }), 'url', { value: url })
  })
})

it.each([
  ['the own sandbox', true, 'https://own.example/quv-pla/x', true],
  ['the own server, in a build for phones,', false, 'https://own.example/quv-pla/x', false],
  ['a weather service', true, 'https://weather.example/now', false],
])('%s sets clock and place: %s, %s -> %s', async (_, forSandbox, url, sets) => {
  for (const key in kept) delete kept[key]
  build.forSandbox = forSandbox
  const { send } = await import('./http')
  expect(await send({ method: 'GET', url })).toMatchObject({ answered: true })
  const { now } = await import('./clock')
  const { sandboxPosition } = await import('./sandbox')
  // The machine may be between the two readings: minus nothing is nothing too.
  expect(Math.round((now() - Date.now()) / twoDays) + 0).toBe(sets ? -1 : 0)
  expect(sandboxPosition()).toEqual(sets ? [120.1, 30.2] : undefined)
})

it('forgets at the start what only a sandbox may have told', async () => {
  kept.sandbox = JSON.stringify({ clock: -twoDays })
  build.forSandbox = false
  await import('./sandbox')
  const { now } = await import('./clock')
  expect(now()).toBeGreaterThan(Date.now() - 1000)
})
