import type { PageHandle } from '@/platform/pages'
import type { CodeLike } from './code'

// Pages that several places open, each with all that it takes.

type Opener = Pick<PageHandle, 'open'>

export const openPerson = ({ open }: Opener, personId?: CodeLike) => open('pages/comm/userInfo', { personId })

/** A plan, or one of its days. */
export const openPlan = ({ open }: Opener, planId?: CodeLike, periodType?: string) =>
  open('pages/quorlin/daily/dailyDetails', { planId, periodType })
/** What the form needs for deciding about a plan: 2 stands for a new one, 3 for another risk level. */
interface PlanAudit {
  type: 2 | 3
  taskId?: string
}
/** A plan that somebody has to approve. Whoever opens it with the task can decide there. */
export const openPlanApplication = ({ open }: Opener, ExamineId?: CodeLike, audit?: PlanAudit) =>
  open('pages/quorlin/daily/dailyDetails', { ExamineId, ...audit })

/** The record of an inspection, with the others of the same day's work. */
export const openInspection = ({ open }: Opener, { id, planId }: { id?: CodeLike; planId?: CodeLike }) =>
  open('pages/quorlin/lookCheckRecord', { paramet: { id, planId } })

interface ViolationQuery {
  id?: CodeLike
  /** The violator whose part in it is meant. */
  personId?: CodeLike
  /** From which list of concerns. */
  selTab?: number
  /** A task about it. */
  taskInstanceId?: string
  processInstanceId?: string
  /** 1 for an appeal, whose task comes along. */
  type?: 1
  paramet?: object
}
export const openViolation = ({ open }: Opener, query: ViolationQuery) =>
  open('pages/comm/illegalDetails', { ...query })

interface RecordQuery {
  id?: CodeLike
  /** 1 for an application, 0 for what was admitted. */
  type?: 0 | 1
  /** How the application stands: 0 waits, 1 is done, 2 was refused. */
  num?: number
  processInstanceId?: string
}
export const openCompany = (
  { open }: Opener,
  query: RecordQuery & { key?: string; useCompanyCommandId?: boolean },
) => open('pages/comm/contractorDetail', { ...query })
export const openTeam = ({ open }: Opener, query: RecordQuery & { key?: string; defineKey?: string }) =>
  open('pages/comm/ranksDetail', { ...query })
