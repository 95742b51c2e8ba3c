import { lookUp } from './lookUp'
import type { StoreTool } from './rows'

/**
 * Those that somebody else has taken since they were scanned. The server takes all tools or none, so they would keep back
 * the others.
 */
export async function takenSince(tools: StoreTool[]): Promise<StoreTool[]> {
  const found = await Promise.all(tools.map(({ id }) => lookUp(id)))
  return tools.filter((_, at) => {
    const reply = found[at]!
    return reply.success && reply.data?.data?.length === 0
  })
}
/** What is said of them. */
export function takenText(tools: StoreTool[]): string {
  const names = tools.map(({ categoryName, serialNum }) => [categoryName, serialNum].join(' '))
  return names.length ? `${names.join('、')}已不在库房，已移除` : ''
}
