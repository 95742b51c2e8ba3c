// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import ListFoot from '@/components/list/ListFoot.vue'
import { usePagedList } from '@/composables/usePagedList'

const server = vi.hoisted(() => ({ answer: {} as object }))
vi.mock('@/common/httpServiceZQ', () => ({ get: async () => done(server.answer) }))
const { getRelated } = await import('./related')
vi.stubGlobal(
  'IntersectionObserver',
  class {
    observe() {}
    disconnect() {}
  },
)

const rows = (count: number) => Array.from({ length: count }, () => ({}))
it.each([
  ['more than came', { items: rows(60), total: 607 }, '仅显示前60条'],
  ['fewer than asked for, of more', { items: rows(50), total: 607 }, '仅显示前50条'],
  ['all', { items: rows(60), total: 60 }, '没有更多了'],
  ['as many as asked for, without a total', rows(60), '仅显示前60条'],
  ['fewer, without a total', rows(59), '没有更多了'],
])('a list that ends at 60 says so, where there are %s', async (_, answer, says) => {
  server.answer = answer
  const list = usePagedList({ load: () => getRelated({ type: 'inspections' }) })
  await list.reload()
  expect(mount(ListFoot, { props: { list: list as never, empty: '' } }).text()).toBe(says)
})
