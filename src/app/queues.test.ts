/*
 * Drives the app's upload queues against a simulated phone and server, and checks what arrives,
 * what stays waiting and what the person is told. startApp resets the modules and mocks the
 * platform, so a call is a fresh start over the same disk, while a killed app reaches neither disk
 * nor server. Requests pass through send or upload to Server.handle, where the hook before, and in
 * the long test random trouble, can settle the reply ahead of work, which changes the server's
 * state. Disk, server, questions, toasts and the person's answer are shared variables, set anew
 * before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { HttpAnswer, NoAnswer } from '@/platform/http'
import type { MediaItem } from '@/common/media'
import type { Queued, QueueName } from '@/common/locationSaveHelper/queue'

// A phone with three hundred records, a bad network, and a system that kills the app now and then.
const count = Number(process.env.SOAK ?? 300)
/**
 * A run can be repeated with the same SEED as far as its calls come in the same order, since all
 * draws move one shared state.
 */
const seed = Number(process.env.SEED ?? 7)

let drawn = seed
/**
 * The state stays a whole number below 2147483648, so the quotient is below 1. The seed 7 gives
 * 7724619060, which leaves 1282168116 after the modulo, or about 0.597: chance(0.6) would hold and
 * chance(0.5) would not.
 */
const chance = (part: number) => {
  drawn = (drawn * 1103515245 + 12345) % 2147483648
  return drawn / 2147483648 < part
}

type Reply = HttpAnswer | NoAnswer
const answer = (status: number, body: unknown): HttpAnswer => ({ answered: true, status, headers: {}, body })
const nothing: Reply = { answered: false, timedOut: true }
/**
 * Stays pending for good, so code that awaits it simply stops there without an error, like code in
 * a process that is gone.
 */
const never = new Promise<never>(() => undefined)

interface Sent {
  url: string
  method?: string
  body?: string
  headers?: Record<string, string>
  files?: { name: string; filePath: string }[]
  fields?: Record<string, string>
}

/**
 * Indexed by the number of stages that the server holds for a plan: none gives NOT_STARTED, one
 * gives WORKING.
 */
const states = ['NOT_STARTED', 'WORKING', 'FINISHED', 'COMPLETED']

class Server {
  token = 'first'
  files = new Map<string, string>()
  /**
   * One body for each accepted stage, in order. The length of the list is thus both the state of
   * the day and the number of the stage that may come next.
   */
  plans = new Map<string, Record<string, unknown>[]>()
  inspections: Record<string, string>[] = []
  supervisions: Record<string, string>[] = []
  /** Slow, failing, losing answers, hearing twice, expiring tokens. */
  rough = false
  /** What happens to a call before the server hears of it. */
  before: (sent: Sent) => Reply | void = () => undefined
  /**
   * Request ids that were taken. Its size also numbers new records, so an id is added before the
   * size is read.
   */
  private known = new Set<string>()
  private late: Sent[] = []

  /** Comes to what the app has stopped waiting for. */
  finish() {
    // splice empties the list first, so a late request is worked through once however often finish
    // is called.
    for (const sent of this.late.splice(0)) this.work(sent)
  }

  /**
   * Applies a request synchronously and knows nothing of tokens, delays or lost answers, which are
   * the business of handle. One test calls it directly to deliver a request a second time.
   */
  work({ url, method, body, files, headers }: Sent): Reply {
    const { pathname, searchParams } = new URL(url, 'http://server')
    const data = JSON.parse(body ?? '{}') as Record<string, string>
    if (files) {
      // The number of files so far, filled up to 32 digits. The first upload of a test therefore
      // gets thirty-two zeros, which later expectations rely on.
      const fileId = `${this.files.size}`.padStart(32, '0')
      this.files.set(fileId, files[0]!.filePath)
      return answer(200, [{ fileId }])
    }
    if (pathname.endsWith('/workers')) return answer(200, [])
    // Undefined where the request names no plan that was set up, so the branches for stages need a
    // test that has put the plan there.
    const known = this.plans.get(searchParams.get('planId') ?? '')
    // Merges the bodies of all stages, a later one winning, and takes the state from their number
    // alone. finishTime is present even for a plan without stages, so it proves nothing about what
    // has arrived.
    if (method === 'GET' && pathname.endsWith('/plans/planId'))
      // The times of a stage that was withdrawn stay.
      return answer(200, { ...Object.assign({}, ...known!), state: states[known!.length], finishTime: 'x' })
    if (method === 'GET' && pathname.endsWith('/inspections')) return answer(200, this.inspections)
    if (method === 'GET' && pathname.endsWith('/inspectionId')) {
      const id = searchParams.get('inspectionId')
      // An unknown id is answered with the id alone: an assigned inspection that nobody has filed
      // yet exists, but has no completeTime.
      return answer(200, this.inspections.find(each => each.id === id) ?? { id })
    }
    if (method === 'GET')
      return answer(200, { items: this.supervisions.map(row => ({ planSupervisionRecordView: row })) })
    // The position is the number of the stage, 0 to 2, and -1 means that the request concerns no
    // stage.
    const stage = ['_start', '_finish', '_complete'].findIndex(action => pathname.endsWith(action))
    if (stage >= 0) {
      // Takes a stage only if it is exactly the next one. With one body stored, index 1 is
      // accepted, while a repeated _start and an early _complete both get 400. This is how a wrong
      // order or a double delivery shows.
      if (known!.length !== stage) return answer(400, { message: `stage ${stage} after ${known!.length}` })
      known!.push(data)
      return answer(200, {})
    }
    // Contents that the long test plants: the first is to end as a refusal that the person sees,
    // the second as a failure that leaves the record waiting without one.
    if (data.content === 'never') return answer(500, { code: 'BUS/NOT_ALLOWED', message: '不允许' })
    if (data.content === 'broken') return answer(500, { code: 'SYS/ERROR', message: '服务异常' })
    const copyOf = headers!.requestId!
    // Catches the same request delivered again by the network. A request that the app builds anew
    // has another id and passes, so the app itself has to find out whether an earlier attempt had
    // arrived.
    if (this.known.has(copyOf)) return answer(400, { message: '重复请求' })
    this.known.add(copyOf)
    // An assigned inspection brings its id in the address. Any other record gets the count of
    // request ids, which already includes its own, so the first one is 1.
    const id = searchParams.get('inspectionId') ?? `${this.known.size}`
    if (pathname.includes('/inspections')) this.inspections.push({ ...data, id, completeTime: 'now' })
    else this.supervisions.push({ ...data, id, attachmentIds: data.attachmentId! })
    return answer(200, {})
  }

