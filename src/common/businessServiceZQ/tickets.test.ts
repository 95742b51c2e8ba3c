import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { PageHandle } from '@/platform/pages'
import { overlays } from '@/platform/ui'

let answer = (_: unknown) => {}
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  post: () => new Promise(resolve => (answer = resolve)),
}))
const { goTickets } = await import('./tickets')

it('covers the page until a slow server has told which form a ticket has', async () => {
  const open = vi.fn()
  const opening = goTickets({ open } as unknown as PageHandle, {}, 'T1')
  expect([overlays.masks.length, open.mock.calls.length]).toEqual([1, 0])
  answer(done([{ id: 'T1', dataSource: 'ZYLEX' }]))
  await opening
  expect(overlays.masks).toEqual([])
  expect(open).toHaveBeenCalledWith('pages/quorlin/ticket/infrastructure', { ticketId: 'T1' })
})
