import type { Implicator, Violation } from '@/common/findings'
import type { Submission } from '@/common/locationSaveHelper/queue'
import type { Kind } from '@/common/locationSaveHelper/queue/kinds'

/** A leader's supervision record. */
export interface QueuedSupervisionRecord extends Submission {
  id?: string
  supervisionId?: string
  leaderCardId?: string
  /** "01" to a team, "02" to a work site. */
  supervisionType?: string
  planId?: string
  groupId?: string
  supervisionDate?: string
  beginTime?: string
  endTime?: string
  /** The server has the record already, and this is a change to it. */
  wasFiled?: boolean
  /** What it was before that change. */
  former?: QueuedSupervisionRecord
  violationList: Violation[]
  sharedImplicators?: Implicator[]
  [member: string]: unknown
}

export const supervisionQueue: Kind<'supervision'> = {
  key: 'lineOff_commitSupervision_array',
  dataType: 2,
  event: 'refreshHomeSupervisions',
  powers: ['DUTYPLA:QUERY'],
  barred: 'OUT_PERSON',
  road: async () => (await import('./supervisionRoad')).supervisionRoad,
}