  /**
   * The hook comes first, and a reply from it ends the call with the server's state untouched
   * unless the hook changed it. A hook that returns nothing lets the request go on. Without rough
   * the request is worked at once and its answer arrives.
   */
  async handle(sent: Sent): Promise<Reply> {
    const fate = this.before(sent)
    if (fate) return fate
    if (!this.rough) return this.work(sent)
    // Requests with the old token get 401 from now on, until the app has signed in again and
    // stored the current one.
    if (chance(0.02)) this.token = `token ${drawn}`
    if (chance(0.02)) this.finish()
    if (chance(0.05)) return answer(503, 'busy')
    if (chance(0.05)) return nothing
    if (sent.headers?.Authorization !== `Bearer ${this.token}`) return answer(401, { status_code: 2001 })
    if (chance(0.05)) {
      // The app hears nothing, yet the request still takes effect when finish runs, perhaps after
      // the app has looked for the record or sent it again.
      this.late.push(sent)
      return nothing
    }
    let reply = this.work(sent)
    // Gives other calls, and a kill, a turn between the work and its reply.
    if (chance(0.3)) await new Promise(resolve => setImmediate(resolve))
    // A connection that broke: the network sends the request again by itself.
    if (chance(0.06)) reply = this.work(sent)
    // Here the work is done and only its answer is lost. To the app this looks the same as the
    // earlier case in which nothing was filed.
    if (chance(0.06)) return nothing
    return reply
  }
}

/**
 * Paths with their contents. It outlives an app, so a second start within a test reads what the
 * first one has written.
 */
let disk = new Map<string, string>()
let server = new Server()
/**
 * Questions and toasts are recorded in the order in which they appear; agrees is the answer that a
 * question gets.
 */
let asked: string[] = []
let told: string[] = []
let agrees = true
/** What the phone has no room for. */
let tooLarge: string | undefined
// The mocks read these variables at each call and keep no copy, so a test may change the server's
// hook, agrees or tooLarge while an app is running.
beforeEach(() => {
  asked = []
  told = []
  agrees = true
  tooLarge = undefined
  disk = new Map()
  server = new Server()
})

/** Starts the app. What a killed one still does reaches neither the disk nor the server. */
async function startApp(person = 'me') {
  const life = { over: false }
  // Looks at the kill twice: a call made after it never settles, and one that was already under
  // way never hands over its result. Code of the killed app stays suspended there instead of
  // running on beside the next start.
  const alive = <T>(value: Promise<T>): Promise<T> =>
    life.over ? never : value.then(come => (life.over ? never : come))
  // Without the reset the imports below would return the modules of an earlier start, together
  // with all that those hold in memory, and a restart would prove nothing about the disk.
  vi.resetModules()
  // Pairs of name and text below a folder. The extra 1 drops the slash, so the path a/b in the
  // folder a gives the name b.
  const filesIn = (folder: string) =>
    [...disk].flatMap(([path, text]) =>
      path.startsWith(folder) ? [[path.slice(folder.length + 1), text] as const] : [],
    )
  // doMock affects only later imports, so these calls must stand before the imports of the app's
  // modules.
  vi.doMock('@/platform/files', () => ({
    listTextFiles: async (folder: string) => filesIn(folder).map(([name]) => name),
    readTextFiles: async (folder: string) => new Map(filesIn(folder)),
    readTextFile: async (path: string) => disk.get(path),
    writeTextFile: (path: string, text: string) => {
      // Fails before the map is touched, so the path keeps its former content. A part of the path
      // is enough to match.
      if (tooLarge && path.includes(tooLarge)) return Promise.reject(new Error('full'))
      // Written at the call and not after a wait: a kill right afterwards leaves the text on the
      // disk although the caller never learns of it.
      if (!life.over) disk.set(path, text)
      return alive(Promise.resolve())
    },
    removeTextFile: (path: string) => {
      if (!life.over) disk.delete(path)
      return alive(Promise.resolve())
    },
  }))
  vi.doMock('@/platform/secrets', () => ({
    readSecret: async () => undefined,
    writeSecret: async () => undefined,
    removeSecret: async () => undefined,
  }))
  vi.doMock('@/platform/http', () => ({
    // The kill is checked before handle is called. alive alone would hold back the reply, but the
    // server would already have filed the request.
    send: (sent: Sent) => alive(life.over ? never : server.handle(sent)),
    upload: (sent: Sent) => alive(life.over ? never : server.handle(sent)),
  }))
  vi.doMock('@/platform/patience', () => ({
    // Waiting costs no real time. A pause above zero brings in the late requests, as if they had
    // arrived meanwhile, and a pause of zero changes nothing.
    pause: async (ms: number) => {
      // A browser may take a time far below zero for weeks.
      if (ms < 0) return never
      if (ms > 0) server.finish()
    },
  }))
  vi.doMock('@/platform/ui', () => ({
    toast: (text: string) => void told.push(text),
    busy: (_: string, work: () => unknown) => work(),
    // push returns the new length, which is at least 1, so the result is agrees itself.
    ask: async ({ content }: { content: string }) => !!asked.push(content) && agrees,
  }))
  vi.doMock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
  // Leaves the body as plain JSON, which Server.work has to parse, and gives each request that is
  // built an id of its own.
  vi.doMock('@/common/httpServiceZQ/envelope', () => ({
    isSealed: () => false,
    encryptAndAddHeader: (url: string, data: object) => ({
      url,
      body: JSON.stringify(data),
      headers: { requestId: Math.random().toString() },
    }),
  }))
  // Imported after the mocks and from the same fresh set of modules as the queue. A clock set
  // through an earlier start would not move this one.
  const { setClockAhead } = await import('@/platform/clock')
  const storage = await import('@/common/storage')
  const queue = await import('@/common/locationSaveHelper/queue')
  // Imported for what it does on loading; nothing is taken from it.
  await import('./queues')
  const { setReLogin, startSession } = await import('@/common/httpServiceZQ')
  await storage.openStorage()
  // Tests call it again to change the person while the same app keeps running.
  const signIn = async (id: string) => {
    startSession()
    storage.setOwner(id)
    await storage.write('personInfo', { id, name: id, roles: [], currentOrgId: 'org' })
  }
  await signIn(person)
  // Stores whatever token the server has at that moment, so signing in again helps even after
  // several changes.
  setReLogin(() => storage.write('lgmessage', server.token))
  return { queue, storage, setClockAhead, signIn, kill: () => (life.over = true) }
}

