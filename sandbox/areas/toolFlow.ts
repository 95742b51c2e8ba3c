/*
 * Lists test orders and leads them through their steps. An order's node says where it stands: it
 * picks the list that shows the order and the step that may be taken next. Groups scan single
 * tools out and in through step, the centre submits whole orders, and both hand over to moveOn.
 * New orders are made from tools that inStore has let through. Orders and tools are shared through
 * the world, so a step shows in the next list.
 */
import type { Call, Json } from '../server/routes'
import { openRoute } from '../server/routes'
import { change, into, isOwn, knownBy, never, outcome, storeTool } from '../server/toolServer'
import type { World } from '../world'
import type { Person } from '../world/people'
import { moveOn, newTest, storeNames, testsOf, type FlowTest } from '../world/toolFlow'
import { homeOf, stockOf, testCentres, unitId, unitOf, unitPath } from '../world/toolStock'
import { inStore } from './toolIssues'

/** The one test centre that somebody of the sandbox works for. */
export const isOfCentre = ({ account }: Person): boolean => account === 'tester'
/** Where the tools lie that somebody sees. A centre sees those that its department holds itself. */
export const seenPath = (world: World, person: Person): string =>
  `${unitPath(homeOf(world, person))}${isOfCentre(person) ? '/局本部' : ''}`
export const isToolManager = ({ account }: Person): boolean => account === 'director'

/**
 * Goes by the first characters of the node, so a new node of the centre must begin with 中心 to be
 * listed as running. Those of the groups likewise need 班组.
 */
const isAtCentre = ({ node }: FlowTest) => node.startsWith('中心')
const stages: Record<string, (test: FlowTest, person: Person) => boolean> = {
  todo: test => test.node.startsWith('班组'),
  running: isAtCentre,
  finished: ({ node }) => node === '完结',
}
/** What the number in the path of a list stands for. */
const lists: Record<FlowTest['kind'], Record<string, keyof typeof stages>> = {
  newly: { 1: 'todo', 2: 'finished', 3: 'running' },
  period: { 1: 'todo', 2: 'running', 3: 'finished' },
  temporary: { 1: 'todo', 2: 'running', 3: 'finished' },
}

function testsIn({ world, query }: Call, kind: FlowTest['kind'], person: Person, number: string) {
  const { path = '', expOrder = '', purchaseOrder = '', applyName = '', experimentCenterId = '' } = query
  const { startTime = '', endTime = '9999' } = query
  // The same number means different stages: 2 is finished for newly, but running for period and
  // temporary. A number without a stage leaves this undefined, and no order passes.
  const isAsked = stages[lists[kind][number] ?? '']
  // The centre's person passes the check on the unit for any group, others just for their own. A
  // filter left out is empty text, which every text contains or starts with.
  return testsOf(world).filter(test => {
    // Days are compared as text in the form 2024-05-31, in UTC, with both ends included. The
    // defaults, empty text and '9999', leave both ends open.
    const day = new Date(test.applyDate).toISOString().slice(0, 10)
    return (
      test.kind === kind &&
      isAsked?.(test, person) &&
      (isOfCentre(person) || isOwn(world, person, test.orgId)) &&
      `${unitPath(unitOf(world, test.orgId)!)}/`.startsWith(path && `${path}/`) &&
      test.expOrder.includes(expOrder) &&
      (test.purchaseOrder ?? '').includes(purchaseOrder) &&
      test.applyName.includes(applyName) &&
      (!experimentCenterId || test.centreId === experimentCenterId) &&
      day >= startTime &&
      day <= endTime
    )
  })
}

const orderRecord = ({ world }: Call, test: FlowTest): Json => {
  // The history is taken out so that it doesn't go along with the record, while node and orgId are
  // told under other names below.
  const { tools, history: _, node, orgId, ...told } = test
  const names = storeNames(world, test)
  // Tools marked isSubjoin are in quantity but not in this number. Of 10 tools with 2 so marked, 8
  // are to be allocated while the order stands at 中心入库, and from then on 8 are allocated. Orders
  // without a purchaseOrder don't tell these figures.
  const allotted = tools.filter(({ isSubjoin }) => !isSubjoin).length
  return {
    ...told,
    workNode: node === '完结' ? undefined : node,
    groupId: orgId,
    groupName: unitOf(world, orgId)?.name,
    stationNameList: names,
    stationName: names[0],
    stationId: stockOf(world).stations.find(({ name }) => name === names[0])?.id,
    distributeCount: allotted,
    ...(test.purchaseOrder && {
      quantity: tools.length,
      allocatedQuantity: node === '中心入库' ? 0 : allotted,
      tobeAllocatedQuantity: node === '中心入库' ? allotted : 0,
    }),
  }
}

