import { inspectorOf, unitOf } from '@/areas/inspections/record'
import { remoteSource } from '@/areas/inspections/kinds'
import { same, type CodeLike } from '@/common/code'
import { get } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { peek, write } from '@/common/storage'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'

/** The work that is watched. */
export interface Watched {
  planId?: string
  location?: string
  speciality?: CodeLike
  coverGroupId?: string
  coverGroupName?: string
  coverGroupPath?: string
}

/** That somebody has looked at a site over its camera counts as an inspection. */
export function videoInspection(watched: Watched): Record<string, unknown> {
  const person = personInfo()
  const time = getFormatTimeWithDate(today())
  const { planId, location, speciality, coverGroupId, coverGroupName, coverGroupPath } = watched
  return {
    location,
    speciality,
    coverGroupId,
    coverGroupName,
    coverGroupPath,
    isOffline: 0,
    personId: person?.id,
    ...unitOf(inspectorOf(person)),
    proposalDescribe: '',
    signInTime: time,
    signLocation: '',
    signOutLocation: '',
    singOutTime: time,
    submissionControl: true,
    type: 'BY_VIDEO',
    planId,
    coordinate: peek('locationStorageInfo')?.storage_coordinate,
    InspectionSource: remoteSource,
  }
}

/**
 * Whether the viewer has no such inspection of this plan today. When nobody can tell, one is filed: a double does less
 * harm than none.
 */
export async function checkIsNeedAddHistory(planId: string): Promise<boolean> {
  const person = personInfo()
  const day = formatDate(today())
  const query = {
    page: 1,
    size: 50,
    groupId: person?.unitId,
    inspectorName: person?.name,
    inspectionType: 'BY_VIDEO',
    inspectDateAfter: day,
    inspectDateBefore: day,
  }
  const reply = await get<{ items?: { plan?: { id?: string } }[] } | null>(
    '/quv-pla/extra/inspections/_query',
    query,
    { quiet: true },
  )
  return !reply.success || !reply.data?.items?.some(({ plan }) => same(plan?.id, planId))
}

const waysOn = [
  ['pages/quorlin/onDuty/dealDutyPlan', { type: 1, InspectionSource: remoteSource }],
  ['pages/quorlin/onDuty/findProblem', { InspectionSource: remoteSource }],
] as const

/** What can be made of a captured picture. */
export const captureChoices = ['生成检查', '发现问题']

/** Opens the page that was chosen, with the picture in it. Settles when it is closed. */
export async function goOnWith(
  page: PageHandle,
  choice: number,
  planId: string | undefined,
  photo: MediaItem,
): Promise<void> {
  const [path, query] = waysOn[choice]!
  await write('inspectionData', { planId })
  await write('checkedPhoto', photo.filePath ? [photo] : [])
  await page.open(path, query)
}
