import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const told = vi.hoisted(() => [] as string[])
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => told.push(text),
  clearToast: () => undefined,
  lastRefusal: () => told.at(-1) ?? '',
  ask: async () => true,
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => told.push('失败') }),
}))
const { useAction } = await import('./useAction')
beforeEach(() => void (told.length = 0))

it('sends once for two taps, and again after a failure', async () => {
  const send = vi.fn(async () => (send.mock.calls.length === 1 ? failed('unanswered', '') : done()))
  const submit = useAction(() => ({ send, done: '提交成功' }))
  await Promise.all([submit(), submit()])
  expect(send).toHaveBeenCalledOnce()
  await submit()
  expect([send.mock.calls.length, told]).toEqual([2, ['提交成功']])
})

it('says why nothing went out where the client has not', async () => {
  await useAction(() => ({ send: async () => failed('refused', '没有找到相关记录') }))()
  expect(told).toEqual(['没有找到相关记录'])
})

it('says what was refused, though something else has failed meanwhile', async () => {
  const send = async () => {
    told.push('服务器内部错误')
    return failed('refused', '作业已取消')
  }
  await useAction(() => ({ send }))()
  expect(told.at(-1)).toBe('作业已取消')
})

it('shows the first problem only and sends nothing', async () => {
  const send = vi.fn(async () => done())
  const checks = [
    { when: false, toast: '一' },
    { when: true, toast: '二' },
    { when: true, toast: '三' },
  ]
  await useAction(() => ({ checks: () => checks, send }))()
  expect([told, send.mock.calls.length]).toEqual([['二'], 0])
})
