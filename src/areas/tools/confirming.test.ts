/*
 * Checks that a confirmed order counts as arrived only while its lines are still the ones that
 * were confirmed.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

vi.mock('@/composables/useSend', () => ({}))
const { confirming } = await import('./confirming')

it.each([
  ['confirmed', 'glove boot', true],
  ['confirmed', 'glove', false],
  ['', 'glove boot', false],
])('an order of glove and boot that is %j with %s now has arrived: %s', async (state, left, is) => {
  const lines = async () => done(left.split(' ').map(applianceId => ({ applianceId })))
  const { traces } = confirming(() => [], lines, { traces: async () => done(state ? [state] : []) })
  // The ids are asked in another order than the lines have, which must not matter.
  expect(await traces(['boot', 'glove'])).toEqual(done(is ? [state] : []))
})
