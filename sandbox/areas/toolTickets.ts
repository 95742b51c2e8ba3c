/*
 * Binds kinds of tools to work tickets, issues real tools for them, fills the open lines of a
 * day's plan and offers kinds to choose from. Tickets, issues and choices are kept in the world's
 * issues. Both issuing routes get their tools from inStore and finish their checks before takeOut
 * joins each tool to its line. A ticket takes kinds and tools only at status 2, and issuing sets
 * it to 0.
 */
import { openRoute, type Call, type Json } from '../server/routes'
import { change, into, isInStore, isOwn, never } from '../server/toolServer'
import { ticketsOf } from '../world/tickets'
import { issuesOf, newLine, planIssue, takeOut, type ToolTicket } from '../world/toolIssues'
import { stockOf, toolTypes, unitOf } from '../world/toolStock'
import { inStore, linesOf, ownIssues } from './toolIssues'

// --- work tickets: kinds are bound before the start, tools are issued with it ------------------------------------

const ticketOf = ({ world }: Call, number: string | undefined) =>
  issuesOf(world).tickets.find(each => each.number === number)

into('GET', 'operate/ticket/list/*', ({ world, query }, person, status) => {
  const { ph = '', startDate = '', endDate = '9999' } = query
  const found = issuesOf(world).tickets.filter(
    ({ number, orgId, taskStatus }) =>
      String(taskStatus) === status && number.includes(ph) && isOwn(world, person, orgId),
  )
  return {
    data: found.flatMap(({ number, orgId, taskStatus, kinds }) => {
      // The times, content and people come from the ticket of the same number, which has to exist.
      const ticket = ticketsOf(world).find(({ ticketNo }) => ticketNo === number)!
      // Days are compared as text, so the dash becomes a slash as in the dates asked for. The
      // default end "9999" sorts after any such day, and an empty start before it.
      const day = String(ticket.beginTime).slice(0, 10).replaceAll('-', '/')
      if (day < startDate || day > endDate) return []
      // The count adds up the bound kinds, so "2" and 3 give 5. With nothing bound the sum of 0
      // becomes undefined.
      return {
        ph: number,
        jhkgsj: ticket.beginTime,
        jhjssj: ticket.endTime,
        gznr: ticket.content,
        gzfzrName: ticket.directorName,
        gzddMc: ticket.location,
        departmentId: unitOf(world, orgId)?.name,
        taskStatus,
        applianceCount: kinds.reduce((sum, { aCount }) => sum + Number(aCount), 0) || undefined,
      }
    }),
  }
})
openRoute('GET', '/into/api/ticket/appliance/query/ticket/appliance', call => ({
  data: ticketOf(call, call.query.taskNumber)?.kinds ?? [],
}))
openRoute('POST', '/into/api/ticket/appliance/save/ticket/appliance/*', call => {
  const ticket = ticketOf(call, call.path.split('/').at(-1))
  // Object.values reads an array and an object with numbered keys alike.
  const kinds = Object.values(call.body) as unknown as ToolTicket['kinds']
  // The spec must belong to the named category, not just exist. A count that is no number becomes
  // NaN and fails the comparison. An empty body passes and so clears the kinds.
  const isRight = kinds.every(
    ({ categoryId, specId, aCount }) =>
      Number(aCount) > 0 &&
      toolTypes.some(({ id, specs }) => id === categoryId && specs.some(each => each.id === specId)),
  )
  if (ticket?.taskStatus !== 2 || !isRight) return { success: 0 }
  ticket.kinds = kinds
  return { success: 1 }
})
change('POST', 'work/ticket/get/appliance/*', (call, person, number) => {
  const ticket = ticketOf(call, number)
  // `never` has to end the call, because the ticket is used below without another check.
  if (ticket?.taskStatus !== 2 || !isOwn(call.world, person, ticket.orgId)) never()
  const rows = Object.values(call.body) as { id: string; reason?: string }[]
  const tools = inStore(
    call,
    person,
    rows.map(({ id }) => id),
  )
  const lines = rows.map(({ id, reason }) => ({ ...newLine(id), reason }))
  // Tools and lines are matched by position, so inStore must return the tools in the order of the
  // ids.
  tools.forEach((tool, at) => takeOut(tool, lines[at]!, call.now))
  issuesOf(call.world).issues.push({
    ...{ number: ticket.number, kind: 'ticket', orgId: ticket.orgId, lines },
    ...{ applyTime: call.now, chargePersonName: person.name },
  })
  // With the status off 2, a repeat of the same call is refused.
  ticket.taskStatus = 0
})

