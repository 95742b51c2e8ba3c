import { problemEntries, violationEntries } from '@/common/findings'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Road } from '@/common/locationSaveHelper/queue/kinds'
import { ask, place, untilDone } from '@/common/locationSaveHelper/queue/road'
import { done } from '@/common/result'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'
import { dayOf, isOurs, recordOf, uploader, type Known } from './visitRoad'

const isAssigned = ({ inspectionDataId, sourceIndex }: Entry<'inspection'>) =>
  !!inspectionDataId && sourceIndex === 0

export const inspectionRoad: Road<'inspection'> = {
  settle: ({ inspectionDataId }) =>
    change('lineOff_Dutys', old => old.filter(({ id }) => id !== inspectionDataId)),
  async prepare(entry, keep) {
    const upload = uploader('CHECK_SCENE', keep)
    const attachmentIds = await upload(entry.imageList)
    if (!attachmentIds.success) return attachmentIds
    const problems = await problemEntries(entry.problems, upload)
    if (!problems.success) return problems
    const violations = await violationEntries(entry.violations, upload)
    if (!violations.success) return violations
    const placed = await place(entry, keep)
    if (!placed.success) return placed
    return done({
      path: isAssigned(entry)
        ? withQuery('/quv-pla/inspections/inspectionId/_commit', {
            inspectionId: entry.inspectionDataId,
            _method: 'put',
          })
        : '/quv-pla/inspections',
      body: {
        ...recordOf(entry),
        coordinate: entry.coordinate,
        signCoordinate: entry.coordinate,
        attachmentIds: attachmentIds.data,
        problems: problems.data,
        violations: violations.data,
      },
    })
  },
  async taken(entry) {
    type Inspection = Known & { signInTime?: string }
    const isIt = (known: Inspection) =>
      isOurs(entry, known, !!known.signInTime && known.signInTime === entry.signInTime)
    await untilDone(entry)
    if (isAssigned(entry))
      return ask<Inspection>(
        withQuery('/quv-pla/inspections/inspectionId', { inspectionId: entry.inspectionDataId }),
        isIt,
      )
    return ask<Inspection[]>(
      entry.planId
        ? withQuery('/quv-pla/plans/planId/inspections', { planId: entry.planId })
        : withQuery('/quv-pla/persons/personId/inspections', {
            personId: personInfo()?.id,
            date: dayOf(entry.signInTime),
            days: 1,
          }),
      all => all.some(isIt),
    )
  },
}
