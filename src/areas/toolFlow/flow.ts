import { toolServer } from '@/common/into/api'
import { asToolUser, conditionOf, getToolServerUser, type ToolServerUser } from '@/common/into/userInfo'
import { haveSame, type CodeLike } from '@/common/code'
import type { TimeValue } from '@/common/public/dates'
import type { Operation } from '@/common/operation'
import { done, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { FilterValues } from '@/components/filter/fields'
import { getStoreList, getStoreRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'
import type { PagePath } from '@/platform/pages'
import { daysIn } from '../toolStores/dayRange'
import type { StoreTool } from '../toolStores/rows'

// Tests of tools on the tool server: its workflow moves an order from node to node, and names the one that is on turn.

export type TestKind = 'newly' | 'period' | 'temporary'

export interface TestFlowOrder {
  expOrder: string
  activitiId?: string
  /** "库房出库": its first two signs only say whose step it is. */
  workNode?: string
  stationNameList?: string[] | string | null
  /** Of the row; the step's own store is `stationid`. */
  stationId?: string
  stationid?: string
  stationName?: string
  groupId?: string
  groupName?: string
  applyName?: string
  applyDate?: TimeValue
  finishDate?: TimeValue
  purchaseOrder?: string
  /** Of a purchase: how many were bought, were allotted, and still have to be. */
  quantity?: CodeLike
  allocatedQuantity?: CodeLike
  tobeAllocatedQuantity?: CodeLike
  distributeCount?: CodeLike
  /** Opened while it is still under way. */
  jinxingzhong?: boolean
}

/** "todo" waits for a group, "centre" for a test centre. */
export type Stage = 'todo' | 'running' | 'finished' | 'centre'
interface Family {
  /** What the test centre's page hears. */
  name: string
  list: string
  /** The number in the path of each list. */
  numbers: Partial<Record<Stage, number>>
  home: PagePath
}
export const families: Record<TestKind, Family> = {
  newly: {
    name: '新品',
    list: 'newly/order/list',
    numbers: { todo: 1, finished: 2, centre: 3 },
    home: 'pages/into/newExperiment/new-experiment',
  },
  period: {
    name: '周期',
    list: 'period/list',
    numbers: { todo: 1, running: 2, finished: 3, centre: 2 },
    home: 'pages/into/periodicExperiment/backlogList',
  },
  temporary: {
    name: '临时',
    list: 'temporary/list',
    numbers: { todo: 1, running: 2, finished: 3, centre: 2 },
    home: 'pages/into/interimTrial/interim-trial',
  },
}
export const kindOf = (name: string | undefined): TestKind =>
  (Object.keys(families) as TestKind[]).find(kind => families[kind].name === name) ?? 'period'

export const stagesOf = (kind: TestKind, { isSyzx }: ToolServerUser): Stage[] =>
  isSyzx ? ['centre', 'finished'] : kind === 'newly' ? ['todo', 'finished'] : ['todo', 'running', 'finished']

const base = '/into/api/experiment/exp/'

/** A search hears of no pages and of no condition; without one the person's own organisation counts. */
export async function getTests(kind: TestKind, stage: Stage, next: Next, values: FilterValues) {
  const user = await getToolServerUser()
  if (!user.success) return user
  const { path = '', experimentCenterId = '', purchaseOrder = '', expOrder = '', applyName = '' } = values
  const days = daysIn(values)
  const sought =
    kind === 'newly'
      ? { path, purchaseOrder, experimentCenterId }
      : { path, expOrder, applyName, experimentCenterId, ...days }
  const isNarrowed = Object.values(sought).some(Boolean)
  const { list, numbers } = families[kind]
  return getStoreRows<TestFlowOrder>(
    `${base}${list}/${numbers[stage]}/{userId}`,
    isNarrowed ? undefined : next,
    isNarrowed ? sought : { ...conditionOf(user.data), experimentCenterId },
  )
}

const all = { page: 1, size: 1000, offset: 0 }
/**
 * The node that an order has gone on to from the one that it was at. Only the order itself proves it, by its number: lists
 * can lack it for other reasons.
 */
export async function nodeSince(
  kind: TestKind,
  { expOrder, purchaseOrder = '', workNode }: TestFlowOrder,
): Promise<Result<string[]>> {
  const isMeant = (order: TestFlowOrder) =>
    order.expOrder === expOrder && (!purchaseOrder || order.purchaseOrder === purchaseOrder)
  const stages = ['todo', 'centre', 'finished'] as const
  const replies = await Promise.all(
    stages.map(stage => getTests(kind, stage, all, { expOrder, purchaseOrder })),
  )
  const [todo, centre, finished] = replies.map(reply =>
    reply.success ? reply.data.rows.find(isMeant) : undefined,
  )
  const now = finished ? '完结' : (todo ?? centre)?.workNode
  if (now && now !== workNode) return done([now])
  // Not everybody may see each list: where one shows the order, the others don't matter.
  return (!now && replies.find(reply => !reply.success)) || done([])
}

/** The tools of an order at one of its steps. */
export const getTestTools = (path: string, query: object): Promise<Result<StoreTool[]>> =>
  getStoreList(base + path, query)
export const postTest = (
  path: string,
  body: object,
  options?: { form?: boolean },
): Promise<Result<unknown>> =>
  asToolUser(userId => toolServer.post(`${base}${path.replace('{userId}', userId)}`, body, options))

interface NewTest {
  kind: TestKind
  experimentCenterId: string
  ids: string[]
}
/** What waits to be taken out for a test, with its tools. */
async function openTests(kind: TestKind, values: FilterValues) {
  const orders = await getTests(kind, 'todo', all, values)
  if (!orders.success) return orders
  const tests: { order: TestFlowOrder; ids: string[] }[] = []
  for (const order of orders.data.rows) {
    const tools = await getTestTools('period/details/list', { expOrder: order.expOrder })
    if (!tools.success) return tools
    tests.push({ order, ids: tools.data.map(({ id }) => id) })
  }
  return done(tests)
}
/** Nobody tells the number of a new order: one of just these tools for this centre is it, by this person. */
export const testing: Operation<NewTest> = {
  send: ({ kind, ...test }) =>
    asToolUser(userId =>
      toolServer.post(`${base}${kind}/appliance/save`, { userId, ...test }, { form: true }),
    ),
  async traces({ kind, experimentCenterId, ids }) {
    const tests = await openTests(kind, { experimentCenterId, applyName: personInfo()?.name ?? '' })
    if (!tests.success) return tests
    return done(tests.data.filter(test => haveSame(test.ids, ids)).map(({ order }) => order.expOrder))
  },
  makes: true,
}
/** Those that wait for another test: until it takes them out they are in store. */
export async function testedElsewhere(tools: StoreTool[]): Promise<StoreTool[]> {
  const reply = await together(openTests('period', {}), openTests('temporary', {}))
  const ids = reply.success ? reply.data.flat().flatMap(test => test.ids) : []
  return tools.filter(({ id }) => ids.includes(id))
}

export const storesOf = ({ stationNameList }: TestFlowOrder): string[] =>
  Array.isArray(stationNameList) ? stationNameList : (stationNameList ?? '').split(',').filter(Boolean)

/** The node without whose step it is, unless nothing else is told. */
export const nodeText = ({ workNode = '' }: TestFlowOrder): string =>
  workNode.length > 2 ? workNode.slice(2) : workNode
