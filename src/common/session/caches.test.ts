import { expect, it, vi } from 'vitest'

const kept = vi.hoisted(() => ({}) as Record<string, unknown>)
vi.mock('@/common/storage', () => ({
  peek: (key: string) => kept[key] ?? {},
  write: async (key: string, value: unknown) => void (kept[key] = value),
}))
vi.mock('@/common/httpServiceZQ', () => ({
  get: async () => ({
    success: true,
    data: { PlanState: [null, { value: '1' }, { value: '2', name: '作业中' }] },
  }),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({}))
vi.mock('.', () => ({}))
const { getDictionaries } = await import('./caches')
const { getZQGlobalDicTitle } = await import('@/common/businessServiceZQ/dictionary')

it('gives no word for a code without a name', async () => {
  await getDictionaries()
  expect(['1', '2'].map(code => getZQGlobalDicTitle('PlanState', code))).toEqual(['', '作业中'])
})
