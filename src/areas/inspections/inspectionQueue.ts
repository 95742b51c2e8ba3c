/*
 * Describes the queue for inspections and imports its road only when that is asked for.
 */
import type { Kind } from '@/common/locationSaveHelper/queue/kinds'

export const inspectionQueue: Kind<'inspection'> = {
  key: 'lineOff_commitDuty_array',
  dataType: 1,
  event: 'refreshHomeOnDutys',
  powers: ['DAILYPLA:QUERY', 'DAYINSPECTOR:QUERY'],
  road: async () => (await import('./inspectionRoad')).inspectionRoad,
}
