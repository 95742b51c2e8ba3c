import { dayOf, idsOf, isOurs, recordOf, uploader, type Known } from '@/areas/inspections/visitRoad'
import { same } from '@/common/code'
import { violationEntries } from '@/common/findings'
import { get } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Road } from '@/common/locationSaveHelper/queue/kinds'
import { ask, untilDone } from '@/common/locationSaveHelper/queue/road'
import { done, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'

interface SupervisionRecord extends Known {
  leaderCardId?: string
  beginTime?: string
  endTime?: string
}

const recordPath = (id: string | undefined) =>
  withQuery('/quv-pla/supervision/detail/supervisionRecord/id', { id })

/** Of a filed record only what was changed here is written: somebody else may have written on it since. */
async function changedOnly(
  { id, former, imageList }: Entry<'supervision'>,
  record: Record<string, unknown>,
): Promise<Result<Record<string, unknown>>> {
  const photos = idsOf(imageList)
  if (!former) return done({ ...record, attachmentId: photos })
  const reply = await get<SupervisionRecord | undefined>(recordPath(id), {}, { quiet: true })
  if (!reply.success) return reply
  // Of one that is gone the server says so when it gets the change.
  const { data: stored = {} } = reply
  const isUntouched = (name: string) => JSON.stringify(record[name]) === JSON.stringify(former[name])
  const others = Object.entries(stored).filter(
    ([name, value]) => name !== 'id' && value !== null && isUntouched(name),
  )
  const [known, before] = [stored.attachmentIds ?? [], idsOf(former.imageList)]
  return done({
    ...record,
    ...Object.fromEntries(others),
    attachmentId: [
      ...known.filter(photo => photos.includes(photo) || !before.includes(photo)),
      ...photos.filter(photo => !known.includes(photo) && !before.includes(photo)),
    ],
  })
}

export const supervisionRoad: Road<'supervision'> = {
  settle: entry =>
    change('lineOff_supervision', old =>
      old.filter(({ supervisionId }) => supervisionId !== entry.supervisionId),
    ),
  async prepare(entry, keep) {
    const attachmentId = await uploader('LEAD_SUPER', keep)(entry.imageList)
    if (!attachmentId.success) return attachmentId
    // A filed record has its violations already.
    const violations = entry.wasFiled ? [] : entry.violationList
    const violationList = await violationEntries(violations, uploader('LEAD_SCENE', keep), { full: false })
    if (!violationList.success) return violationList
    const record = await changedOnly(entry, recordOf(entry))
    if (!record.success) return record
    return done({
      path: `/quv-pla/supervisionCommand/${entry.wasFiled ? 'update' : 'submit'}SupervisionRecord`,
      body: {
        ...record.data,
        picTime: entry.savedAt?.slice(0, 16),
        violationList: entry.wasFiled ? undefined : violationList.data,
        ...(record.data.supervisionType === '02' ? { groupId: '' } : { planId: '' }),
      },
    })
  },
  async taken(entry) {
    // The same change can be sent twice.
    if (entry.wasFiled) return done(false)
    const isIt = (known: SupervisionRecord) =>
      !!known.beginTime &&
      isOurs(entry, known, known.beginTime === entry.beginTime && known.endTime === entry.endTime)
    await untilDone(entry)
    if (entry.id) return ask<SupervisionRecord>(recordPath(entry.id), isIt)
    const day = dayOf(entry.beginTime)
    return ask<{ items?: { planSupervisionRecordView?: SupervisionRecord }[] }>(
      withQuery('/quv-pla/supervision/query/recordPage', {
        page: 1,
        size: 999,
        state: 1,
        organizationId: personInfo()?.currentOrgId,
        beginTime: day,
        endTime: day,
      }),
      ({ items = [] }) =>
        items.some(
          ({ planSupervisionRecordView: known }) =>
            !!known && same(known.leaderCardId, entry.leaderCardId) && isIt(known),
        ),
    )
  },
}
