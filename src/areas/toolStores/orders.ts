import type { CodeLike } from '@/common/code'
import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import type { Operation } from '@/common/operation'
import type { TimeValue } from '@/common/public/dates'
import { done } from '@/common/result'
import { personInfo } from '@/common/session'
import { getStoreRows } from '@/composables/getRows'
import { getLines } from './returning'
import { isBack, toolIdOf, type StoreTool } from './rows'

/** What was taken from the stores without a ticket or a plan. */
interface CollectOrder {
  collectNumber: string
  applyTime?: TimeValue
  collectAmount?: CodeLike
}
/** 0 are open, 1 finished. */
export const getOrders = (status: string) =>
  getStoreRows<CollectOrder>('/into/api/work/collectNumberList/{userId}', undefined, { status })

/** Whether all of these are out by these lines, and this person has taken them, as far as it is told. */
export const hasTaken = (lines: StoreTool[], tools: Pick<StoreTool, 'id' | 'applianceId'>[]): boolean =>
  tools.every(tool =>
    lines.some(
      line =>
        toolIdOf(line) === toolIdOf(tool) &&
        !isBack(line) &&
        [undefined, null, '', personInfo()?.name].includes(line.chargePersonName),
    ),
  )

/** A new order of these tools. All were in store when they were scanned, so no older one has them out. */
export const collecting: Operation<StoreTool[]> = {
  send: tools =>
    asToolUser(userId =>
      toolServer.post(
        `/into/api/work/appliance/newAndGet/${userId}`,
        tools.map(tool => ({ ...tool, isLayer: true, recognition: 0 })),
      ),
    ),
  before: () => [],
  async traces(tools) {
    const orders = await getOrders('0')
    if (!orders.success) return orders
    for (const { collectNumber, collectAmount } of orders.data.rows) {
      if (Number(collectAmount) !== tools.length) continue
      const lines = await getLines({ collectNumber })
      if (!lines.success) return lines
      if (hasTaken(lines.data, tools)) return done([collectNumber])
    }
    return done([])
  },
  makes: true,
}
