import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import type { DailyPlan } from '@/common/records'
import { done, failed, type Result } from '@/common/result'
import type { PageHandle } from '@/platform/pages'

const phone = vi.hoisted(() => ({
  kept: {} as Record<string, unknown>,
  time: '2026-12-26T02:00:00',
  answers: {} as Record<string, unknown>,
  show: () => {},
}))
const offline = ref(false)
vi.mock('@/platform/clock', () => ({
  now: () => Date.parse(phone.time),
  today: () => new Date(phone.time),
}))
vi.mock('@/platform/ui', () => ({ busy: (_: string, work: () => unknown) => work(), toast: () => undefined }))
vi.mock('@/platform/pages', () => ({ onShow: (show: () => void) => (phone.show = show) }))
vi.mock('@/composables/useOffline', () => ({ useOffline: () => offline }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
vi.mock('@/common/storage', () => ({
  read: (name: string) => phone.kept[name],
  peek: (name: string) => phone.kept[name] ?? [],
  change: async (name: string, next: (old: unknown) => unknown) =>
    void (phone.kept[name] = next(phone.kept[name] ?? {})),
}))
vi.mock('@/common/locationSaveHelper/queue', () => ({
  waiting: () => phone.kept.lineOff_commitPlans_array ?? [],
  commitOffLineWorkFlowData: async () => undefined,
  dropQueued: async () => void (phone.kept.lineOff_commitPlans_array = []),
}))
vi.mock('@/common/util/storedMedia', () => ({ storedItem: async () => ({ type: 0 }) }))
const lost = failed('unanswered', '请求超时')
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string, { planId }: { planId?: string }) => `${path}?${planId}`,
  get: async (path: string): Promise<Result<unknown>> => {
    const answer = phone.answers[path.replace('/quv-pla/plans/planId', '')]
    if (answer instanceof Error) return failed('refused', answer.message, { status: 500, body: {} })
    return answer === undefined ? lost : done(answer)
  },
}))
const { useDay } = await import('./useDay')
const { useStagePhotos } = await import('./useStagePhotos')
const { useWays } = await import('./useWays')

const job = {
  id: 'd',
  parentId: 'p',
  periodType: 'DAILY',
  period: '20261226',
  directorId: 'me',
  state: 'FINISHED',
} as const
const photos = (...ids: string[]) => ({ ticketAttachmentIds: ids })

function open(...dailyPlans: DailyPlan[]) {
  phone.kept.workFlowData = { dailyPlans }
  return useDay({ query: {}, every: () => undefined } as unknown as PageHandle)
}
const waysOf = (day: ReturnType<typeof useDay>) => {
  const stages = { index: day.done, stage: ref({ title: '' }), isDone: ref(false) }
  return useWays(day, stages as never, ref(true), () => undefined).value.map(({ text }) => text)
}
const shownIn = (day: ReturnType<typeof useDay>) => day.itemsOf(0).map(({ fileId }) => fileId)

beforeEach(() => {
  offline.value = false
  phone.time = '2026-12-26T02:00:00'
  phone.kept = { lineOff_Plans: [], stageDrafts: {} }
  phone.answers = { '?d': job, '?p': { endTime: '2026-12-26 23:59:59' }, '/workers?d': [] }
})

it.each([
  ['the list', { ...job, state: 'WORKING' }, { ...job, state: 'NOT_STARTED' }, 1],
  ['the phone', { ...job, state: 'NOT_STARTED' }, { ...job, state: 'WORKING' }, 1],
  ['who took it back here', job, { ...job, state: 'WORKING', movedHere: true }, 1],
  ['who cancelled it', { ...job, state: 'REVOKED' }, { ...job, state: 'NOT_STARTED' }, 0],
] as [string, DailyPlan, DailyPlan, number][])(
  'opens a day that gets no answer as it is known to %s',
  async (_, listed, kept, stagesDone) => {
    phone.answers = {}
    phone.kept.lineOff_Plans = [kept]
    const day = open(listed)
    await day.load()
    expect(day.state).toMatchObject({ phase: 'ready', missing: 'day' })
    expect(day.done.value).toBe(stagesDone)
    expect(waysOf(day)).toEqual(stagesDone ? ['离线提交'] : [])
    // Asked again, the server answers.
    phone.answers = { '?d': job, '/workers?d': [] }
    await day.load()
    expect(day.state.missing).toBeUndefined()
    expect(day.done.value).toBe(2)
  },
)

it('shows a fresh day without its team, and keeps all that was shown when the next answers get lost', async () => {
  delete phone.answers['/workers?d']
  phone.answers['?d'] = { ...job, ...photos('a') }
  const day = open(job)
  await day.load()
  expect(day.state).toMatchObject({ phase: 'ready', missing: 'team' })
  expect(waysOf(day)).toContain('收工')

  phone.answers['/workers?d'] = [{ personId: 'other', ...photos('b') }]
  await day.load()
  phone.answers = {}
  phone.kept.lineOff_Plans = [job]
  day.addPhotos(photos('a', 'c'), true)
  day.addPhotos(photos('m'), false)
  await day.load()
  expect(shownIn(day)).toEqual(['a', 'c', 'b', 'm'])
  expect(day.state.whole).toBeDefined()
})

