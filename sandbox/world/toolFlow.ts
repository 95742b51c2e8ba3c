import type { World } from '.'
import { formatDate } from '../../src/common/public/dates'
import { bringsTools, stationOf, stockOf, testCentres, toolTypes, type Tool } from './toolStock'

// Tests on the tool server. An order goes from node to node; after the test centre has taken the tools in, they are
// tested at once: the last one fails, and a new one takes its place.

type Node = '班组出库' | '中心入库' | '中心配发' | '班组入库' | '完结'
interface TestTool {
  toolId: string
  stationId: string
  /** 1 came in place of another one. */
  isSubjoin: 0 | 1
  /** The last step that was done for it: 1 left its store, 3 is back. */
  isDiscern: 0 | 1 | 3
}
export interface FlowTest {
  expOrder: string
  kind: 'newly' | 'period' | 'temporary'
  activitiId: string
  orgId: string
  centreId: string
  applyName: string
  applyDate: number
  finishDate?: number
  node: Node
  /** Of new products. */
  purchaseOrder?: string
  tools: TestTool[]
  history: { workNode: string; userName: string; endTime: number }[]
}

const entry = (tool: Tool, isSubjoin: 0 | 1 = 0): TestTool => ({
  toolId: tool.id,
  stationId: tool.stationId,
  isSubjoin,
  isDiscern: 0,
})

/** A tool that nobody has used. */
function newTool(world: World, like: Tool, now: number): Tool {
  const { tools } = stockOf(world)
  const number = String(tools.length + 1)
  const today = formatDate(new Date(now))
  const tool: Tool = {
    ...like,
    id: `013${number.padStart(12, '0')}`,
    code: `E2003412${number.padStart(14, '0')}`,
    ulvoGroup: '',
    virtualId: '',
    userAccount: '',
    given: 13,
    lastExpTime: toolTypes.find(({ id }) => id === like.categoryId)?.period ? today : undefined,
    produceDate: today,
    archivesTime: today,
  }
  tools.push(tool)
  return tool
}

export function newTest(
  world: World,
  more: Pick<FlowTest, 'kind' | 'orgId' | 'applyName' | 'applyDate'> & Partial<FlowTest>,
  tools: Tool[],
): FlowTest {
  const tests = testsOf(world)
  const number = String(tests.length + 1).padStart(3, '0')
  const test: FlowTest = {
    expOrder: `SJ${formatDate(new Date(more.applyDate), 'yyyyMMdd')}${number}`,
    activitiId: `act-${number}`,
    centreId: testCentres[0]!.expCenterId,
    node: '班组出库',
    tools: tools.map(tool => entry(tool)),
    history: [],
    ...more,
  }
  tests.unshift(test)
  return test
}

/** One order waits at each node. */
export const testsOf = (world: World): FlowTest[] => {
  const isNew = !world.parts.has('toolFlow')
  const tests = world.part('toolFlow', (): FlowTest[] => [])
  if (!isNew) return tests
  const { stations, tools } = stockOf(world)
  const own = stations.filter(({ orgId }) => orgId === stations[0]!.orgId)
  const inStore = (at: number) =>
    tools.filter(({ stationId, given }) => stationId === own[at]!.id && !given).slice(0, 2)
  const shared = { orgId: own[0]!.orgId, applyName: '周明远' }
  const ago = (days: number) => world.since - days * 86_400_000
  newTest(world, { ...shared, kind: 'period', applyDate: ago(1) }, [...inStore(3), ...inStore(4)])
  newTest(world, { ...shared, kind: 'temporary', applyDate: ago(2) }, inStore(6))
  const away = tools.filter(({ given }) => given === 3).slice(0, 1)
  newTest(world, { ...shared, kind: 'period', applyDate: ago(6), node: '中心入库' }, away)
  const bought = () => inStore(7).map(tool => newTool(world, tool, world.since))
  const purchase = { ...shared, kind: 'newly' as const, applyDate: ago(4) }
  newTest(world, { ...purchase, node: '中心入库', purchaseOrder: 'CG2026-118' }, bought())
  newTest(world, { ...purchase, node: '班组入库', purchaseOrder: 'CG2026-104' }, bought())
  const over = newTest(
    world,
    { ...shared, kind: 'period', applyDate: ago(40), finishDate: ago(20), node: '完结' },
    inStore(8),
  )
  over.history = ['班组出库', '中心入库', '中心配发', '班组确认入库'].map((workNode, at) => ({
    workNode,
    userName: at % 3 ? '方谨' : '周明远',
    endTime: ago(39 - at * 6),
  }))
  newTest(world, { ...shared, kind: 'temporary', applyDate: ago(3) }, [...inStore(5), ...inStore(9)])
  return tests
}
bringsTools(testsOf)

const next: Record<Node, Node> = {
  班组出库: '中心入库',
  中心入库: '中心配发',
  中心配发: '班组入库',
  班组入库: '完结',
  完结: '完结',
}
export function moveOn(world: World, test: FlowTest, userName: string, now: number): void {
  const { node } = test
  test.history.push({ workNode: node === '班组入库' ? '班组确认入库' : node, userName, endTime: now })
  test.node = next[node]
  if (test.node === '完结') test.finishDate = now
  if (node === '中心入库' && test.kind !== 'newly') runTests(world, test, now)
}

function runTests(world: World, test: FlowTest, now: number): void {
  const { tools } = stockOf(world)
  const find = (id: string) => tools.find(tool => tool.id === id)!
  // One that is tested alone passes.
  const failed = test.tools.length > 1 ? test.tools.pop() : undefined
  for (const { toolId } of test.tools) find(toolId).lastExpTime = formatDate(new Date(now))
  for (const tool of test.tools) tool.isDiscern = 0
  if (!failed) return
  find(failed.toolId).given = 9
  const fresh = newTool(world, find(failed.toolId), now)
  test.tools.push({ ...entry(fresh, 1), stationId: failed.stationId })
}

export const storeNames = (world: World, test: FlowTest): string[] => {
  const mark = test.node === '班组出库' ? 1 : 3
  const open = test.tools.filter(({ isDiscern }) => test.node === '完结' || isDiscern !== mark)
  return [...new Set(open.map(({ stationId }) => stationOf(world, stationId)!.name))]
}
