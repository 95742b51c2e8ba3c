/*
 * Checks how a plan of several days is turned into a card row for one selected day. The clock
 * stands at 22 December 2026, and the cases place their days around it. They cover the choice of
 * day and button, the steps drawn, and the id of the whole plan.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { PlanQueryItem } from '@/common/businessServiceZQ/queries'
import { planRow } from './planRow'

// The user directs the plan by default, and so belongs to its team although the workers are empty.
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-22T10:00:00') }))

const day = (period: string, state: string) => ({ id: period, period, state, dataSource: 'QUV' as const })
/**
 * Later properties win, so a case can replace the dates or ids.
 */
const item = (dailyPlans: object[], more: object = {}) =>
  ({
    plan: {
      id: 'w',
      directorId: 'me',
      beginTime: '2026-12-21 08:00:00',
      endTime: '2026-12-24 18:00:00',
      ...more,
    },
    dailyPlans,
    workers: [],
  }) as unknown as PlanQueryItem

it('speaks of the chosen day, and offers work for today and for what was begun yesterday', () => {
  const days = [day('20261221', 'COMPLETED'), day('20261222', 'REVOKED'), day('20261222', 'WORKING')]
  const seen = (selected: string) => {
    const { day: shown, btnTitle, isToday, isSelected } = planRow(item(days), { day: selected })
    return [shown?.state, btnTitle, isToday, isSelected]
  }
  expect(seen('20261222')).toEqual(['WORKING', '继续作业', true, true])
  expect(seen('20261221')).toEqual(['COMPLETED', '查看', false, true])
  // No day matches the 23rd, so the last one in the list is shown, with nothing but viewing
  // offered.
  expect(seen('20261223')).toEqual(['WORKING', '查看', false, false])
  const lastNight = planRow(item([day('20261221', 'FINISHED')]), { day: '20261221' })
  expect(lastNight.btnTitle).toBe('继续作业')
})

it('draws the days that count, and marks today among them', () => {
  const days = [day('20261221', 'REVOKED'), day('20261222', 'WORKING'), day('20261223', 'NOT_STARTED')]
  // The cancelled 21st is left out, and the 24th is added from the plan's end. No remaining day
  // lies before today, so active is 0.
  expect(planRow(item(days), { day: '20261222' })).toMatchObject({
    steps: [
      { title: '12-22', type: 1 },
      { title: '12-23', type: 0 },
      { title: '12-24', type: 0 },
    ],
    active: 0,
  })
  const steps = (beginTime: string) => {
    const far = planRow(item([], { beginTime, endTime: '2027-02-01' }), { day: '20261222' })
    return far.steps.map(step => step.title).join(' ')
  }
  // Eight days at most, counted from today once the plan has begun, otherwise from its first day.
  expect(steps('2026-12-01')).toBe('12-22 12-23 12-24 12-25 12-26 12-27 12-28 12-29')
  expect(steps('2026-12-27')).toBe('12-27 12-28 12-29 12-30 12-31 01-01 01-02 01-03')
})

it('knows the work plan behind a day, and shows a cancelled day where it counts', () => {
  const days = [day('20261222', 'WORKING'), day('20261222', 'REVOKED')]
  const found = item(days, { id: 'd', parentId: 'w', periodType: 'DAILY' })
  expect(planRow(found, { day: '20261222' })).toMatchObject({ id: 'w', day: { state: 'WORKING' } })
  const shown = planRow(found, { day: '20261222', withCancelled: true })
  // The last entry of the day is shown, yet its step keeps type 1 from the first entry of the same
  // period.
  expect([shown.day?.state, shown.steps.map(step => step.type)]).toEqual(['REVOKED', [1, 0, 0]])
  // An empty parent id falls back to the plan's own.
  expect(planRow(item([], { parentId: '' }), { day: '20261222' }).id).toBe('w')
})
