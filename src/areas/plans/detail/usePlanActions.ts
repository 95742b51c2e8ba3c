/*
 * Works out which actions the detail page of a plan offers and what each of them does. The
 * computed list reads the state that usePlanDetail holds, so it follows every load. Requests go
 * through useSend, whose callbacks reload whatever may have changed. The reason for cancelling and
 * the choice of pause days are asked for through the functions in asks.
 */
import { computed } from 'vue'
import { dealDailyFlowPkd, endingAhead, moving, tellDayChanged } from '@/common/businessServiceZQ/plans'
import { chooseTicket, unbinding } from '@/common/businessServiceZQ/tickets'
import { same } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { DailyPlan, Plan } from '@/common/records'
import type { Failure } from '@/common/result'
import { useSend } from '@/composables/useSend'
import type { PageHandle } from '@/platform/pages'
import { toast } from '@/platform/ui'
import type { PlanDetail } from './usePlanDetail'

interface Asks {
  reason: () => Promise<string | undefined> | undefined
  pause: (whole: Plan, state?: string) => unknown
}

/** What the director or the author can do with a plan. */
export function usePlanActions(page: PageHandle, detail: PlanDetail, asks: Asks) {
  const { state, wholeId } = detail

  /** Somebody else may have cancelled or ended it. */
  const refused = ({ why }: Failure) => why === 'refused' && detail.changed()

  const sendRevoke = useSend((reason: string) => ({
    send: () =>
      post(withQuery('/quv-pla/plans/planId/state/_revoke', { planId: wholeId.value, _method: 'put' }), {
        reason,
      }),
    // Nobody but its director can cancel it.
    ...moving(wholeId.value, 'REVOKED'),
    done: '操作成功',
    // The page closes here, so tellDayChanged is called directly; detail.changed would also load
    // the plan again.
    then: () => {
      tellDayChanged()
      return page.closeAfter(1500)
    },
    refused,
  }))
  async function revoke() {
    // mayAct lets the author see this action too, so the director is checked here, before a reason
    // is asked for.
    if (!detail.isDirector.value) return toast('只允许工作负责人操作')
    const reason = await asks.reason()
    // No reason, or an empty one, ends it without a request.
    if (reason) await sendRevoke(reason)
  }

  const endAhead = useSend((plan: DailyPlan) => ({ ...endingAhead(plan), then: detail.changed, refused }))

  // Only the tickets are affected, so they alone are loaded again, after success and after a
  // refusal.
  const unbind = useSend((plan: DailyPlan, ticketIds: string[]) => ({
    ...unbinding(plan, ticketIds),
    then: detail.loadTickets,
    refused: detail.loadTickets,
  }))

  // Both pages get the id of the whole plan, not that of the day on show.
  const edit = () =>
    same(state.plan?.dataSource, 'NEWKRD')
      ? page.open('pages/quorlin/daily/dailyBindCamera', { planId: wholeId.value })
      : page.open('pages/quorlin/daily/dailyAddNew', { type: 1, planId: wholeId.value })

  return computed(() => {
    const { plan, whole, tickets } = state
    // Before the first load is through, whole and tickets may still be undefined, and the
    // conditions below would be decided on gaps.
    if (!plan || !detail.mayAct.value || state.phase !== 'ready') return []
    const ticketIds = tickets?.map(ticket => ticket.ticketId)
    const own = !same(plan.dataSource, 'NEWKRD')
    const isCancelled = whole?.state === 'REVOKED'
    const isOver = isCancelled || whole?.state === 'COMPLETED'
    // Hides the imported moving inside this function; sendRevoke above still uses the import.
    const moving = own && !isCancelled && plan.state !== 'SUSPEND'
    // An action with a falsy when is filtered out at the end, so its run may rely on that
    // condition, as whole! does. Tickets that are still undefined offer neither binding nor
    // unbinding; an empty list offers binding, a filled one unbinding.
    return [
      { text: '编辑作业', when: !!whole && !isOver, run: edit },
      { text: '取消作业', when: moving, run: revoke },
      { text: '间断/恢复作业', when: moving && whole && !isOver, run: () => asks.pause(whole!, plan.state) },
      { text: '提前完工', when: own && detail.mayEndAhead.value, run: () => endAhead(plan) },
      ticketIds?.length
        ? { text: '解绑票卡单', when: true, run: () => unbind(plan, ticketIds) }
        : { text: '关联票卡单', when: tickets, run: () => chooseTicket(page, plan) },
      {
        text: '票卡单',
        when: own && plan.state !== 'COMPLETED' && !same(plan.workCharacter, '02'),
        run: () => dealDailyFlowPkd(page, plan),
      },
    ].filter(action => action.when)
  })
}
