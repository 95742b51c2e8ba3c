/*
 * Runs five raw answer bodies through `getStoreList`, with the HTTP layer, toasts, page stack and
 * storage replaced, so that only the reading of the body decides between rows and a refusal.
 */
import { expect, it, vi } from 'vitest'

const net = vi.hoisted(() => ({ body: undefined as unknown }))
vi.mock('@/platform/http', () => ({
  send: async () => ({ answered: true, status: 200, headers: {}, body: net.body }),
}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
vi.mock('@/common/storage', () => ({ read: () => '', peek: () => undefined }))
const { getStoreList } = await import('./getRows')

it.each([
  [{ data: [1] }, { success: true, data: [1] }],
  [{ success: 1 }, { success: true, data: [] }],
  [
    { success: false, message: '无权限' },
    { success: false, why: 'refused', message: '无权限' },
  ],
  [{ success: 0 }, { success: false, why: 'refused' }],
  [
    { success: true, code: 500 },
    { success: false, why: 'refused' },
  ],
])("reads the tool server's %j: a refusal is no empty list", async (body, result) => {
  net.body = body
  // `toMatchObject` ignores members that aren't listed, so the cases without `message` don't claim
  // that there is none.
  expect(await getStoreList('/x', {})).toMatchObject(result)
})
