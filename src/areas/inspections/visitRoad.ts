import { withPhotos } from '@/areas/violations/record'
import type { CodeLike } from '@/common/code'
import type { MediaItem } from '@/common/media'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { named, place, type PhotoList } from '@/common/locationSaveHelper/queue/road'
import { listed } from '@/common/operation'
import { done, together, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { holds, isSame } from '@/composables/changes'

// What the records of all visits share on their way to the server.

export const dayOf = (time: unknown): string => String(time ?? '').slice(0, 10)

/** When, where and how somebody left the site. */
const leaving = [
  'coordinate',
  'signCoordinate',
  'signLocation',
  'signOutLocation',
  'singOutTime',
  'picTime',
  'isOffline',
]
/** What somebody has written, without what each try tells anew. */
export function writtenIn({ location, ...body }: Request['body']): Request['body'] {
  const isTyped = location !== body.signLocation
  return Object.fromEntries(
    Object.entries({ ...body, ...(isTyped && { location }) }).filter(([name]) => !leaving.includes(name)),
  )
}

/** Why a visit that was finished isn't written on: it lies in the queue. Nothing when it doesn't. */
export const whyQueued = (what: string, entry?: { refused?: string }): string | undefined =>
  entry &&
  (entry.refused
    ? `${what}未提交成功：${entry.refused}。请到“我的-离线数据查看”中处理`
    : `${what}已离线提交，等待上传`)

/** Its photos. A finding is proved by its own, and they prove the visit. */
function listsOf(entry: Entry<'inspection' | 'supervision'>): PhotoList[] {
  const {
    problems = [],
    violations,
    violationList,
    wasFiled,
  } = entry as Partial<Entry<'inspection'> & Entry<'supervision'>>
  const found = violations ?? violationList ?? []
  const proofs = (title: string, findings: { imageList: MediaItem[] }[]) =>
    findings.map(({ imageList: items }, at) => ({ title: `${title}${at + 1}的照片`, items, least: 1 }))
  return [
    { title: '现场照片', items: entry.imageList, least: found.length ? 0 : 1 },
    ...proofs('问题', problems),
    // A filed record has its violations already.
    ...proofs('违章', wasFiled ? [] : found),
  ]
}
const photosIn = (lists: PhotoList[]) => lists.flatMap(({ items }) => items)

/** The road of a record whose photos go up one by one, and are told apart by their kinds. */
export const built = <N extends 'inspection' | 'supervision'>(
  kinds: { own: string; finding: string },
  build: (entry: Entry<N>) => Promise<Result<Request>>,
): Pick<Road<N>, 'prepare' | 'isAsSent'> => ({
  async prepare(entry, keep) {
    const placed = await place(entry, keep)
    if (!placed.success) return placed
    const lists = listsOf(entry)
    const all = photosIn(lists)
    const kindOf = (item: MediaItem) => (entry.imageList.includes(item) ? kinds.own : kinds.finding)
    // Nobody waits for the queue, which alone keeps what goes up by itself.
    const sent = await uploadNew(all, kindOf, { quiet: true, kept: keep, among: keep ? [] : all })
    return sent.success ? build(entry) : named(sent, lists)
  },
  async isAsSent(entry, { body }) {
    // What is new was not sent yet.
    if (photosIn(listsOf(entry)).some(({ fileId }) => !fileId)) return false
    const now = await build(entry)
    return now.success && isSame(writtenIn(now.data.body), writtenIn(body))
  },
})

/** Of photos, and of findings with photos, those that did not go out with this; all where nothing did. */
export function notIn(request?: Request) {
  const sent = JSON.stringify(request?.body ?? {})
  const isSent = ({ fileId }: MediaItem) => !!fileId && sent.includes(fileId)
  return {
    photos: (items: MediaItem[]) => items.filter(item => !isSent(item)),
    findings: <F extends { imageList: MediaItem[] }>(items: F[]) =>
      items.filter(({ imageList }) => !imageList.length || !imageList.every(isSent)),
  }
}

/** What an entry holds for the phone alone. Of its photos the server gets the ids. */
const ownMembers = [
  'imageList',
  'info',
  'system',
  'queueId',
  'savedAt',
  'sent',
  'failures',
  'failedAt',
  'refused',
  'badPhoto',
  'troubled',
  'sourceIndex',
  'inspectionDataId',
  'wasFiled',
  'former',
]
export const recordOf = (entry: Entry<'inspection' | 'supervision'>): Record<string, unknown> =>
  Object.fromEntries(Object.entries(entry).filter(([member]) => !ownMembers.includes(member)))

/**
 * Whether a record of the server is the one that was sent. Its photos were uploaded for it alone; without any, all that
 * is told has to agree.
 */
export function isMeant(
  known: { attachmentIds?: string[] },
  photos: unknown,
  told: Record<string, unknown>,
): boolean {
  const ids = (photos ?? []) as string[]
  return ids.length ? ids.every(id => known.attachmentIds?.includes(id)) : holds(known, told)
}

/** Has photos, as the server tells it. */
interface Pictured {
  attachmentIds?: string[]
}
const photosOf = (all: unknown) =>
  ((all ?? []) as Pictured[]).flatMap(({ attachmentIds = [] }) => attachmentIds)

/** A visit has photos of its own, or its violations have some. Only this try can have left one with these. */
export const hasPhotos = (own: unknown, violations: unknown): boolean =>
  (own as string[]).length + photosOf(violations).length > 0

/** Those of these records that are the visit that was sent. */
export async function visitsAmong<R extends Pictured>(
  reply: Result<R[]>,
  idOf: (record: R) => CodeLike,
  { photos, violations, ...told }: { photos: unknown; violations: unknown; [member: string]: unknown },
  getViolations: (id: string) => Promise<Result<{ id: string }[]>>,
): Promise<Result<string[]>> {
  const found = listed(reply, idOf, known => isMeant(known, photos, told))
  const theirs = photosOf(violations)
  if (!found.success || (photos as string[]).length || !theirs.length) return found
  const filed = await together<Pictured[][]>(
    ...found.data.map(async id => withPhotos(await getViolations(id), { quiet: true })),
  )
  if (!filed.success) return filed
  return done(found.data.filter((_, at) => theirs.every(id => photosOf(filed.data[at]).includes(id))))
}
