import { beforeEach, expect, it, vi } from 'vitest'
import { on } from './events'
import { done, failed } from './result'

type Data = Record<string, unknown> | string[]
const server = vi.hoisted(() => ({
  tasks: [] as Record<string, unknown>[],
  asked: [] as { path: string; data: Data }[],
  broken: '',
  says: undefined as object | undefined,
  history: {},
}))
vi.mock('@/common/httpServiceZQ', async () => ({
  ...(await vi.importActual<object>('@/common/httpServiceZQ/query')),
  get: async () => done(server.history),
  post: async (path: string, data: Data) => {
    server.asked.push({ path, data })
    if (server.broken && path.includes(server.broken)) return failed('refused', '坏了')
    if (server.says) return done(server.says)
    if (!Array.isArray(data)) return done({ items: server.tasks, total: 900 })
    return done(
      data.map(id => ({ id: Number(id), command: { name: `c${id}` }, viewMap: { name: 'v', unit: 'u' } })),
    )
  },
}))
vi.mock('./storage', () => ({ read: () => 'me' }))
vi.mock('./session', () => ({ personInfo: () => ({ id: 'me', name: '周明远' }) }))
const { deciding, getCompletedList, getTodoList, opinionAudit } = await import('./workflowTasks')

const query = { processDefineKey: '', page: 1, size: 10 }
const task = (businessKey: string, procDefKey: string, more = {}) => ({ businessKey, procDefKey, ...more })
beforeEach(() => {
  server.asked.length = 0
  server.broken = ''
})

it('joins the tasks of each process with their records from the server that keeps them', async () => {
  server.tasks = [task('1', 'OUT_TEAM_PERMIT'), task('2', 'VIOLATION_APPEAL'), task('3', 'OUT_TEAM_PERMIT')]
  const reply = await getTodoList(query)
  expect(reply).toMatchObject({
    data: { total: 900, items: ['1', '2', '3'].map(id => ({ data: { id, name: `c${id}`, unit: 'u' } })) },
  })
  expect(server.asked.slice(1).map(({ path, data }) => [path.split('/')[1], data])).toEqual([
    ['quv-otp', ['1', '3']],
    ['quv-pla', ['2']],
  ])
  server.broken = 'quv-pla'
  expect(await getTodoList(query)).toMatchObject({ success: false, message: '坏了' })
})

it('asks for the records of 500 waiting tasks at most', async () => {
  server.tasks = Array.from({ length: 600 }, (_, at) => task(String(at), 'OUT_TEAM_PERMIT'))
  const reply = await getTodoList(query)
  expect(reply.success && [reply.data.items.length, reply.data.total]).toEqual([500, 900])
})

it('tells how a task ended', async () => {
  const ended = (operation?: string) => ({ endTime: 'x', taskLocalVariables: operation && { operation } })
  server.tasks = [
    ended('同意'),
    ended(),
    ended('拒绝'),
    ended('撤回'),
    { taskLocalVariables: { operation: '同意' } },
  ].map(more => task('1', 'PLAN_PUBLISH', more))
  const reply = await getCompletedList(query)
  expect(reply.success && reply.data.items.map(item => item.auditTypeId)).toEqual([
    'Adopt',
    'Adopt',
    'Reject',
    'Revoke',
    'Review',
  ])
})

it('decides as the signed-in person unless the decision names somebody', async () => {
  const decision = { operation: 1, taskIdList: ['t'], condition: { msg: null } } as const
  for (const userId of [undefined, 'other']) await opinionAudit({ ...decision, taskIdList: ['t'], userId })
  expect(server.asked.map(({ data }) => (data as { userId: string }).userId)).toEqual(['me', 'other'])
})

it('tells at once which task is decided, and has the rest read once after the last of several decisions', async () => {
  vi.useFakeTimers()
  const told: unknown[] = []
  const stops = [on('taskDecided', id => told.push(id)), on('inspectUpLoad', () => told.push('read'))]
  const decide = (id: string) => opinionAudit({ operation: 1, taskIdList: [id], condition: { msg: null } })
  for (const id of ['a', 'b']) {
    await decide(id)
    vi.advanceTimersByTime(1000)
  }
  server.broken = 'operationTask'
  await decide('c')
  server.broken = ''
  server.says = { success: false, message: '任务已挂起' }
  await decide('d')
  server.says = undefined
  expect(told).toEqual(['a', 'b'])
  vi.advanceTimersByTime(2000)
  expect(told).toEqual(['a', 'b', 'read'])
  // Its answer was lost, and what was read meanwhile may be older.
  server.history = { taskInfos: [{ id: 'e', variableMap: { operation: '同意' } }] }
  await deciding(1, { taskId: 'e', processInstanceId: 'p' }, null).others()
  vi.advanceTimersByTime(2000)
  expect(told.slice(3)).toEqual(['e', 'read'])
  for (const stop of stops) stop()
  vi.useRealTimers()
})

it.each([
  ['the own one', '周明远', ['8']],
  ["a colleague's", '顾长河', []],
])('knows a decision by what went out, whatever is written now: %s', async (_, name, traces) => {
  server.history = {
    activityInfos: [{ taskId: 't', users: [{ name }] }],
    taskInfos: [{ id: 't', variableMap: { operation: '拒绝', msg: '缺少勘察记录' } }],
  }
  const task = { taskId: 't', processInstanceId: 'p' }
  const earlier = deciding(8, task, '缺少勘察记录').build()
  const now = deciding(8, task, '缺少勘察记录和票卡')
  expect(earlier.success && (await now.traces(earlier.data))).toEqual(done(traces))
})

it.each([
  ['拒绝', '顾长河 拒绝'],
  ['撤销', '撤销'],
])(
  'says who came first, but not that an auditor has withdrawn an application: %s',
  async (operation, says) => {
    server.history = {
      activityInfos: [{ taskId: 't', users: [{ name: '顾长河' }] }],
      taskInfos: [{ id: 't', variableMap: { operation } }],
    }
    const decision = deciding(1, { taskId: 't', processInstanceId: 'p' }, null)
    expect(await decision.others()).toBe(`已由他人处理：${says}`)
  },
)
