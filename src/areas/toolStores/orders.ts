import type { CodeLike } from '@/common/code'
import type { TimeValue } from '@/common/public/dates'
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

/** Whether there is an order of just these tools. Nobody tells its number to who made it. */
export async function isOrdered(tools: StoreTool[]): Promise<boolean | undefined> {
  const orders = await getOrders('0')
  if (!orders.success) return undefined
  for (const { collectNumber, collectAmount } of orders.data.rows) {
    if (Number(collectAmount) !== tools.length) continue
    const lines = await getLines({ collectNumber })
    if (!lines.success) return undefined
    const out = lines.data.filter(line => !isBack(line)).map(toolIdOf)
    if (tools.every(tool => out.includes(toolIdOf(tool)))) return true
  }
  return false
}
