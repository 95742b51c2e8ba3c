import {
  currentSession,
  getToken,
  messageOf,
  uploadFileUrl,
  versionText,
  withFreshToken,
  withQuery,
  getCurrentUrl,
} from '@/common/httpServiceZQ'
import { isVisual, mediaTypes, type MediaItem } from '@/common/media'
import { checkAddress } from '@/common/public/text'
import { verdictOn } from '@/common/locationSaveHelper/queue/verdict'
import { done, failed, type Failure, type Result } from '@/common/result'
import { upload, type HttpAnswer, type NoAnswer, type UploadFile } from '@/platform/http'
import { toast } from '@/platform/ui'

interface FileRecord {
  fileId: string
}

const again = '文件上传失败,请重新尝试'

interface Sent {
  url: string
  files: UploadFile[]
  fields?: Record<string, string>
  quiet?: boolean
}

function told(text: string, { quiet }: Sent, more: { status?: number; body?: unknown } = {}): Failure {
  if (!quiet) toast(text, { icon: 'fail' })
  return failed(more.status === undefined ? 'unanswered' : 'refused', text, more)
}

/** One multipart request. The file service answers with a record for each file, or says what is wrong. */
async function upFile(sent: Sent): Promise<Result<FileRecord[]>> {
  const session = currentSession()
  const answer: HttpAnswer | NoAnswer = await withFreshToken(() =>
    upload({ ...sent, headers: { Authorization: `Bearer ${getToken()}` } }),
  )
  if (session !== currentSession()) return failed('cancelled', '')
  if (!answer.answered) {
    if (answer.fileGone) return { ...told('手机上已找不到该文件', sent), why: 'unsent' }
    return told(answer.timedOut ? '文件上传超时' : '文件提交失败,请检查网络情况', sent)
  }
  const { status } = answer
  const body = answer.body as { success?: boolean; data?: FileRecord[]; msg?: string } | undefined
  const records = Array.isArray(body) ? (body as FileRecord[]) : body?.data
  // A refusal can bring a record along.
  if (Array.isArray(records) && body?.success !== false)
    return records.length >= sent.files.length && records.every(record => record?.fileId)
      ? done(records)
      : told(again, sent, { status, body })
  const message = messageOf(body)
  const text = message ? `${message}  ${versionText}` : body?.msg || again
  return told(text, sent, { status, body })
}

const asFile = (item: MediaItem, name = 'file'): UploadFile => ({ name, filePath: item.filePath ?? '' })

const takenNow = (item: MediaItem) => (item.type === mediaTypes.albumPhoto ? '0' : '1')

const uploadOf = (name: string, kind: string) => withQuery(uploadFileUrl(name), { type: kind })

/** What the service doesn't want, or the phone has lost, doesn't get better by waiting: it is told which file that is. */
const blaming = (failure: Failure, { filePath: path = '' }: MediaItem): Failure =>
  verdictOn(failure) === 'refused' ? { ...failure, file: { path } } : failure

/** A file without a stamp. @public */
export const uploadFile = (filePath: string, kind: string, quiet = false): Promise<Result<FileRecord[]>> =>
  upFile({ url: uploadOf('uploadFile', kind), files: [{ name: 'file', filePath }], quiet })

/** A head photo, which the service checks before it keeps it. Whoever asks tells why it was refused. */
export const uploadHeadPhoto = (filePath: string, kind: string): Promise<Result<FileRecord[]>> =>
  upFile({
    url: withQuery(`${getCurrentUrl()}/business-file-server/check/file/head`, { type: kind }),
    files: [{ name: 'file', filePath }],
    quiet: true,
  })

/** The file service writes time, person and place onto a picture. */
const newUploadFile = (item: MediaItem, kind: string, quiet = false): Promise<Result<FileRecord[]>> =>
  isVisual(item)
    ? upFile({
        url: uploadOf('uploadFileMarkImage', kind),
        files: [asFile(item)],
        fields: {
          time: item.time ?? '',
          writer: item.personName ?? '',
          address: checkAddress(item.address),
          status: takenNow(item),
        },
        quiet,
      })
    : uploadFile(item.filePath ?? '', kind, quiet)

/** A picture that the app took by itself. What it is for stands in the form, not in the address. */
export const uploadFrame = (
  filePath: string,
  fields: Record<string, string>,
): Promise<Result<FileRecord[]>> =>
  upFile({
    url: uploadFileUrl('uploadFileMarkImage'),
    files: [{ name: 'file', filePath }],
    fields,
    quiet: true,
  })

/** Uploads what is new, one after the other, and gives the ids of all. An item keeps its id for the next attempt. */
export async function uploadNew(
  items: MediaItem[],
  kind: string,
  {
    quiet = false,
    plain = false,
    kept,
  }: {
    quiet?: boolean
    /** Papers get no stamp of time and place. */
    plain?: boolean
    kept?: () => Promise<void>
  } = {},
): Promise<Result<string[]>> {
  for (const item of items) {
    if (item.fileId) continue
    const reply = await (plain
      ? uploadFile(item.filePath ?? '', kind, quiet)
      : newUploadFile(item, kind, quiet))
    if (!reply.success) return blaming(reply, item)
    item.fileId = reply.data[0]!.fileId
    await kept?.()
  }
  return done(items.map(item => item.fileId!))
}

/**
 * All new items in one request, each with its own `uploadType`. Where one of them isn't taken the others go up by themselves,
 * and keep their ids. Whoever asks tells of a failure.
 */
export async function batchUpload(items: MediaItem[]): Promise<Result> {
  const fresh = items.filter(item => !item.fileId)
  if (!fresh.length) return done()
  const dtos = fresh.map((item, index) => ({
    time: item.time,
    writer: item.personName,
    address: item.address,
    status: takenNow(item),
    fileName: `file_${index}`,
    type: item.uploadType,
  }))
  const reply = await upFile({
    url: uploadFileUrl('uploadBatchFile'),
    files: fresh.map((item, index) => asFile(item, `file_${index}`)),
    fields: { dtos: JSON.stringify(dtos) },
    quiet: true,
  })
  if (reply.success) {
    fresh.forEach((item, index) => (item.fileId = reply.data[index]!.fileId))
    return done()
  }
  if (fresh.length === 1) return blaming(reply, fresh[0]!)
  if (verdictOn(reply) !== 'refused') return reply
  let result: Result = done()
  for (const item of fresh) {
    const alone = await batchUpload([item])
    if (alone.success) continue
    if (!alone.file) return alone
    if (result.success) result = alone
  }
  return result
}
