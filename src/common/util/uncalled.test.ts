import { afterEach, expect, it, vi } from 'vitest'
import { onClick } from './uncalled'

let hours = 0
afterEach(() => vi.useRealTimers())

it.each([
  ['a single tap', [0], 0],
  ['two quick taps', [0, 300], 1],
  ['five quick taps', [0, 300, 900, 1800, 2700], 1],
  ['two slow taps', [0, 1200], 0],
])('%s', (_, moments, times) => {
  vi.useFakeTimers({ now: 1e12 + ++hours * 3_600_000 })
  const action = vi.fn()
  for (const moment of moments) setTimeout(() => onClick(action), moment)
  vi.advanceTimersByTime(5000)
  expect(action).toHaveBeenCalledTimes(times)
})
