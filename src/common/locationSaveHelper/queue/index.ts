import { getNetStateIsOffline_sync } from '../network'
import { recordOpenings } from '../openings'
import { runQueue } from './engine'
import { queueNames } from './kinds'

// What is done without a network stays on the phone until the server has it or its owner deletes it. Each kind of record
// belongs to an area, which hands it in when the app starts (`app/queues.ts`).

export { amend, dropQueued, enqueue, giveUp, runQueue, sendQueued, waiting } from './engine'
export type * from './entries'
export { verdictOn } from './verdict'

export const commitOffLineWorkFlowData = (): Promise<void> => runQueue('stage')

/** Sends what waits, also what belongs to a former role: the server judges it. */
export function commitOffline(): void {
  if (getNetStateIsOffline_sync()) return
  void recordOpenings()
  for (const name of queueNames()) void runQueue(name)
}

// --- Not called yet ---------------------------------------------------------------------------------------------

export const commitOffLineCheckData = (): Promise<void> => runQueue('inspection')
export const commitOffSupversionData = (): Promise<void> => runQueue('supervision')
