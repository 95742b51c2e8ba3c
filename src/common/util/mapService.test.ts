import { expect, it, vi } from 'vitest'

const service = vi.hoisted(() => ({ valid: '', granted: 0 }))
vi.mock('@/platform/http', () => ({
  send: async ({ url }: { url: string }) => {
    const { pathname, searchParams } = new URL(url, 'http://map')
    if (pathname.endsWith('/token')) {
      service.valid = `token ${++service.granted}`
      return { answered: true, status: 200, body: { token: service.valid } }
    }
    return searchParams.get('token') === service.valid
      ? { answered: true, status: 200, body: { formattedAddress: '东大街' } }
      : { answered: true, status: 401, body: {} }
  },
}))
const { getAddress } = await import('./mapService')
const point = [112, 28] as unknown as Parameters<typeof getAddress>[0]

it('signs in once, and again when the service does not know the token any more', async () => {
  await Promise.all([getAddress(point), getAddress(point)])
  expect(service.granted).toBe(1)
  service.valid = 'restarted'
  expect(await getAddress(point)).toBe('东大街')
  expect(service.granted).toBe(2)
})
