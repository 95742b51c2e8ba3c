import { getNotices, type Notice } from '@/common/businessServiceZQ/queries'
import { get, withQuery } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'
import { read } from '@/common/storage'
import type { Next, Rows } from '@/composables/usePagedList'

/** What the company announces. The list hands it over whole: nobody gives a single one. */
export interface Announcement extends Notice {
  publishTime?: string
  /** "true" once the user has opened it. */
  read?: string
  content?: string
  userName?: string
  fileId?: string[] | null
}
export const isRead = (announcement: Announcement): boolean => announcement.read === 'true'

export async function getAnnouncements({ page, size }: Next): Promise<Result<Rows<Announcement>>> {
  const reply = await getNotices(page, size)
  return reply.success ? done({ rows: reply.data?.items ?? [] }) : reply
}

export const markAnnouncementRead = (announcementId: string): Promise<Result<unknown>> =>
  get(
    withQuery('/commons-notify/announcement/user_update', {
      announcementId,
      read: true,
      userId: read('zqUserId'),
    }),
    {},
    { quiet: true },
  )
