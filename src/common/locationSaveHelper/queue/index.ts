import { havePower } from '@/common/businessServiceZQ/permissions'
import type { Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { getNetStateIsOffline_sync } from '../network'
import { recordOpenings } from '../openings'
import { runQueue } from './engine'
import type { Entry, Queued, QueueName } from './entries'
import { kindOf, queueNames, type Request } from './kinds'

export { dropQueued, enqueue, giveUp, runQueue, sendQueued, waiting } from './engine'
export type * from './entries'
export { verdictOn } from './verdict'

export const commitOffLineWorkFlowData = (): Promise<void> => runQueue('stage')
export const commitOffLineCheckData = (): Promise<void> => runQueue('inspection')
export const commitOffSupversionData = (): Promise<void> => runQueue('supervision')

/** Starts the queues that the signed-in person may send. */
export function commitOffline(): void {
  if (getNetStateIsOffline_sync()) return
  void recordOpenings()
  for (const name of queueNames()) {
    const { powers, barred } = kindOf(name)
    if (powers.some(havePower) && !(barred && personInfo()?.discriminator === barred)) void runQueue(name)
  }
}

/** A record that is sent at once goes the same road. */
const unqueued = <N extends QueueName>(record: Queued[N], savedAt?: string) =>
  ({ ...record, queueId: '', savedAt }) as Entry<N>

/** Uploads the photos of a record and builds its request. */
export const prepare = async <N extends QueueName>(name: N, record: Queued[N]): Promise<Result<Request>> =>
  (await kindOf(name).road()).prepare(unqueued(record), () => Promise.resolve())

/** What was taken is no longer to be done without a network either. A full phone keeps it listed. */
export const settle = async <N extends QueueName>(name: N, record: Queued[N], savedAt?: string) =>
  (await kindOf(name).road()).settle(unqueued(record, savedAt)).catch(() => undefined)

/** Whether a record that was sent at once has reached the server, although its answer was lost or spoke against it. */
export const isFiled = async <N extends QueueName>(name: N, record: Queued[N]): Promise<Result<boolean>> =>
  (await kindOf(name).road()).taken(unqueued(record))
