import { get, post, withQuery } from '@/common/httpServiceZQ'
import { codeText, same, type CodeLike } from './code'
import { batchGetCommands, flatCommand, type Command } from './commands'
import { emit } from './events'
import { groupBy } from './public/lists'
import { done, refusalIn, together, type Result } from './result'
import { personInfo } from './session'
import { read } from './storage'

/** Task of a business process, with the record that the process is about. */
export interface WorkflowTask<D = Record<string, unknown>> {
  personID?: string
  personName?: string
  personPhotoId?: string
  processDefineKey: string
  processInstanceId: string
  activityId?: string
  taskDefineKey?: string
  taskInstanceId: string
  taskStartTime?: string
  taskEndTime?: string
  myTaskEndTime?: string
  businessKey: string
  startedBy?: string
  startedByPersonId?: string
  startedByName?: string
  startedByPhotoId?: string
  auditType?: '已通过' | '已拒绝' | '已撤销' | '审核中'
  auditTypeId?: 'Adopt' | 'Reject' | 'Revoke' | 'Review'
  data: D & { id?: string }
}

interface TaskQuery {
  processDefineKey: string
  userId?: string
  before?: string
  aftere?: string
  page: number
  size: number
}

interface ServerTask {
  user?: { id?: string; name?: string; photoId?: string }
  procDefKey: string
  procInstId: string
  activityId?: string
  taskDefKey?: string
  taskId: string
  startTime?: string
  endTime?: string
  myTaskEndTime?: string
  startUserId?: string
  businessKey: string
  taskLocalVariables?: { operation?: string }
}

const outcome = ({
  endTime,
  taskLocalVariables,
}: ServerTask): Pick<WorkflowTask, 'auditType' | 'auditTypeId'> => {
  if (!endTime) return { auditType: '审核中', auditTypeId: 'Review' }
  const operation = taskLocalVariables?.operation
  if (!taskLocalVariables || operation === '同意') return { auditType: '已通过', auditTypeId: 'Adopt' }
  if (operation === '拒绝') return { auditType: '已拒绝', auditTypeId: 'Reject' }
  return { auditType: '已撤销', auditTypeId: 'Revoke' }
}

/** The records behind tasks, one request for each kind. */
async function commandsOf(
  tasks: ServerTask[],
  kindOf: (task: ServerTask) => string,
): Promise<Result<Command[]>> {
  const found = await together<Command[][]>(
    ...groupBy(tasks, kindOf).map(group =>
      batchGetCommands(
        kindOf(group[0]!),
        group.map(task => task.businessKey),
      ),
    ),
  )
  return found.success ? done(found.data.flat()) : found
}

async function list(requestType: 'BACKLOG' | 'HAVE_FINISHED', query: TaskQuery) {
  const reply = await post<{ items?: ServerTask[]; total?: number }>('/common-activiti/activiti/task/page', {
    afterDate: query.aftere,
    beforeDate: query.before,
    page: query.page,
    procDefKey: query.processDefineKey,
    requestType,
    size: query.size,
    userId: query.userId ?? read('zqUserId'),
  })
  if (!reply.success) return reply
  const all = reply.data?.items ?? []
  const tasks = requestType === 'BACKLOG' ? all.slice(0, 500) : all
  const found = await commandsOf(tasks, task => task.procDefKey)
  if (!found.success) return found
  const commands = found.data
  const items = tasks.map((task): WorkflowTask => {
    const record = commands.find(command => same(command.id, task.businessKey))
    const { id, name, photoId } = task.user ?? {}
    return {
      personID: id,
      personName: name,
      personPhotoId: photoId,
      startedByPersonId: id,
      startedByName: name,
      startedByPhotoId: photoId,
      processDefineKey: task.procDefKey,
      processInstanceId: task.procInstId,
      taskDefineKey: task.taskDefKey,
      taskInstanceId: task.taskId,
      taskStartTime: task.startTime,
      businessKey: task.businessKey,
      startedBy: task.startUserId,
      ...(requestType === 'BACKLOG'
        ? { activityId: task.activityId }
        : { taskEndTime: task.endTime, myTaskEndTime: task.myTaskEndTime, ...outcome(task) }),
      data: record ? flatCommand(record) : {},
    }
  })
  return done({ items, total: reply.data?.total ?? items.length })
}

