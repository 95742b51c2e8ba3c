import { havePower } from '@/common/businessServiceZQ/permissions'
import { personInfo } from '@/common/session'
import { getNetStateIsOffline_sync } from '../network'
import { recordOpenings } from '../openings'
import { runQueue } from './engine'
import { kindOf, queueNames } from './kinds'

// What is done without a network stays on the phone until the server has it or its owner deletes it. Each kind of record
// belongs to an area, which hands it in when the app starts (`app/queues.ts`).

export { amend, dropQueued, enqueue, giveUp, restOf, runQueue, sendQueued, waiting } from './engine'
export type * from './entries'
export { verdictOn } from './verdict'

export const commitOffLineWorkFlowData = (): Promise<void> => runQueue('stage')

/** Starts the queues that the signed-in person may send. */
export function commitOffline(): void {
  if (getNetStateIsOffline_sync()) return
  void recordOpenings()
  for (const name of queueNames()) {
    const { powers, barred } = kindOf(name)
    if (powers.some(havePower) && !(barred && personInfo()?.discriminator === barred)) void runQueue(name)
  }
}

// --- Not called yet ---------------------------------------------------------------------------------------------

export const commitOffLineCheckData = (): Promise<void> => runQueue('inspection')
export const commitOffSupversionData = (): Promise<void> => runQueue('supervision')
