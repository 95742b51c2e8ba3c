import { wmqRequest } from '@/common/into/wmqApi'
import { listed, type Operation } from '@/common/operation'
import { done, failed } from '@/common/result'
import { personInfo } from '@/common/session'
import { getToolRows } from '@/composables/getRows'
import { holds } from '@/composables/useSend'
import { toBase64Text } from '@/platform/encoding'
import { shrinkImage } from '@/platform/camera'
import { readFile } from '@/platform/files'

/** What somebody found wrong with a tool, on the tool-management service. */
export interface QualityFeedback {
  applianceId?: string
  categoryName?: string
  stationName?: string
  serialNum?: string
  feedbackByName?: string
  feedbackTime?: string
  reason?: string
  describe?: string
  /** The photo itself, as text. */
  url?: string
}

export const complaintsPath = '/wmq/api/qualityFeedback/getPageQualityFeed'

type NewComplaint = Pick<QualityFeedback, 'applianceId' | 'reason' | 'describe'> & { filePath?: string }
/** Its photo travels inside it, and so is made small. The newest stand first in the list. */
export const complaining: Operation<NewComplaint> = {
  async send({ applianceId, reason, describe, filePath }) {
    const photo = filePath ? await readFile(filePath) : undefined
    const small = photo && (await shrinkImage(photo, 800))
    if (filePath && !small) return failed('unsent', '图片读取失败，请重新拍照')
    return wmqRequest.post('/wmq/api/qualityFeedback/addQualityFeed', {
      ...{ applianceId, reason },
      ...(describe && { describe }),
      ...(small && { url: `data:image/jpeg;base64,${await toBase64Text(small)}` }),
    })
  },
  async traces({ filePath, ...complaint }) {
    const reply = await getToolRows<QualityFeedback>(complaintsPath, { page: 1, size: 10, offset: 0 })
    if (!reply.success) return reply
    return listed(
      done(reply.data.rows),
      row => `${row.applianceId} ${row.feedbackTime}`,
      row => row.feedbackByName === personInfo()?.name && holds(row, complaint) && !row.url === !filePath,
    )
  },
  makes: true,
  // That there is a photo tells too little.
  tellsLess: ({ filePath }) => !!filePath,
  doubles: {},
}