// --- plans of a day: each line waits for a tool of its kind ------------------------------------------------------

openRoute('POST', '/into/api/work/appliance/queryApplianceList/*', call => {
  const issue = planIssue(call.world, String(call.body.planId))
  // The status wanted is the last part of the path. A line without one counts as 0, so asking for
  // 0 gives the lines still waiting.
  const asked = Number(call.path.split('/').at(-1))
  return { data: issue ? linesOf(call, issue).filter(({ workStatus }) => (workStatus ?? 0) === asked) : [] }
})
openRoute('POST', '/into/api/work/appliance/remove', ({ world, body }) => {
  const issue = planIssue(world, String(body.planId))
  // Only a line that is still open can be taken off the plan; a filled one answers 0.
  const line = issue?.lines.find(({ id, workStatus }) => id === body.id && !workStatus)
  if (issue && line) issue.lines = issue.lines.filter(each => each !== line)
  return { success: line ? 1 : 0 }
})
change('POST', 'work/appliance/modifyDetails/*', (call, person) => {
  const rows = Object.values(call.body) as Json[]
  const tools = inStore(
    call,
    person,
    rows.map(({ applianceId }) => applianceId),
  )
  const lines = rows.map(({ id, workStatus }, at) => {
    const line = ownIssues(call, person)
      .flatMap(issue => issue.lines)
      .find(each => each.id === id)
    // The line must be among the caller's own issues and still open, and the tool must be of the
    // kind it waits for. One bad row stops the call before any takeOut has run.
    const isRight = line && !line.workStatus && workStatus === 1 && line.categoryId === tools[at]!.categoryId
    return isRight ? line : never()
  })
  lines.forEach((line, at) => takeOut(tools[at]!, line, call.now))
})

// --- kinds to choose from ----------------------------------------------------------------------------------------

openRoute('GET', '/into/api/common/appliance/category/list', () =>
  toolTypes.map(({ id, name }) => ({ id, name })),
)
openRoute(
  'GET',
  '/into/api/common/appliance/spec/listByCategory',
  ({ query }) => toolTypes.find(({ id }) => id === query.categoryId)?.specs ?? [],
)
openRoute('GET', '/into/api/common/appliance/listAll', ({ world }) =>
  world.organisations.filter(({ classification }) => classification === 'UNIT').map(({ name }) => ({ name })),
)
openRoute('GET', '/into/api/work/categoryAndSpeclist', ({ world, query }) => {
  const places = stockOf(world).stations.filter(({ orgId }) => orgId === query.groupId)
  // Only stores owned by the group itself count, not those of units below it.
  const own = stockOf(world).tools.filter(
    tool => isInStore(tool) && places.some(({ id }) => id === tool.stationId),
  )
  return {
    data: toolTypes.flatMap(({ id, name, specs }) =>
      specs.flatMap(({ id: specId, spec }) => {
        // Three tools of one spec in store give one entry with countCS 3, and a spec with none is
        // left out.
        const countCS = own.filter(tool => tool.categoryId === id && tool.specId === specId).length
        return countCS ? { categoryId: id, specId, categoryName: name, specName: spec, countCS } : []
      }),
    ),
  }
})
openRoute('POST', '/into/api/work/appliance/choose/1/*', ({ world, path, body }) => {
  const groupId = path.split('/').at(-1)!
  if (!unitOf(world, groupId)) return { success: 0 }
  // A new choice replaces the group's earlier one as a whole.
  issuesOf(world).chosen[groupId] = Object.values(body) as Json[]
  return { success: 1 }
})
