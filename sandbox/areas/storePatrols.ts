import { toolState } from '../../src/areas/tools/wmqDicts'
import { openRoute, type Call, type Json } from '../server/routes'
import { into, isInStore, isOwn, knownBy, never, outcome, storeTool } from '../server/toolServer'
import { storePatrolsOf, type StorePatrol } from '../world/storePatrols'
import { newTest } from '../world/toolFlow'
import { stationOf, stockOf, testCentres, toolTypes, unitOf, unitPath, type Tool } from '../world/toolStock'

const api = '/into/api/inspect/manage/'
const patrolOf = ({ world }: Call, stationId: unknown) =>
  storePatrolsOf(world).find(patrol => patrol.stationId === stationId && patrol.state !== 'finished')

const record = ({ world }: Call, patrol: StorePatrol): Json => {
  const owner = unitOf(world, patrol.orgId)!
  const [, , company, department] = unitPath(owner).split('/')
  const { inspectNum, inspectBy, inspectDate } = patrol
  return {
    ...{ inspectNum, inspectBy, inspectDate, groupId: patrol.orgId },
    ...{ orgName: company, departmentName: department, name: stationOf(world, patrol.stationId)?.name },
  }
}

into('GET', 'inspect/manage/listWait', (call, person) => {
  const { path = '', pageIndex = '0', pageSize = '10' } = call.query
  const open = storePatrolsOf(call.world).filter(
    ({ state, orgId }) =>
      state === 'waiting' &&
      isOwn(call.world, person, orgId) &&
      `${unitPath(unitOf(call.world, orgId)!)}/`.startsWith(path && `${path}/`),
  )
  const groups = [...new Set(open.map(({ orgId }) => orgId))]
  const from = Number(pageIndex) * Number(pageSize)
  const year = new Date(call.now).getFullYear()
  return {
    total: groups.length,
    data: groups.slice(from, from + Number(pageSize)).map(orgId => ({
      groupId: orgId,
      groupName: unitOf(call.world, orgId)?.name,
      quarterSpect: `${year}年第${Math.floor(new Date(call.now).getMonth() / 3) + 1}季度`,
      inpectStartTime: `${year}-10-08 08:00:00.0`,
      stationCount: open.filter(patrol => patrol.orgId === orgId).length,
    })),
  }
})
into('GET', 'inspect/manage/supplementList', (call, person) => {
  const found = storePatrolsOf(call.world).filter(
    ({ state, orgId }) => state === 'bad' && isOwn(call.world, person, orgId),
  )
  const rows = found.map(patrol => ({
    ...record(call, patrol),
    stationId: patrol.stationId,
    stationStatus: '存在异常器具',
  }))
  return { data: rows, total: rows.length }
})
into('GET', 'inspect/manage/listHead', (call, person) => {
  const { path = '', startTime = '', endTime = '9999' } = call.query
  const rows = storePatrolsOf(call.world)
    .filter(({ state, orgId, inspectDate = 0 }) => {
      const day = new Date(inspectDate).toISOString().slice(0, 10)
      return (
        state === 'finished' &&
        isOwn(call.world, person, orgId) &&
        `${unitPath(unitOf(call.world, orgId)!)}/`.startsWith(path && `${path}/`) &&
        day >= startTime &&
        day <= endTime
      )
    })
    .map(patrol => ({ ...record(call, patrol), id: patrol.stationId, stationStatus: '已完成' }))
  return { data: rows, total: rows.length }
})
into(
  'GET',
  'inspect/manage/count',
  ({ world }, person) =>
    storePatrolsOf(world).filter(({ state, orgId }) => state === 'waiting' && isOwn(world, person, orgId))
      .length,
)
openRoute('GET', `${api}listStation`, ({ world, query }) =>
  storePatrolsOf(world)
    .filter(({ state, orgId }) => state === 'waiting' && orgId === query.groupId)
    .map(({ stationId }) => ({ id: stationId, NAME: stationOf(world, stationId)?.name })),
)

// --- one store ---------------------------------------------------------------------------------------------------

openRoute('GET', `${api}listInspectStat`, call => {
  const patrol = patrolOf(call, call.query.stationId)
  if (!patrol) return { data: [] }
  const { inspectNum, ...told } = record(call, patrol)
  return { data: [{ ...told, inspectNUum: inspectNum, stationId: patrol.stationId }] }
})

