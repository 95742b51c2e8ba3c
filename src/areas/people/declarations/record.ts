import { codeText, type CodeLike } from '@/common/code'
import type { MediaItem } from '@/common/media'
import type { WorkflowTask } from '@/common/workflowTasks'

/** The three kinds of people whom work tickets need. */
export const titles = { DIRECTOR: '负责人', SIGNER: '签发人', LICENSOR: '许可人' } as const
export type Title = keyof typeof titles

/** Somebody declared for a title. Whoever is declared for two stands in the declaration twice. */
export interface Declared {
  personId: string
  title: Title
  personName?: string
  personGroupName?: string
  specialities?: string[]
  workTypes?: string[]
  tctpQualification?: { trainAttachmentId?: string }
}

/** A declaration as the lists hand it to its page. */
export interface DeclarationTask extends Partial<
  Pick<WorkflowTask, 'activityId' | 'auditType' | 'auditTypeId' | 'startedByPersonId' | 'startedByName'>
> {
  processInstanceId: string
  /** The declaration itself. */
  businessKey: string
  taskInstanceId: string
  data: { groupName?: string; tctpCount?: number; tctps?: Declared[] }
}

type Mode = 'review' | 'appointment' | 'reading'
export const modeOf = ({ activityId }: Pick<DeclarationTask, 'activityId'>): Mode =>
  activityId === 'userTask1' ? 'review' : activityId === 'userTask3' ? 'appointment' : 'reading'

// --- what reviewers write into the variables of a task ----------------------------------------------------------------

export interface ExamResult {
  examScore: string
  examQualified: boolean
  examAttachmentIds: string[]
  personType: boolean
  director: boolean
  licensor: boolean
  signer: boolean
}
export interface Exam {
  mode: string
  date: string
  address: string
}
type ByPerson<T> = Record<string, T>
type Lower = Lowercase<Title>

export type Variables = { [T in Lower as `${T}TctpPermitResult`]?: ByPerson<boolean | number> } & {
  /** Why somebody was refused. */
  [T in Lower as `${T}TctpPermitOpinion`]?: ByPerson<string>
} & {
  personTctpPermitResult?: ByPerson<ExamResult>
  examArrangement?: Exam
  operation?: string
}
/** The variables of one task of the process: those of the review come first, those of the appointment second. */
export interface TaskRecord {
  taskId: string
  variableMap?: Variables
}

const lower = (title: Title) => title.toLowerCase() as Lower
const reviewKey = (title: Title) => `${lower(title)}TctpPermitResult` as const
const opinionKey = (title: Title) => `${lower(title)}TctpPermitOpinion` as const

/** Whether somebody is fit for the title, and why not. */
export interface Review {
  agrees: boolean
  opinion: string
}

/** What was found of somebody for the title; nothing while nobody has looked. */
export function reviewOf(
  variables: Variables | undefined,
  { personId, title }: Declared,
): Review | undefined {
  const result = variables?.[reviewKey(title)]?.[personId]
  if (result === undefined || result === null) return undefined
  return { agrees: Number(result) === 1, opinion: variables?.[opinionKey(title)]?.[personId] ?? '' }
}

/** Writes one person's review between those of the others. */
export const withReview = (
  variables: Variables,
  { personId, title }: Declared,
  { agrees, opinion }: Review,
): Variables => ({
  ...variables,
  [reviewKey(title)]: { ...variables[reviewKey(title)], [personId]: agrees },
  [opinionKey(title)]: { ...variables[opinionKey(title)], [personId]: opinion },
})

/** Ninety points pass. */
export const isPassed = (score: CodeLike): boolean => Number.parseFloat(codeText(score)) >= 90

/** An exam's result as it is entered. One exam counts for every title that somebody is declared for. */
export interface Paper {
  mode: string
  examScore: string
  photos: MediaItem[]
  /** What the server had of it when it was entered: a colleague may examine the same person. */
  over?: ExamResult
}

export function resultOf({ examScore, photos }: Omit<Paper, 'mode'>): ExamResult {
  const passed = isPassed(examScore)
  return {
    examScore,
    examQualified: passed,
    examAttachmentIds: photos.map(photo => photo.fileId!),
    personType: passed,
    director: passed,
    licensor: passed,
    signer: passed,
  }
}

// --- how a declaration stands -----------------------------------------------------------------------------------------

type Standing = '待审核' | '已审核' | '已驳回' | '待评聘' | '已评聘'

export interface Candidate extends Declared {
  standing: string
  /** Entered here, and not on the server yet. */
  unsaved: boolean
  review?: Review
  result?: ExamResult
  paper?: Paper
}

/** What became of the whole declaration. */
type Outcome = Pick<WorkflowTask, 'auditType' | 'auditTypeId'>

/** Where everybody stands; who was refused is not examined. */
export function candidatesOf(
  declared: Declared[],
  mode: Mode,
  records: TaskRecord[],
  results: ByPerson<ExamResult> = records[1]?.variableMap?.personTctpPermitResult ?? {},
  papers: ByPerson<Paper> = {},
  outcome?: Outcome,
): Candidate[] {
  const reviews = records[0]?.variableMap
  const isExamined = mode === 'appointment' || (mode === 'reading' && records.length > 1)
  const standingOf = (each: Declared): Standing => {
    const agreed = reviewOf(reviews, each)?.agrees
    if (agreed === false) return '已驳回'
    if (isExamined) return results[each.personId]?.examScore || papers[each.personId] ? '已评聘' : '待评聘'
    return agreed ? '已审核' : '待审核'
  }
  /** Nobody waits any more once the whole was refused, and nothing counts that was withdrawn. */
  const isSettled = (standing: Standing) =>
    outcome?.auditTypeId === 'Revoke' || (outcome?.auditTypeId === 'Reject' && standing.startsWith('待'))
  const shownOf = (standing: Standing) => (isSettled(standing) ? outcome!.auditType! : standing)
  return declared
    .map(each => ({
      ...each,
      standing: shownOf(standingOf(each)),
      unsaved: !!papers[each.personId],
      review: reviewOf(reviews, each),
      result: results[each.personId],
      paper: papers[each.personId],
    }))
    .filter(({ standing }) => mode !== 'appointment' || standing !== '已驳回')
}

/** What a finished declaration came to, by the operation that ended it. */
export const outcomes: Record<string, Outcome> = {
  同意: { auditType: '已通过', auditTypeId: 'Adopt' },
  拒绝: { auditType: '已拒绝', auditTypeId: 'Reject' },
  撤回: { auditType: '已撤销', auditTypeId: 'Revoke' },
  '': { auditType: '审核中', auditTypeId: 'Review' },
}
