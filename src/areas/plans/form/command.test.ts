import { beforeEach, expect, it, vi } from 'vitest'
import { publishCommand } from './command'
import { dayList, withLevel } from './days'
import { planOf, type PlanData } from './record'

vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
beforeEach(() => {
  vi.useFakeTimers()
  vi.setSystemTime(new Date(2026, 11, 22, 9))
})

const plan: PlanData = {
  ...planOf({
    beginTime: '2026-12-21 08:00',
    endTime: '2026-12-22 18:00',
    speciality: '08',
    creatorId: 'author',
  }),
  dailyRisks: dayList('2026-12-21', '2026-12-22', [], 5).map((day, at) => (at ? withLevel(day, 2) : day)),
  inspectors: ['2026-12-21', '2026-12-22'].map(inspectDate => ({ personId: 'P', name: '沈安', inspectDate })),
}
const loaded = { begin: '2026-12-21 08:00', storedBegin: '2026-12-21 08:00:07' }

it('takes the level from the days, whatever the mode', () => {
  const command = publishCommand(plan, '0')
  expect(command).toMatchObject({ riskLevel: 2, workCharacter: '01', creatorId: 'me', periodType: 'WEEKLY' })
  expect((command.dailyRisks as object[])[0]).toMatchObject({ effectiveTime: '2026-12-21 00:00:00' })
})

it('sends the stored begin of an edited plan, unless the user moved it', () => {
  expect(publishCommand(plan, '1', loaded).beginTime).toBe('2026-12-21 08:00:07')
  expect(publishCommand({ ...plan, beginTime: '2026-12-23 08:00' }, '1', loaded).beginTime).toBe(
    '2026-12-23 08:00:59',
  )
})

it('sends with an audit who must still come, and keeps the author', () => {
  const command = publishCommand(plan, '2', loaded)
  expect(command.inspectors).toEqual([{ personId: 'P', name: '沈安', inspectDate: '2026-12-22' }])
  expect(command.creatorId).toBe('author')
  expect(publishCommand(plan, '1', loaded)).toMatchObject({ inspectors: [] })
})
