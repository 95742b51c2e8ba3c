import type { FilterValues } from '@/components/filter/fields'
import { usePage } from '@/platform/pages'

/** Where the figures of the work lead: lists of what they count, each with the conditions that it begins with. */
export function useCountedPages() {
  const page = usePage()
  return {
    /** Work of one day. */
    days: (dailySearch: FilterValues) =>
      page.open('pages/quorlin/count/dailyCount/dailyQuery', { dailySearch }),
  }
}
