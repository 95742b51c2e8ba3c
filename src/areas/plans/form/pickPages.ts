import { on, type AppEvents } from '@/common/events'
import type { PageHandle } from '@/platform/pages'
import type { PlanData } from './record'

type PickEvent = 'contractor' | 'supervisor' | 'dailyAddselProjectCode'
interface PickPage<E extends PickEvent> {
  open: (page: PageHandle, plan: PlanData) => Promise<unknown>
  take: (plan: PlanData, chosen: AppEvents[E]) => unknown
}

/** Pages on which something for the plan is chosen. They answer by raising the event that names them. */
const pickPages: { [E in PickEvent]: PickPage<E> } = {
  contractor: {
    open: page =>
      page.open('pages/comm/selectContractor', {
        operType: 0,
        filterClassification: 'MANUFACTURER,SUPERVISION',
      }),
    take: (plan, { id = '', name = '' }) =>
      Object.assign(plan, { subOrganizationId: id, subOrganizationName: name }),
  },
  supervisor: {
    open: page => page.open('pages/comm/selectSupervisor'),
    take: (plan, { id = '', name = '' }) =>
      Object.assign(plan, { supervisionUnitId: id, supervisionUnitName: name }),
  },
  dailyAddselProjectCode: {
    open: (page, { projectCode }) =>
      page.open('pages/quorlin/daily/dailyAddNewSelProjectNum', { projectCode }),
    take: (plan, { projectCode, plaAbstract }) =>
      Object.assign(plan, { projectCode, plaAbstract: plaAbstract || plan.plaAbstract }),
  },
}

/** Another form may lie below this one: only the form that asked takes the answer. */
export async function pickOnPage<E extends PickEvent>(
  event: E,
  page: PageHandle,
  plan: PlanData,
): Promise<void> {
  const { open, take } = pickPages[event] as PickPage<E>
  const stop = on(event, chosen => take(plan, chosen))
  await open(page, plan)
  // The page may close just before it answers.
  setTimeout(stop, 1000)
}
