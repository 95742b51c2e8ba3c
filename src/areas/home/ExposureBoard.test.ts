// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

/**
 * The mocked get reads items when it is called, so each row can set its own before the board
 * loads.
 */
const server = vi.hoisted(() => ({ items: [] as unknown }))
// Everything but get stays as it is in the real module.
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async () => done({ items: server.items }),
}))
vi.mock('@/common/session', () => ({ personInfo: () => ({ isMainGroup: true }) }))
vi.mock('@/platform/pages', () => ({ usePage: () => ({ shown: false }) }))
const { default: ExposureBoard } = await import('./ExposureBoard.vue')

it.each([
  ['the others of a list with a gap', [null, { violationStaff: '林小川' }], '违章人员: 林小川'],
  ['that a list cannot be read', { total: 1 }, '加载失败，点击重试'],
])('shows %s', async (_, items, text) => {
  server.items = items
  const board = mount(ExposureBoard)
  ;(board.vm as unknown as { load: () => void }).load()
  // The answer and the drawing after it come in later ticks; without this wait the text would be
  // read too early.
  await flushPromises()
  expect(board.text()).toContain(text)
})
