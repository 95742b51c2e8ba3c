import { lookUp } from './lookUp'
import { nameOfTool, type StoreTool } from './rows'

/**
 * Those that somebody else has taken since they were scanned. The server takes all tools or none, so they would keep back
 * the others.
 */
export async function takenSince(tools: StoreTool[]): Promise<StoreTool[]> {
  const found = await Promise.all(tools.map(({ id }) => lookUp(id)))
  return tools.filter((_, at) => {
    const reply = found[at]!
    // An empty list may be left out.
    return reply.success && !reply.data?.data?.length
  })
}
/** What is said of them, by their names. */
export const toldOf = (tools: StoreTool[], what: string): string =>
  tools.length ? `${tools.map(nameOfTool).join('、')}${what}` : ''
export const takenText = (tools: StoreTool[], isRemoved = true): string =>
  toldOf(tools, `已不在库房或已送检${isRemoved ? '，已移除，其余器具可再次提交' : ''}`)
