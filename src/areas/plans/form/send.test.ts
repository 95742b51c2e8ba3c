import { beforeEach, expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import { planOf, type PlanData } from './record'

let stored: PlanData
let applied: object[] = []
vi.mock('./load', () => ({ initEdit: async () => done({ plan: stored }) }))
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/platform/ui', () => ({}))
vi.mock('@/common/commands', () => ({ starting: () => ({}) }))
vi.mock('@/common/workflowTasks', () => ({ getApplications: async () => done({ items: applied }) }))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
const { publishCommand } = await import('./command')
const { changing } = await import('./send')

const dayOf = (proceduresIds: string[], more = {}) => ({
  ...{ effectiveTime: '2026-05-06', riskLevel: 3, isHighRisk: true, proceduresIds },
  ...more,
})
const planWith = (more: Partial<PlanData>): PlanData => ({
  ...planOf({ location: '河口村', beginTime: '2026-05-06 08:00', endTime: '2026-05-06 18:00' }),
  dailyRisks: [dayOf(['G1', 'G2'], { effectiveTimes: '2026-05-06' })],
  personNameList: [
    { id: 'a', name: '甲' },
    { id: 'b', name: '乙' },
  ],
  ...more,
})
const people = planWith({}).personNameList

beforeEach(() => void (applied = []))

it.each<[string, Partial<PlanData>, boolean]>([
  // The form adds to its days for itself, and the server puts people in its own order.
  ['the same', { dailyRisks: [dayOf(['G2', 'G1'])], personNameList: people.toReversed() }, true],
  ['another place', { location: '东村' }, false],
  ['a dangerous step less', { dailyRisks: [dayOf(['G1'])] }, false],
  ['another level', { dailyRisks: [dayOf(['G1', 'G2'], { riskLevel: 4 })] }, false],
  ['a member less', { personNameList: people.slice(1) }, false],
])('a plan on the server that has %s tells whether the change has arrived', async (_, there, has) => {
  stored = planWith(there)
  const sent = publishCommand(planWith({}), '1')
  expect(await changing('P').traces!(sent, {})).toEqual(done(has ? ['P'] : []))
  // A more dangerous plan waits for its auditor, and is not changed before.
  applied = [
    { id: 'C1', auditType: '已拒绝', data: sent },
    { id: 'C2', auditType: '审核中', data: sent },
  ]
  expect(await changing('P').traces!(sent, {})).toEqual(done(has ? ['P'] : ['C2']))
})
