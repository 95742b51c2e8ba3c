import { beforeEach, expect, it, vi } from 'vitest'
import { dealZqTime, getIntervalDay } from '@/common/public/dates'
import type { PageHandle } from '@/platform/pages'

const world = vi.hoisted(() => ({
  plans: [] as object[],
  day: undefined as object | undefined,
  toasts: [] as string[],
  stored: undefined as unknown,
  kept: [] as object[],
}))
vi.mock('@/common/httpServiceZQ', () => ({
  get: async () => ({ success: true, data: world.day ?? world.plans }),
  post: async () => ({ success: false, why: 'refused', message: '不能操作' }),
  withQuery: (path: string) => path,
}))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
vi.mock('@/common/storage', () => ({
  peek: (name: string) => (name === 'lineOff_Plans' ? world.kept : []),
  write: async (_: string, value: unknown) => (world.stored = value),
  change: async (_: string, next: (old: object[]) => object[]) => void (world.kept = next(world.kept)),
}))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => void world.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => undefined }),
}))
const { getNewBtnTitle, resuming, reverting, suspending, teamControl, wholeIdOf } = await import('./plans')
const { setCurrentRisk } = await import('./queries')
const { ticketPage } = await import('./tickets')

const page = { open: vi.fn(), replace: vi.fn() }
beforeEach(() => {
  vi.clearAllMocks()
  world.toasts.length = 0
})

const ready = { state: 'NOT_STARTED', dataIntegrity: true }
const done = { state: 'COMPLETED' }
it.each([
  ['nothing to do', undefined, [done, { ...ready, dataSource: 'NEWKRD' }], '今日无待办日作业', true],
  ['no repair under way', '低压抢修', [done], '', true],
  ['a job that was cancelled or put off', '低压抢修', [{ state: 'REVOKED' }, { state: 'PAUSED' }], '', true],
  ['a new plan that did not arrive', '创建计划', [], '今日创建作业失败', true],
  [
    'a pause',
    undefined,
    [{ state: 'SUSPEND' }, ready],
    '当日作业暂停中，请到首页今日作业或待办中恢复暂停才能操作',
    false,
  ],
  [
    'an incomplete team',
    undefined,
    [{ ...ready, dataIntegrity: false }],
    '缺少班组成员，不符合开工条件',
    false,
  ],
] as const)('does not open team control for %s', async (_, caller, plans, text, none) => {
  world.plans = [...plans]
  expect(await teamControl(page as unknown as PageHandle, caller)).toBe(none)
  expect(world.toasts.join()).toBe(text)
  expect(page.open).not.toHaveBeenCalled()
})

it('opens team control with all open plans, in place of the form that made one', async () => {
  world.plans = [done, ready, { ...ready, id: 2 }]
  await teamControl(page as unknown as PageHandle, '创建计划')
  expect(world.stored).toEqual({ dailyPlans: world.plans.slice(1) })
  expect(page.replace).toHaveBeenCalledOnce()
})

const repair = { ...ready, workCharacter: '05', parentId: 'night' }
const secondDay = { ...repair, id: 'second', parentState: 'WORKING' }
const newRepair = { ...repair, id: 'new', parentId: 'new', parentState: 'NOT_STARTED' }
const lastNight = (state: string) => ({
  ...repair,
  id: 'first',
  state,
  period: dealZqTime(getIntervalDay(-1)),
})
it.each([
  ['the next repair is created after one that began at night', '低压抢修', [secondDay], 'COMPLETED', []],
  ['one that still runs is gone on with', '低压抢修', [secondDay, newRepair], 'WORKING', ['first']],
  [
    'so is one whose start has not arrived yet',
    '低压抢修',
    [{ ...secondDay, parentState: 'NOT_STARTED' }],
    'WORKING',
    ['first'],
  ],
  ['the new one opens, not the rest of the old one', '创建计划', [secondDay, newRepair], 'WORKING', ['new']],
  ['the whole list shows both', undefined, [secondDay, newRepair], 'WORKING', ['second', 'new']],
  [
    'other work goes on on its second day',
    '低压抢修',
    [{ ...secondDay, workCharacter: '01' }],
    'COMPLETED',
    ['second'],
  ],
] as const)('%s', async (_, caller, plans, before, opened) => {
  Object.assign(world, { plans, kept: [lastNight(before)], stored: { dailyPlans: [] } })
  expect(await teamControl(page as unknown as PageHandle, caller)).toBe(!opened.length)
  expect(world.stored).toMatchObject({ dailyPlans: opened.map(id => ({ id })) })
})

it('knows by the day whether a pause has arrived', async () => {
  world.day = { state: 'SUSPEND' }
  expect(await suspending('d').traces({})).toMatchObject({ data: ['true'] })
  expect(await resuming('d').traces({})).toMatchObject({ data: [] })
})

it('takes back the end of the work, never its start', async () => {
  world.day = { state: 'FINISHED' }
  expect(await reverting('d').send()).toMatchObject({ message: '不能操作' })
  world.day = { state: 'WORKING' }
  expect(await reverting('d').send()).toMatchObject({ success: true })
})

it.each([
  [suspending, 'FINISHED', 'SUSPEND'],
  [resuming, 'SUSPEND', 'FINISHED'],
  [reverting, 'FINISHED', 'WORKING'],
])('the phone keeps what became of a day', async (step, before, after) => {
  const other = { id: 'other', state: 'NOT_STARTED' }
  world.kept = [{ id: 'd', state: before, smAttachmentIds: ['photo'] }, other]
  await step('d').then()
  expect(world.kept).toMatchObject([{ state: after, movedHere: true }, other])
})

it('lets only the team act on a plan', () => {
  expect(getNewBtnTitle('WORKING', ['me'], 'QUV')).toBe('继续作业')
  expect(getNewBtnTitle('WORKING', ['other'], 'QUV')).toBe('查看')
  expect(getNewBtnTitle('WORKING', ['me'], 'NEWKRD')).toBe('查看')
})

it.each([
  ['ZYLEX', 'K01', '03', 'infrastructure'],
  ['QUV', 'K01', '040511', 'jobCard'],
  ['QUV', 'K02', '040511', 'distributionQuv'],
  ['QUV', 'K02', '03', 'lowPressure'],
  ['VTRS', 'K01', '03', 'roadGate'],
  ['KRD', 'K01', '040511', 'distribution'],
])('shows a ticket of %s, %s, %s as %s', (datasource, category, workCharacter, name) => {
  expect(ticketPage({ id: '1', datasource, category, workCharacter })[0]).toBe(name)
})

it.each([
  [{ id: 'day', parentId: 'plan', periodType: 'DAILY' as const }, 'plan'],
  [{ id: 'plan', parentId: 'other', periodType: 'WHOLE' as const }, 'plan'],
  [{ id: 'plan', parentId: '' }, 'plan'],
])('knows the work plan of %j', (plan, id) => expect(wholeIdOf(plan)).toBe(id))

it('takes the last risk for a day without one', () => {
  const risks = [
    { riskLevel: 1 },
    { effectiveTime: '2026-05-01', riskLevel: 3 },
    { effectiveTime: '2026-05-02', riskLevel: '2' },
  ]
  expect(setCurrentRisk(risks, '20260501')).toEqual({ dailyRisk: 3, currentRiskLevel: '三级' })
  expect(setCurrentRisk(risks, '20260507').currentRiskLevel).toBe('二级')
  expect(setCurrentRisk([], '20260501')).toEqual({})
})
