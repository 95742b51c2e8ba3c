/*
 * Checks signing in, renewal of the token and conversion in lots against a small imitation of the
 * map service. The imitation accepts just the token it granted last and adds 0.5 to both
 * coordinates. The token kept by the tested module outlives a test, so the counts of sign-ins rely
 * on the first test running first.
 */
import { expect, it, vi } from 'vitest'
import { gcj02 } from './geography'

const service = vi.hoisted(() => ({ valid: '', granted: 0 }))
vi.mock('@/platform/http', () => ({
  send: async ({ url }: { url: string }) => {
    const { pathname, searchParams } = new URL(url, 'http://map')
    if (pathname.endsWith('/token')) {
      service.valid = `token ${++service.granted}`
      return { answered: true, status: 200, body: { token: service.valid } }
    }
    if (searchParams.get('token') !== service.valid) return { answered: true, status: 401, body: {} }
    const given = searchParams.get('points')?.split(';') ?? []
    // The first lots are the last to be answered.
    await new Promise(resolve => setTimeout(resolve, 20 - Number(given[0]?.split(',')[0])))
    const points = given.map(pair => pair.split(',').map(value => Number(value) + 0.5))
    return { answered: true, status: 200, body: { formattedAddress: '东大街', points } }
  },
}))
const { convertCoords, getAddress } = await import('./mapService')
const { inGcj02 } = await import('./addresses')
const point = [112, 28] as unknown as Parameters<typeof getAddress>[0]

it('signs in once, and again when the service does not know the token any more', async () => {
  // Both questions start before a token exists and must share one pending sign-in.
  await Promise.all([getAddress(point), getAddress(point)])
  expect(service.granted).toBe(1)
  // The kept token now gets a 401, which leads to one new sign-in and a repeated question.
  service.valid = 'restarted'
  expect(await getAddress(point)).toMatchObject({ formattedAddress: '东大街' })
  expect(service.granted).toBe(2)
})

it('converts a long track in lots, in its order', async () => {
  // 400 points make lots of 150, 150 and 100, starting at longitudes 0, 7.5 and 15. They are
  // answered after 20, 12.5 and 5 milliseconds, so the order must come from the lots and not from
  // the arrival of answers.
  const track = Array.from({ length: 400 }, (_, at) => gcj02(at / 20, 28))
  const converted = await convertCoords(track)
  expect(converted).toEqual(track.map(([longitude]) => [longitude + 0.5, 28.5]))
})

it('gives other apps a place where they have it', async () => {
  // The imitation turns 112 into 112.5, so going back must give 112; a place already in GCJ-02
  // comes back unchanged.
  expect(await inGcj02({ longitude: 112.5, latitude: 28.5, system: 'map service' })).toEqual([112, 28])
  expect(await inGcj02({ longitude: 112, latitude: 28, system: 'GCJ-02' })).toEqual([112, 28])
})