export const getTodoList = (query: TaskQuery) => list('BACKLOG', query)
export const getCompletedList = (query: TaskQuery) => list('HAVE_FINISHED', query)

export const operations = { approve: 1, withdraw: 4, reject: 8 } as const

/** A task, or the whole process when it is withdrawn. */
export interface DecidedTask {
  taskId?: string
  processInstanceId?: string
}

export interface Decision {
  operation: (typeof operations)[keyof typeof operations]
  taskIdList: string[]
  condition: { msg: string | null }
  userId?: string
  groundwireCount?: string
  businessKeyList?: string[]
}

let reading: ReturnType<typeof setTimeout> | undefined
/** What a decision changes elsewhere is read once, after the last of several: none waits behind that. */
function readLater() {
  clearTimeout(reading)
  reading = setTimeout(() => emit('inspectUpLoad'), 1500)
}
/** Who withdraws an application knows no task of it. */
function tellDecided(taskId?: string) {
  if (taskId) emit('taskDecided', taskId)
  readLater()
}

export async function opinionAudit(decision: Decision): Promise<Result<unknown>> {
  clearTimeout(reading)
  const reply = refusalIn(
    await post('/common-activiti/activiti/task/operationTask', {
      ...decision,
      userId: decision.userId ?? read('zqUserId'),
    }),
  )
  if (reply.success) tellDecided(decision.taskIdList[0])
  else readLater()
  return reply
}

interface Activity {
  users?: { name?: string; photoId?: string }[]
  activityName?: string
  activityType?: string
  endTime?: string
  taskId?: CodeLike
}
/** Who has handled an application, and what they decided. */
export interface History {
  activityInfos?: Activity[]
  taskInfos?: { id?: CodeLike; variableMap?: { operation?: string; msg?: string } }[]
}

export const getHistory = async (
  processInstanceId: string,
  options?: { quiet: boolean },
): Promise<Result<History>> => {
  const path = '/common-activiti/activiti/task/historicQuery/processInstanceId'
  const reply = await get<History | undefined>(withQuery(path, { processInstanceId }), {}, options)
  return reply.success ? done(reply.data ?? {}) : reply
}
export const hasEnded = ({ activityInfos = [] }: History): boolean =>
  activityInfos.at(-1)?.activityType === 'endEvent'

const lastTask = ({ activityInfos = [] }: History) =>
  activityInfos.findLast(each => each.activityType !== 'endEvent')?.taskId
/** How a task was decided, in which words and by whom; nothing as long as it waits. The last one tells how the process ended. */
function decisionIn(history: History, taskId: CodeLike = lastTask(history)) {
  const { activityInfos = [], taskInfos = [] } = history
  const { operation, msg } = taskInfos.find(each => same(each.id, taskId))?.variableMap ?? {}
  const { users = [] } = activityInfos.find(each => same(each.taskId, taskId)) ?? {}
  return operation ? { operation, msg, names: users.flatMap(({ name }) => name ?? []) } : undefined
}

const isVerdict = (operation = '') => ['同意', '拒绝'].includes(operation)

