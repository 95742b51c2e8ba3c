import { get, post, withQuery } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { done, listOf, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { deciding, operations } from '@/common/workflowTasks'
import { isSame } from '@/composables/changes'
import { draftOf, dropDraft, keepDraft, partOf } from '@/composables/useDraft'
import { ask } from '@/platform/ui'
import {
  opinionOf,
  resultOf,
  reviewOf,
  withReview,
  type Declared,
  type DeclarationTask,
  type Exam,
  type ExamResult,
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

export async function getVariables(taskId: string, quiet = false): Promise<Result<Variables>> {
  const asked = withQuery(`${path}/getTaskVariables/taskId`, { taskId })
  const reply = await get<Variables | null>(asked, {}, { quiet })
  return reply.success ? done(reply.data ?? {}) : reply
}

const save = (record: TaskRecord, quiet = false): Promise<Result<unknown>> =>
  post(`${path}/saveTaskVariables`, { ...record }, { quiet })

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
/** What a colleague decided about the whole step is told. */
const decidingOn = ({ processInstanceId }: DeclarationTask, taskId: string) =>
  deciding(operations.approve, { taskId, processInstanceId }, null)
/** A finished task takes no more variables: whoever was slower reads who has finished it. */
const finishedBy = (task: DeclarationTask, taskId: string) => async () => {
  const theirs = await decidingOn(task, taskId).others()
  return theirs && `${theirs}，您填写的内容没有提交`
}

interface Review {
  who: Declared
  agrees: boolean
  opinion: string
}
/** One person is found fit for a title, or not, and why. */
export const reviewing = (task: DeclarationTask): Operation<Review> => ({
  send: ({ who, agrees, opinion }) =>
    changeReview(task, variables => withReview(variables, who, agrees, opinion)),
  before: () => [],
  traces: async ({ who, agrees, opinion }) =>
    valued(
      await getRecords(task),
      ([record]) =>
        reviewOf(record?.variableMap, who) === agrees && opinionOf(record?.variableMap, who) === opinion,
    ),
  others: decidingOn(task, task.taskInstanceId).others,
})

/** A step of the declaration is over. What belongs to it is saved before. */
const finishing = <W>(
  task: DeclarationTask,
  taskId: string,
  saving: {
    save: (what: W) => Promise<Result<unknown>>
    isSaved: (what: W, records: TaskRecord[]) => boolean
  },
): Operation<W> => {
  const { send, traces } = decidingOn(task, taskId)
  return {
    async send(what) {
      const saved = await saving.save(what)
      if (!saved.success) return saved
      return send({ operation: operations.approve, taskIdList: [taskId], condition: { msg: null } })
    },
    before: () => [],
    async traces(what) {
      const decided = await traces()
      if (!decided.success || !decided.data.length) return decided
      return valued(await getRecords(task), records => saving.isSaved(what, records))
    },
    others: finishedBy(task, taskId),
  }
}
export const startingExam = (task: DeclarationTask, taskId: string): Operation<Exam> =>
  finishing(task, taskId, {
    save: examArrangement => changeReview(task, variables => ({ ...variables, examArrangement })),
    isSaved: (exam, [record]) => isSame(record?.variableMap?.examArrangement, exam),
  })

// --- exam papers stay on the phone until the server has them ------------------------------------------------------------

export const draftName = (taskId: string) => `declaration ${taskId}`
const paperName = (taskId: string, personId: string) => partOf(draftName(taskId), personId)

export const keepPaper = (taskId: string, personId: string, paper: Paper): Promise<void> =>
  keepDraft(paperName(taskId, personId), paper)
/** Gives up what is kept of a task, or of some of its people. */
export const dropPapers = async (taskId: string, people?: string[]): Promise<void> =>
  void (await Promise.all((people?.map(id => paperName(taskId, id)) ?? [draftName(taskId)]).map(dropDraft)))

export const papersOf = (taskId: string, people: Declared[]): Record<string, Paper> =>
  Object.fromEntries(
    people.flatMap(({ personId }) => {
      const paper = draftOf<Paper>(paperName(taskId, personId))
      return paper ? [[personId, paper]] : []
    }),
  )

/** What went out of a person's results: an answer can get lost, and the next result then comes over one's own. */
const sentName = (taskId: string, personId: string) => partOf(paperName(taskId, personId), 'sent')

/** Which of two results of a person counts. Nobody is asked about what is sent by itself: it waits for its writer. */
async function isWanted(
  { examScore, over }: Paper,
  theirs: ExamResult | undefined,
  own: ExamResult,
  sent: ExamResult[],
  quiet: boolean,
) {
  if (!theirs?.examScore || [over, own, ...(quiet ? [] : sent)].some(each => isSame(theirs, each)))
    return true
  const content = `填写后，考试成绩已由他人更新为${theirs.examScore}分。是否改为您填写的${examScore}分？`
  return !quiet && (await ask({ content, confirmText: '用我填写的', cancelText: '用现在的' }))
}

type Papers = Record<string, Paper>

/** Photos first, then the results that refer to them. */
export async function uploadPapers(taskId: string, papers: Papers, quiet = false): Promise<Result<Papers>> {
  for (const [personId, paper] of Object.entries(papers)) {
    const kept = () => keepPaper(taskId, personId, paper)
    const sent = await uploadNew(paper.photos, 'IDENTITY_THREE_EXAM', { plain: true, quiet, kept })
    if (!sent.success) return sent
  }
  return done(papers)
}
async function saveResults(taskId: string, papers: Papers, quiet = false): Promise<Result<unknown>> {
  const entries = Object.entries(papers)
  if (!entries.length) return done()
  const variables = await getVariables(taskId, quiet)
  if (!variables.success) return variables
  const personTctpPermitResult = { ...variables.data.personTctpPermitResult }
  const settled: string[] = []
  for (const [personId, paper] of entries) {
    const own = resultOf(paper)
    const name = sentName(taskId, personId)
    const sent = draftOf<ExamResult[]>(name) ?? []
    const counts = await isWanted(paper, personTctpPermitResult[personId], own, sent, quiet)
    if (counts) {
      personTctpPermitResult[personId] = own
      await keepDraft(name, [...sent, own]).catch(() => undefined)
    }
    if (counts || !quiet) settled.push(personId)
  }
  const saved = await save({ taskId, variableMap: { ...variables.data, personTctpPermitResult } }, quiet)
  if (saved.success) await dropPapers(taskId, settled)
  return saved
}
/** Nobody waits for it, and nobody is asked. */
export async function savePapers(taskId: string, papers: Papers): Promise<void> {
  const sent = await uploadPapers(taskId, papers, true)
  if (sent.success) await saveResults(taskId, papers, true)
}

const hold = ({ personTctpPermitResult: known = {} }: Variables, papers: Papers) =>
  Object.entries(papers).every(([id, paper]) => isSame(known[id], resultOf(paper)))
export const savingResults = (task: DeclarationTask, taskId: string): Operation<Papers> => ({
  send: papers => saveResults(taskId, papers),
  before: () => [],
  traces: async papers => valued(await getVariables(taskId), variables => hold(variables, papers)),
  others: finishedBy(task, taskId),
})
export const appointing = (task: DeclarationTask, taskId: string): Operation<Papers> =>
  finishing(task, taskId, {
    save: papers => saveResults(taskId, papers),
    isSaved: (papers, records) => hold(records[1]?.variableMap ?? {}, papers),
  })