const folders = { newly: 'newly/order', period: 'period', temporary: 'temporary' }
for (const [kind, folder] of Object.entries(folders) as [FlowTest['kind'], string][])
  for (const number of Object.keys(lists[kind])) {
    // List and count run the same testsIn, so the number on a tab fits the rows below it. Filters
    // must go there and not into one of the routes.
    into('GET', `experiment/exp/${folder}/list/${number}/*`, (call, person) => ({
      data: testsIn(call, kind, person, number).map(test => orderRecord(call, test)),
    }))
    into(
      'GET',
      `experiment/exp/${folder}/count/${number}/*`,
      (call, person) => testsIn(call, kind, person, number).length,
    )
  }

// --- the tools of an order, and its steps ------------------------------------------------------------------------

const toolsOf = (call: Call, { expOrder, stationId }: Json, isAsked = (_: FlowTest) => true) => {
  const test = testsOf(call.world).find(each => each.expOrder === expOrder)
  // An order that is unknown, or stands at another step than the list is for, gives an empty list
  // and no error.
  if (!test || !isAsked(test)) return []
  return test.tools
    .filter(tool => !stationId || tool.stationId === stationId)
    .map(tool => {
      const { toolId, isSubjoin, isDiscern } = tool
      // Each tool of an order must still be in the stock, as nothing here caters for one that is
      // gone.
      const known = stockOf(call.world).tools.find(({ id }) => id === toolId)!
      // The marks of the order come last, so they win over fields of the same name from storeTool.
      return { ...storeTool(call.world, known, call.now), isSubjoin, isDiscern }
    })
}
openRoute('GET', '/into/api/experiment/exp/period/count', call => toolsOf(call, call.query).length)
openRoute('GET', '/into/api/experiment/exp/period/leave/list/0', call => ({
  data: toolsOf(call, call.query, ({ node }) => node === '班组出库'),
}))
openRoute('GET', '/into/api/experiment/exp/period/leave/list/1', call => ({
  data: toolsOf(call, call.query, ({ node }) => node === '班组入库'),
}))
openRoute('GET', '/into/api/experiment/exp/newly/appliance/putIn/list', call => ({
  data: toolsOf(call, call.query, ({ node }) => node === '班组入库'),
}))
for (const kind of ['period', 'newly'])
  openRoute('GET', `/into/api/experiment/exp/${kind}/details/list`, call => ({
    data: toolsOf(call, call.query),
  }))
openRoute('GET', '/into/api/experiment/exp/period/station/list/*', call => {
  // The number of the order is the last part of the path, not a query.
  const test = testsOf(call.world).find(({ expOrder }) => expOrder === call.path.split('/').at(-1))
  const names = test ? storeNames(call.world, test) : []
  return stockOf(call.world)
    .stations.filter(({ name }) => names.includes(name))
    .map(({ id, name }) => ({ ID: id, NAME: name }))
})

/** What people of a group have scanned out of a store or back into it; the order moves on with the last of its tools. */
function step(call: Call, person: Person, mark: 1 | 3, node: FlowTest['node']): void {
  const rows = Object.values(call.body) as Json[]
  // The first row finds the order: it must stand at this node and hold that tool. An empty body
  // has no first row, finds nothing and is refused.
  const test =
    testsOf(call.world).find(
      each => each.node === node && each.tools.some(({ toolId }) => toolId === rows[0]?.id),
    ) ?? never()
  // The centre's person is turned away even where isOwn would agree; the centre moves orders on
  // through its own routes below.
  if (!isOwn(call.world, person, test.orgId) || isOfCentre(person)) never()
  for (const row of rows) {
    // Rows may not mix orders: a tool that isn't in the order found by the first row is refused.
    const tool = test.tools.find(({ toolId }) => toolId === row.id) ?? never()
    if (row.applianceId !== row.id) never()
    tool.isDiscern = row.isDiscern as typeof tool.isDiscern
    // Another mark is noted on the order, but the tool in the stock stays as it is and the order
    // can't move on yet.
    if (row.isDiscern !== mark) continue
    // Scanning out, mark 1, sets given to 3, and scanning back in, mark 3, clears it.
    stockOf(call.world).tools.find(({ id }) => id === row.id)!.given = mark === 1 ? 3 : undefined
  }
  // The marks stay on the order between requests, so it can be scanned in parts. Of 5 tools, a
  // first request with 3 leaves the order where it is, and a second with the other 2 moves it on.
  if (test.tools.every(({ isDiscern }) => isDiscern === mark)) moveOn(call.world, test, person.name, call.now)
}
for (const kind of ['period', 'temporary']) {
  change('POST', `experiment/exp/${kind}/leave/0/*`, (call, person) => step(call, person, 1, '班组出库'))
  change('POST', `experiment/exp/${kind}/leave/1/*`, (call, person) => step(call, person, 3, '班组入库'))
}
// New tools have a way into the store but none out of it, so newly has no route for 班组出库.
change('POST', 'experiment/exp/newly/putIn/*', (call, person) => step(call, person, 3, '班组入库'))

