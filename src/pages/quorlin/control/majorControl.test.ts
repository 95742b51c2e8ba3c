// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import { useAppStore } from '@/common/store/appStore'
import MajorControl from './majorControl.vue'
import { run } from '@/platform/pages/stack'
import { testPage } from '@/platform/pages/testPage'

/**
 * Hoisted, because the mock factories below run before the imports and need both.
 */
const { get, queue } = vi.hoisted(() => ({ get: vi.fn(), queue: [] as object[] }))
vi.mock('@/common/httpServiceZQ', async original => ({ ...(await original<object>()), get }))
vi.mock('@/common/locationSaveHelper/queue', () => ({ waiting: () => queue }))
// jsdom has no such observer. This one never reports anything, so no further page is drawn unless
// the test calls `more` itself.
vi.stubGlobal(
  'IntersectionObserver',
  class {
    observe() {}
    disconnect() {}
  },
)

it('thousands of assignments are drawn a page at a time, and a filed one leaves the place as it was', async () => {
  const assignment = (at: number) => ({
    plan: { id: `P${at}`, location: `${at} 号杆` },
    planInspector: { inspectDate: '2026-12-24', inspectionType: 'BY_SAFETY' },
    inspection: { id: `I${at}` },
  })
  // Ids and places count from 0, so a card's index is also its number: card 30 belongs to I30.
  const all = Array.from({ length: 2000 }, (_, at) => assignment(at))
  get.mockImplementation(async () => done(all))
  setActivePinia(createPinia())
  const { page, provide } = testPage()
  const control = mount(MajorControl, {
    global: {
      stubs: { ScrollTabs: true },
      provide,
    },
  })
  await flushPromises()
  expect(control.findAll('article')).toHaveLength(20)
  const { list } = control.getComponent({ name: 'ListPage' }).vm as unknown as {
    list: { more: () => unknown }
  }
  // The second page holds 20 to 39, hence the last card below. It is cut from the answer already
  // loaded, as the single call of `get` proves.
  await list.more()
  expect(control.findAll('article').at(-1)!.text()).toContain('39 号杆')
  expect(get).toHaveBeenCalledTimes(1)

  // Filed on the phone, without a network.
  queue.push({ inspectionDataId: 'I30' })
  // From here the server gives nothing, so whatever is drawn after the return must come from what
  // was loaded before.
  get.mockImplementation(async () => failed('unanswered', ''))
  // Set as if the filing page had changed something, before the page is shown again and can act on
  // it.
  useAppStore().majorControlChange = true
  run(page, 'show')
  await flushPromises()
  const cards = control.findAll('article')
  // Still both pages: a list begun anew would have 20 cards, or none after the failed call.
  expect(cards).toHaveLength(40)
  // Card 29 is the control: it keeps its 委托, while its neighbour 30, whose inspection waits in the
  // queue, has lost it.
  expect([29, 30].map(at => cards[at]!.text().includes('委托'))).toEqual([true, false])
})
