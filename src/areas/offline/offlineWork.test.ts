/*
 * Checks that cachedWork puts today's records first and otherwise keeps the order in which they
 * were gathered.
 */
import { expect, it, vi } from 'vitest'
import { dealZqTime, getIntervalDay } from '@/common/public/dates'

const [yesterday, today, tomorrow] = [-1, 0, 1].map(shift => dealZqTime(getIntervalDay(shift)))
/**
 * Hoisted together with the mocks, which vitest moves to the top. The test fills it later under
 * the storage keys.
 */
const lists = vi.hoisted(() => ({}) as Record<string, object[]>)
const look = (name: string) => lists[name] ?? []
vi.mock('@/common/storage', () => ({ peek: look, read: look }))
vi.mock('@/common/locationSaveHelper/queue', () => ({ waiting: () => [] }))
/**
 * Loaded here because the storage mock needs look to have its value.
 */
const { cachedWork } = await import('./offlineWork')

it("lists today's work first, whatever its kind", () => {
  lists.lineOff_Plans = [
    { id: 'last night', period: yesterday, state: 'WORKING' },
    { id: 'today', period: today, state: 'NOT_STARTED' },
    { id: 'tomorrow', period: tomorrow, state: 'NOT_STARTED' },
  ]
  lists.lineOff_Dutys = [{ id: 'inspection', period: today }]
  const ids = cachedWork().map(({ record }) => record.id)
  expect(ids).toEqual(['today', 'inspection', 'last night', 'tomorrow'])
})
