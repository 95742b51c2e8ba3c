import type { QueuedStageCommit } from '@/common/locationSaveHelper/queue/entries'
import type { DailyPlan } from '@/common/records'
import { idsByList, isOver, stages, stagesDone, withoutPhotos, type StageIndex } from '@/common/stages'
import { peek } from '@/common/storage'

/** What a stage makes of its day. Only the one that is due moves it on. */
export function afterStage(day: DailyPlan, done: QueuedStageCommit & { savedAt?: string }): DailyPlan {
  const { tabCurrentIndex: index, imageList, location, coordinate, savedAt } = done
  if (stagesDone(day) !== index) return day
  const { state, time } = stages[index]
  const [startingCoordinateX, startingCoordinateY] = coordinate?.split(',') ?? []
  return {
    ...day,
    ...idsByList(stages[index], imageList, false),
    state,
    [time]: savedAt,
    ...(index === 0 && { startingLocation: location, startingCoordinateX, startingCoordinateY }),
  }
}

/** The day as it stood before this stage, which was refused or taken back. Its photos stay. */
export function beforeStage(day: DailyPlan, index: StageIndex): DailyPlan {
  if (stagesDone(day) <= index) return day
  const times = stages.slice(index).map(({ time }) => [time, undefined])
  const state = stages[index - 1]?.state ?? 'NOT_STARTED'
  return { ...day, ...Object.fromEntries(times), state }
}

/**
 * A day of which the server tells nothing now: as its page has it, or as the phone keeps it. The one that is further on
 * counts; what was shown already stays. A list may not have heard that the day was taken back, paused or resumed here.
 */
export function withoutAnswer(day: DailyPlan, isShown = false): DailyPlan {
  const kept = peek('lineOff_Plans').find(({ id }) => id === day.id)
  if (!kept) return day
  const lead = stagesDone(day) - stagesDone(kept)
  const isAhead = isShown ? lead >= 0 : lead > 0 && !kept.movedHere
  const isClosed = day.state === 'REVOKED' || day.state === 'PAUSED'
  return isAhead || isClosed ? { ...withoutPhotos(kept), ...day } : { ...withoutPhotos(day), ...kept }
}

/**
 * A day as its people left it: a stage that waits to be sent counts as done, a refused one has to be done again. Its photos
 * stay with the queue: among those of the day they would pass for the server's.
 */
export function withQueue(day: DailyPlan): DailyPlan {
  const own = peek('lineOff_commitPlans_array').filter(({ id }) => id === day.id)
  if (own.some(({ refused }) => refused)) return day
  return own.reduce((reached, entry) => afterStage(reached, { ...entry, imageList: [] }), day)
}

/** When its work began, as far as this phone knows: the server takes a start that waited here for one of its arrival. */
export function startedAt({ id, startTime }: DailyPlan): string | undefined {
  const start = peek('lineOff_uploadHistory').find(
    ({ dataType, success, param }) =>
      dataType === 0 && success && param.id === id && param.tabCurrentIndex === 0,
  )
  return (start?.param.savedAt as string | undefined) ?? startTime
}

/** The person's days that the phone keeps. */
export const keptDays = (): DailyPlan[] => peek('lineOff_Plans').map(withQueue)

/** Those that are worked on now, since yesterday too. */
export const daysUnderWay = (): DailyPlan[] =>
  keptDays().filter(day => (day.state === 'WORKING' || day.state === 'FINISHED') && !isOver(day))
