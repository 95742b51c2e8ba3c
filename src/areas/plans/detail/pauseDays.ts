import { getIntervalDay } from '@/common/public/dates'

export interface PauseDay {
  date: string
  /** Why it can't be chosen. */
  fixed?: '已开工' | '作业结束'
  paused: boolean
}

const begun = ['WORKING', 'FINISHED', 'COMPLETED']

interface Span {
  beginTime?: string
  endTime?: string
}

/** The plan's days from today on; pause days of the past travel along unseen. */
export function pauseDays(
  { beginTime = '', endTime = '' }: Span,
  pausedData: string[],
  state: string | undefined,
): PauseDay[] {
  const days: PauseDay[] = []
  const lastDay = endTime.slice(0, 10)
  for (let offset = 0; getIntervalDay(offset) <= lastDay; offset++) {
    const date = getIntervalDay(offset)
    if (date < beginTime.slice(0, 10)) continue
    const fixed =
      date === lastDay
        ? ('作业结束' as const)
        : offset === 0 && begun.includes(state ?? '')
          ? ('已开工' as const)
          : undefined
    days.push({ date, fixed, paused: pausedData.includes(date) })
  }
  return days
}

/** The server takes the whole set: what can't be changed here stays in it. */
export const chosenDays = (days: PauseDay[], pausedData: string[]): string[] => [
  ...pausedData.filter(date => !days.some(day => day.date === date)),
  ...days.filter(day => day.paused).map(day => day.date),
]