const photo = (name: string, group: string): MediaItem => ({ type: 0, filePath: name, picture_group: group })

// With the default of 300 there are 50 plans with three stages each, 75 inspections and 75
// supervisions. One app queues them all and is killed, then start after start works them off from
// the disk.
it(
  `brings ${count} records to the server: none lost, none twice, none out of order`,
  { timeout: 600_000 },
  async () => {
    server.rough = true
    const first = await startApp()
    const put = <N extends QueueName>(name: N, entry: Queued[N]) => first.queue.enqueue(name, entry)
    const plans = Math.floor(count / 6)
    for (let at = 0; at < plans; at++) server.plans.set(`plan ${at}`, [])
    // The stage is the outer loop, so all plans are begun in the queue before the first one goes
    // on. The three stages of a plan lie 50 entries apart, with those of other plans between them.
    for (const stage of [0, 1, 2] as const)
      for (let at = 0; at < plans; at++)
        await put('stage', {
          id: `plan ${at}`,
          planId: `plan ${at}`,
          directorId: 'me',
          tabCurrentIndex: stage,
          info: {},
          imageList: [photo(`${at}-${stage}-a`, '0'), photo(`${at}-${stage}-b`, '1')],
        })
    for (let at = 0; at < count / 4; at++) {
      // The counter makes the time unique, so a record that was filed twice can be told from two
      // records.
      const signInTime = `2026-12-22 08:00:${at}`
      // Two of every twenty records are bad ones: for 23 the remainder is 3, which gives never,
      // and for 27 it is 7, which gives broken.
      const content = { 3: 'never', 7: 'broken' }[at % 20] ?? 'fine'
      const findings = {
        problems: [],
        violations: [{ regulationId: 'r', imageList: [photo(`v${at}`, '0')], violators: [] }],
        imageList: [photo(`i${at}`, '0')],
      }
      await put('inspection', {
        signInTime,
        content,
        planId: `p${at}`,
        // Every other one was assigned, and is on the server already.
        ...(at % 2 ? { sourceIndex: 1 } : { sourceIndex: 0, inspectionDataId: `a${at}` }),
        info: {},
        ...findings,
      })
      await put('supervision', {
        content,
        beginTime: signInTime,
        leaderCardId: `l${at}`,
        planId: 'p',
        info: {},
        imageList: [photo(`s${at}`, '0')],
        violationList: [],
      })
    }
    first.kill()

    const names: QueueName[] = ['stage', 'inspection', 'supervision']
    let left = Infinity
    // Each round is a new start over the same disk. The loop ends once nothing is left; the limit
    // of 4000 stops it when a record never gets through, and the expectation after it then fails.
    for (let round = 0; left && round < 4000; round++) {
      const app = await startApp()
      const runs = names.map(name => app.queue.runQueue(name))
      // About six rounds in ten are killed after 40 turns of the event loop. Their runs are not
      // awaited, because the promises of a killed app may stay pending and would hang the test.
      if (chance(0.6)) {
        for (let tick = 0; tick < 40; tick++) await new Promise(resolve => setImmediate(resolve))
        app.kill()
      } else await Promise.all(runs)
      // Refused records wait for their owner, and broken ones cannot succeed on this server.
      // Counting either would keep the loop from ever reaching zero.
      left = names
        .flatMap(name => app.queue.waiting(name) as { refused?: string; content?: string }[])
        .filter(each => !each.refused && each.content !== 'broken').length
      app.kill()
    }

    expect(left).toBe(0)
    // Starts once more, so that the checks see what is on the disk and not the memory of the last
    // app.
    const app = await startApp()
    expect(app.queue.waiting('stage')).toEqual([])
    expect([...server.plans.values()].every(done => done.length === 3)).toBe(true)
    for (const [id, done] of server.plans)
      done.forEach((body, stage) => {
        // Looks up all values of the body as file ids and drops those that are none, so the names
        // of the fields do not matter. For plan 4 and stage 1 exactly 4-1-a and 4-1-b must remain,
        // in this order.
        const sent = Object.values(body).flat()
        const photos = sent.map(fileId => server.files.get(String(fileId))).filter(Boolean)
        expect(photos).toEqual(['a', 'b'].map(name => `${id.slice(5)}-${stage}-${name}`))
      })
    // For 75 records the remainder 3 occurs at 3, 23, 43 and 63, and 7 at 7, 27, 47 and 67. Eight
    // stay in each queue and 67 arrive.
    const wanted = Array.from({ length: Math.ceil(count / 4) }, (_, at) => at % 20)
    // A server that fails may do better tomorrow.
    const reasons = wanted.filter(at => at === 3 || at === 7).map(at => (at === 3 ? '不允许' : undefined))
    // The length alone would also fit if one record was lost and another filed twice; the count of
    // different keys rules this out.
    for (const [kept, key] of [
      [server.inspections, 'signInTime'],
      [server.supervisions, 'leaderCardId'],
    ] as const) {
      expect(kept).toHaveLength(wanted.length - reasons.length)
      expect(new Set(kept.map(each => each[key])).size).toBe(kept.length)
    }
    // Compares the order too: the records left must stand as they were queued, here a refused one
    // and an unrefused one in turn.
    for (const name of ['inspection', 'supervision'] as const)
      expect(app.queue.waiting(name).map(each => each.refused)).toEqual(reasons)
    const history = app.storage.read('lineOff_uploadHistory')
    // With the default count 150 stages and twice 67 other records arrive, 284 in all, so a
    // history without a limit would break this bound.
    expect(history.length).toBeLessThanOrEqual(200)
    expect(history.every(each => each.successText)).toBe(true)
  },
)

