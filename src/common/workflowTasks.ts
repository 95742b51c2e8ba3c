import { get, post, withQuery } from '@/common/httpServiceZQ'
import { codeText, same, type CodeLike } from './code'
import { groupBy } from './public/lists'
import { done, type Result } from './result'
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

export interface TaskQuery {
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

const planProcesses = [
  'PLAN_PUBLISH',
  'PLAN_RISKLEVEL_CHANGES',
  'WEEKLY_PLAN_PUBLISH',
  'TIMELY_PLAN_PUBLISH',
  'DAILY_PLAN_PUBLISH',
  'BATCH_PLAN_PUBLISH',
  'PLAN_INSPECTION_ARRANGE',
  'WEEKLY_PLAN_INSPECTION_ARRANGE',
  'VIOLATION_APPEAL',
  'VIOLATION_CORRECT',
  'TICKET_SIGN',
]

const commandsPath = (defineKey: string) =>
  `/${planProcesses.includes(defineKey) ? 'quv-pla' : 'quv-otp'}/commons/process_defines/defineKey/commands`

interface Command {
  id: CodeLike
  command?: Record<string, unknown>
  viewMap?: Record<string, unknown>
  [member: string]: unknown
}

/** A command as one record: its own members lie over those for display. */
export const flatCommand = ({
  command,
  viewMap,
  ...rest
}: Command): Record<string, unknown> & { id: string } => ({
  ...rest,
  ...viewMap,
  ...command,
  id: codeText(rest.id),
})

export async function batchGetCommands(defineKey: string, ids: string[]): Promise<Result<Command[]>> {
  const path = withQuery(`${commandsPath(defineKey)}/_batch/_get`, { _method: 'put', defineKey })
  return post<Command[]>(path, ids)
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
  const all = reply.data.items ?? []
  const tasks = requestType === 'BACKLOG' ? all.slice(0, 500) : all
  const groups = groupBy(tasks, task => task.procDefKey)
  const found = await Promise.all(
    groups.map(group =>
      batchGetCommands(
        group[0]!.procDefKey,
        group.map(task => task.businessKey),
      ),
    ),
  )
  const failure = found.find(each => !each.success)
  if (failure && !failure.success) return failure
  const commands = found.flatMap(each => (each.success ? each.data : []))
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
  return done({ items, total: reply.data.total ?? items.length })
}

export const getTodoList = (query: TaskQuery) => list('BACKLOG', query)
export const getCompletedList = (query: TaskQuery) => list('HAVE_FINISHED', query)

export const operations = { approve: 1, withdraw: 4, reject: 8 } as const

export interface Decision {
  operation: (typeof operations)[keyof typeof operations]
  taskIdList: string[]
  condition: { msg: string | null }
  userId?: string
  groundwireCount?: string
  businessKeyList?: string[]
}

export const opinionAudit = (decision: Decision): Promise<Result<unknown>> =>
  post('/common-activiti/activiti/task/operationTask', {
    ...decision,
    userId: decision.userId ?? read('zqUserId'),
  })

export const getCommand = (defineKey: string, commandId: string) =>
  get<Command>(withQuery(`${commandsPath(defineKey)}/commandId`, { commandId, defineKey }))

export const updatePlanPublishCommand = (commandId: string, command: object): Promise<Result<unknown>> =>
  post(
    withQuery(`${commandsPath('PLAN_PUBLISH')}/commandId`, {
      commandId,
      defineKey: 'PLAN_PUBLISH',
      _method: 'put',
    }),
    {
      ...command,
    },
  )
