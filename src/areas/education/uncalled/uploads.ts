/*
 * Sends local files to the upload service and tells the outcome as a Result. Each exported
 * function builds a list of named files for send, which adds the token and turns the answer into
 * done or failed. The uploads of several files also carry the user's id among their fields.
 */
import { getCurrentUrl, getToken } from '@/common/httpServiceZQ'
import { done, failed, together, type Result } from '@/common/result'
import { upload, type UploadFile } from '@/platform/http'
import { toast } from '@/platform/ui'
import { getUser } from '../service'

type Fields = Record<string, string>

async function send(path: string, files: UploadFile[], fields?: Fields): Promise<Result<unknown>> {
  const answer = await upload({
    url: `${getCurrentUrl()}/vexa-base/api/${path}`,
    headers: { _at: getToken() },
    files,
    fields,
  })
  if (!answer.answered) return failed('unanswered', '')
  const { status, body } = answer
  // Only 200 is a success; otherwise status and body go along with the failure.
  return status === 200 ? done(body) : failed('refused', '', { status, body })
}
/**
 * userId comes last in the spread, so it replaces one that the caller passed.
 */
const withUser = (fields: Fields): Fields => ({ ...fields, userId: getUser().id ?? '' })
const single =
  (path: string) =>
  (filePath: string): Promise<Result<unknown>> =>
    send(path, [{ name: 'file', filePath }])

export const oneUploadFile = single('upload')
export const oneWaterUploadFile = single('uploadEncryptionFile')
export const appUploadFile = single('upload/appUpload')

/** All at once, a request for each file; the answers in the order of the files. */
export async function PromiseUpload(filePaths: string[], fields: Fields = {}): Promise<Result<unknown[]>> {
  const reply = await together<unknown[]>(
    ...filePaths.map(filePath => send('upload', [{ name: 'file', filePath }], withUser(fields))),
  )
  if (!reply.success) toast('上传失败请重试')
  return reply
}

/** All in one request. */
export async function uploadFile(filePaths: string[], fields: Fields = {}): Promise<Result<unknown>> {
  // Each file needs a name of its own within the request: images0, images1 and so on.
  const files = filePaths.map((filePath, at) => ({ name: `images${at}`, filePath }))
  const reply = await send('uploadMulFiles', files, withUser(fields))
  // A 200 alone isn't enough here: without ret 0 in the body, or with a null body, the upload is a
  // failure.
  const isKept = reply.success && (reply.data as { ret?: unknown } | null)?.ret === 0
  return !reply.success || isKept ? reply : failed('refused', '', { status: 200, body: reply.data })
}
