/*
 * Checks which launches may hand an account over, by capturing what checkArguments stores.
 * Arguments count by position, so the row with account before type is refused.
 */
import { expect, it, vi } from 'vitest'

const stored = vi.hoisted(() => ({ last: undefined as unknown }))
vi.mock('@/common/session', () => ({ setLoginMessage: async (message: unknown) => (stored.last = message) }))
const { checkArguments } = await import('./launch')

const own = 'app.sibling.dispatch'
const none = { isOtherJump: false, otherAccount: '' }
it.each([
  ['app://x?type=lwt&account=u%201', own, { isOtherJump: true, otherAccount: 'u 1' }],
  ['app://x?account=u1&type=lwt', own, none],
  ['app://x?type=lwt&account=u1', 'app.stranger', none],
  ['app://x?type=lwt&account=u1', undefined, none],
  ['app://x?type=dpq&account=u1', own, none],
  ['app://x?type=%&account=%', 'app.stranger', none],
  ['app://x?type=lwt', own, { isOtherJump: true, otherAccount: '' }],
  ['', own, undefined],
])('takes an account over from %s opened by %s', async (address, caller, expected) => {
  // Cleared first, so that undefined after the empty address proves that nothing was stored.
  stored.last = undefined
  await checkArguments({ address, caller })
  expect(stored.last).toEqual(expected)
})
