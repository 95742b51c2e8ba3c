/*
 * Checks two things the sending operations must do: `traces` has to recognise on the server what
 * an earlier sending already left there, and a refusal wrapped in a successful answer has to come
 * back as a failure. The HTTP service is replaced by one that reads the shared `server` object,
 * which each case fills before it calls the operation. The second table also sets `server.no`, and
 * it stays set, so cases that need ordinary answers to a post must run before that table.
 */
import { expect, it, vi } from 'vitest'
import type { Operation } from '@/common/operation'
import { done, type Result } from '@/common/result'

/** What the server answers, by a part of the path. */
const server = vi.hoisted(() => ({ answers: {} as Record<string, unknown>, no: undefined as unknown }))
// Vitest lifts this call above the imports, so the factory may lean only on what is lifted too;
// hence `server` comes from `vi.hoisted`.
vi.mock('@/common/httpServiceZQ', async original => {
  // A key matches anywhere in the path and the first match in written order wins, so a longer key
  // must precede one it contains. Without a match the answer is still a success, holding
  // undefined.
  const answer = async (path: string) =>
    done(Object.entries(server.answers).find(([part]) => path.includes(part))?.[1])
  // The refusal travels inside `done`, as a body delivered without trouble; only its own `success:
  // false` says no. Reads through `get` never see it.
  const post = async (path: string) => (server.no ? done(server.no) : answer(path))
  return { ...(await original<object>()), get: answer, post }
})
vi.mock('@/common/session', async original => ({
  ...(await original<object>()),
  personInfo: () => ({ id: 'me' }),
}))
// Unlike the two mocks above, this one keeps nothing of the original, so a further export used by
// the tested code must be added here.
vi.mock('@/platform/ui', () => ({
  toast: () => undefined,
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => undefined }),
}))

const { applyingFor } = await import('@/areas/violations/steps')
const { reporting } = await import('@/areas/violations/leader')
const { entering } = await import('@/areas/teams/joining')
const { filing } = await import('@/areas/feedback/record')
const { inspectionRoad } = await import('@/areas/inspections/inspectionRoad')
const { supervisionRoad } = await import('@/areas/supervisions/supervisionRoad')
const { stageRoad } = await import('@/areas/teamControl/stageRoad')

/**
 * The violator knows only the key 'old' before sending, while `applied` answers 'old,new'; the
 * difference, 'new', is the application to be found.
 */
const violator = { violationId: 'V', personId: 'P', correctBusinessKeys: 'old' }
const correction = { content: '已补设围栏', attachmentIds: [] }
/** Who has applied, and with what. */
const applied = (procDefKey: string, command: object, isOwn: boolean) => ({
  violators: [{ ...violator, correctBusinessKeys: 'old,new' }],
  'task/page': { items: isOwn ? [{ procDefKey, businessKey: 'new', procInstId: 'I' }] : [] },
  _get: [{ id: 'new', command }],
  commandId: { id: 'new', command },
})
const appeal = { reason: '已挂安全带', appealHandler: '沈安', attachmentIds: ['f'] }
/**
 * The given reason replaces the one in `appeal`, so '视频不清楚' makes a record that differs in that
 * alone. With `isListed` false the task page is empty, yet the appeal time stays, which leads to
 * 'not told 10:00'.
 */
const appealed = (reason: string, isListed = true) => ({
  ...applied('VIOLATION_APPEAL_LEADER', { ...appeal, reason }, isListed),
  'leader/violations': { appealHandlerId: 'me', appealTime: '10:00' },
})
const joining = (job?: string) => ({
  ...applied('OUT_WORKER_PERMIT', { teamId: 'T', personId: 'P', job }, true),
})
const visit = {
  planId: 'D',
  content: '更换熔断器',
  attachmentIds: [],
  violations: [{ attachmentIds: ['f'] }],
}
/**
 * Plan, content and time stay the same; only the violation's photo varies. 'f' equals what `visit`
 * sends and finds 'I', 'g' finds nothing.
 */
const inspected = (photo: string) => ({
  'inspectionId/violations': [{ id: 'V' }],
  violationId: { id: 'V', attachmentIds: [photo] },
  inspections: [{ id: 'I', planId: 'D', content: '更换熔断器', completeTime: '10:00' }],
})
const supervision = { id: 'R', leaderRequire: '加强监护', attachmentId: [], violationList: visit.violations }
const supervised = (photo: string) => ({
  getViolation: [{ id: 'V' }],
  violationId: { id: 'V', attachmentIds: [photo] },
  supervisionRecord: { id: 'R', leaderRequire: '加强监护' },
})
const change = { id: 'R', leaderRequire: '加强监护', attachmentId: ['f'] }
const own = { teamId: 'T', items: [{ personId: 'P', job: '01' }], byLeader: false }
const report = { title: '首页', describe: '页面打不开' }
/**
 * The list gives only id and title, so two reports with one title can be told apart only by the
 * description in the details.
 */
