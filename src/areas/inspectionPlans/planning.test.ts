/*
 * Checks the rules of planning: which list belongs to a role, what the filter sends, which days
 * still take an inspector and whose names count. The search and the dictionary are mocked, and the
 * clock stands still, so that "past" means before 2026-12-22.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { DailyPlan } from '@/common/records'
import { canPlan, getInspectorLists, inspectorsIn, planningQuery, type PlanningRow } from './planning'

const rows = vi.hoisted(() => vi.fn())
vi.mock('@/areas/plans/findPlans', () => ({
  findPlans: async () => ({ success: true, data: { rows: rows() } }),
}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getPlanState: async () => ({ success: true, data: { id: 'd' } }),
}))
// With a single role known, getInspectorLists returns a single list, BY_SELF.
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [{ value: 'BY_SELF' }] }))

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-22T10:00:00') }))

it('finds the inspectors of each role', () => {
  const named = (personName: string) => [{ personId: personName, personName }]
  const row: PlanningRow = {
    plan: { id: 'd' },
    inspectors: named('all'),
    inspectorsBySelf: named('self'),
    inspectorsByPangtsa: named('team'),
  }
  // An empty type reads `inspectors` itself. BY_SAFETY has no list on this row and yields an empty
  // one, hence undefined.
  const names = ['', 'BY_SELF', 'BY_PANGTSA', 'BY_SAFETY'].map(type => inspectorsIn(row, type)[0]?.personName)
  expect(names).toEqual(['all', 'self', 'team', undefined])
})

it('asks for what makes a day worth an inspection, each with its own threshold', () => {
  // The group name is left out on purpose of the query, and both concerns merge into one object,
  // the second bringing two thresholds.
  expect(planningQuery({ period: '2026-12-22', groupName: '云溪', concerns: '多辅工,高违章' })).toEqual({
    periodType: 'DAILY',
    period: '20261222',
    auxiliaryWorkersBoundaries: '0.3',
    personalScore: '10',
    teamAverageScore: '4',
  })
})

it('sends nobody to a day that is over', () => {
  const offered = (state: DailyPlan['state'], period: string) => canPlan({ plan: { id: 'd', state } }, period)
  expect(offered('WORKING', '2026-12-21')).toBe(false)
  // Today is not past, since only an earlier day counts as such.
  expect(offered('WORKING', '2026-12-22')).toBe(true)
  // Neither the argument nor the plan has a date here, and a day without one is never past.
  expect(offered('NOT_STARTED', '')).toBe(true)
  expect(offered('SUSPEND', '2026-12-23')).toBe(false)
})

it.each([
  ['as the day has them now', ['now'], 'now'],
  ['as they stood on the row, where the day is not found again', [], 'shown'],
])('knows who inspects a day: %s', async (_, found, expected) => {
  const named = (personName: string) => [{ personId: personName, personName }]
  // The row must carry the id that is asked for, 'd', or it would not be found again. An empty
  // result makes the shown list count.
  rows.mockReturnValue(found.map(name => ({ plan: { id: 'd' }, inspectorsBySelf: named(name) })))
  const reply = await getInspectorLists('d', { BY_SELF: named('shown') })
  expect(reply).toMatchObject({ data: { BY_SELF: named(expected) } })
})
