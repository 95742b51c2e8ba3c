/*
 * Counts a person's inspections and directed plans of the past week and opens the lists behind the
 * figures. getDuties asks for the three counts together and gives a single row, or passes a
 * failure on. openDuties takes its days from the same week() as the counts, so that figure and
 * list cover the same period.
 */
import { findPlans } from '@/areas/plans/findPlans'
import { get } from '@/common/httpServiceZQ'
import { getBeforeDate } from '@/common/public/dates'
import { done, together, type Result } from '@/common/result'
import type { PageHandle } from '@/platform/pages'
import type { Person } from '../person'

/** What a person did in the seven days before today: inspections of both kinds, and plans that he directed. */
export interface Duties {
  /**
   * This name and BY_SAFETY are also the inspectionType values sent to the server, and openDuties
   * passes the key on as that parameter. Renaming them would change the requests.
   */
  BY_SELF: number
  BY_SAFETY: number
  plans: number
}
/**
 * Worked out at each call, because the days move on with the date: on the 10th it runs from the
 * 3rd to the 9th.
 */
const week = () => ({ begin: getBeforeDate(7), over: getBeforeDate(1) })

async function countInspections(personId: string, inspectionType: string): Promise<Result<number>> {
  const { begin, over } = week()
  const reply = await get<{ total?: number } | null>('/quv-pla/extra/inspections/_query', {
    inspectDateAfter: begin,
    inspectDateBefore: over,
    inspectionType,
    personId,
    page: 1,
    size: 500,
  })
  // The figure is the server's total and not the number of rows on the page. An empty reply counts
  // as 0.
  return reply.success ? done(reply.data?.total ?? 0) : reply
}

async function countPlans(directorId: string, groupId: string | undefined): Promise<Result<number>> {
  const { begin, over } = week()
  const reply = await findPlans(
    { page: 1, size: 200, offset: 0 },
    { beginDate: begin, endDate: over, directorId, periodType: 'WHOLE', groupMode: 1, groupId },
  )
  return reply.success ? done(reply.data.rows.length) : reply
}

export async function getDuties(personId: string, groupId: string | undefined): Promise<Result<Duties[]>> {
  const reply = await together<[number, number, number]>(
    countInspections(personId, 'BY_SELF'),
    countInspections(personId, 'BY_SAFETY'),
    countPlans(personId, groupId),
  )
  if (!reply.success) return reply
  // The order must be that of the three calls above, since all of them give plain numbers.
  const [BY_SELF, BY_SAFETY, plans] = reply.data
  return done([{ BY_SELF, BY_SAFETY, plans }])
}

export const dutyLabels: Record<keyof Duties, string> = {
  BY_SELF: '到岗到位',
  BY_SAFETY: '安全督查',
  plans: '班组管控',
}

/** The organisation within which a person's plans are counted. */
export interface Group {
  groupId?: string
  groupName?: string
}
/** The records behind a figure. */
export async function openDuties(
  page: PageHandle,
  { id, name }: Person,
  group: Group,
  kind: keyof Duties,
): Promise<void> {
  const { begin, over } = week()
  if (kind !== 'plans')
    return void (await page.open('pages/quorlin/checkRecord', {
      params: { begin, over, inspectionType: kind, inspectorName: name },
    }))
  await page.open('pages/quorlin/count/planCount/planQueryListNew', {
    showTimeSeg: 'false',
    postMode: { beginDate: begin, endDate: over, directorId: id, directorName: name, ...group },
  })
}