/**
 * The path of the photo carries the time, so a hook can tell from an upload which record is on its
 * way.
 */
const inspectionAt = (signInTime: string): Queued['inspection'] => ({
  signInTime,
  sourceIndex: 1,
  info: {},
  problems: [],
  violations: [],
  imageList: [photo(`photo of ${signInTime}`, '0')],
})
const stageOf = (id: string, tabCurrentIndex: 0 | 1 | 2): Queued['stage'] => ({
  id,
  planId: id,
  directorId: 'me',
  tabCurrentIndex,
  info: {},
  imageList: [],
})

it('sends nothing for whoever signs in while a record is on its way, and the rest for its owner', async () => {
  const app = await startApp()
  for (const time of ['1', '2', '3']) await app.queue.enqueue('inspection', inspectionAt(time))
  // The person changes during the photo upload of record 2, between its first request and its
  // filing. signIn is not awaited, but startSession and setOwner run before the upload is
  // answered; only the write comes later.
  server.before = ({ files }) => {
    if (files?.[0]?.filePath === 'photo of 2') void app.signIn('you')
  }
  await app.queue.runQueue('inspection')
  // Runs as the other person, for whom the remaining records must be neither sent nor listed.
  await app.queue.runQueue('inspection')
  expect(server.inspections.map(each => each.signInTime)).toEqual(['1'])
  expect(app.queue.waiting('inspection')).toEqual([])
  expect(app.storage.read('lineOff_uploadHistory')).toEqual([])

  server.before = () => undefined
  await app.signIn('me')
  await app.queue.runQueue('inspection')
  expect(server.inspections.map(each => each.signInTime)).toEqual(['1', '2', '3'])
})

it('sends what was kept while it was at work', async () => {
  const app = await startApp()
  await app.queue.enqueue('inspection', inspectionAt('1'))
  let joined: Promise<void> | undefined
  // Only the first upload queues a second record, for that record's own upload comes through the
  // same hook. Its run is asked for while the first is still under way, and joined is awaited so
  // that both have ended before the check.
  server.before = ({ files }) => {
    if (files && !joined)
      joined = app.queue.enqueue('inspection', inspectionAt('2')).then(() => app.queue.runQueue('inspection'))
  }
  await app.queue.runQueue('inspection')
  await joined
  expect(server.inspections.map(each => each.signInTime)).toEqual(['1', '2'])
})

it('gives up at once what waits, but not what is on its way', async () => {
  const app = await startApp()
  for (const time of ['1', '2']) await app.queue.enqueue('inspection', inspectionAt(time))
  const given: Promise<boolean>[] = []
  // During the upload of record 1 both records are given up. The first answers false and is filed,
  // the second answers true and is never sent. The hook has to return its reply at once, so the
  // promises are collected and awaited after the run.
  server.before = ({ files }) => {
    if (!files) return
    given.push(...app.queue.waiting('inspection').map(each => app.queue.giveUp('inspection', each.queueId)))
  }
  await app.queue.runQueue('inspection')
  expect(await Promise.all(given)).toEqual([false, true])
  expect(server.inspections.map(each => each.signInTime)).toEqual(['1'])
})

it('comes to the last record although the first ones never get an answer', async () => {
  const app = await startApp()
  for (const time of ['1', '2', '3', '4']) await app.queue.enqueue('inspection', inspectionAt(time))
  // The photos of records 1 to 3 get no answer. The first run files nothing, and the second must
  // still come to record 4 instead of spending itself on the same ones again.
  server.before = ({ files }) => (files && !files[0]!.filePath.endsWith('4') ? nothing : undefined)
  await app.queue.runQueue('inspection')
  expect(server.inspections).toEqual([])
  await app.queue.runQueue('inspection')
  expect(server.inspections.map(each => each.signInTime)).toEqual(['4'])
})

it('holds back the stages after a refused one, until it was sent by hand or given up', async () => {
  const app = await startApp()
  server.plans.set('a', []).set('b', [])
  for (const stage of [0, 1, 2] as const) await app.queue.enqueue('stage', stageOf('a', stage))
  await app.queue.enqueue('stage', stageOf('b', 0))
  // Refuses only the start of plan a. The start of plan b is taken in the same runs, which shows
  // that a refusal holds back no other plan.
  server.before = ({ url }) =>
    url.includes('_start?planId=a') ? answer(400, { message: '设备已绑定' }) : undefined
  await app.queue.runQueue('stage')
  await app.queue.runQueue('stage')
  const [start, work, finish] = app.queue.waiting('stage')
  expect([start?.refused, work?.refused, finish?.refused]).toEqual(['设备已绑定', undefined, undefined])
  expect(server.plans.get('b')).toHaveLength(1)
  // Sending by hand does not get past the refused stage either.
  expect((await app.queue.sendQueued('stage', work!.queueId)).outcome).toBe('blocked')

  server.before = () => undefined
  expect((await app.queue.sendQueued('stage', start!.queueId)).outcome).toBe('taken')
  // With the last stage given up, only the middle one is left for the run: the start sent by hand
  // and this one make the two that are expected.
  await app.queue.dropQueued('stage', finish!.queueId)
  await app.queue.runQueue('stage')
  expect(server.plans.get('a')).toHaveLength(2)
  expect(app.queue.waiting('stage')).toEqual([])
})

