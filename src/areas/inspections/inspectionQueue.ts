import type { Problem, Sharer, Violation } from '@/common/findings'
import type { Submission } from '@/common/locationSaveHelper/queue'
import type { Kind } from '@/common/locationSaveHelper/queue/kinds'

/** A site inspection, as the form builds it for submission. */
export interface QueuedInspection extends Submission {
  planId?: string
  signInTime?: string
  problems: Problem[]
  violations: Violation[]
  sharedImplicators?: Sharer[]
  /** 0 completes an assigned inspection, 1 is a new one. */
  sourceIndex: number
  inspectionDataId?: string
  [member: string]: unknown
}

export const inspectionQueue: Kind<'inspection'> = {
  key: 'lineOff_commitDuty_array',
  dataType: 1,
  event: 'refreshHomeOnDutys',
  powers: ['DAILYPLA:QUERY', 'DAYINSPECTOR:QUERY'],
  road: async () => (await import('./inspectionRoad')).inspectionRoad,
}
