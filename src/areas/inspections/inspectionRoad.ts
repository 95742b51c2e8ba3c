import { problemEntries, violationEntries } from '@/common/findings'
import { get } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Road } from '@/common/locationSaveHelper/queue/kinds'
import { done, listOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'
import { getPart, type CheckRecord } from './checkRecord'
import { built, dayOf, hasPhotos, notIn, recordOf, visitsAmong } from './visitRoad'

const isAssigned = ({ inspectionDataId, sourceIndex }: Entry<'inspection'>) =>
  !!inspectionDataId && sourceIndex === 0
const commitPath = '/quv-pla/inspections/inspectionId/_commit'

export const getInspection = async (inspectionId: unknown): Promise<Result<CheckRecord[]>> => {
  const path = withQuery('/quv-pla/inspections/inspectionId', { inspectionId: String(inspectionId) })
  const reply = await get<CheckRecord | undefined>(path, {}, { quiet: true })
  return reply.success ? done(reply.data ? [reply.data] : []) : reply
}

export const inspectionRoad: Road<'inspection'> = {
  ...built(async (entry, upload) => {
    const photos = (items: Entry<'inspection'>['imageList']) => upload(items, 'CHECK_SCENE')
    const attachmentIds = await photos(entry.imageList)
    if (!attachmentIds.success) return attachmentIds
    const problems = await problemEntries(entry.problems, photos)
    if (!problems.success) return problems
    const violations = await violationEntries(entry.violations, photos)
    if (!violations.success) return violations
    return done({
      path: isAssigned(entry)
        ? withQuery(commitPath, { inspectionId: entry.inspectionDataId, _method: 'put' })
        : '/quv-pla/inspections',
      body: {
        ...recordOf(entry),
        signCoordinate: entry.coordinate,
        attachmentIds: attachmentIds.data,
        problems: problems.data,
        violations: violations.data,
      },
    })
  }),
  makes: true,
  before: ({ body }) => (hasPhotos(body.attachmentIds, body.violations) ? [] : undefined),
  async traces({ path, body }) {
    const { planId, personId, type, coverGroupId, content, proposalDescribe } = body
    const quietly = { quiet: true }
    const reply = path.startsWith(commitPath)
      ? await getInspection(new URLSearchParams(path.split('?')[1]).get('inspectionId'))
      : listOf(
          await get<CheckRecord[]>(
            planId
              ? withQuery('/quv-pla/plans/planId/inspections', { planId: String(planId) })
              : withQuery('/quv-pla/persons/personId/inspections', {
                  personId: personInfo()?.id,
                  date: dayOf(body.signInTime),
                  days: 1,
                }),
            {},
            quietly,
          ),
        )
    const told = { planId, personId, type, coverGroupId, content, proposalDescribe }
    return visitsAmong(
      reply.success ? done(reply.data.filter(({ completeTime }) => completeTime)) : reply,
      ({ id }) => id,
      { ...told, photos: body.attachmentIds, violations: body.violations },
      id => getPart(id, 'violations', quietly),
    )
  },
  // What came since is filed as an inspection of its own. A violation that went twice would count twice.
  async rest({ imageList, problems, violations }, sent) {
    const { photos, findings } = notIn(sent)
    const [fresh, found] = [photos(imageList), findings(violations)]
    // No inspection goes without photos. Uploaded anew, they are its own.
    const again = () => imageList.map(photo => ({ ...photo, fileId: undefined }))
    return done({
      imageList: fresh.length || found.length ? fresh : again(),
      problems: findings(problems),
      violations: found,
      sourceIndex: 1,
    })
  },
  settle: ({ inspectionDataId }) =>
    change('lineOff_Dutys', old => old.filter(({ id }) => id !== inspectionDataId)),
}
