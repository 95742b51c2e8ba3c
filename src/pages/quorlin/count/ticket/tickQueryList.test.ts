// @vitest-environment jsdom
import { shallowMount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import ListPage from '@/components/list/ListPage.vue'

/**
 * Hoisted for the mock factory. It returns nothing, as only the arguments it gets are looked at.
 */
const getModelRows = vi.hoisted(() => vi.fn())
vi.mock('@/composables/getRows', () => ({ getModelRows }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  // The counting page hands its filter over as JSON text within the query.
  usePage: () => ({ query: { dailySearch: '{"STATUS":"WAIT_END~ARCHIVED","TYPE":"1"}' } }),
}))
const { default: tickets } = await import('./tickQueryList.vue')

it('lists the states that were counted, and all of them once the user searches', () => {
  const list = shallowMount(tickets).getComponent(ListPage)
  const { load, start } = list.props() as unknown as { load: (...given: unknown[]) => void; start: object }
  load({}, start)
  // The third argument holds the filter sent to the server.
  expect(getModelRows.mock.lastCall![2]).toMatchObject({ STATUS: 'WAIT_END~ARCHIVED', TYPE: '1' })
  list.vm.$emit('search')
  load({}, start)
  // A search widens only the states; the type that was counted stays.
  expect(getModelRows.mock.lastCall![2]).toMatchObject({ STATUS: '', TYPE: '1' })
})
