import { havePower } from '@/common/businessServiceZQ/permissions'
import { personInfo } from '@/common/session'
import { getNetStateIsOffline_sync } from '../network'
import { runQueue } from './engine'

export { dropQueued, enqueue, runQueue, sendQueued, waiting } from './engine'
export type * from './entries'

export const commitOffLineWorkFlowData = (): Promise<void> => runQueue('stage')
export const commitOffLineCheckData = (): Promise<void> => runQueue('inspection')
export const commitOffSupversionData = (): Promise<void> => runQueue('supervision')

/** Starts the queues that the signed-in person may send. */
export function commitOffline(): void {
  if (getNetStateIsOffline_sync()) return
  if (havePower('DAILYGROUP:QUERY')) void commitOffLineWorkFlowData()
  if (havePower('DAILYPLA:QUERY') || havePower('DAYINSPECTOR:QUERY')) void commitOffLineCheckData()
  if (havePower('DUTYPLA:QUERY') && personInfo()?.discriminator !== 'OUT_PERSON')
    void commitOffSupversionData()
}
