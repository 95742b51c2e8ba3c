import { messageOf } from '@/common/httpServiceZQ'
import { isSaved } from '@/common/into/api'
import { failed, type Result, type SentNote } from '@/common/result'
import { useAction } from '@/composables/useAction'
import type { PagePath } from '@/app/registry'
import type { PageHandle } from '@/platform/pages'
import { ask, busy, clearToast, type Outcome, type Question } from '@/platform/ui'

/**
 * Stays until it was read: whoever wears gloves is slower than a toast. What has not worked is wrong or missing, unless the
 * text is only to be known.
 */
export function tell(content: string, icon?: Outcome | 'none'): Promise<boolean> {
  const looks = icon ?? (/成功/.test(content) && !/[未不没]/.test(content) ? 'success' : 'fail')
  return ask({ title: '提示', content, showCancel: false, ...(looks !== 'none' && { icon: looks }) })
}

interface Step {
  question?: () => Question | undefined
  mask: string
  send: () => Promise<Result<unknown>>
  /** Whether the server has it already, when its answer got lost. */
  isDone?: () => Promise<boolean | undefined>
  /** What `isDone` asks about. Who scans on after a lost answer must not hear that the new tools went too. */
  content?: unknown
  /** Where it is noted that something went out, so that the question outlives the app. */
  memory?: SentNote
  /** What then happens to the page: the rest stays to be sent. */
  outdated?: () => unknown
  done?: string
  /** What is said when the server says no, which it often does without a word. */
  refused?: string
  /**
   * Asks anew for what the page lists: the server also says no when somebody else has done a part of it. Answers what is
   * to be said of that.
   */
  refresh?: () => Promise<string | void>
  then?: () => unknown
}

/** An action on the tool server. What came of it stands in a dialog; after a failure the page is as it was. */
export const useStep = <A extends unknown[]>(describe: (...given: A) => Step) =>
  useAction((...given: A) => {
    const { done, refused = '提交失败', refresh, send, then, ...step } = describe(...given)
    return {
      ...step,
      send: async () => {
        const reply = await send()
        return !reply.success || isSaved(reply) ? reply : failed('refused', messageOf(reply.data))
      },
      refused: async ({ why, message }) => {
        clearToast()
        const changed = why === 'refused' && refresh ? await busy('加载中', refresh) : ''
        const text = message && message !== refused ? `${refused}：${message}` : refused
        await tell(changed ? `${text}\n${changed}` : text)
      },
      then: async () => {
        if (done) await tell(done)
        await then?.()
      },
    }
  })

/** Back to the list that a finished step came from, or to a new one. */
export function returnTo(page: PageHandle, path: PagePath): void {
  page.backTo(path)
  if (!page.closed) page.replace(path)
}
