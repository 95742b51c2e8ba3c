import { beforeEach, expect, it, vi } from 'vitest'
import type { DailyPlan } from '@/common/records'

const found = (data: unknown) => ({ success: true, data })
const server = vi.hoisted(() => ({
  /** Who has the device, each time somebody asks. */
  holders: [] as (string | undefined)[],
  person: {} as object,
  plans: {} as object,
  toggled: [] as string[],
  /** Who has it afterwards, and how often the network delivers a request. */
  holder: undefined as string | undefined,
  copies: [] as number[],
  toasts: [] as string[],
  /** How many questions for a team's devices fail. */
  fails: 0,
  cameras: [] as object[],
  /** Other work under way, and which devices were told to stop. */
  others: [] as object[],
  stopped: [] as unknown[],
  /** The device server says nothing. */
  hangs: false,
}))
vi.mock('@/common/businessServiceZQ/queuedDay', () => ({
  daysUnderWay: () => server.others,
  withQueue: (day: DailyPlan) => (day.id === 'queued' ? { ...day, state: 'COMPLETED' } : day),
}))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => server.toasts.push(text),
  ask: async () => true,
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => undefined }),
  clearToast: () => undefined,
  lastRefusal: () => '',
}))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async (path: string) =>
    path.includes('cameras')
      ? found(server.cameras)
      : path.includes('persons')
        ? server.person
        : server.plans,
}))
vi.mock('@/common/deviceHttpService', () => ({
  askDeviceServer: async (_: boolean, path: string, data: unknown) => {
    if (server.hangs) await new Promise(() => undefined)
    if (path.includes('list/person'))
      return server.fails-- > 0
        ? failure
        : found({
            result: (data as string[]).map(personId => ({
              personId,
              devices: [{ deviceId: `of ${personId}` }],
            })),
          })
    if (path.includes('stopRecording')) server.stopped.push((data as { uuid: string }).uuid)
    if (path.includes('/bindDevice/')) {
      server.toggled.push(path.split('/').at(-1)!)
      for (let copy = server.copies.shift() ?? 1; copy; copy--)
        server.holder = server.holder === 'me' ? undefined : 'me'
    }
    if (path.includes('queryByCode') && server.holders.length) server.holder = server.holders.shift()
    const receiver = server.holder
    return { success: true, data: { message: '成功', result: { deviceId: 'x', receiver } } }
  },
}))
const { autoUnBindDevice, scanDeviceCode } = await import('./bind')

const holder = found({ person: { name: '他' } })
const gone = { success: false, why: 'refused', message: '人员不存在', body: { code: 'BUS/PERSON_NOT_FOUND' } }
const failure = { success: false, why: 'unanswered', message: '请求超时' }
const idle = found({ items: [] })
const ended = found({ items: [{ plan: { id: 'queued', directorId: 'me', state: 'FINISHED' } }] })
const working = (directorId: string) => found({ items: [{ plan: { id: 'p', directorId } }] })

beforeEach(() =>
  Object.assign(server, {
    person: holder,
    plans: idle,
    toggled: [],
    toasts: [],
    copies: [],
    others: [],
    stopped: [],
  }),
)

it.each<[string, (string | undefined)[], object, boolean]>([
  ['a free device is taken', [undefined, undefined], {}, true],
  ['one whose holder has no work under way', ['he', 'he'], {}, true],
  ['one whose holder is gone', ['he', 'he'], { person: gone }, true],
  ['not from somebody who works', ['he', 'he'], { plans: working('he') }, false],
  ['work of a namesake does not count', ['he', 'he'], { plans: working('namesake') }, true],
  ['not when nobody can tell who has it', ['he', 'he'], { person: failure }, false],
  ['not when nobody can tell whether he works', ['he', 'he'], { plans: failure }, false],
  ['not when somebody has taken it meanwhile', [undefined, 'he'], {}, false],
  ['the own is given back', ['me', 'me'], {}, true],
  ['the own is not taken again when it was freed meanwhile', ['me', undefined], {}, false],
  ['the own is kept during work', ['me', 'me'], { plans: working('me') }, false],
  ['it is given back while the end of work waits on the phone', ['me', 'me'], { plans: ended }, true],
])('%s', async (_, holders, answers, toggles) => {
  Object.assign(server, { holders, ...answers })
  await scanDeviceCode('AQM0001\n')
  expect(server.toggled).toEqual(toggles ? ['me'] : [])
})

it.each([
  [undefined, 'me'],
  ['me', undefined],
])('a request that arrives twice leaves the device of %s with %s', async (before, after) => {
  Object.assign(server, { holders: [before, before], copies: [2] })
  await scanDeviceCode('AQM0001')
  expect([server.holder, server.toasts.length]).toEqual([after, 1])
})

const freed = ['成功！当前设备已解绑，请妥善保管并充电！']
const staysBound = ['设备自动解绑失败，请扫码解绑']
it.each([
  ['frees the device when the question for it fails once', 'me', 1, '25', ['me'], freed],
  ['says that one that was bound by scanning stays bound', 'me', 2, '21', [], staysBound],
  ['says so of one of the plan, too', 'unheard', 2, '25', [], staysBound],
  ['says nothing where nobody wears one', 'unheard', 2, '21', [], []],
])('after work %s', async (_, directorId, fails, cameraType, toggled, toasts) => {
  Object.assign(server, { fails, cameras: [{ cameraType }], holder: 'me', holders: [] })
  await autoUnBindDevice({ id: 'd', directorId } as DailyPlan)
  expect(server).toMatchObject({ toggled, toasts })
})

const period = '20261225'
it.each([
  ['stops all', [], idle, ['of me', 'of a', 'of b'], ['me']],
  ['stops all, also where an end waits on the phone', [], ended, ['of me', 'of a', 'of b'], ['me']],
  [
    'stops all, whatever was forgotten the day before',
    [{ directorId: 'me', personArray: [{ id: 'a' }], period: '20261224' }],
    idle,
    ['of me', 'of a', 'of b'],
    ['me'],
  ],
  ['leaves those on whom other work needs', [{ directorId: 'a', period }], idle, ['of me', 'of b'], ['me']],
  [
    'keeps that of who leads on',
    [{ directorId: 'me', personArray: [{ id: 'b' }], period }],
    idle,
    ['of a'],
    [],
  ],
])('after work %s', async (_, others, plans, stopped, toggled) => {
  Object.assign(server, { fails: 0, holder: 'me', holders: [], others, plans })
  const personArray = [{ id: 'a' }, { id: 'b' }]
  await autoUnBindDevice({ id: 'd', directorId: 'me', personArray, period } as DailyPlan)
  await vi.waitFor(() => expect(server).toMatchObject({ stopped, toggled }))
})

it('stops what is handed back in spite of other work', async () => {
  const others = [{ directorId: 'me' }]
  const waits = found({ items: [{ plan: { directorId: 'me', state: 'NOT_STARTED' } }] })
  Object.assign(server, { fails: 0, holder: 'me', holders: [], others, plans: waits })
  await autoUnBindDevice({ id: 'd', directorId: 'me' } as DailyPlan)
  await vi.waitFor(() => expect(server).toMatchObject({ stopped: ['of me'], toggled: ['me'] }))
})

it('keeps nobody waiting for a device server that says nothing', async () => {
  vi.useFakeTimers()
  server.hangs = true
  const ending = autoUnBindDevice({ id: 'd', directorId: 'me' } as DailyPlan)
  await vi.advanceTimersByTimeAsync(5000)
  await ending
})
