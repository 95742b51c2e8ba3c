import { havePower } from '@/common/businessServiceZQ/permissions'
import type { Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { getNetStateIsOffline_sync } from '../network'
import { recordOpenings } from '../openings'
import { runQueue } from './engine'
import type { Entry, Queued, QueueName } from './entries'
import { kinds, type Kind, type Request } from './kinds'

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
  if (havePower('DAILYGROUP:QUERY')) void commitOffLineWorkFlowData()
  if (havePower('DAILYPLA:QUERY') || havePower('DAYINSPECTOR:QUERY')) void commitOffLineCheckData()
  if (havePower('DUTYPLA:QUERY') && personInfo()?.discriminator !== 'OUT_PERSON')
    void commitOffSupversionData()
}

/** Uploads the photos of a record and builds its request, on the same road as from the queue. */
export const prepare = <N extends QueueName>(name: N, record: Queued[N]): Promise<Result<Request>> =>
  (kinds[name] as Kind<N>).prepare({ ...record, queueId: '' } as Entry<N>, () => Promise.resolve())

/** What was sent at once and taken is no longer to be done without a network either. A full phone keeps it listed. */
export const settle = <N extends QueueName>(name: N, record: Queued[N], savedAt?: string): Promise<void> =>
  (kinds[name] as Kind<N>).settle({ ...record, queueId: '', savedAt } as Entry<N>).catch(() => undefined)

/** Whether a record that was sent at once has reached the server, although its answer was lost or spoke against it. */
export const isFiled = <N extends QueueName>(name: N, record: Queued[N]): Promise<Result<boolean>> =>
  (kinds[name] as Kind<N>).taken({ ...record, queueId: '' } as Entry<N>)
