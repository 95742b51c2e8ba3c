import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { change, read } from '@/common/storage'

let running: Promise<void> | undefined

/** Puts on record which padlocks were opened. What gets no answer waits for the next time: the padlock is open anyway. */
export const recordOpenings = (): Promise<void> =>
  (running ??= send().finally(() => {
    running = undefined
  }))

async function send(): Promise<void> {
  for (const opening of read('lockOpenings')) {
    const path = '/zhihui/zhOpenLockLog/recordOpenLockLog'
    const reply = await autoBaseHttpRequest(false, path, opening, 'POST', { quiet: true })
    const isHeard = reply.success || (reply.why === 'refused' && reply.status === 200)
    if (!isHeard) return
    await change('lockOpenings', all =>
      all.filter(each => each.openTimestamp !== opening.openTimestamp),
    ).catch(() => undefined)
  }
}