const reported = (describe: string) => ({
  queryFeedback: { items: [{ id: 'F', title: '首页' }], total: 1 },
  queryDetails: { id: 'F', title: '首页', describe },
})
const request = (path: string, body: object) => ({ path, body })

/**
 * With `never` as input, operations that take different bodies fit into one table; the call below
 * casts its argument to match.
 */
type Traces = Pick<Operation<never>, 'traces'>
it.each<[string, Traces, object, Record<string, unknown>, string[]]>([
  [
    'a correction',
    applyingFor('correct', violator as never),
    correction,
    applied('VIOLATION_CORRECT', correction, true),
    ['new'],
  ],
  [
    "an officer's, in the same words",
    applyingFor('correct', violator as never),
    correction,
    applied('VIOLATION_CORRECT', correction, false),
    [],
  ],
  ['an appeal to headquarters', reporting('appeal', 'V'), appeal, appealed('已挂安全带'), ['10:00']],
  ['one from another phone', reporting('appeal', 'V'), appeal, appealed('视频不清楚'), []],
  [
    'one that is no application of this person',
    reporting('appeal', 'V'),
    appeal,
    appealed('', false),
    ['not told 10:00'],
  ],
  ['who joins a team', entering, own, joining('01'), ['whole']],
  ['an application without his job', entering, own, joining(), ['not told']],
  ['a report', filing, report, reported('页面打不开'), ['F']],
  ["another of one's own with its title", filing, report, reported('照片不显示'), []],
  ['an inspection', inspectionRoad, request('', visit), inspected('f'), ['I']],
  ["a colleague's of the same work", inspectionRoad, request('', visit), inspected('g'), []],
  ["a leader's visit", supervisionRoad, request('', supervision), supervised('f'), ['R']],
  ['one with another violation', supervisionRoad, request('', supervision), supervised('g'), []],
  [
    'a change of a filed visit',
    supervisionRoad,
    request('/quv-pla/supervisionCommand/updateSupervisionRecord', change),
    { supervisionRecord: { leaderRequire: '加强监护', attachmentIds: ['f'] } },
    ['true'],
  ],
  [
    "a member's photos",
    stageRoad,
    request('/workers/_start', { planId: 'D', pcmAttachmentIds: ['f'] }),
    { workers: [{ personId: 'me', pcmAttachmentIds: ['f'] }], planId: {} },
    ['true'],
  ],
])('knows by all that was sent what has arrived: %s', async (_, { traces }, what, answers, found) => {
  server.answers = answers
  // An empty list is a successful answer too: nothing was found, which is not the same as a failed
  // search.
  expect(await traces!(what as never, {})).toEqual(done(found))
})

const { createCommand } = await import('@/common/commands')
const { changingTeam } = await import('@/areas/plans/teamChange')
const { assignInspectors } = await import('@/areas/inspectionPlans/assignment')
const { unbinding } = await import('@/common/businessServiceZQ/tickets')
const { markRead } = await import('@/areas/notices/messages')
const { order } = await import('@/areas/terminal/calls')

const noAnswer = async () => undefined
it.each<[string, () => Promise<Result<unknown>>]>([
  ['an application', () => createCommand('PLAN_PUBLISH', {})],
  [
    'the workers of a plan, before its director',
    () =>
      changingTeam.send(
        { planId: 'D', workers: ['1'], director: { id: '1', name: '', groupId: '', specialities: [] } },
        noAnswer,
      ),
  ],
  ['who inspects', () => assignInspectors('D', 'BY_SELF', '', [])],
  ['the first of several tickets', () => unbinding({ id: 'D' }, ['1', '2']).send()],
  ['messages', () => markRead(['1'])],
  ['an order to the terminal', () => order('D', 'ancuoPlay')],
])('hears a no inside a yes: %s', async (_, send) => {
  // Changes the object in place because the mocks hold on to it; a new object would never reach
  // them.
  Object.assign(server, { answers: { workers: [] }, no: { success: false, message: '不行' } })
  expect(await send()).toMatchObject({ success: false, why: 'refused', message: '不行' })
})