/** The centre's own steps are for whole orders. */
for (const kind of Object.keys(folders)) {
  // Each step is the path of its list, the path that submits it and the node at which both apply.
  // The list for allotment has 'batch/' in its path except for newly.
  const steps = [
    ['appliance/leave/list/', 'expcenter/entering/leave/', '中心入库'],
    [kind === 'newly' ? 'allotment/list/' : 'batch/allotment/list/', 'allotment/', '中心配发'],
  ] as const
  for (const [list, submit, node] of steps) {
    openRoute('GET', `/into/api/experiment/exp/${kind}/${list}`, call => ({
      data: toolsOf(call, call.query, test => test.node === node),
    }))
    // Although it is a GET, this changes the order, so it must not be repeated or fetched ahead
    // like a list.
    openRoute('GET', `/into/api/experiment/exp/${kind}/${submit}`, call => {
      const person = knownBy(call, call.query.applyBy)
      const test = testsOf(call.world).find(({ expOrder }) => expOrder === call.query.expOrder)
      // The order must stand at this very node and be of this kind. An unknown order has no node,
      // so it fails here too, before anything is changed.
      if (!person || !isOfCentre(person) || test?.node !== node || test.kind !== kind) return { success: 0 }
      moveOn(call.world, test, person.name, call.now)
      return { success: 1 }
    })
  }
}

// An unknown activitiId gives an empty history.
openRoute(
  'GET',
  '/into/api/home/flowHistoryList',
  call => testsOf(call.world).find(({ activitiId }) => activitiId === call.query.activitiId)?.history ?? [],
)

// --- new ones ----------------------------------------------------------------------------------------------------

const centres = () =>
  testCentres.map(({ expCenterId, expCenterName }) => ({
    expcenterid: expCenterId,
    expcentername: expCenterName,
  }))
openRoute('GET', '/into/api/common/appliance/category/listCenterByUser', centres)
openRoute('GET', '/into/api/common/appliance/category/listCenterObjId', ({ query }) =>
  query.objId ? centres() : [],
)
for (const kind of ['period', 'temporary'] as const)
  openRoute('POST', `/into/api/experiment/exp/${kind}/appliance/save`, call =>
    outcome(() => {
      // The only form among these requests.
      const form = new URLSearchParams(call.raw?.toString())
      const person = knownBy(call, form.get('userId') ?? '') ?? never()
      const centre = testCentres.find(each => each.expCenterId === form.get('experimentCenterId')) ?? never()
      if (!isToolManager(person)) never()
      // Refuses the whole request if one tool is missing, out, named twice or another group's.
      // Without ids the split still gives one empty id, which is looked up like the others.
      const tools = inStore(call, person, (form.get('ids') ?? '').split(','))
      // A tool is marked as given when it is scanned, not when it is ordered. Until then inStore
      // can let it through again, and this check keeps it out of a second order.
      const waiting = testsOf(call.world).filter(({ node }) => node === '班组出库')
      if (waiting.some(test => test.tools.some(({ toolId }) => tools.some(({ id }) => id === toolId))))
        never()
      const orgId = unitId(homeOf(call.world, person))
      const more = { centreId: centre.expCenterId, applyName: person.name, applyDate: call.now }
      newTest(call.world, { kind, orgId, ...more }, tools)
    }),
  )
