import { get, getToken } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import { useAppStore } from '@/common/store/appStore'
import { read } from '@/common/storage'
import { now } from '@/platform/clock'

const period = 1_800_000
let timer: ReturnType<typeof setInterval> | undefined

const signedIn = () => {
  const person = read('personInfo')
  return !!getToken() && !!read('zqUserId') && !!(person?.teamId || person?.groupId)
}

let latest = 0

/** Who has just closed the popup must not see it again because of a question that was asked before. */
export const dropMessagesQuestions = (): void => void latest++

/** Asks for the number of unread messages; a failed question leaves the known number. */
export async function fetchMessagesCount(popup = true): Promise<void> {
  const own = ++latest
  const path = withQuery('/commons-notify/messages/notifyTarget/count', { notifyTarget: read('zqUserId') })
  const reply = await get<unknown>(path, {}, { quiet: true })
  if (!reply.success || own !== latest) return
  const store = useAppStore()
  store.setMessagesCount(reply.data)
  if (popup && store.messagesCount > 0) store.msgPopupFlag = true
}

export function clearMsgTiming(): void {
  useAppStore().setGoBackstageTime()
  clearInterval(timer)
}

/** One timer for the whole app, which runs for a signed-in member of a team or group only. */
export function creatMsgTiming(): void {
  clearInterval(timer)
  if (!signedIn()) return
  if (now() - useAppStore().goBackstageTime > period) void fetchMessagesCount()
  timer = setInterval(() => signedIn() && void fetchMessagesCount(), period)
}
