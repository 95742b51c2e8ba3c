// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { done, type Result } from '@/common/result'
import { useLoaded } from '@/composables/useLoaded'
import { frameKey } from '@/platform/pages/frame'
import { run } from '@/platform/pages/stack'
import { testPage } from '@/platform/pages/testPage'
import OrderPage from './OrderPage.vue'

/**
 * The page gets this element as its foot through frameKey, so its buttons are looked up here and
 * not in the mounted wrapper.
 */
const foot = document.body.appendChild(document.createElement('div'))

/**
 * Mounts the page under a parent whose setup loads the order. `more` is spread last, so it can
 * replace a default such as `load`.
 */
async function showOrder(load: () => Promise<Result<{ state: string }>>, more = {}) {
  const { page, provide } = testPage()
  const orderPage = mount(
    {
      setup() {
        const order = useLoaded(load)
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
            ...more,
          })
      },
    },
    {
      global: {
        provide: {
          ...provide,
          [frameKey as symbol]: { foot: { value: foot } },
        },
      },
    },
  )
  await flushPromises()
  return { page, orderPage }
}

it('pulled down, it tells what has become of the order, not only of its lines', async () => {
  let state = '待审核'
  const { page, orderPage } = await showOrder(async () => done({ state }))
  expect(orderPage.text()).toContain('待审核')
  state = '待入库'
  // The loader closes over `state` and reads it at each call, so only a second load can bring the
  // new text.
  await Promise.all(run(page, 'pullDown'))
  await flushPromises()
  expect(orderPage.text()).toContain('待入库')
})

it('does nothing with an order before the page shows what was changed last', async () => {
  const tap = vi.fn()
  let arrive = () => {}
  const load = async () => done({ rows: [], last: true })
  const lines = vi.fn(load)
  const { orderPage } = await showOrder(async () => done({ state: '' }), {
    load: lines,
    buttons: [{ text: '提交需求', tap }],
  })
  // Queued only after the first load is through, so that it is the reload that hangs. It stays
  // pending until `arrive` is called and then gives the same empty rows.
  lines.mockImplementationOnce(() => new Promise<void>(resolve => (arrive = resolve)).then(load))
  void (orderPage.getComponent(OrderPage).vm as unknown as { reload: () => unknown }).reload()
  foot.querySelector('button')!.click()
  await flushPromises()
  // The click came while the reload was pending. It has to be kept, not dropped: the same click
  // calls `tap` once after `arrive`.
  expect(tap).not.toHaveBeenCalled()
  arrive()
  await flushPromises()
  expect(tap).toHaveBeenCalledOnce()
})
