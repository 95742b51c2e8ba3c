// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { FilterValues } from '@/components/filter/fields'

vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  // The handle takes listeners but never calls them, so the one load comes from the stub below.
  usePage: () => ({ on: () => undefined }),
}))
vi.mock('@/composables/onNewDay', () => ({ onNewDay: () => undefined }))
const { default: PlanList } = await import('./PlanList.vue')

it.each([
  ['1', '没有您负责的作业'],
  ['0', '暂无作业计划'],
])('says what is missing to a member who asks for %s', async (directorQueryIndex, text) => {
  const start = { directorQueryIndex }
  const list = mount(PlanList, {
    props: { find: async () => done({ rows: [], total: 0 }), view: () => ({ day: '' }), start },
    global: {
      stubs: {
        ListPage: {
          props: ['load', 'start', 'empty'],
          template: '{{ empty }}',
          // Asks for rows as soon as it is mounted, passing on the start values it was given. The
          // answer is dropped, since the test reads only the empty text that the template prints.
          mounted(this: { load: (next: object, values: FilterValues) => unknown; start: FilterValues }) {
            void this.load({}, this.start)
          },
        },
      },
    },
  })
  // Lets the load settle before the text is read.
  await flushPromises()
  expect(list.text()).toBe(text)
})
