import type { PlanQueryItem } from '@/common/businessServiceZQ/queries'
import { getRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'

/** Plans, and what belongs to them; with `periodType: 'DAILY'` they stand for one day. */
export const findPlans = <R = PlanQueryItem>(next: Next, conditions: Record<string, unknown>) =>
  getRows<R>('/quv-pla/extra/plans/_query', next, conditions)
