import type { PlanQueryItem } from '@/common/businessServiceZQ/queries'
import type { Options } from '@/common/httpServiceZQ'
import { getRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'

/** Plans, and what belongs to them; with `periodType: 'DAILY'` they stand for one day. */
export const findPlans = <R = PlanQueryItem>(
  next: Next,
  conditions: Record<string, unknown>,
  options?: Options,
) => getRows<R>('/quv-pla/extra/plans/_query', next, conditions, options)
