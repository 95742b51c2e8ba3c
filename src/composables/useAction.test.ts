/*
 * Drives `useAction` with stubbed `send` functions and reads back what reaches the user: the toast
 * text through `told`, or the `refusal` left on the top page. Toasts are the real ones and their
 * state is shared, hence the clearing before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import { clearToast, overlays, toast } from '@/platform/ui'
import { useAction } from './useAction'

const top = vi.hoisted(() => ({ page: undefined as { refusal: string } | undefined }))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => top.page }))

const told = () => overlays.toast?.text
beforeEach(clearToast)

it('sends once for two taps, and again after a failure', async () => {
  // The mock counts a call before running it, so the length is 1 inside the first call: that one
  // fails, the next succeeds.
  const send = vi.fn(async () => (send.mock.calls.length === 1 ? failed('unanswered', '') : done()))
  const submit = useAction(() => ({ send, done: '提交成功' }))
  // The first call sets `running` before it awaits anything, so the second returns at once.
  await Promise.all([submit(), submit()])
  expect(send).toHaveBeenCalledOnce()
  await submit()
  expect([send.mock.calls.length, told()]).toEqual([2, '提交成功'])
})

it('says why nothing went out where the client has not', async () => {
  await useAction(() => ({ send: async () => failed('refused', '没有找到相关记录') }))()
  expect(told()).toBe('没有找到相关记录')
})

it('tells of its own failure, not of what timed out beside it, and of neither when it works', async () => {
  const replies = [failed('refused', '作业已取消'), failed('refused', ''), done()]
  const submit = useAction(() => ({
    async send() {
      toast('请求超时，请稍后再试', { icon: 'fail', isAside: true })
      expect(told()).toBeUndefined()
      // The reply is taken off only below, so 2 are left during the second try. Its refusal has no
      // message, and the toast raised here has to serve as the reason.
      if (replies.length === 2) toast('照片上传失败', { icon: 'fail' })
      return replies.shift()!
    },
  }))
  for (const text of ['作业已取消', '照片上传失败', undefined]) {
    await submit()
    expect(told()).toBe(text)
  }
})

it('keeps its own reason on the page when the reload after it fails as well', async () => {
  const page = { refusal: '' }
  top.page = page
  // `refused` runs before the page gets its `refusal`, so a toast marked `isAside` must not
  // replace the reason by then.
  const send = async () => failed('refused', '作业已取消')
  const refused = () => toast('请求超时，请稍后再试', { icon: 'fail', isAside: true })
  await useAction(() => ({ send, refused }))()
  expect(page.refusal).toBe('作业已取消')
})

it('shows the first problem only and sends nothing', async () => {
  const send = vi.fn(async () => done())
  const checks = [
    { when: false, toast: '一' },
    { when: true, toast: '二' },
    { when: true, toast: '三' },
  ]
  await useAction(() => ({ checks: () => checks, send }))()
  expect([told(), send.mock.calls.length]).toEqual(['二', 0])
})
