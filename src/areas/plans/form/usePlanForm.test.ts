// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import type { Mode, PlanData } from './record'

const place = (n: number) => ({
  unitId: `U${n}`,
  deptId: `D${n}`,
  deptName: `${n}部`,
  groupId: `T${n}`,
  organizationPathName: `${n}班`,
})
const [home, elsewhere] = [place(1), place(2)]
const phone = vi.hoisted(() => ({
  /** Where he belongs as far as the phone knows, what the service says of that, and what he looks at. */
  own: {},
  told: undefined as object | undefined,
  view: {},
  draft: undefined as unknown,
  /** What went out, and may have arrived. */
  sent: undefined as unknown,
  kept: (): object => ({}),
  director: undefined as unknown,
}))
vi.mock('@/common/session', () => ({
  personInfo: () => ({ id: 'me', name: '我', ...phone.view }),
  ownPlace: () => phone.own,
  readPlace: async () => phone.told,
}))
vi.mock('@/common/session/caches', () => ({ hasDictionaries: () => true }))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async () => phone.director as Result<object>,
}))
vi.mock('@/composables/useDraft', async original => ({
  ...(await original<object>()),
  draftOf: (name: string) => (name.endsWith('/sent') ? phone.sent : phone.draft),
  useDraft: (_: string, kept: () => object) => {
    phone.kept = () => JSON.parse(JSON.stringify(kept())) as object
    return {}
  },
}))
vi.mock('@/composables/useLeaveQuestion', () => ({ useLeaveQuestion: () => ({}) }))
vi.mock('@/composables/disputes', () => ({ useTeller: () => undefined }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), usePage: () => ({}) }))
const { usePlanForm } = await import('./usePlanForm')

const belongsTo = (own: object) => Object.assign(phone, { own, view: own })
beforeEach(() => {
  belongsTo(home)
  phone.told = phone.sent = undefined
  phone.director = failed('unanswered', '')
})

async function opened(draft?: object, mode: Mode = '0') {
  let form!: ReturnType<typeof usePlanForm>
  mount({ setup: () => void (form = usePlanForm({ mode })), render: () => null })
  phone.draft = draft
  await form.load()
  return form
}
const unitsOf = ({
  managementUnitId,
  constructionUnitId,
  constructionUnitName,
  declareGroupId,
}: PlanData) => [managementUnitId, constructionUnitId, constructionUnitName, declareGroupId]

/** The draft that a form leaves in which this was written. */
async function left(written: Partial<PlanData>, mode?: Mode) {
  Object.assign((await opened(undefined, mode)).plan, written)
  return phone.kept()
}

it.each([
  ['his present team', done({ groupId: 'T2', groupDeptName: '二班' }), 'T2'],
  ['the old one, where his record cannot be read', failed('unanswered', ''), 'T1'],
])(
  'a draft from before a move names %s, and the units of today but those that were chosen',
  async (...given) => {
    const [, director, team] = given
    const draft = await left({ directorId: 'P', declareGroupId: 'T1', managementUnitId: 'chosen' })
    belongsTo(elsewhere)
    phone.director = director
    expect(unitsOf((await opened(draft)).plan)).toEqual(['chosen', 'D2', '2部', team])
  },
)

it.each([
  ['in another view', elsewhere, home, 'U2'],
  ['in the own one, and goes on in another', home, elsewhere, 'U1'],
])('a draft that was begun %s keeps its units', async (_, first, then, unit) => {
  phone.view = first
  const draft = await left({ location: '东街' })
  phone.view = then
  expect((await opened(draft)).plan.managementUnitId).toBe(unit)
})

it('a draft of an older version keeps its units', async () => {
  const { own: _, ...draft } = (await left({ location: '东街' })) as { own: object }
  belongsTo(elsewhere)
  expect((await opened(draft)).plan.managementUnitId).toBe('U1')
})

it('a repair is the work of the own team, whatever its director looks at', async () => {
  phone.view = elsewhere
  expect(unitsOf((await opened(undefined, '4')).plan)).toEqual(['U1', 'D1', '1部', 'T1'])
})

it('a repair waits for the team to which its director has moved when it is sent, not before', async () => {
  let tell!: (place: object) => void
  phone.told = new Promise(resolve => (tell = resolve))
  const [untouched, form] = [await opened(undefined, '4'), await opened(undefined, '4')]
  form.plan.location = '东街'
  const sent = form.merged()
  tell(elsewhere)
  const now = await sent
  expect(now.success && [now.data.location, ...unitsOf(now.data)]).toEqual(['东街', 'U2', 'D2', '2部', 'T2'])
  expect([untouched, form].map(each => each.isChanged())).toEqual([false, true])
})

it.each([
  ['of the present team where the network comes back in time', undefined, 'T2'],
  ['the same when it goes out again', {}, 'T1'],
])('a repair that was begun without a network is %s', async (_, sent, team) => {
  const form = await opened(undefined, '4')
  Object.assign(phone, { told: elsewhere, sent })
  const now = await form.merged()
  expect(now.success && now.data.declareGroupId).toBe(team)
})

it('a repair waits a few seconds for that and no longer, and stays as it went out', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let tell!: (place: object) => void
  phone.told = new Promise(resolve => (tell = resolve))
  const form = await opened(undefined, '4')
  const sent = form.merged()
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect((await sent).success).toBe(true)
  phone.sent = {}
  tell(elsewhere)
  await new Promise(resolve => setTimeout(resolve))
  expect(form.plan.declareGroupId).toBe('T1')
})

it('a repair that somebody else directs keeps the team of that one', async () => {
  const draft = await left({ directorId: 'P' }, '4')
  phone.told = elsewhere
  const now = await (await opened(draft, '4')).merged()
  expect(now.success && now.data.declareGroupId).toBe('T1')
})

it('asks how people stand who were taken over or are from outside, not own staff chosen on the form', async () => {
  const former = { id: 'former', name: '甲' }
  const form = await opened(await left({ directorId: 'P', directorName: '乙', personNameList: [former] }))
  const chosen = ['MAIN_PERSON', 'OUT_PERSON'].map(kind => ({
    id: kind,
    name: kind,
    discriminator: kind,
    pool: 'WORKING',
  }))
  form.setMembers([former, ...chosen])
  expect(form.unasked().map(({ id }) => id)).toEqual(['P', 'former', 'OUT_PERSON'])
})

it.each([
  ['', '东街'],
  ['东', '东街'],
])(
  'names a plan after its place, of which only "%s" had taken effect when the app ended',
  async (was, now) => {
    const form = await opened(undefined, '4')
    form.plan.location = was
    if (was) form.textChanged('location')
    form.plan.location = now
    expect((await opened(phone.kept(), '4')).plan.plaAbstract).toBe(`${now}低压故障查找及处理`)
  },
)