it('keeps what was written after an attempt that had arrived without an answer', async () => {
  const app = await startApp()
  const imageList = [{ ...photo('1', '0'), fileId: 'f' }]
  const inspection = { ...inspectionAt('1'), imageList, inspectionDataId: '1', sourceIndex: 0 }
  const body = { signInTime: '1', attachmentIds: ['f'], problems: [], violations: [] }
  // The server holds the record that sent describes. The entry that equals it may leave the queue,
  // but the one with words written later must be refused: filing it again would double the record,
  // and dropping it would lose the words.
  server.inspections.push({ ...body, id: '1', completeTime: 'now' } as never)
  const path = '/quv-pla/inspections/inspectionId/_commit?inspectionId=1'
  const sent = { what: { path, body }, before: [], trail: {} }
  await app.queue.enqueue('inspection', { ...inspection, sent })
  await app.queue.enqueue('inspection', { ...inspection, sent, proposalDescribe: '后来写的' })
  await app.queue.runQueue('inspection')
  expect(server.inspections).toHaveLength(1)
  expect(app.queue.waiting('inspection').map(entry => entry.refused)).toEqual([
    '此前已提交成功，之后修改的内容没有提交',
  ])
  // By hand it is asked about, and only what came since is filed, as an inspection of its own.
  const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
  const question = '此前已提交成功，之后修改的内容没有提交，是否现在提交？'
  agrees = false
  // A no changes nothing and repeats the reason as a toast, so the same question can be put again.
  await commitRequest(waitingRecords()[0]!)
  expect(told.at(-1)).toBe('此前已提交成功，之后修改的内容没有提交')
  agrees = true
  await commitRequest(waitingRecords()[0]!)
  expect(asked).toEqual([question, question])
  // The queued photo had the file id f, but the new record carries the id of a first upload. The
  // photo was uploaded anew and is not shared with the inspection that was filed before.
  expect(server.inspections.slice(1)).toMatchObject([
    { attachmentIds: ['0'.repeat(32)], proposalDescribe: '后来写的' },
  ])
  expect(app.queue.waiting('inspection')).toEqual([])
})

it('tells that a filed violation can only be looked at, until its owner gives it up', async () => {
  const app = await startApp()
  const violators = [{ personId: 'lin' }]
  const found = { regulationId: 'clause', violators }
  const filed = { signInTime: '1', problems: [], violations: [{ ...found, attachmentIds: ['f'] }] }
  const what = { path: '/quv-pla/inspections', body: { ...filed, attachmentIds: ['s'] } }
  // The filed violation has the photo f and no remark. The queued one has another photo and a
  // remark, so the two differ in a part that cannot be changed by filing again.
  server.inspections.push({ ...what.body, id: '1', completeTime: 'now' } as never)
  const imageList = [{ ...photo('1', '0'), fileId: 's' }]
  const corrected = { ...found, remark: '改过的', imageList: [{ ...photo('2', '0'), fileId: 'new' }] }
  const sent = { what, before: [], trail: {} }
  const entry = { ...inspectionAt('1'), imageList, violations: [corrected], sent } as never
  await app.queue.enqueue('inspection', entry)
  const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
  // The question also quotes the remark, so the person sees what would be lost before agreeing.
  const question = '该检查此前已提交，其中的违章不能在此修改\n没有提交：改过的'
  agrees = false
  await commitRequest(waitingRecords()[0]!)
  expect([asked, waitingRecords().length]).toEqual([[question], 1])
  agrees = true
  // A yes only lets go of the record: the number of inspections stays at one.
  await commitRequest(waitingRecords()[0]!)
  expect([asked, waitingRecords()]).toEqual([[question, question], []])
  expect(server.inspections).toHaveLength(1)
})

it('gives photos that came after a stage had arrived back to its page, and knows those of a second phone', async () => {
  const app = await startApp()
  server.plans.set('a', [{}])
  const [sent, since] = ['sent', 'since'].map(fileId => ({ ...photo(fileId, '0'), fileId }))
  const body = { planId: 'a', ticketAttachmentIds: ['sent', 'of another phone'] }
  // The stored stage also has a photo from another phone, so the app may not demand that its own
  // list and the server's are equal.
  server.plans.set('a', [body] as never)
  const entry = { ...stageOf('a', 0), sent: { what: { path: '/state/_start', body }, before: [], trail: {} } }
  // All its photos are on the server, so this entry just leaves the queue. The later entry has one
  // more and must stay.
  await app.queue.enqueue('stage', { ...entry, imageList: [sent!] })
  await app.queue.runQueue('stage')
  expect(app.queue.waiting('stage')).toEqual([])
  await app.queue.enqueue('stage', { ...entry, imageList: [sent!, since!] })
  await app.queue.runQueue('stage')
  const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
  // Without room for the drafts the photo cannot go back to its page, so the record has to stay in
  // the queue; letting go of it first would lose the photo. Once there is room, only since appears
  // under a-0, the plan and its stage.
  tooLarge = 'stageDrafts'
  await commitRequest(waitingRecords()[0]!)
  expect(app.queue.waiting('stage')).toHaveLength(1)
  tooLarge = undefined
  await commitRequest(waitingRecords()[0]!)
  expect(app.queue.waiting('stage')).toEqual([])
  expect(app.storage.read('stageDrafts')).toEqual({ 'a-0': [since] })
})

it('lets go of what has arrived although a full phone has no room for its history', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  await app.queue.enqueue('stage', stageOf('a', 0))
  // The stage itself arrives and only the write of the history fails. The entry must go all the
  // same, and the person is not bothered with it.
  tooLarge = 'lineOff_uploadHistory'
  await app.queue.runQueue('stage')
  expect(app.queue.waiting('stage')).toEqual([])
  expect(told).toEqual([])
})

// Each row has the reply to _start and the refusal that must stand on the entry after five runs;
// undefined means that it is still waiting to be sent again.
it.each([
  ['a proxy', answer(502, '<html>'), undefined],
  ['a server that is busy', answer(503, { message: '繁忙' }), undefined],
  ['a server that fails', answer(500, { message: '服务异常' }), '服务异常'],
  ['a server that wants it otherwise', answer(400, { message: '缺少照片' }), '缺少照片'],
  ['a server that says no inside a yes', answer(200, { success: false, message: '缺少照片' }), '缺少照片'],
])('sends again what %s has not taken, but not for ever', async (_, reply, refused) => {
  const app = await startApp()
  server.plans.set('a', [])
  await app.queue.enqueue('stage', stageOf('a', 0))
  let asked = 0
  // The comma counts the request and then hands over the reply, so asked holds the attempts that
  // went out.
  server.before = ({ url }) => (url.includes('_start') ? (asked++, reply) : undefined)
  for (let run = 0; run < 5; run++) {
    // The runs lie ten minutes apart, because failures within the same few minutes count as one.
    app.setClockAhead(run * 600_000)
    await app.queue.runQueue('stage')
  }
  expect(app.queue.waiting('stage').map(entry => entry.refused)).toEqual([refused])
  // A no with status 200 or 400 is final after one attempt, and a 500 with a message after three.
  // The replies 502 and 503 are met in all five runs.
  expect(asked).toBe({ 200: 1, 400: 1, 500: 3 }[reply.status] ?? 5)
})

