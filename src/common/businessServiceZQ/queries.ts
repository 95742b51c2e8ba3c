import { asCode, type Code } from '@/common/code'
import {
  get,
  getFileUrl,
  post,
  withQuery,
  type Options,
  type QueryValue,
  type RequestData,
} from '@/common/httpServiceZQ'
import { dealZqTime, formatDate } from '@/common/public/dates'
import { riskLevelText } from '@/common/public/text'
import type { DailyPlan, Plan } from '@/common/records'
import { done, failed, foundOf, listOf, type Result } from '@/common/result'
import { personInfo, signedInAccount } from '@/common/session'
import { read } from '@/common/storage'
import { today } from '@/platform/clock'

const quietly: RequestData = { noErrorMessage: '1' }

/** One line for each question: the path and what goes into its query. The caller says whether a failure is shown. */
export const asks =
  <T, A extends unknown[]>(
    path: string,
    query: (...given: A) => Record<string, QueryValue>,
    data: RequestData = {},
  ) =>
  (...given: [...A, options?: Options]): Promise<Result<T>> =>
    get<T>(withQuery(path, query(...(given as unknown as A))), data, given[query.length] as Options)

const asksForList = <T, A extends unknown[]>(
  path: string,
  query: (...given: A) => Record<string, QueryValue>,
): ((...given: [...A, options?: Options]) => Promise<Result<T[]>>) => {
  const ask = asks<T[] | null, A>(path, query)
  return async (...given) => listOf(await ask(...given))
}

const ownDays = (days: number) => ({ personId: personInfo()?.id, date: formatDate(today()), days })

export const getPlans = asksForList<DailyPlan, [number]>('/quv-pla/persons/personId/plans', ownDays)
export const getInspections = asksForList<Record<string, unknown>, [number]>(
  '/quv-pla/persons/personId/inspections',
  ownDays,
)

const byPlan = (planId: string) => ({ planId })
/** A plan, or a day of one, that the server may not have. */
const asksForPlan = <T = Plan>(path: string, data?: RequestData) => {
  const ask = asks<T | undefined, [string]>(path, byPlan, data)
  return async (planId: string, options?: Options): Promise<Result<T>> => foundOf(await ask(planId, options))
}
export const getPlanInfo = asksForPlan('/quv-pla/plans/planId', quietly)
export const getPlanState = asksForPlan('/quv-pla/plans/planId')
export const getPlanData = asksForPlan<Record<string, unknown>>('/quv-pla/extra/plans/planId', quietly)
export interface Worker {
  personId: string
  personName: string
  personGroupPathName?: string
  [member: string]: unknown
}
/** How the day's start was located. */
export const getPlanExtend = asks<{ startPositionType?: string } | null, [string]>(
  '/quv-pla/plans/planId/extend',
  byPlan,
)
export const getPlanWorkers = asksForList<Worker, [string]>('/quv-pla/plans/planId/workers', byPlan)
export const getPlanRisks = asksForList<{ riskId: string }, [string]>('/quv-pla/plans/planId/risks', byPlan)
export const getBatchRisk = (ids: string[]): Promise<Result<Record<string, unknown>[]>> =>
  post('/quv-pla/risks/_batch/_get?_method=put', ids)

export const getInspectors = asksForList<Record<string, unknown>, [string, string]>(
  '/quv-pla/inspections/inspectionId/inspectors',
  (inspectionId, date) => ({ inspectionId, date }),
)
export const getFileInfo = asks<{ fileType?: string; fileUrl?: string; fileName?: string }, [string]>(
  '/file-server/file/fileId',
  fileId => ({ fileId }),
  quietly,
)
export const addFeedback = (feedback: object): Promise<Result<unknown>> =>
  post('/commons-feedback/add', { ...feedback })

// --- home tab ----------------------------------------------------------------------------------------------------

interface ExposedPair {
  violation?: { remark?: string; attachmentIds?: string[]; [member: string]: unknown }
  violator?: { personName?: string; commitTime?: string; [member: string]: unknown }
}
interface Exposure extends ExposedPair {
  personName: string
  violationDate: string
  description: string
  imagePath?: string
}

export async function getNewExposure(groupId: string | undefined): Promise<Result<Exposure[]>> {
  const path = withQuery('/quv-pla/extra/violators/_exposure', { groupId, lastDays: 1, limit: 6 })
  const reply = listOf(await get<ExposedPair[] | null>(path, {}, { quiet: true }))
  if (!reply.success) return reply
  return done(
    reply.data.map(({ violation, violator }) => ({
      personName: violator?.personName ?? '',
      violationDate: violator?.commitTime?.slice(0, 10) ?? '',
      description: violation?.remark ?? '',
      imagePath: getFileUrl(violation?.attachmentIds?.[0]),
      violation,
      violator,
    })),
  )
}

export interface Notice {
  id: string
  title: string
  [member: string]: unknown
}
export const getNotices = (
  page: number,
  size: number,
): Promise<Result<{ items?: Notice[]; total?: number }>> =>
  get(
    withQuery('/commons-notify/announcement/user_get/all', {
      page,
      ucUserId: read('zqUserId'),
      size,
      organizationPath: personInfo()?.organizationPath,
    }),
    {},
    { quiet: true },
  )

// --- one day of a plan -------------------------------------------------------------------------------------------

export interface DailyRisk {
  effectiveTime?: string
  riskLevel: number | string
  proceduresIds?: string[]
  isHighRisk?: boolean
}

export const getDailyRisks = asksForList<DailyRisk, [string]>('/quv-pla/plans/planId/daily_risk', byPlan)

/** The day's own risk; a day without one takes the last of the list. */
export function setCurrentRisk(
  risks: DailyRisk[] | undefined,
  period: string | undefined,
): { dailyRisk?: Code; currentRiskLevel?: string } {
  const risk = risks?.find(each => dealZqTime(each.effectiveTime?.slice(0, 10)) === period) ?? risks?.at(-1)
  return risk ? { dailyRisk: asCode(risk.riskLevel), currentRiskLevel: riskLevelText(risk.riskLevel) } : {}
}

export interface PlanQueryItem {
  plan: Plan
  dailyPlans?: DailyPlan[]
  workers?: Worker[]
  dailyRisks?: DailyRisk[]
  [member: string]: unknown
}

// --- track points and app logs -----------------------------------------------------------------------------------

/** @public */
export async function insertLogs(message: string): Promise<void> {
  await post('/app-version/log/add?_method=put', {
    account: signedInAccount(),
    message,
    insertLogs: '1',
    noErrorMessage: '1',
  })
}

/** One point of a plan's track, in the map service's own system. */
export async function sendGis(
  planId: string,
  longitude?: number,
  latitude?: number,
): Promise<Result<unknown>> {
  if (longitude === undefined || latitude === undefined) return failed('unsent', '')
  const reply = await post('/quv-pla/plan/gis/create', {
    planId,
    longitude,
    latitude,
    type: 0,
    noErrorMessage: '1',
  })
  if (!reply.success) await insertLogs(`人员轨迹提交${reply.message}`)
  return reply
}
