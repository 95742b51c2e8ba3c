/*
 * Reads notices page by page and marks them as read. The read state is compared through same, and
 * not with ===.
 */
import type { CodeLike } from '@/common/code'
import { same } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { refusalIn, type Result } from '@/common/result'
import { read } from '@/common/storage'

export interface NotifyMessage {
  id: string
  title: string
  noticeTime: string
  content: string
  readState: CodeLike
}

export const isUnread = (message: NotifyMessage): boolean => same(message.readState, 0)

export const getMessages = (
  page: number,
  size: number,
  bounds: { beforeDate?: string; afterDate?: string } = {},
): Promise<Result<{ items?: NotifyMessage[]; total?: number }>> =>
  get(
    withQuery('/commons-notify/messages/getMessage', {
      notifyTarget: read('zqUserId'),
      ...bounds,
      page,
      size,
    }),
    {},
  )

/**
 * All ids go out in one request, a POST that asks for PUT through _method. Its reply passes
 * through refusalIn before the caller gets the Result.
 */
export const markRead = (messageId: string[]): Promise<Result<unknown>> =>
  post('/commons-notify/messages/message?_method=put', { messageId, readState: '1' }).then(refusalIn)
