// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'

/**
 * Mock factories run before the rest of the module, so what they use has to be hoisted too.
 */
const server = vi.hoisted(() => ({ text: '' }))
// The app and its servers share an address.
vi.mock('@/settings', () => ({ settings: { server: '' } }))
vi.mock('@/common/storage', () => ({ read: (key: string) => (key === 'lgmessage' ? 'a&b' : '') }))
vi.mock('@/common/locationSaveHelper/network', () => ({ getNetStateIsOffline_sync: () => false }))
// The address functions stay real; only the requests are replaced.
vi.mock('@/common/httpServiceZQ', async () => ({
  ...(await vi.importActual('@/common/httpServiceZQ/addresses')),
  // Reads the text at the time of the call, so each case can set its own.
  get: async () => ({ success: true, data: server.text }),
  withQuery: (path: string) => path,
}))
const { showHelp } = await import('@/common/util/help')
const { default: HelpPop } = await import('./HelpPop.vue')

// Entities are decoded first: "&#47;f" is "/f" and gets the value, its "&" written as "%26". "//",
// "/\" and a tab between slashes lead browsers to another host, so there the marker stays
// unfilled.
it.each([
  ['/f?t=[[TKN]]', '/f?t=a%26b'],
  ['&#47;f?t=[[TKN]]', '/f?t=a%26b'],
  ['/&#47;evil.example/?t=[[TKN]]', '//evil.example/?t=[[TKN]]'],
  ['/&Tab;/evil.example/?t=[[TKN]]', '/\t/evil.example/?t=[[TKN]]'],
  ['/\\evil.example/?t=[[TKN]]', '/\\evil.example/?t=[[TKN]]'],
])('loads the picture %s of a help text from %s', async (link, address) => {
  server.text = `<p>x</p><img src="${link}">`
  await showHelp('SUB_MM_MOD', false)
  const card = mount(HelpPop)
  await vi.waitFor(() => expect(card.find('img').attributes('src')).toBe(address))
})
