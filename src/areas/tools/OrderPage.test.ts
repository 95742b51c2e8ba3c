// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import { done } from '@/common/result'
import { useLoaded } from '@/composables/useLoaded'
import { pageKey, scopeKey } from '@/platform/pages/handle'
import { open, run, startPages, topPage } from '@/platform/pages/stack'
import OrderPage from './OrderPage.vue'

it('pulled down, it tells what has become of the order, not only of its lines', async () => {
  const entry = { root: true as const }
  startPages(
    { registry: { order: entry }, appName: '', buttonsOf: () => [], view: () => ({}), button: {} },
    'order' as never,
  )
  void open('order' as never)
  const page = topPage()!
  let state = '待审核'
  const orderPage = mount(
    {
      setup() {
        const order = useLoaded(async () => done({ state }))
        return () =>
          h(OrderPage, {
            order,
            what: '需求单',
            head: {
              title: () => '安全帽',
              state: (each: object) => ({ text: (each as { state: string }).state }),
            },
            fields: [],
            load: async () => done({ rows: [], last: true }),
            lineHead: { title: () => '' },
            lineFields: [],
          })
      },
    },
    { global: { provide: { [pageKey as symbol]: page, [scopeKey as symbol]: page } } },
  )
  await flushPromises()
  expect(orderPage.text()).toContain('待审核')
  state = '待入库'
  await Promise.all(run(page, 'pullDown'))
  await flushPromises()
  expect(orderPage.text()).toContain('待入库')
})
