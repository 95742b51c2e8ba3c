/*
 * Tells the queue how to keep supervisions, and loads the code that sends them on demand.
 */
import type { Kind } from '@/common/locationSaveHelper/queue/kinds'

export const supervisionQueue: Kind<'supervision'> = {
  key: 'lineOff_commitSupervision_array',
  dataType: 2,
  event: 'refreshHomeSupervisions',
  powers: ['DUTYPLA:QUERY'],
  barred: 'OUT_PERSON',
  road: async () => (await import('./supervisionRoad')).supervisionRoad,
}
