import type { DailyPlan } from '@/common/records'
import { stages } from '@/common/stages'
import { peek } from '@/common/storage'
import { waiting } from './queue'

/** A day of a plan as its people left it: a stage that waits to be sent counts as done, a refused one has to be done again. */
export function withQueue(day: DailyPlan): DailyPlan {
  const own = waiting('stage').filter(({ id }) => id === day.id)
  const last = own.at(-1)
  if (!last || own.some(entry => entry.refused)) return day
  const known = peek('lineOff_Plans').find(({ id }) => id === day.id)
  const marks = own.flatMap(({ tabCurrentIndex }) => {
    const { waiting: photos, time } = stages[tabCurrentIndex]
    return [photos, time]
  })
  return {
    ...day,
    ...Object.fromEntries(marks.map(mark => [mark, known?.[mark] ?? day[mark]])),
    state: stages[last.tabCurrentIndex].state,
  }
}
