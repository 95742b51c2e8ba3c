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
import { tellStep, toast } from '@/platform/ui'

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

type Uploaded = Result<FileRecord[]> | (Failure & { isCut: true })

/** One multipart request. The file service answers with a record for each file, or says what is wrong. */
async function upFile(sent: Sent): Promise<Uploaded> {
  const session = currentSession()
  const answer: HttpAnswer | NoAnswer = await withFreshToken(() =>
    upload({ ...sent, headers: { Authorization: `Bearer ${getToken()}` } }),
  )
  if (session !== currentSession()) return failed('cancelled', '')
  if (!answer.answered) {
    if (answer.fileGone) return { ...told('手机上已找不到该文件', sent), why: 'unsent' }
    if (answer.timedOut) return told('文件上传超时', sent)
    return { ...told('文件提交失败,请检查网络情况', sent), isCut: true }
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

/** A file without a stamp. @public */
export const uploadFile = (filePath: string, kind: string, quiet = false): Promise<Uploaded> =>
  upFile({ url: uploadOf('uploadFile', kind), files: [{ name: 'file', filePath }], quiet })

/** A head photo, which the service checks before it keeps it. Whoever asks tells why it was refused. */
export const uploadHeadPhoto = (filePath: string, kind: string): Promise<Result<FileRecord[]>> =>
  upFile({
    url: withQuery(`${getCurrentUrl()}/business-file-server/check/file/head`, { type: kind }),
    files: [{ name: 'file', filePath }],
    quiet: true,
  })

/** The file service writes time, person and place onto a picture. */
const newUploadFile = (item: MediaItem, kind: string): Promise<Uploaded> =>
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
        quiet: true,
      })
    : uploadFile(item.filePath ?? '', kind, true)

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

/**
 * Inside a status 200 the file service refuses a file by a code of its own, or by giving no id. Any other text tells of its
 * own trouble, and what can't be read tells nothing.
 */
function judged<T>(reply: Result<T>): Result<T> {
  if (reply.success || reply.status !== 200 || verdictOn(reply) !== 'refused') return reply
  const { code, success, message, msg, data } = reply.body as Record<string, unknown>
  if (String(code).startsWith('BUS/')) return reply
  if (message || msg) return { ...reply, isTrouble: true }
  const isRead = success === false || Array.isArray(data ?? reply.body)
  return isRead ? reply : { ...reply, why: 'unanswered' }
}

interface Uploading {
  kept?: () => Promise<unknown>
  /** All that go up for the same form, for whoever waits; nothing where nobody does. */
  among: MediaItem[]
}

/** Which of several it is. What comes from this phone is counted, also after a try that ended half-way. */
function nameAmong(item: MediaItem, among: MediaItem[]): string {
  const own = among.flatMap(({ filePath }) => filePath ?? [])
  const what = isVisual(item) ? '照片' : '文件'
  return own.length > 1 ? `${what} ${own.indexOf(item.filePath!) + 1}/${own.length}` : ''
}

/**
 * Uploads what is new, one after the other. An item keeps its id for the next attempt. A file that isn't taken holds up no
 * other, and the failure names it. Where the service was in trouble over it, it gets a second try after the others.
 */
async function uploadEach(
  items: MediaItem[],
  send: (item: MediaItem) => Promise<Uploaded>,
  { kept, among }: Uploading,
): Promise<Result> {
  const left = items.filter(item => !item.fileId)
  const troubled = new Set<MediaItem>()
  let refusal: Failure | undefined
  /** After a cut another try is worth it as long as something arrives in between. */
  let mayRepeat = true
  for (let item = left.shift(); item; item = left.shift()) {
    const name = nameAmong(item, among)
    if (name) tellStep(name)
    const sent = await send(item)
    const reply = judged(sent)
    if (reply.success) {
      item.fileId = reply.data[0]!.fileId
      await kept?.()
      mayRepeat = true
    } else if ('isCut' in sent && mayRepeat) {
      mayRepeat = false
      left.unshift(item)
    } else if (reply.isTrouble && !troubled.has(item)) {
      troubled.add(item)
      left.push(item)
    } else if (reply.isTrouble || verdictOn(reply) === 'refused')
      refusal ??= { ...reply, file: { path: item.filePath ?? '' } }
    else {
      refusal = reply
      break
    }
  }
  if (among.length) tellStep()
  return refusal ?? done()
}

/** Uploads what is new, and gives the ids of all. */
export async function uploadNew(
  items: MediaItem[],
  kind: string | ((item: MediaItem) => string),
  {
    quiet = false,
    plain = false,
    kept,
    among = quiet ? [] : items,
  }: Partial<Uploading> & {
    quiet?: boolean
    /** Papers get no stamp of time and place. */
    plain?: boolean
  } = {},
): Promise<Result<string[]>> {
  const send = (item: MediaItem) => {
    const its = typeof kind === 'string' ? kind : kind(item)
    return plain ? uploadFile(item.filePath ?? '', its, true) : newUploadFile(item, its)
  }
  const reply = await uploadEach(items, send, { kept, among })
  if (reply.success) return done(items.map(item => item.fileId!))
  if (quiet) return reply
  const unfit = reply.file && items.find(({ filePath }) => reply.file?.path === filePath)
  const name = unfit && nameAmong(unfit, among)
  const message = name ? `${name} 无法上传：${reply.message}` : reply.message
  if (message) toast(message, { icon: 'fail' })
  return { ...reply, message }
}

/** Uploads what is new, each with its own `uploadType`. Whoever asks tells of a failure. */
export const batchUpload = (items: MediaItem[], options: Uploading): Promise<Result> =>
  uploadEach(
    items,
    item => {
      const dto = {
        time: item.time,
        writer: item.personName,
        address: item.address,
        status: takenNow(item),
        fileName: 'file_0',
        type: item.uploadType,
      }
      return upFile({
        url: uploadFileUrl('uploadBatchFile'),
        files: [asFile(item, 'file_0')],
        fields: { dtos: JSON.stringify([dto]) },
        quiet: true,
      })
    },
    options,
  )
