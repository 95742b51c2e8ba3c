import { outcomeOf, type Told } from '@/common/into/api'
import { useSend, type Arrived, type Sending } from '@/composables/useSend'
import type { PageHandle, PagePath } from '@/platform/pages'
import { ask, busy, clearToast, type Outcome } from '@/platform/ui'

/** What has not worked is wrong or missing; of what worked in part, the rest is still to be done. */
function iconOf(content: string): Outcome | 'none' {
  if (content.startsWith('部分')) return 'none'
  return /成功/.test(content) && !/[未不没]/.test(content) ? 'success' : 'fail'
}
/** Stays until it was read: whoever wears gloves is slower than a toast. A text that is only to be known has no icon. */
export function tell(content: string, icon = iconOf(content)): Promise<boolean> {
  // What failed is said once.
  clearToast()
  return ask({ title: '提示', content, showCancel: false, icon: icon === 'none' ? undefined : icon })
}

type Step<W, F> = Omit<Sending<W, unknown, F>, 'refused' | 'then'> & {
  /** How the server tells that it has taken it. */
  told?: Told
  /** What is said when the server says no, which it often does without a word. */
  refused?: string
  /**
   * Asks anew for what the page lists: the server also says no when somebody else has done a part of it. Answers what is
   * to be said of that.
   */
  refresh?: () => Promise<string | void>
  then?: (arrived: Arrived<W, unknown>) => unknown
}

/** `useSend` for the tool server, which says no in its own ways. What came of it stands in a dialog. */
export const useStep = <W, A extends unknown[], F = undefined>(describe: (...given: A) => Step<W, F>) =>
  useSend<W, unknown, A, F>((...given: A) => {
    const { told, done, refused = '提交失败', refresh, send, then, ...step } = describe(...given)
    return {
      ...step,
      send: async (what, learn) => outcomeOf(await send(what, learn), told),
      refused: async ({ why, message }) => {
        // Whoever was asked about something has decided that nothing goes out.
        if (why === 'unsent' && !message) return
        const changed = why === 'refused' && refresh ? await busy('加载中', refresh) : ''
        const text = message && message !== refused ? `${refused}：${message}` : refused
        await tell(changed ? `${text}\n${changed}` : text)
      },
      then: async (_, arrived) => {
        if (done && !arrived.isOutdated) await tell(done)
        await then?.(arrived)
      },
    }
  })

/** Back to the list that a finished step came from, or to a new one. */
export function returnTo(page: PageHandle, path: PagePath): void {
  page.backTo(path)
  if (!page.closed) page.replace(path)
}