/** What `useSend` needs to decide about a task: another person's decision, or another opinion, is not this one. */
export function deciding(
  operation: Decision['operation'],
  { taskId, processInstanceId = '' }: DecidedTask,
  msg: string | null,
  more?: Partial<Decision>,
) {
  const withdraws = operation === operations.withdraw
  const decision: Decision = {
    operation,
    taskIdList: [(withdraws ? processInstanceId : taskId) ?? ''],
    condition: { msg },
    ...more,
  }
  type Decided = NonNullable<ReturnType<typeof decisionIn>>
  const isSent = (decided: Decided, { operation: sent, condition }: Decision) =>
    decided.names.includes(personInfo()?.name ?? '') &&
    decided.operation === (sent === operations.approve ? '同意' : '拒绝') &&
    (decided.msg || '') === (condition.msg || '')
  const isWithdrawn = (history: History) => hasEnded(history) && !isVerdict(decisionIn(history)?.operation)
  const history = async () =>
    processInstanceId ? getHistory(processInstanceId, { quiet: true }) : done<History>({})
  return {
    build: () => done(decision),
    send: opinionAudit,
    /** It stands among the tasks that wait. */
    before: () => [],
    async traces(sent = decision): Promise<Result<string[]>> {
      // An earlier one can have been about another task.
      if (!same(sent.taskIdList[0], decision.taskIdList[0])) return done([])
      const reply = await history()
      if (!reply.success) return reply
      const decided = decisionIn(reply.data, taskId)
      const there = withdraws ? isWithdrawn(reply.data) : decided && isSent(decided, sent)
      if (there) tellDecided(taskId)
      return done(there ? [String(sent.operation)] : [])
    },
    /** Nobody decides twice. */
    makes: true,
    async others(): Promise<string | undefined> {
      const reply = await history()
      const decided = reply.success ? decisionIn(reply.data, withdraws ? undefined : taskId) : undefined
      if (decided || (reply.success && hasEnded(reply.data))) tellDecided(taskId)
      if (!decided) return undefined
      // A task that was withdrawn names those who should have decided.
      const names = isVerdict(decided.operation) ? decided.names.join('、') : ''
      const theirs = [names, decided.operation].filter(Boolean).join(' ')
      return `已由他人处理：${theirs}${msg ? '，您填写的意见没有提交' : ''}`
    },
  }
}

/** Whether nobody has decided about it yet, as far as it is known. */
export async function isOpen({ taskId, processInstanceId }: DecidedTask): Promise<boolean> {
  const history = processInstanceId ? await getHistory(processInstanceId) : undefined
  return !history?.success || (!hasEnded(history.data) && !decisionIn(history.data, taskId))
}

// --- what the user applied for -----------------------------------------------------------------------------------

export interface Application {
  id: string
  processDefineKey: string
  processInstanceId: string
  auditType: NonNullable<WorkflowTask['auditType']>
  /** Form values and their texts. */
  data: Record<string, unknown> & { id: string }
}

/**
 * The processes of one page that the user started, of the given kinds; `fetchAs` names the kind that keeps their forms. The
 * page holds others too, unless `only` names the kinds.
 */
export async function getApplications(
  page: number,
  size: number,
  fetchAs: Record<string, string>,
  only: string[] | null = null,
): Promise<Result<{ items: Application[]; last: boolean }>> {
  const reply = await post<{ items?: ServerTask[] }>('/common-activiti/activiti/task/page', {
    userId: personInfo()?.id,
    requestType: 'ALL_APPLY',
    page,
    size,
    operationList: null,
    procDefKeyList: only,
  })
  if (!reply.success) return reply
  const all = reply.data?.items ?? []
  const tasks = all.filter(task => fetchAs[task.procDefKey])
  const found = await commandsOf(tasks, task => fetchAs[task.procDefKey]!)
  if (!found.success) return found
  const items = tasks.flatMap((task): Application[] => {
    const command = found.data.find(each => same(each.id, task.businessKey))
    if (!command) return []
    const data = flatCommand(command)
    return [
      {
        id: data.id,
        processDefineKey: task.procDefKey,
        processInstanceId: codeText(data.processInstanceId as CodeLike) || task.procInstId,
        auditType: outcome(task).auditType!,
        data,
      },
    ]
  })
  return done({ items, last: all.length < size })
}
