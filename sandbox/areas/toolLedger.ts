/*
 * Registers the routes of the tool ledger: lists of tools, the record of one tool, adding or
 * changing a tool, and binding tags or a user account to it. The lists go through toolsIn and
 * paged before records are built, so only the rows of one page are worked out. The writes check
 * the body first and end in no when it is wrong, so a refused call leaves the tool as it was.
 */
import type { Call } from '../server/routes'
import { no, ownUnit, paged, toolOf, wmq } from '../server/toolService'
import { addTool, stationOf, stockOf, toolRecord, toolsIn, toolTypes, type Tool } from '../world/toolStock'

wmq('GET', 'applianceView/listAppliance', call => {
  const { world, query, now } = call
  const page = paged(toolsIn(world, ownUnit(call, query), now), query)
  return { ...page, records: page.records.map(tool => toolRecord(world, tool, now)) }
})
wmq('GET', 'experimentToAppliance/getListMyWait', call => {
  const { world, query, now } = call
  const page = paged(toolsIn(world, { ...ownUnit(call, query), statuss: '6' }, now), query)
  return {
    ...page,
    records: page.records.map((tool, at) => {
      const record = toolRecord(world, tool, now)
      const order = stockOf(world).orders.find(
        ({ expStatus, toolIds }) => expStatus < 9 && toolIds.includes(tool.id),
      )
      // Without an order below status 9, expStatus follows the place on the page: places 0, 3 and
      // 6 get none, places 1, 2, 4 and 5 get 1.
      return {
        ...record,
        applianceId: tool.id,
        applyByName: order?.applyByName,
        applyDate: order?.applyDate,
        expStatus: order?.expStatus ?? (at % 3 ? 1 : undefined),
        createTime: order?.applyDate,
        expOrder: order?.expOrder,
        nextExpTime1: record.nextExpTime,
      }
    }),
  }
})
wmq('GET', 'appliance/getAppliance', call =>
  toolRecord(call.world, toolOf(call, call.query.applianceId), call.now),
)

const kept = [
  'categoryId',
  'specId',
  'stationId',
  'serialNum',
  'pairCount',
  'lastExpTime',
  'manufacturerId',
  'produceDate',
]
/**
 * All eight kept keys are copied even when the body lacks them, and Object.assign then writes
 * undefined over the stored value, so an update must send the whole set.
 */
const changesOf = ({ world, body }: Call): Partial<Tool> => {
  if (!stationOf(world, body.stationId)) no('请选择库房')
  const type = toolTypes.find(({ id }) => id === body.categoryId) ?? no('请选择类型')
  if (!type.specs.some(({ id }) => id === body.specId)) no('规格与类型不符')
  return Object.fromEntries(kept.map(key => [key, body[key]]))
}
wmq('POST', 'appliance/addAppliance', call => void addTool(call.world, changesOf(call), call.now))
wmq(
  'POST',
  'appliance/updateAppliance',
  call => void Object.assign(toolOf(call, call.body.id), changesOf(call)),
)

wmq('POST', 'appliance/userUlvoGroupBinding', call => {
  const tags = String(call.body.ulvoGroup ?? '')
  const tool = toolOf(call, call.body.applianceId)
  // The tool itself is left out so that it can be saved again with tags it already has. 'A,B'
  // clashes with another tool's 'B,C' through B, and empty parts never clash.
  const taken = stockOf(call.world).tools.some(
    other =>
      other !== tool && tags.split(',').some(tag => tag && String(other.ulvoGroup).split(',').includes(tag)),
  )
  if (taken) no('该标签已绑定其他器具')
  tool.ulvoGroup = tags
})
wmq('POST', 'appliance/userAccountBinding', call => {
  const { applianceId, type, userAccount } = call.body
  const tool = toolOf(call, applianceId)
  if (Number(type) === 2) return void (tool.userAccount = '')
  if (!call.world.people.some(({ account }) => account === userAccount)) no('用户账号不存在')
  tool.userAccount = userAccount
})
wmq('GET', 'quvnew/otpUser/list', ({ world, query }) =>
  paged(
    world.people
      .filter(({ account }) => account.includes(query.userAccount ?? ''))
      .map(({ id, account, name }) => ({ id, userAccount: account, name })),
    query,
  ),
)
