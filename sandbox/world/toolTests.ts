import { formatDate } from '../../src/common/public/dates'
import type { TestOrder, Tool } from './toolStock'

/** How a tool stands on its order: 1 waits to be scanned out, 2 is out, 8 was tested, 9 is back. */
export interface TestMark {
  expStatus: number
  /** 0 passed, 1 did not. */
  result?: number
  reason?: string
}

export const markOf = ({ expStatus, marks }: TestOrder, id: string): TestMark =>
  marks?.[id] ?? { expStatus, result: expStatus === 9 ? 0 : undefined }

/** One order that is being filled, and one whose tools have come back from the centre. */
export function begunTests(tools: Tool[], centre: object, now: number): TestOrder[] {
  const order = (at: number, expStatus: number, stationId: string): TestOrder => ({
    ...centre,
    id: String(9801 + at),
    expOrder: `SJ000${at + 1}`,
    expType: 0,
    expStatus,
    stationId,
    applyDate: formatDate(new Date(now - 86_400_000 * (3 + at)), 'yyyy-MM-dd HH:mm:ss'),
    applyByName: '周明远',
    toolIds: tools
      .filter(tool => tool.stationId === stationId && tool.expPeriod && !tool.given)
      .slice(0, 2)
      .map(({ id }) => id),
  })
  const filling = order(0, 1, '5002')
  const tested = order(1, 8, '5003')
  tested.marks = Object.fromEntries(
    tested.toolIds.map((id, at) => [
      id,
      { expStatus: 8, result: at, reason: at ? '绝缘电阻不合格' : undefined },
    ]),
  )
  const onTheirWay = [2, 3, 4, 5, 6, 7].map((expStatus, at) => {
    const { toolIds, ...rest } = order(2 + at, expStatus, String(5004 + at))
    return { ...rest, toolIds: toolIds.slice(-1) } as TestOrder
  })
  const away = [tested, ...onTheirWay].flatMap(({ toolIds }) => toolIds)
  for (const tool of tools) if (away.includes(tool.id)) tool.given = 3
  return [filling, tested, ...onTheirWay]
}
