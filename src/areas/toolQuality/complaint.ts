import { wmqRequest } from '@/common/into/wmqApi'
import { failed, type Result } from '@/common/result'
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

/** The photo travels inside the complaint, so it is made small. */
export async function sendComplaint(complaint: QualityFeedback, filePath?: string): Promise<Result<unknown>> {
  const { applianceId, reason, describe } = complaint
  const photo = filePath ? await readFile(filePath) : undefined
  const small = photo && (await shrinkImage(photo, 800))
  if (filePath && !small) return failed('unsent', '图片读取失败，请重新拍照')
  return wmqRequest.post('/wmq/api/qualityFeedback/addQualityFeed', {
    ...{ applianceId, reason },
    ...(describe && { describe }),
    ...(small && { url: `data:image/jpeg;base64,${await toBase64Text(small)}` }),
  })
}
