import { expect, it, vi } from 'vitest'

vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [] }))
const { endOfDay, filterFields, resetFields, toggle, toQuery } = await import('./fields')

it('resets its own keys to what the page began with, and leaves the page its own', () => {
  const start = {
    beginDate: '2026-12-01',
    endDate: '2026-12-31',
    pool: 'WORKING',
    groupId: 'g',
    groupName: '甲',
  }
  const now = { ...start, beginDate: '', groupId: 'x', groupName: '乙', keyword: 'k' }
  expect(
    resetFields([filterFields.period, filterFields.organisation, filterFields.keyword], now, start),
  ).toEqual({
    ...start,
    keyword: '',
  })
})

it('chooses one or several, and takes a choice back', () => {
  const twice = ['A', 'B', 'A'].reduce(
    (values, value) => toggle(values, 'k', value, true),
    {} as Record<string, string>,
  )
  expect(twice).toEqual({ k: 'B' })
  expect(toggle(toggle({}, 'k', 'A', false), 'k', 'B', false)).toEqual({ k: 'B' })
  expect(toggle({ k: 'B' }, 'k', 'B', false)).toEqual({ k: '' })
})

it('maps the conditions to a request', () => {
  const values = { riskLevels: '1,2', endDate: '2026-12-31', groupId: 'g', groupName: '甲', keyword: '' }
  expect(toQuery(values, { riskLevels: 'levels', endDate: endOfDay('endTime'), groupName: false })).toEqual({
    levels: '1,2',
    endTime: '2026-12-31 23:59:59',
    groupId: 'g',
  })
})
