import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { gotNoAnswer } from '@/common/result'
import { change, read } from '@/common/storage'

let running: Promise<void> | undefined

/** Puts on record which padlocks were opened. What gets no answer waits for the next time: the padlock is open anyway. */
export const recordOpenings = (): Promise<void> =>
  (running ??= send().finally(() => {
    running = undefined
  }))

async function send(): Promise<void> {
  const tried = new Set<number>()
  for (;;) {
    // Another one may have been opened meanwhile.
    const opening = read('lockOpenings').find(({ openTimestamp }) => !tried.has(openTimestamp))
    if (!opening) return
    tried.add(opening.openTimestamp)
    const path = '/zhihui/zhOpenLockLog/recordOpenLockLog'
    const reply = await autoBaseHttpRequest(false, path, opening, 'POST', { quiet: true })
    if (gotNoAnswer(reply)) return
    if (reply.success || reply.status === 200)
      await change('lockOpenings', all =>
        all.filter(({ openTimestamp }) => openTimestamp !== opening.openTimestamp),
      ).catch(() => undefined)
  }
}
