import type { Submission } from '@/common/locationSaveHelper/queue'
import type { Kind } from '@/common/locationSaveHelper/queue/kinds'
import type { StageIndex } from '@/common/stages'

/** A stage of a day in the field. */
export interface QueuedStageCommit extends Submission {
  /** The daily plan's id. */
  id: string
  planId: string
  location?: string
  tabCurrentIndex: StageIndex
  directorId?: string
  /** Ids of stored photos that its page has shown: those that it lacks were taken out. */
  shown?: string[]
}

/** Stages of a day that wait on the phone: one after the other. */
export const stageQueue: Kind<'stage'> = {
  key: 'lineOff_commitPlans_array',
  dataType: 0,
  event: 'refreshHomeDailyPlans',
  powers: ['DAILYGROUP:QUERY'],
  line: entry => entry.id,
  precedes: (entry, other) => entry.id === other.id && entry.tabCurrentIndex < other.tabCurrentIndex,
  road: async () => (await import('./stageRoad')).stageRoad,
}
