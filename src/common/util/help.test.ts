import { beforeEach, expect, it, vi } from 'vitest'

const server = vi.hoisted(() => ({ base: '', text: undefined as unknown, offline: false }))
vi.mock('@/common/httpServiceZQ', () => ({
  get: async () => ({ success: true, data: server.text }),
  getCurrentUrl: () => server.base,
  getToken: () => 'a&b',
  withQuery: (path: string) => path,
}))
vi.mock('@/common/locationSaveHelper/network', () => ({ getNetStateIsOffline_sync: () => server.offline }))
const { helpAddress, helpCard, showHelp } = await import('./help')

beforeEach(() => {
  Object.assign(server, { base: 'https://own.example', text: undefined, offline: false })
  helpCard.value = undefined
})

it.each([
  ['/a?t=[[TKN]]&u=[[TKN]]', 'https://own.example/a?t=a%26b&u=[[TKN]]'],
  ['https://own.example/a?t=[[TKN]]', 'https://own.example/a?t=a%26b'],
  ['https://own.example.evil.example/?t=[[TKN]]', 'https://own.example.evil.example/?t=[[TKN]]'],
  ['//evil.example/?t=[[TKN]]', '//evil.example/?t=[[TKN]]'],
])('opens %s as %s', (link, address) => expect(helpAddress(link)).toBe(address))

it.each([
  ['SUB_MM_MOD', false, '<p>x</p>', '<p>x</p>'],
  [
    'SUB_MM_MOD',
    false,
    '<img alt="a" src="/f?t=[[TKN]]">',
    '<img alt="a" src="https://own.example/f?t=a%26b">',
  ],
  ['SUB_MM_MOD', false, { no: 'text' }, undefined],
  ['', false, '<p>x</p>', ''],
])('shows for %s (in the app: %s) with the answer %j: %s', async (key, inApp, text, shown) => {
  server.text = text
  await showHelp(key, inApp)
  expect(helpCard.value?.text).toBe(shown)
})

it('has texts of its own for pages that work without a network', async () => {
  server.offline = true
  await showHelp('SUB_BZGK_ADD')
  expect(helpCard.value?.text).toContain('离线提交')
  await showHelp('SUB_CL_LIST')
  expect(helpCard.value?.text).toBe('')
})
