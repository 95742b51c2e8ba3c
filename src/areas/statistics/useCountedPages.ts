import type { FilterValues } from '@/components/filter/fields'
import { usePage } from '@/platform/pages'

/** Where the figures of the work lead: lists of what they count, each with the conditions that it begins with. */
export function useCountedPages() {
  const page = usePage()
  return {
    /** Work of one day. */
    days: (dailySearch: FilterValues) =>
      page.open('pages/quorlin/count/dailyCount/dailyQuery', { dailySearch }),
    /** Whole plans. */
    plans: (postMode: FilterValues) =>
      page.open('pages/quorlin/count/planCount/planQueryListNew', { postMode }),
    /** The records of a model of the statistics service. */
    reports: (reportType: string, title: string, postMode: FilterValues) =>
      page.open('pages/comm/reportList', { reportType, title, postMode }),
    tickets: (dailySearch: FilterValues) =>
      page.open('pages/quorlin/count/ticket/tickQueryList', { dailySearch }),
    /** Who has used the app. */
    persons: (loginAccountingData: Record<string, string>) =>
      page.open('pages/quorlin/count/loginCount/loginAccountingDetail', { loginAccountingData }),
    /** Outside teams, or companies. */
    teams: (query: Record<string, unknown>) =>
      page.open('pages/quorlin/count/contractorCount/contractorCountList', query),
  }
}
