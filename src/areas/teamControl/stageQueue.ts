import type { Kind } from '@/common/locationSaveHelper/queue/kinds'

/** Stages of a day that wait on the phone: one after the other. */
export const stageQueue: Kind<'stage'> = {
  key: 'lineOff_commitPlans_array',
  dataType: 0,
  event: 'refreshHomeDailyPlans',
  powers: ['DAILYGROUP:QUERY'],
  line: entry => entry.id,
  precedes: (entry, other) => entry.id === other.id && entry.tabCurrentIndex < other.tabCurrentIndex,
  goesBack: true,
  road: async () => (await import('./stageRoad')).stageRoad,
}
