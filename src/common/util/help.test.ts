/*
 * Checks how help links get the access token and which text ends up on the help card. One shared
 * object plays the stored address, the token, the server's answer and the network state; the mocks
 * read it at call time, so a test changes it and then runs the real help code. The card outlives a
 * test and is therefore emptied before each one.
 */
import { beforeEach, expect, it, vi } from 'vitest'

/**
 * Mock factories run ahead of the module's ordinary declarations, so the state they share has to
 * be hoisted as well.
 */
const server = vi.hoisted(() => ({ base: '', token: '', text: undefined as unknown, offline: false }))
vi.mock('@/settings', () => ({ settings: {} }))
vi.mock('@/common/storage', () => ({
  read: (key: string) => (key === 'saveUrl' ? server.base : server.token),
}))
vi.mock('@/common/httpServiceZQ', async () => ({
  ...(await vi.importActual('@/common/httpServiceZQ/addresses')),
  get: async () => ({ success: true, data: server.text }),
  withQuery: (path: string) => path,
}))
vi.mock('@/common/locationSaveHelper/network', () => ({ getNetStateIsOffline_sync: () => server.offline }))
const { getDomaiName } = await import('@/common/httpServiceZQ/addresses')
const { helpAddress, helpCard, showHelp } = await import('./help')

beforeEach(() => {
  Object.assign(server, { base: 'https://own.example', token: 'a&b', text: undefined, offline: false })
  getDomaiName()
  helpCard.value = undefined
})

// The token a&b goes in encoded as a%26b, and a second marker stays as it is. An address that
// merely begins like the own server's is another host and comes back unchanged.
it.each([
  ['/a?t=[[TKN]]&u=[[TKN]]', 'https://own.example/a?t=a%26b&u=[[TKN]]'],
  ['https://own.example/a?t=[[TKN]]', 'https://own.example/a?t=a%26b'],
  ['https://own.example.evil.example/?t=[[TKN]]', 'https://own.example.evil.example/?t=[[TKN]]'],
  ['//evil.example/?t=[[TKN]]', '//evil.example/?t=[[TKN]]'],
  ['https:/\\\\evil.example/?t=[[TKN]]', 'https:/\\\\evil.example/?t=[[TKN]]'],
  ['javascript:alert([[TKN]])', 'javascript:alert([[TKN]])'],
])('opens %s as %s', (link, address) => expect(helpAddress(link)).toBe(address))

// SUB_MM_MOD has a built-in text, so false is passed to reach the server's answer. An answer that
// is no string leaves the emptied card alone; an empty key is never asked for and shows empty
// text.
it.each([
  ['SUB_MM_MOD', false, '<p>x</p>', '<p>x</p>'],
  ['SUB_MM_MOD', false, { no: 'text' }, undefined],
  ['', false, '<p>x</p>', ''],
])('shows for %s (in the app: %s) with the answer %j: %s', async (key, inApp, text, shown) => {
  server.text = text
  await showHelp(key, inApp)
  expect(helpCard.value?.text).toBe(shown)
})

// The first key is answered from the built-in texts although the server has one. SUB_BZGK_ADD is
// found among the offline texts, and SUB_CL_LIST in neither table, which gives empty text.
it('has texts of its own, for whoever is not signed in and where there is no network', async () => {
  server.text = 'of the server'
  await showHelp('SUB_DYQX_ADD')
  expect(helpCard.value?.text).toContain('低压抢修')
  server.token = ''
  await showHelp('SUB_MM_MOD', false)
  expect(helpCard.value?.text).toContain('新密码')
  server.offline = true
  await showHelp('SUB_BZGK_ADD')
  expect(helpCard.value?.text).toContain('离线提交')
  await showHelp('SUB_CL_LIST')
  expect(helpCard.value?.text).toBe('')
})