/** All of the store's tools; or those that were bad, once no test holds them any more. */
function toolsOf({ world }: Call, patrol: StorePatrol | undefined, again: boolean): Tool[] {
  if (!patrol || (patrol.state === 'bad') !== again) return []
  const { tools } = stockOf(world)
  if (!again) return tools.filter(tool => tool.stationId === patrol.stationId && isInStore(tool))
  const bad = patrol.results.filter(({ status }) => status).map(({ toolId }) => toolId)
  return tools.filter(tool => bad.includes(tool.id) && isInStore(tool))
}
openRoute('GET', `${api}listTypeStat`, call => {
  const patrol = patrolOf(call, call.query.stationId)
  const own = toolsOf(call, patrol, call.query.flag === '1')
  const all = stockOf(call.world).tools.filter(({ stationId }) => stationId === patrol?.stationId)
  return {
    data: toolTypes.flatMap(({ id, name, specs }) =>
      specs.flatMap(({ id: specId, spec }) => {
        const isMeant = (tool: Tool) => tool.categoryId === id && tool.specId === specId
        const waitCount = own.filter(isMeant).length
        const stationCount = all.filter(tool => isMeant(tool) && isInStore(tool)).length
        const usageCount = all.filter(tool => isMeant(tool) && tool.given === 2).length
        return waitCount ? { categoryName: name, specName: spec, waitCount, stationCount, usageCount } : []
      }),
    ),
  }
})

/** This server's codes of states, by the words of the other one. */
const codes: Record<string, number> = {
  可使用: 0,
  作业中: 1,
  巡视异常: 2,
  超期未送检: 3,
  试验中: 5,
  即将到期送检: 12,
}
const reasons = ['外观破损', '受潮变质', '标签不清', '其他'].map(text => ({ text }))
const patrolTool = ({ world, now }: Call, tool: Tool, found?: StorePatrol['results'][number]): Json => {
  const told = storeTool(world, tool, now)
  return {
    ...{ id: `X${tool.id}`, applianceId: tool.id, categoryName: told.categoryName, specName: told.specName },
    stationName: told.stationName,
    applianceStatus: codes[toolState[String(told.newStatus)]?.text ?? ''] ?? 0,
    inspectStandardDescribe: tool.descStand,
    inspectResultList: reasons,
    status: found?.status,
    reason: found?.reason,
  }
}
openRoute('GET', `${api}list`, call => {
  const patrol = patrolOf(call, call.query.stationId)
  return toolsOf(call, patrol, call.query.status === '1').map(tool => patrolTool(call, tool))
})
openRoute('GET', `${api}finishList`, call => {
  const patrol = storePatrolsOf(call.world).find(({ inspectNum }) => inspectNum === call.query.inspectNum)
  return {
    data: (patrol?.results ?? []).map(found =>
      patrolTool(
        call,
        stockOf(call.world).tools.find(({ id }) => id === found.toolId)!,
        found,
      ),
    ),
  }
})

openRoute('POST', `${api}inspectTransact`, call =>
  outcome(() => {
    const rows = Object.values(call.body) as Json[]
    // Findings belong to the lines of the patrol.
    if (rows.some(({ id, applianceId }) => id !== `X${String(applianceId)}`)) never()
    const { tools } = stockOf(call.world)
    const find = (id: unknown) => tools.find(tool => tool.id === id) ?? never()
    const patrol = patrolOf(call, find(rows[0]?.applianceId).stationId) ?? never()
    const person = knownBy(call, String(rows[0]?.userId)) ?? never()
    if (!isOwn(call.world, person, patrol.orgId)) never()
    if (rows.some(row => Number(row.status) === 1 && !row.reason)) never('请填写异常原因')
    if (rows[0]?.isNormal === true) {
      // Bad tools go to a centre.
      const centre = testCentres.find(({ expCenterId }) => expCenterId === rows[0]!.expCenterId) ?? never()
      const sent = rows.map(row => find(row.applianceId))
      if (patrol.state !== 'bad' || !sent.every(isInStore)) never()
      for (const tool of sent) tool.given = 3
      const more = { orgId: patrol.orgId, applyName: person.name, applyDate: call.now }
      newTest(
        call.world,
        { ...more, kind: 'temporary', node: '中心入库', centreId: centre.expCenterId },
        sent,
      )
      return
    }
    for (const row of rows) {
      const found = {
        toolId: String(row.applianceId),
        status: Number(row.status) as 0 | 1,
        reason: row.reason as string,
      }
      const tool = find(row.applianceId)
      tool.given = found.status ? 5 : undefined
      patrol.results = [...patrol.results.filter(({ toolId }) => toolId !== found.toolId), found]
    }
    Object.assign(patrol, { inspectBy: person.name, inspectDate: call.now })
    patrol.state = patrol.results.some(({ status }) => status) ? 'bad' : 'finished'
  }),
)
