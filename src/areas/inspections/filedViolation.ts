import { getFound, withPhotos } from '@/areas/violations/record'
import type { Violation } from '@/common/findings'
import { post } from '@/common/httpServiceZQ'
import { named } from '@/common/locationSaveHelper/queue/road'
import { listed, type Operation } from '@/common/operation'
import { done, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { holds } from '@/composables/changes'

export type Filed = Omit<Violation, 'share'> & {
  sharedImplicators: Violation['share']
  attachmentIds: string[]
}

/** What goes out of a violation: its photos go up here. */
export async function filedOf({ share, ...violation }: Violation): Promise<Result<Filed>> {
  const { imageList: items } = violation
  const uploaded = await uploadNew(items, 'LEAD_SCENE', { quiet: true, among: items })
  const attachmentIds = named(uploaded, [{ title: '违章照片', items, least: 1 }])
  if (!attachmentIds.success) return attachmentIds
  return done({ ...violation, sharedImplicators: share, attachmentIds: attachmentIds.data })
}

/** The record of a leader's visit that is filed already takes a violation at once. */
export const addingViolation = (
  supervisionRecordId: string,
): Operation<Filed, { message?: string } | undefined> => ({
  makes: true,
  send: violation =>
    post('/quv-pla/supervisionCommand/createViolation', {
      ...violation,
      imageList: [],
      share: {},
      supervisionRecordId,
    }),
  before: () => [],
  traces: async ({ attachmentIds }) =>
    listed(
      await withPhotos(await getFound(supervisionRecordId)),
      ({ id }) => id,
      // They were uploaded for this one alone.
      known => holds(known.attachmentIds, attachmentIds),
    ),
})
