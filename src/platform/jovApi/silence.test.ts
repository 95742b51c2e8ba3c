import { expect, it, vi } from 'vitest'

vi.stubGlobal('window', { jovnet: { invoke: () => undefined } })
const { checkLocationPermission } = await import('.')
const { positionFix } = await import('../position')

it.each([
  ['may be taken', 3, checkLocationPermission, true],
  ['is', 16, positionFix, undefined],
])(
  'a platform that never answers whether a position %s is waited for %i seconds',
  async (_, seconds, ask, told) => {
    vi.useFakeTimers()
    const answer = vi.fn()
    void ask().then(answer)
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    expect(answer).toHaveBeenCalledExactlyOnceWith(told)
    vi.useRealTimers()
  },
)
