import { get, post, withQuery } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { done, failed, listOf, refusalIn, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { deciding, operations } from '@/common/workflowTasks'
import { isSame } from '@/composables/changes'
import { draftOf, dropDraft, keepDraft, partOf } from '@/composables/useDraft'
import { ask } from '@/platform/ui'
import {
  resultOf,
  reviewOf,
  withReview,
  type Declared,
  type DeclarationTask,
  type Exam,
  type ExamResult,
  type Paper,
  type Review,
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
  post(`${path}/saveTaskVariables`, { ...record }, { quiet }).then(refusalIn)

// --- saving ---------------------------------------------------------------------------------------------------------------

/** One value among the variables of a task. */
interface Entry<T> {
  own: T
  /** Nothing while nobody has written it. */
  read: (variables: Variables) => T | undefined
  write: (variables: Variables) => Variables
  /** What may be written over: what the page showed, or what went out from here. */
  known: (T | undefined)[]
  /** Asked about any other value. */
  overrules: (theirs: T) => Promise<boolean> | boolean
}
interface Place {
  load: () => Promise<Result<Variables>>
  save: (variables: Variables) => Promise<Result<unknown>>
}
const mostSaves = 3

/**
 * Every save sends all variables of a task, and two people who save in the same moment undo each other. So all is read
 * back, and what is missing is saved again. Answers with what is there; nothing when it was saved but can't be read back.
 */
async function saveEntries<T>(
  { load, save }: Place,
  entries: Entry<T>[],
): Promise<Result<Entry<T>[] | undefined>> {
  if (!entries.length) return done(entries)
  let wanted = entries
  for (let saves = 0; ;) {
    const reply = await load()
    if (!reply.success) return saves ? done(undefined) : reply
    const variables = reply.data
    const missing = wanted.filter(({ own, read }) => !isSame(read(variables), own))
    if (!missing.length) return done(wanted)
    const disputed = missing.find(({ read, known }) =>
      [undefined, ...known].every(each => !isSame(read(variables), each)),
    )
    if (disputed) {
      const theirs = disputed.read(variables)!
      if (await disputed.overrules(theirs)) disputed.known.push(theirs)
      else wanted = wanted.filter(each => each !== disputed)
      // Answering took its time.
      continue
    }
    if (saves++ === mostSaves) return failed('unsent', '多人同时保存，您填写的内容没有保存成功，请重试')
    const saved = await save(missing.reduce((all, { write }) => write(all), variables))
    if (!saved.success) return saved
  }
}

/** The variables of the review. */
function reviewsOf(task: DeclarationTask): Place {
  let record: TaskRecord = { taskId: task.taskInstanceId }
  return {
    async load() {
      const records = await getRecords(task)
      if (!records.success) return records
      record = records.data[0] ?? record
      return done(record.variableMap ?? {})
    },
    save: variableMap => save({ ...record, variableMap }),
  }
}
/** What a colleague decided about the whole step is told. */
const decidingOn = ({ processInstanceId }: DeclarationTask, taskId: string) =>
  deciding(operations.approve, { taskId, processInstanceId }, null)
/** A finished task takes no more variables: whoever was slower reads who has finished it. */
const finishedBy = (task: DeclarationTask, taskId: string) => async () => {
  const theirs = await decidingOn(task, taskId).others()
  return theirs && `${theirs}，您填写的内容没有提交`
}

interface Reviewed extends Review {
  who: Declared
  /** What the page showed: whoever sees a colleague's review can change it. */
  seen?: Review
}
const told = ({ agrees, opinion }: Review) => [agrees ? '同意' : '驳回', opinion].filter(Boolean).join('：')

/** One person is found fit for a title, or not, and why. */
export const reviewing = (task: DeclarationTask): Operation<Reviewed> => ({
  async send({ who, seen, agrees, opinion }) {
    const own = { agrees, opinion }
    const reply = await saveEntries(reviewsOf(task), [
      {
        own,
        read: variables => reviewOf(variables, who),
        write: variables => withReview(variables, who, own),
        known: [seen],
        overrules: theirs =>
          ask({
            content: `审批结果已变更为“${told(theirs)}”，是否改为“${told(own)}”？`,
            confirmText: '更改',
            cancelText: '不更改',
          }),
      },
    ])
    return reply.success && reply.data?.length === 0 ? failed('unsent', '') : reply
  },
  before: () => [],
  traces: async ({ who, agrees, opinion }) =>
    valued(await getRecords(task), ([record]) =>
      isSame(reviewOf(record?.variableMap, who), { agrees, opinion }),
    ),
  others: decidingOn(task, task.taskInstanceId).others,
})

/** A step of the declaration is over. What belongs to it is saved before. */
const finishing = <W>(
  task: DeclarationTask,
  taskId: string,
  saving: {
    save: (what: W) => Promise<Result<unknown[] | undefined>>
    isSaved: (what: W, records: TaskRecord[]) => boolean
  },
): Operation<W> => {
  const { send, traces } = decidingOn(task, taskId)
  return {
    async send(what) {
      const saved = await saving.save(what)
      if (!saved.success) return saved
      // A finished task takes nothing more.
      if (!saved.data) return failed('unanswered', '')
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
    save: examArrangement =>
      saveEntries(reviewsOf(task), [
        {
          own: examArrangement,
          read: variables => variables.examArrangement,
          write: variables => ({ ...variables, examArrangement }),
          known: [],
          overrules: () => true,
        },
      ]),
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

type Papers = Record<string, Paper>

/** Photos first, then the results that refer to them. */
export async function uploadPapers(taskId: string, papers: Papers, quiet = false): Promise<Result<Papers>> {
  const among = quiet ? [] : Object.values(papers).flatMap(({ photos }) => photos)
  for (const [personId, paper] of Object.entries(papers)) {
    // A full phone has it until the app ends.
    const kept = () => keepPaper(taskId, personId, paper).catch(() => undefined)
    const sent = await uploadNew(paper.photos, 'IDENTITY_THREE_EXAM', { plain: true, quiet, kept, among })
    if (!sent.success) return sent
  }
  return done(papers)
}
async function saveResults(taskId: string, papers: Papers, quiet = false) {
  const entries = Object.entries(papers).map(([personId, paper]) => {
    const own = resultOf(paper)
    const sent = draftOf<ExamResult[]>(sentName(taskId, personId)) ?? []
    return {
      personId,
      own,
      sent,
      read({ personTctpPermitResult: results }: Variables) {
        const known = results?.[personId]
        return known?.examScore ? known : undefined
      },
      write: (variables: Variables) => ({
        ...variables,
        personTctpPermitResult: { ...variables.personTctpPermitResult, [personId]: own },
      }),
      // Nobody is asked about what is sent by itself: it waits for its writer.
      known: [paper.over, ...(quiet ? [] : sent)],
      overrules: (theirs: ExamResult) =>
        !quiet &&
        ask({
          content: `填写后，考试成绩已由他人更新为${theirs.examScore}分。是否改为您填写的${paper.examScore}分？`,
          confirmText: '用我填写的',
          cancelText: '用现在的',
        }),
    }
  })
  const place: Place = {
    load: () => getVariables(taskId, quiet),
    async save(variableMap) {
      for (const { personId, own, sent } of entries)
        if (variableMap.personTctpPermitResult?.[personId] === own)
          await keepDraft(sentName(taskId, personId), [...sent, own]).catch(() => undefined)
      return save({ taskId, variableMap }, quiet)
    },
  }
  const saved = await saveEntries(place, entries)
  if (!saved.success) return saved
  const settled = entries.filter(entry => saved.data && (!quiet || saved.data.includes(entry)))
  await dropPapers(
    taskId,
    settled.map(({ personId }) => personId),
  )
  if (!saved.data)
    for (const { personId } of entries)
      await keepPaper(taskId, personId, papers[personId]!).catch(() => undefined)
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
