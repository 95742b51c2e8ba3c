/*
 * Checks what the caller gets and what the user reads for replies of the device server, and where
 * both plain senders direct their requests. The network is one settable answer, and requests and
 * toasts are collected in `net`, which is emptied before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { HttpAnswer, NoAnswer } from '@/platform/http'

/**
 * Hoisted because the mock factories below are moved above ordinary declarations and refer to it.
 */
const net = vi.hoisted(() => ({
  answer: undefined as unknown as HttpAnswer | NoAnswer,
  asked: [] as { url: string; body?: string; headers: Record<string, string> }[],
  toasts: [] as string[],
}))
vi.mock('@/platform/http', () => ({
  send: async (asked: (typeof net.asked)[number]) => {
    net.asked.push(asked)
    return net.answer
  },
}))
vi.mock('@/platform/ui', () => ({ toast: (text: string) => net.toasts.push(text) }))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
vi.mock('@/common/storage', () => ({ read: (key: string) => (key === 'lgmessage' ? 'token' : '') }))

const { askDeviceServer, autoZQHttpRequest } = await import('./deviceHttpService')

const answer = (status: number, body: unknown): HttpAnswer => ({ answered: true, status, headers: {}, body })
beforeEach(() => {
  net.asked.length = 0
  net.toasts.length = 0
})

// The last column is the toast, '' meaning none. A refusal with status 200 and a 404 are left for
// the page to tell, while a 400 with a message is shown at once with the version.
it.each([
  ['done', answer(200, { success: true, result: 1 }), { success: true, data: { result: 1 } }, ''],
  [
    'refused by the server itself',
    answer(200, { success: false, message: '无权限' }),
    { message: '无权限' },
    '',
  ],
  ['an answer that says nothing', answer(200, null), { why: 'refused', message: '请求失败' }, ''],
  [
    'unknown code',
    answer(404, { message: '查不到' }),
    { success: false, status: 404, message: '查不到' },
    '',
  ],
  ['an error', answer(400, { message: '坏了' }), { success: false, status: 400 }, '坏了 当前版本：1.0.0'],
  [
    'no answer',
    { answered: false, timedOut: true } as NoAnswer,
    { success: false, why: 'unanswered' },
    '请求超时，请稍后再试V 1.0.0',
  ],
])('tells the caller and the user of %s', async (_, reply, result, text) => {
  net.answer = reply
  expect(await askDeviceServer(false, '/x', {}, 'POST')).toMatchObject(result)
  expect(net.toasts.join()).toBe(text)
})

it('sends plainly to the device server, and to the main server for scanned codes', async () => {
  // This body has no `success` of its own: `askDeviceServer` would call it a refusal, so its
  // result is not looked at here, while the road to the main server passes it on as it is.
  net.answer = answer(200, { personId: 'p' })
  await askDeviceServer(false, '/services/device/list/person', ['p1'], 'PUT')
  // The path already has a query, so the name joins it with `&`, and the `&` inside the name has
  // to be encoded or it would start another parameter.
  const scanned = await autoZQHttpRequest(false, '/quv-otp/scan?code=1', { name: '甲&乙' }, 'GET')
  expect(scanned).toEqual({ success: true, data: { personId: 'p' } })
  expect(net.asked).toMatchObject([
    {
      url: '/smartDevice/services/device/list/person',
      body: '["p1"]',
      headers: { Authorization: 'Bearer token' },
    },
    { url: `/quv-otp/scan?code=1&name=${encodeURIComponent('甲&乙')}`, body: undefined },
  ])
})