const wentOut = { what: { path: '/state/_start', body: { planId: 'a' } }, before: [], trail: {} }
it.each([
  ['that never went out', undefined],
  ['whose answer was lost', wentOut],
])('gives a stage back %s and whose day is not there any more', async (_, sent) => {
  const app = await startApp()
  await app.queue.enqueue('stage', { ...stageOf('a', 0), sent })
  // The server answers the question about the plan with status 200 and null. Whether or not the
  // stage had gone out before, it must end as a refusal and not wait without a word.
  server.before = ({ url }) => (url.includes('/plans/planId?') ? answer(200, null) : undefined)
  for (let run = 0; run < 3; run++) {
    app.setClockAhead(run * 600_000)
    await app.queue.runQueue('stage')
  }
  expect(app.queue.waiting('stage').map(entry => entry.refused)).toEqual(['没有找到相关记录'])
})

// The last two columns are the refusals left in the queue and whether more than one request went
// out. Both 403 rows have the same status: only the one with a message counts as the server's own
// no.
it.each([
  ['its own answer to it', answer(200, {}), [], false],
  ['a refusal, for good', answer(403, { message: '没有权限' }), ['没有权限'], false],
  ["a proxy's page, and again", answer(403, '<html>'), [undefined], true],
])('sends what a former role has left by itself, and takes %s', async (_, reply, left, isSentAgain) => {
  const app = await startApp()
  await app.storage.write('quv_power', ['DAYINSPECTOR:QUERY'])
  server.plans.set('a', [])
  await app.queue.enqueue('stage', stageOf('a', 0))
  let asked = 0
  server.before = ({ url }) => (url.includes('_start') ? (asked++, reply) : undefined)
  app.queue.commitOffline()
  // commitOffline is not awaited, so this polls until its request has come. The two runs after it
  // show whether the stage is sent again.
  await vi.waitFor(() => expect(asked).toBe(1))
  for (let run = 0; run < 2; run++) await app.queue.runQueue('stage')
  expect(app.queue.waiting('stage').map(entry => entry.refused)).toEqual(left)
  expect(asked > 1).toBe(isSentAgain)
})

it('says so where a former role may not even ask what became of a stage', async () => {
  const app = await startApp()
  await app.storage.write('quv_power', [])
  const sent = { what: { path: '/state/_start', body: { planId: 'a' } }, before: [], trail: {} }
  await app.queue.enqueue('stage', { ...stageOf('a', 0), sent })
  // Every request gets 403, including the one that asks what became of the earlier attempt. The
  // stage must then show this refusal.
  server.before = () => answer(403, { message: '没有权限' })
  await app.queue.runQueue('stage')
  expect(app.queue.waiting('stage').map(entry => entry.refused)).toEqual(['没有权限'])
})

it('counts failures of the same minutes once, and goes on sending an inspection over which the server fails', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  await app.queue.enqueue('stage', stageOf('a', 0))
  await app.queue.enqueue('inspection', inspectionAt('1'))
  server.before = ({ method }) => (method === 'POST' ? answer(500, { message: '服务异常' }) : undefined)
  // Runs both queues at each of the given minutes and returns the refusal of either record. The
  // minutes are counted from the real time, not added up.
  const refused = async (minutes: number[]) => {
    for (const minute of minutes) {
      app.setClockAhead(minute * 60_000)
      for (const name of ['stage', 'inspection'] as const) await app.queue.runQueue(name)
    }
    return (['stage', 'inspection'] as const).map(name => app.queue.waiting(name)[0]?.refused)
  }
  // Four failures within two minutes refuse neither record. Those at 20 to 80 minutes refuse the
  // stage, while the inspection goes on and the person is told so just once.
  expect(await refused([0, 0, 1, 2])).toEqual([undefined, undefined])
  expect(await refused([20, 40, 60, 80])).toEqual(['服务异常', undefined])
  expect(told.filter(text => text.includes('会继续自动上传'))).toHaveLength(1)
  // As the inspection was never refused, a server that works again receives it without any action
  // of its owner.
  server.before = () => undefined
  await app.queue.runQueue('inspection')
  expect(server.inspections).toHaveLength(1)
})

it('begins where the last run ended, also after a restart', async () => {
  const first = await startApp()
  server.plans.set('a', [])
  const imageList = ['1', '2'].map(name => photo(name, '0'))
  await first.queue.enqueue('stage', { ...stageOf('a', 0), imageList })
  const sent: string[] = []
  // Photo 1 arrives and photo 2 gets no answer. After the kill only photo 2 may be uploaded again,
  // so the id of photo 1 must have been on the disk before the run ended.
  server.before = ({ files }) => {
    if (files) sent.push(files[0]!.filePath)
    return files?.[0]!.filePath === '2' ? nothing : undefined
  }
  await first.queue.runQueue('stage')
  first.kill()
  const app = await startApp()
  // push returns a length, which handle would take for a reply; void lets the request go on to the
  // server.
  server.before = ({ files }) => void (files && sent.push(files[0]!.filePath))
  await app.queue.runQueue('stage')
  expect(sent).toEqual(['1', '2', '2'])
  expect(server.plans.get('a')).toHaveLength(1)
})

