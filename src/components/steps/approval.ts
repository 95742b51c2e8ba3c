import { same } from '@/common/code'
import { hasEnded, type History } from '@/common/workflowTasks'

export interface ApprovalStep {
  state: string
  /** Who handled it, and their photo when it was one person. */
  name: string
  photoId?: string
  operation: string
  remark: string
  time: string
  mark: 'passed' | 'refused' | 'current'
}

/** The steps of a process. The last one is under way unless the process has ended. */
export function stepsOf(history: History): ApprovalStep[] {
  const { activityInfos = [], taskInfos = [] } = history
  const ended = hasEnded(history)
  const steps = activityInfos.map<ApprovalStep>((activity, at) => {
    const task = taskInfos.find(each => same(each.id, activity.taskId))
    const { operation, msg } = task?.variableMap ?? {}
    const users = activity.users ?? []
    const said = operation === '同意' ? '审核通过' : operation || '审核中'
    return {
      state: activity.activityName ?? '',
      name: users.map(user => user.name).join('/') || '无',
      photoId: users.length === 1 ? users[0]!.photoId : undefined,
      operation: task ? said : '',
      remark: (operation && msg) || '',
      time: activity.endTime ?? '',
      mark: operation === '拒绝' ? 'refused' : ended || at < activityInfos.length - 1 ? 'passed' : 'current',
    }
  })
  // Its end is not a success.
  if (ended && steps.at(-2)?.mark === 'refused') steps.at(-1)!.mark = 'refused'
  return steps
}

/** Who refused it last, and why; nothing while it goes on, or when it was approved. */
export function refusalOf(history: History): string {
  const last = stepsOf(history).findLast(step => step.operation)
  if (last?.mark !== 'refused') return ''
  return `${last.name === '无' ? '' : last.name}驳回${last.remark && `：${last.remark}`}`
}
