import { get } from '@/common/httpServiceZQ'
import { formatDate } from '@/common/public/dates'
import { read } from '@/common/storage'
import { today } from '@/platform/clock'
import { setIconBadge } from '@/platform/iconBadge'
import { setTabBadge } from '@/platform/pages'
import { pages } from '@/platform/pages/stack'

type TodoListName = 'agent' | 'finished' | 'rejected'

/** Kinds that do not count as waiting for the user. */
const hiddenKinds = [
  'MAIN_WORKER_CREATE',
  'MAIN_ORGANIZATION_CREATE',
  'COMPANY_ALTER',
  'PERSON_ALTER',
  'TEAM_ALTER',
  'PERSON_TCTP_DECLARE',
  'TIMELY_PLAN_PUBLISH',
  'VIOLATION_APPEAL_LEADER',
  'VIOLATION_CORRECT_LEADER',
]

/** So many are counted. */
export const most = 99
export const badgeText = (count: number): string =>
  count > most ? `${most}+` : count > 0 ? String(count) : ''

/** At the to-do tab and at the app's icon. */
export function setTodoBadge(count: number): void {
  setTabBadge(1, badgeText(count))
  setIconBadge(Math.min(count, most))
}

/** Whether a list shows a task: what waits elsewhere counts only once it was dealt with. */
export const isListed = (list: TodoListName, item?: { $type?: string }): boolean =>
  !!item && (list !== 'agent' || !hiddenKinds.includes(item.$type ?? ''))

/** How many tasks a list holds; one more than `most` where there may be any number. Nothing when the server did not answer. */
export async function countWaiting(list: TodoListName): Promise<number | undefined> {
  const reply = await get<{ $type?: string }[]>(`/quv-app/2.0/todo/${list}/${read('zqUserId')}`, {
    date: formatDate(today()),
    page: 1,
    size: most,
    noErrorMessage: '1',
  })
  if (!reply.success || !Array.isArray(reply.data)) return undefined
  if (reply.data.length >= most) return most + 1
  return reply.data.filter(item => isListed(list, item)).length
}

/** The number of waiting tasks at the to-do tab. A question without an answer leaves the number as it was. */
export async function getBarRedNum(): Promise<void> {
  // Once it was opened, this tab counts by itself.
  if (pages.tabs.some(({ path }) => path === 'pages/quorlin/myBusiness_zq_tab')) return
  const count = await countWaiting('agent')
  if (count !== undefined) setTodoBadge(count)
}