it.each(['stage', 'inspection'] as const)(
  'keeps the photos of %s while the file service is in trouble',
  async name => {
    let app = await startApp()
    // One stage is there already, so the queued stage 1 is the one that the server expects.
    server.plans.set('a', [{}])
    const imageList = ['1', '2'].map(path => ({ ...photo(path, '0'), time: '2026-12-22 08:00' }))
    if (name === 'stage') await app.queue.enqueue(name, { ...stageOf('a', 1), imageList })
    else await app.queue.enqueue(name, { ...inspectionAt('1'), imageList })
    // The failure is told inside an answer with status 200, so the status alone would let it pass
    // as an upload.
    const trouble = answer(200, { code: 500, msg: '系统繁忙' })
    // A kill and a new start precede each attempt, so whatever the app knows of earlier failures
    // has to come from the disk. The clock is set each time because its module is new as well.
    const refusedAfter = async (...minutes: number[]) => {
      for (const minute of minutes) {
        app.kill()
        app = await startApp()
        app.setClockAhead(minute * 60_000)
        await app.queue.runQueue(name)
      }
      return app.queue.waiting(name)[0]?.refused
    }
    server.before = ({ files }) => (files ? trouble : undefined)
    expect(await refusedAfter(0, 1)).toBeUndefined()
    // That the other one is taken proves nothing.
    server.before = ({ files }) => (files?.[0]!.filePath === '1' ? trouble : undefined)
    // Photo 2 is taken now and photo 1 is not. At 11 minutes that is not yet held against photo 1;
    // at 22 minutes it is named as the first.
    expect(await refusedAfter(9, 11)).toBeUndefined()
    expect(await refusedAfter(22)).toContain('第1张）无法上传：系统繁忙')
    // It stays the one to blame, and its owner can leave it out.
    const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
    await commitRequest(waitingRecords()[0]!)
    expect(asked).toEqual(['这张照片无法上传，是否不含该照片提交？'])
    // Photo 2 appears once although the app was started several times, so its upload was
    // remembered, and the record is sent with it alone.
    expect([...server.files.values()]).toEqual(['2'])
    expect(app.queue.waiting(name)).toEqual([])
  },
)

it('takes nothing away that was uploaded for a stage before its page lost the network', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  // The page had shown the photo named taken out, and it is no longer in imageList, so it was
  // removed on purpose. The photo named uploaded was never shown and must be kept beside the new
  // one.
  const stored = { id: 'a', directorId: 'me', ticketAttachmentIds: ['uploaded', 'taken out'] }
  server.before = ({ method, url }) =>
    method === 'GET' && url.includes('/planId?') ? answer(200, stored) : undefined
  const imageList = [{ ...photo('new', '0'), fileId: 'new' }]
  await app.queue.enqueue('stage', { ...stageOf('a', 0), imageList, shown: ['taken out'] })
  await app.queue.runQueue('stage')
  expect(server.plans.get('a')).toMatchObject([{ ticketAttachmentIds: ['new', 'uploaded'] }])
})

it('reports a stage of which only the photos had arrived, without the one that was taken out since', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  // The photos are on the day, but its state is still NOT_STARTED, so their presence does not
  // prove that the start was reported. It has to be sent, and with kept alone, since out was shown
  // and then removed.
  const day = { id: 'a', directorId: 'me', state: 'NOT_STARTED', ticketAttachmentIds: ['kept', 'out'] }
  server.before = ({ method, url }) =>
    method === 'GET' && url.includes('/planId?') ? answer(200, day) : undefined
  const body = { planId: 'a', personType: 0, ticketAttachmentIds: ['kept', 'out'] }
  const sent = { what: { path: '/workers/_start', body }, before: [], trail: {} }
  const imageList = [{ ...photo('kept', '0'), fileId: 'kept' }]
  await app.queue.enqueue('stage', { ...stageOf('a', 0), imageList, shown: ['kept', 'out'], sent })
  await app.queue.runQueue('stage')
  expect(server.plans.get('a')).toMatchObject([{ ticketAttachmentIds: ['kept'] }])
})

it('goes on after a stage that the network had delivered twice', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  for (const stage of [0, 1] as const) await app.queue.enqueue('stage', stageOf('a', stage))
  // The hook files the start and returns nothing, so handle works the same request again and the
  // app sees the 400 of the second delivery. It must recognise the stage as arrived and go on to
  // the next.
  server.before = sent => void (sent.url.includes('_start') && server.work(sent))
  await app.queue.runQueue('stage')
  expect(server.plans.get('a')).toHaveLength(2)
  expect(app.queue.waiting('stage')).toEqual([])
})

it('sends a stage again that has not arrived, although the time of a withdrawn one is still there', async () => {
  const app = await startApp()
  server.plans.set('a', [{}])
  await app.queue.enqueue('stage', stageOf('a', 1))
  // The request is lost before the server sees it, so the plan stays at WORKING although its
  // finishTime is filled. The second run has to go by the state and send the stage again.
  server.before = ({ url }) => (url.includes('_finish') ? nothing : undefined)
  await app.queue.runQueue('stage')
  server.before = () => undefined
  await app.queue.runQueue('stage')
  expect(server.plans.get('a')).toHaveLength(2)
})

it('sends a record without a photo that the phone has lost, if its owner wants that and it has others', async () => {
  const app = await startApp()
  const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
  const time = '2026-12-22 08:00'
  const [lost, other] = ['lost', 'other'].map(name => ({ ...photo(name, '0'), time }))
  await app.queue.enqueue('inspection', { ...inspectionAt('1'), imageList: [lost!] })
  await app.queue.enqueue('inspection', { ...inspectionAt('2'), imageList: [other!, lost!] })
  server.before = ({ files }) =>
    files?.[0]!.filePath === 'lost' ? { answered: false, timedOut: false, fileGone: true } : undefined
  await app.queue.runQueue('inspection')
  const [alone, oneOfTwo] = waitingRecords()
  // The refusal names the photo by its place in the list of the record, here the second, so the
  // owner knows which one is gone.
  expect(oneOfTwo!.refused).toBe('现场照片（12-22 08:00，第2张）无法上传：手机上已找不到该文件')
  // lacksPhoto is true where the lost photo was the only one. No question is put for that record
  // and it is not filed; the other one is offered without the photo.
  expect([alone!.lacksPhoto, oneOfTwo!.lacksPhoto]).toEqual([true, false])
  for (const record of [alone!, oneOfTwo!]) await commitRequest(record)
  expect(asked).toEqual(['这张照片无法上传，是否不含该照片提交？'])
  expect(server.inspections).toMatchObject([{ signInTime: '2', attachmentIds: ['0'.repeat(32)] }])
})

