/*
 * Checks that a new record is recognised though the answer to its request was lost, by what the
 * list held before.
 */
import { expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import { useArrival } from './useArrival'

it('makes nothing as long as it is unknown what is there', async () => {
  let rows: Result<{ id: string }[]> = failed('unanswered', '网络异常')
  const make = vi.fn(async () => {
    rows = done([{ id: '1' }, { id: '2' }])
    return failed('unanswered', '')
  })
  const arrival = useArrival(async () => rows)
  expect(await arrival.after(make)).toMatchObject({ success: false, why: 'unsent' })
  expect(make).not.toHaveBeenCalled()

  // Now `after` notes '1' as known; `make` adds '2' and still fails, so `has` must find '2'.
  rows = done([{ id: '1' }])
  await arrival.after(make)
  expect(await arrival.has()).toBe(true)
  expect(arrival.found).toEqual({ id: '2' })
})
