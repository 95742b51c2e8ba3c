/*
 * Checks how filter values become the statistics service's query: several codes in one text and
 * two days in one range.
 */
import { expect, it } from 'vitest'
import { negativeQuery } from './negatives'

it('asks the statistics service in its own way', () => {
  const sent = (values: Record<string, string>) => {
    // Takes out the two members that are the same in every query, leaving what the filter adds.
    const { '@orders': _, NEGATIVE_TYPE: __, ...query } = negativeQuery(values)
    return query
  }
  expect(sent({ SPECIALITY: '01,03', beginDate: '2026-12-01', endDate: '2026-12-31' })).toEqual({
    SPECIALITY: '01~03',
    TIME: '2026-12-01 00:00:00 ~ 2026-12-31 23:59:59',
  })
  // One day alone narrows nothing.
  expect([sent({ beginDate: '2026-12-01' }), sent({ endDate: '2026-12-31' })]).toEqual([{}, {}])
})
