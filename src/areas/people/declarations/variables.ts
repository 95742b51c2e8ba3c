import { get, post, withQuery } from '@/common/httpServiceZQ'
import { done, listOf, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { draftOf, dropDraft, keepDraft, partOf } from '@/composables/useDraft'
import {
  resultOf,
  withReview,
  type Declared,
  type DeclarationTask,
  type Exam,
  type Paper,
  type TaskRecord,
  type Variables,
} from './record'

const path = '/common-activiti/activiti/task'

export const getRecords = async ({
  processInstanceId,
  businessKey,
}: Pick<DeclarationTask, 'processInstanceId' | 'businessKey'>): Promise<Result<TaskRecord[]>> =>
  listOf(
    await get<TaskRecord[] | null>(
      withQuery(`${path}/getHiTaskVariables/processInstanceId/taskId/taskId`, {
        processInstanceId,
        taskId: businessKey,
      }),
    ),
  )

export async function getVariables(taskId: string): Promise<Result<Variables>> {
  const reply = await get<Variables | null>(withQuery(`${path}/getTaskVariables/taskId`, { taskId }))
  return reply.success ? done(reply.data ?? {}) : reply
}

const save = (record: TaskRecord): Promise<Result<unknown>> =>
  post(`${path}/saveTaskVariables`, { ...record })

// Every save sends all variables of the task: they are read just before, or two reviewers would undo each other.

async function changeReview(
  task: DeclarationTask,
  change: (variables: Variables) => Variables,
): Promise<Result<unknown>> {
  const records = await getRecords(task)
  if (!records.success) return records
  const record = records.data[0] ?? { taskId: task.taskInstanceId }
  return save({ ...record, variableMap: change(record.variableMap ?? {}) })
}
export const saveReview = (task: DeclarationTask, who: Declared, agrees: boolean, opinion = '') =>
  changeReview(task, variables => withReview(variables, who, agrees, opinion))
export const saveArrangement = (task: DeclarationTask, examArrangement: Exam) =>
  changeReview(task, variables => ({ ...variables, examArrangement }))

// --- exam papers stay on the phone until the server has them ------------------------------------------------------------

export const draftName = (taskId: string) => `declaration ${taskId}`
const paperName = (taskId: string, personId: string) => partOf(draftName(taskId), personId)

export const keepPaper = (taskId: string, personId: string, paper: Paper): Promise<void> =>
  keepDraft(paperName(taskId, personId), paper)
export const dropPapers = (taskId: string): Promise<void> => dropDraft(draftName(taskId))

export const papersOf = (taskId: string, people: Declared[]): Record<string, Paper> =>
  Object.fromEntries(
    people.flatMap(({ personId }) => {
      const paper = draftOf<Paper>(paperName(taskId, personId))
      return paper ? [[personId, paper]] : []
    }),
  )

/** Photos first, then the results that refer to them. */
export async function savePapers(
  taskId: string,
  papers: Record<string, Paper>,
  quiet = false,
): Promise<Result<unknown>> {
  const entries = Object.entries(papers)
  if (!entries.length) return done()
  for (const [personId, paper] of entries) {
    const kept = () => keepPaper(taskId, personId, paper)
    const sent = await uploadNew(paper.photos, 'IDENTITY_THREE_EXAM', { plain: true, quiet, kept })
    if (!sent.success) return sent
  }
  const variables = await getVariables(taskId)
  if (!variables.success) return variables
  const own = Object.fromEntries(entries.map(([personId, paper]) => [personId, resultOf(paper)]))
  const personTctpPermitResult = { ...variables.data.personTctpPermitResult, ...own }
  const saved = await save({ taskId, variableMap: { ...variables.data, personTctpPermitResult } })
  if (saved.success) await Promise.all(Object.keys(papers).map(id => dropDraft(paperName(taskId, id))))
  return saved
}
