import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { reached, type Operation } from '@/common/operation'
import { done, type Result } from '@/common/result'
import { getStoreList } from '@/composables/getRows'
import { isBack, toolIdOf, type StoreTool } from './rows'

// What was taken out comes back.

/** The lines of a collect order or of a ticket. */
export async function getLines(of: {
  collectNumber?: string
  taskNumber?: string
}): Promise<Result<StoreTool[]>> {
  if (!of.collectNumber && !of.taskNumber) return done([])
  return getStoreList('/into/api/work/collectList/{userId}', of)
}

/** Tools of an order, a ticket or a plan. */
interface Returned {
  of: string
  tools: StoreTool[]
}
/**
 * Only what was recognised goes back; the rest stays out. Whether the server takes a part of an order can be confirmed
 * by the real one alone. Tickets want their lines whole.
 */
export const returning = (
  /** Where those stand that are back. */
  load: (of: string) => Promise<Result<StoreTool[]>>,
  place: () => string,
  whole = false,
): Operation<Returned> => ({
  send: ({ tools }) =>
    asToolUser(userId =>
      toolServer.post(
        `/into/api/work/appliance/repay/${userId}/${place()}`,
        tools.map(tool =>
          whole ? { ...tool, workStatus: 3 } : { id: tool.id, applianceId: toolIdOf(tool), workStatus: 2 },
        ),
      ),
    ),
  ...reached(
    ({ of }: Returned) => load(of),
    (lines, { tools }) => tools.every(({ id }) => lines.some(line => line.id === id && isBack(line))),
  ),
  makes: true,
})

/** What is said afterwards. Tools that were recognised as well, but belong to other stores, are still out. */
export function returnedText(sent: StoreTool[], open: StoreTool[], recognised = sent): string {
  if (sent.length === open.length) return '入库成功'
  const others = recognised.filter(tool => !sent.includes(tool))
  const stores = [...new Set(others.map(({ stationName }) => stationName))].join('、')
  return others.length
    ? `部分器具入库成功，另有${others.length}件未归还，请到所属库房归还：${stores}`
    : '部分器具入库成功，需所有器具识别完成提交后才可进入下一步流程'
}
