import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

let questions = 0
vi.mock('@/platform/ui', async () => ({
  ...(await import('./quietPhone.mock')),
  ask: async () => void questions++,
}))
vi.mock('./lookUp', () => ({
  lookUp: async (id: string) => {
    await new Promise(resolve => setTimeout(resolve, 20))
    return done({ data: [{ id, statusName: '巡视异常' }] })
  },
}))
const { useHandOut } = await import('./unfit')

it('asks about a tool of a draft that is unfit by now, however soon one taps', async () => {
  const { restored, mayHandOut } = useHandOut()
  const tools = [{ id: 'glove', statusName: '可使用' }]
  restored(tools)
  expect(await mayHandOut(() => tools)).toBeFalsy()
  expect(questions).toBe(1)
})
