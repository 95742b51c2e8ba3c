/*
 * Hands out tools and takes them back. Taking makes an issue with one line per tool, and returning
 * finds those lines again by their id and closes them. Both check every row before they change the
 * first, so a refused request leaves tools and issues as they were. inStore, ownIssues and linesOf
 * are exported for other modules to use.
 */
import { numbered } from '../server/toolService'
import { openRoute, type Call, type Json } from '../server/routes'
import { change, into, isInStore, isMeant, isOwn, never, storeTool } from '../server/toolServer'
import type { Person } from '../world/people'
import { bringBack, issuesOf, newLine, takeOut, type Issue } from '../world/toolIssues'
import { homeOf, stationOf, stockOf, toolTypes, unitId, type Tool } from '../world/toolStock'
import { watchedTools } from '../world/watchedTools'

/** Every tool of the list, or none: what is out, or another group's, can't be taken. */
export function inStore({ world }: Call, person: Person, ids: unknown[]): Tool[] {
  // A tool named twice would get two lines in one issue, so doubles are refused, as is an empty
  // list.
  if (!ids.length || new Set(ids).size < ids.length) never()
  return ids.map(id => {
    const tool = stockOf(world).tools.find(each => each.id === id) ?? never('器具不存在')
    return isInStore(tool) && isOwn(world, person, stationOf(world, tool.stationId)?.orgId) ? tool : never()
  })
}
export const ownIssues = ({ world }: Call, person: Person) =>
  issuesOf(world).issues.filter(({ orgId }) => isOwn(world, person, orgId))
/**
 * One line that isn't at 2 keeps the whole issue open, so 4 returned out of 5 is still open.
 */
const isOpen = ({ lines }: Issue) => lines.some(({ workStatus }) => workStatus !== 2)

// inProcess '0' leaves just what lies in the store; any other value, or none, doesn't narrow the
// list.
openRoute('GET', '/into/api/common/appliance/list', ({ world, query, now }) => ({
  data: watchedTools(world, { searchType: query.searchType }, now)
    .filter(tool => isMeant(tool, query.id ?? '') && (query.inProcess !== '0' || isInStore(tool)))
    .map(tool => storeTool(world, tool, now)),
}))

// status '0' asks for open issues. Anything else, even no status, gives the finished ones.
into('GET', 'work/collectNumberList/*', (call, person) => ({
  data: ownIssues(call, person)
    .filter(issue => issue.kind === 'collect' && isOpen(issue) === (call.query.status === '0'))
    .map(({ number, applyTime, lines }) => ({
      collectNumber: number,
      applyTime,
      collectAmount: lines.length,
    })),
}))

/** The lines of an order, a ticket or a plan, as they stand. Some wait for a tool of their kind. */
export const linesOf = ({ world, now }: Call, { lines, chargePersonName }: Issue): Json[] =>
  lines.map(({ id, toolId, workStatus, startTime, categoryId, specId }) => {
    // A line may have no tool yet; then its kind and spec alone are told. Where there is one, the
    // line's id is set after the tool's fields and replaces the tool's own, because repay looks
    // for lines by that id. The tool's id goes along as applianceId.
    const tool = stockOf(world).tools.find(each => each.id === toolId)
    const type = toolTypes.find(each => each.id === categoryId)
    const specName = type?.specs.find(each => each.id === specId)?.spec
    return {
      ...{ categoryId, specId, categoryName: type?.name, specName },
      ...(tool && storeTool(world, tool, now)),
      ...{ id, applianceId: toolId, workStatus, chargePersonName, workStartTime: startTime },
    }
  })
into('GET', 'work/collectList/*', (call, person) => {
  const { collectNumber, taskNumber } = call.query
  const issue = ownIssues(call, person).find(({ number }) => number === (collectNumber ?? taskNumber))
  return { data: issue ? linesOf(call, issue) : [] }
})

change('POST', 'work/appliance/newAndGet/*', (call, person) => {
  const { issues } = issuesOf(call.world)
  const rows = Object.values(call.body) as Json[]
  const tools = inStore(
    call,
    person,
    rows.map(({ id }) => id),
  )
  const lines = tools.map(({ id }) => newLine(id))
  // Pairs tool and line by their place, which holds because lines was made from tools in the same
  // order.
  tools.forEach((tool, at) => takeOut(tool, lines[at]!, call.now))
  // The newest issue goes to the front. Its number uses the length from before it is added.
  issues.unshift({
    number: numbered(call.now, 'LY', issues.length),
    kind: 'collect',
    orgId: unitId(homeOf(call.world, person)),
    applyTime: call.now,
    chargePersonName: person.name,
    lines,
  })
})

change('POST', 'work/appliance/repay/*', (call, person, place) => {
  const rows = Object.values(call.body) as Json[]
  // The place must be two runs of digits and dots with a comma between, such as '30.5,120.1'.
  if (!rows.length || !/^[\d.]+,[\d.]+$/.test(place ?? '')) never()
  const issues = ownIssues(call, person)
  const returned = rows.map(({ id, applianceId, workStatus }) => {
    const issue = issues.find(({ lines }) => lines.some(line => line.id === id)) ?? never()
    const line = issue.lines.find(each => each.id === id)!
    // The mark that stands for returned depends on the issue: 3 for a ticket, 2 for the others.
    const isMarked = workStatus === (issue.kind === 'ticket' ? 3 : 2)
    // The line must still be at 1, so one that was already returned is refused, and it must be for
    // the very tool that the row names.
    return line.workStatus === 1 && line.toolId === applianceId && isMarked ? { issue, line } : never()
  })
  for (const { issue, line } of returned) {
    issue.returnedAt = place
    const ticket = issuesOf(call.world).tickets.find(({ number }) => number === issue.number)
    bringBack(
      stockOf(call.world).tools.find(({ id }) => id === line.toolId)!,
      line,
    )
    // Checked after bringBack, so that the line just returned is taken into account. The ticket
    // changes with the last open line of its issue and not before.
    if (ticket && !isOpen(issue)) ticket.taskStatus = 1
  }
})