it('sends a record by itself whose owner gave up a lost photo right before the network was gone', async () => {
  const app = await startApp()
  const { commitRequest, waitingRecords } = await import('@/areas/offline/offlineWork')
  const imageList = ['lost', 'other'].map(name => ({ ...photo(name, '0'), time: '2026-12-22 08:00' }))
  await app.queue.enqueue('inspection', { ...inspectionAt('1'), imageList })
  // The number of questions is the switch: until the owner is asked the other photo goes through,
  // and afterwards no request is answered. The consent must outlast this, so that the next run
  // files the record by itself.
  server.before = ({ files }) => {
    if (files?.[0]!.filePath === 'lost') return { answered: false, timedOut: false, fileGone: true }
    return asked.length ? nothing : undefined
  }
  await commitRequest(waitingRecords()[0]!)
  server.before = () => undefined
  await app.queue.runQueue('inspection')
  expect(server.inspections).toHaveLength(1)
})

it('does not count the photos of a stage that waits among those that the server has', async () => {
  const app = await startApp()
  const { withQueue } = await import('@/common/businessServiceZQ/queuedDay')
  const imageList = [{ ...photo('1', '0'), fileId: 'uploaded' }]
  await app.queue.enqueue('stage', { ...stageOf('a', 0), imageList })
  // A waiting stage moves the day on from NOT_STARTED to WORKING, but its file id may appear
  // nowhere in the day; the search in the JSON covers every field.
  const day = withQueue({ id: 'a', state: 'NOT_STARTED' })
  expect(day.state).toBe('WORKING')
  expect(JSON.stringify(day)).not.toContain('uploaded')
})

it('leaves no photo to be sent again where the app was killed right after a stage was kept', async () => {
  const app = await startApp()
  server.plans.set('a', [])
  const [kept, later] = [photo('kept', '0'), photo('later', '0')]
  await app.queue.enqueue('stage', { ...stageOf('a', 0), imageList: [kept] })
  // The state that such a kill leaves: the photo kept is both in the queue and in the draft. Once
  // the stage has arrived, only later, which it did not contain, may remain.
  await app.storage.write('stageDrafts', { 'a-0': [kept, later] })
  await app.queue.runQueue('stage')
  expect(app.storage.read('stageDrafts')).toEqual({ 'a-0': [later] })
})

it('offers neither what waits nor what has arrived, but what was given up', async () => {
  const app = await startApp()
  const { cachedWork } = await import('@/areas/offline/offlineWork')
  server.plans.set('a', [])
  await app.storage.write('lineOff_Plans', [{ id: 'a', state: 'NOT_STARTED' }])
  await app.storage.write('lineOff_Dutys', [{ id: 'duty' }])
  await app.storage.write('lineOff_supervision', [{ supervisionId: 'visit' }])
  // Shows a plan by its state and the other two by their ids, as it takes the first of these
  // fields that a record has.
  const offered = () => cachedWork().map(({ record }) => record.state ?? record.id ?? record.supervisionId)
  const inspection = { ...inspectionAt('1'), sourceIndex: 0, inspectionDataId: 'duty' }
  const visit = { supervisionId: 'visit', info: {}, imageList: [], violationList: [] }

  for (const stage of [0, 1] as const) await app.queue.enqueue('stage', stageOf('a', stage))
  await app.queue.enqueue('inspection', inspection)
  await app.queue.enqueue('supervision', visit)
  // Two waiting stages move the plan from NOT_STARTED to FINISHED, while the waiting inspection
  // and supervision are not offered at all.
  expect(offered()).toEqual(['FINISHED'])

  const names: QueueName[] = ['stage', 'inspection', 'supervision']
  // Drops the first entry of each queue, for the plan its stage 0. The stage 1 that still waits
  // does not count without it, so the plan is back at NOT_STARTED.
  for (const name of names) await app.queue.dropQueued(name, app.queue.waiting(name)[0]!.queueId)
  expect(offered()).toEqual(['NOT_STARTED', 'duty', 'visit'])

  // The second stage still waits, and follows the first one.
  await app.queue.enqueue('stage', stageOf('a', 0))
  await app.queue.enqueue('inspection', inspection)
  await app.queue.enqueue('supervision', visit)
  // Stage 0 was queued again after stage 1, yet it must go out first, or the server would answer
  // 400.
  for (const name of names) await app.queue.runQueue(name)
  expect(names.flatMap(name => app.queue.waiting(name))).toEqual([])
  expect(offered()).toEqual(['FINISHED'])
  // The visit has neither photos nor a time, so the app has to fill in picTime itself.
  expect(server.supervisions[0]?.picTime).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d$/)
})

it.each<[string, Reply, string[], number]>([
  ['that the server refuses', answer(400, { message: '不允许' }), ['不允许'], 1],
  ['that never arrived', nothing, [], 2],
])('does not take an older equal record for one %s', async (_, reply, refused, filed) => {
  const app = await startApp()
  // Has the same plan and words as the queued record, so a comparison by content alone would take
  // it for proof that the new one had arrived.
  const older = { id: 'older', completeTime: 'then', planId: 'p', proposalDescribe: '加强监护' }
  server.inspections.push(older)
  // Without photos of its own nothing but its words tells whose it is.
  const same = { ...inspectionAt('1'), imageList: [], planId: 'p', proposalDescribe: '加强监护' }
  await app.queue.enqueue('inspection', same)
  // Only the filing fails, so the app can still find the older record when it looks. After a
  // refusal the older one stays alone; after a lost request the second run files the new one,
  // which makes two.
  server.before = ({ method }) => (method === 'POST' ? reply : undefined)
  await app.queue.runQueue('inspection')
  server.before = () => undefined
  await app.queue.runQueue('inspection')
  expect(app.queue.waiting('inspection').map(entry => entry.refused)).toEqual(refused)
  expect(server.inspections).toHaveLength(filed)
})
