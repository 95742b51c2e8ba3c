import { askDeviceServer } from '@/common/deviceHttpService'
import { gotNoAnswer } from '@/common/result'
import { change, read } from '@/common/storage'

let running: Promise<void> | undefined

/** Puts on record who tried to open which padlock. What can't be sent now waits for the next time: it has happened anyway. */
export const recordOpenings = (): Promise<void> =>
  (running ??= send().finally(() => {
    running = undefined
  }))

const ask = (method: 'GET' | 'POST', path: string, data = {}) =>
  askDeviceServer(false, path, data, method, { quiet: true })

/**
 * The server can't be asked which openings it knows, and each must be there once. So one goes out when the way is known
 * to be open, and not again where its answer alone was missing.
 */
async function send(): Promise<void> {
  const tried = new Set<number>()
  for (;;) {
    // Another one may have been opened meanwhile.
    const opening = read('lockOpenings').find(({ openTimestamp }) => !tried.has(openTimestamp))
    if (!opening) return
    tried.add(opening.openTimestamp)
    if (gotNoAnswer(await ask('GET', '/sys/dict/getDictItems/LOCK_SPECIFICATION'))) return
    await change('lockOpenings', all =>
      all.filter(({ openTimestamp }) => openTimestamp !== opening.openTimestamp),
    ).catch(() => undefined)
    const reply = await ask('POST', '/zhihui/zhOpenLockLog/recordOpenLockLog', opening)
    if (!reply.success && reply.why === 'refused' && reply.status !== 200)
      await change('lockOpenings', all => [opening, ...all]).catch(() => undefined)
  }
}