it('takes a day that is not there any more for no bad network, and leaves its photos where they can be found', async () => {
  phone.answers['?d'] = null
  const waits = [{ id: 'd', tabCurrentIndex: 0, imageList: [{ filePath: 'a' }], refused: '没有找到相关记录' }]
  phone.kept.lineOff_commitPlans_array = waits
  const day = open(job)
  await day.load()
  expect(day.state).toMatchObject({ phase: 'failed', missing: undefined })
  expect(phone.kept.lineOff_commitPlans_array).toEqual(waits)
})

it('brings a day that got no answer, and leaves alone what somebody does meanwhile', async () => {
  phone.answers = {}
  const started = { ...job, state: 'WORKING' as const }
  const day = open({ ...started, smAttachmentIds: ['a', 'b', 'c'] })
  await day.load()
  const stage = useStagePhotos(day)
  stage.openStage(1)
  const ids = () => stage.items.value.map(({ fileId, filePath }) => fileId ?? filePath)

  phone.answers = {
    '?d': { ...started, smAttachmentIds: ['a', 'b'] },
    '/workers?d': [{ personId: 'other', attachmentIds: ['m'] }],
  }
  const coming = stage.reload(true, () => true)
  // The second was taken out here, the third elsewhere.
  const [first, , third] = stage.items.value
  stage.items.value = [first!, third!, { filePath: 'new', type: 0, personId: 'me' }]
  await coming
  expect(ids()).toEqual(['a', 'm', 'new'])
  expect(waysOf(day)).toContain('提交阶段')

  phone.answers = {}
  await day.load()
  phone.answers = { '?d': job, '/workers?d': [] }
  await stage.reload(true, () => false)
  expect(day.state.missing).toBe('day')
  await stage.reload(true, () => true)
  expect([stage.index.value, stage.isDone.value, day.done.value]).toEqual([1, true, 2])
  expect(ids()).toContain('new')
})

it('shows a photo again that was taken out of a stage which has ended meanwhile: the server keeps it', async () => {
  const started = { ...job, state: 'WORKING' as const, smAttachmentIds: ['a', 'b'] }
  phone.answers['?d'] = started
  const day = open(started)
  await day.load()
  const stage = useStagePhotos(day)
  stage.openStage(1)
  stage.items.value = stage.items.value.slice(1)
  phone.answers['?d'] = { ...started, state: 'FINISHED' }
  await stage.reload(true)
  expect(stage.items.value.map(({ fileId }) => fileId)).toEqual(['a', 'b'])
})

it('leaves a day in view when its servers are in trouble while it is read without a word', async () => {
  phone.answers = {}
  const day = open({ ...job, ...photos('a') })
  await day.load()
  phone.answers = { '?d': job, '/workers?d': new Error('系统繁忙') }
  expect(await day.load(() => true)).toBe(false)
  expect(day.state).toMatchObject({ phase: 'ready', missing: 'day' })
  await day.load()
  expect(day.state.phase).toBe('failed')
})

it("never shows one job's team and photos in another", async () => {
  phone.answers['/workers?d'] = [{ personId: 'me', ...photos('a') }]
  const other = { ...job, id: 'other', parentId: 'q' }
  phone.kept.lineOff_Plans = [other]
  const day = open(job, other)
  await day.load()
  day.choose(other)
  await day.load()
  expect(day.state).toMatchObject({ missing: 'day', workers: undefined, whole: undefined })
  expect(shownIn(day)).toEqual([])
})

it('goes back to a stage that was refused while nobody answers', async () => {
  phone.answers = {}
  phone.kept.lineOff_commitPlans_array = [{ id: 'd', tabCurrentIndex: 0, imageList: [], refused: '不能开工' }]
  const day = open({ ...job, state: 'WORKING', startTime: '2026-12-26 08:00:00' })
  await day.load()
  expect(day.done.value).toBe(0)
  expect(day.state.refusal).toContain('不能开工')
})

it('does not bring back photos that were taken out: the server leaves out empty lists', async () => {
  const day = open({ ...job, ...photos('a') })
  await day.load()
  expect(shownIn(day)).toEqual([])
})

it.each([
  ["today's, the last", '20261226', '2026-12-26', [false, '']],
  ["today's, with more to come", '20261226', '2026-12-27', [true, '']],
  ["yesterday's, where today is the last", '20261225', '2026-12-26', [true, '12月25日']],
  ["yesterday's, with more to come", '20261225', '2026-12-27', [false, '12月25日']],
])('tells of a day: %s', async (_, period, endTime, expected) => {
  phone.answers = { '?d': { ...job, period }, '?p': { endTime }, '/workers?d': [] }
  const day = open({ ...job, period })
  await day.load()
  expect([day.mayEndAhead.value, day.otherDate.value]).toEqual(expected)
})

it('names the day of a page that was left open over night', async () => {
  const day = open(job)
  await day.load()
  phone.time = '2026-12-27T07:00:00'
  phone.show()
  expect(day.otherDate.value).toBe('12月26日')
})
