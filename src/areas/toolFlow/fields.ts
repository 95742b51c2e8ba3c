/*
 * Turns a test order and its tools into labelled lines for a card. A page names the lines it wants
 * through `orderFields`, and the names pick entries of `lines` in the order given. The order is
 * bound first and the tools come in a second call, so one choice of lines can serve whatever list
 * of tools arrives later.
 */
import { isAllotted, type StoreTool } from '@/areas/toolStores/rows'
import { timeText } from '@/common/public/dates'
import type { Field } from '@/components/card/fields'
import type { TestFlowOrder } from './flow'

/** The lines above the tools of a test order. Pages take those that they need. */
const lines = {
  number: { label: '流程号', value: order => order.expOrder },
  applicant: { label: '申请人', value: order => order.applyName },
  applied: { label: '申请时间', value: order => timeText(order.applyDate) },
  finished: { label: '办结时间', value: order => timeText(order.finishDate) },
  appliedAt: { label: '申请时间', value: order => timeText(order.applyDate, 'yyyy-MM-dd HH:mm:ss') },
  finishedAt: { label: '办结时间', value: order => timeText(order.finishDate, 'yyyy-MM-dd HH:mm:ss') },
  sent: { label: '送检器具数量', value: (_, tools) => tools.length },
  allotted: { label: '配发数量', value: (_, tools) => tools.filter(isAllotted).length },
  distributed: { label: '配发数量', value: order => order.distributeCount },
  added: { label: '增补数量', value: (_, tools) => tools.filter(tool => !isAllotted(tool)).length },
  purchase: { label: '采购单号', value: order => order.purchaseOrder },
  bought: { label: '采购数量', value: order => order.quantity },
  given: { label: '配发数量', value: order => order.allocatedQuantity },
  stored: { label: '入库数量', value: order => order.allocatedQuantity },
  open: {
    label: '待配发数量',
    // Missing, zero and non-numeric amounts all fall through to the allotted quantity, since
    // `Number` makes them NaN or 0: '0' with 5 allotted shows 5, while '3' shows 3.
    value: order =>
      Number(order.tobeAllocatedQuantity) ? order.tobeAllocatedQuantity : order.allocatedQuantity,
  },
} satisfies Record<string, { label: string; value: (order: TestFlowOrder, tools: StoreTool[]) => unknown }>
/**
 * Derived from the table, so a new entry there is at once a name that pages can ask for.
 */
export type OrderLine = keyof typeof lines

export const orderFields =
  (order: TestFlowOrder, ...names: OrderLine[]) =>
  (tools: StoreTool[]): Field<object>[] =>
    names.map(name => {
      // The cast gives the differing functions one signature that takes both arguments; those that
      // need only the order ignore the tools.
      const { label, value } = lines[name] as { label: string; value: (...given: unknown[]) => unknown }
      return { label, value: () => value(order, tools) }
    })
