import { same } from '@/common/code'
import { read } from '@/common/storage'
import { done, type Result } from '@/common/result'
import { getCompletedList, getTodoList, type WorkflowTask } from '@/common/workflowTasks'
import type { State, Tone } from '@/components/card/fields'
import type { Next, PagedListOf, Rows } from '@/composables/usePagedList'
import { usePage } from '@/platform/pages'

/** A page of the tasks of one kind of process: those that wait for the user, or those that he has done. */
export async function getTasks<T extends WorkflowTask>(
  processDefineKey: string,
  finished: boolean,
  { page, size }: Next,
): Promise<Result<Rows<T>>> {
  const ask = finished ? getCompletedList : getTodoList
  const reply = await ask({ processDefineKey, userId: read('zqUserId'), page, size })
  return reply.success ? done({ rows: reply.data.items as T[], total: reply.data.total }) : reply
}

/** A task leaves those that wait as soon as it is decided, here or on a page of its own. */
export function dropDecided<T extends object>(list: () => PagedListOf<T> | undefined): void {
  usePage().on('taskDecided', decided => {
    const task = list()?.rows.find(
      ({ taskInstanceId, auditType }: Partial<WorkflowTask>) => !auditType && same(taskInstanceId, decided),
    )
    if (task) list()!.drop(task)
  })
}

const tones: Record<string, Tone> = { Adopt: 'good', Reject: 'bad', Review: 'warn' }
/** What became of a task; nothing while it waits for the user. */
export const taskState = ({
  auditType,
  auditTypeId,
}: Pick<WorkflowTask, 'auditType' | 'auditTypeId'>): State | undefined =>
  auditType ? { text: auditType, tone: tones[auditTypeId ?? ''] } : undefined
