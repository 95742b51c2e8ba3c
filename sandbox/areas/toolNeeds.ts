/*
 * Carries orders for tools from a team's draft through review to the tools arriving in a store.
 * Handlers change an order's lines and tools in place, so the team's and the buyers' routes share
 * one state. mainNeedType sets the course of needStatus: with 0, submitting sets 1, the reviews 2
 * and 4, and closing leads from 6 to 7; with 1, review leads to 3, directly or by way of 2, and
 * closing to 7. writing guards what the ordering team does and reviewing what the approvers do,
 * each tied to the status a step starts from.
 */
import { openRoute, type Call, type Json } from '../server/routes'
import { moment, no, numbered, ownUnit, paged, toolOf, wmq } from '../server/toolService'
import {
  handOut,
  needsOf,
  receive,
  sparesOf,
  storeOfLine,
  takeIn,
  type Need,
  type NeedLine,
  type NeedTool,
} from '../world/toolNeeds'
import {
  homeOf,
  makers,
  stationOf,
  stationsIn,
  testCentres,
  toolRecord,
  toolTypes,
  unitOf,
  unitId,
  unitPath,
  unitRows,
} from '../world/toolStock'

// Orders for tools that a team needs, as the team sees them (`need`) and as the buyers do (`buyer`).

const gone = '需求单不存在'
const byNumber = ({ world }: Call, needOrder: unknown): Need =>
  needsOf(world).find(need => need.needOrder === needOrder) ?? no(gone)
/**
 * Ids are kept as text, so a number in the body is turned into text before the comparison. Several
 * routes send this id under the name needOrder.
 */
const byId = ({ world }: Call, id: unknown): Need =>
  needsOf(world).find(need => need.id === String(id)) ?? no(gone)
/**
 * The caller knows only the line, so all orders are searched and both are returned. The second
 * find can't miss, as the order was chosen for holding that line.
 */
const byLine = ({ world }: Call, needDetailId: unknown): [Need, NeedLine] => {
  const need = needsOf(world).find(({ lines }) => lines.some(line => line.needDetailId === needDetailId))
  return need ? [need, need.lines.find(line => line.needDetailId === needDetailId)!] : no('需求明细不存在')
}

const sum = (lines: { needNum: number }[]) => lines.reduce((all, { needNum }) => all + needNum, 0)
/**
 * allocateStatus 2 marks a tool already taken into the store; takeIn is not called for it again.
 */
const stored = (tools: NeedTool[]) => tools.filter(({ allocateStatus }) => allocateStatus === 2).length
const toolsFor = ({ tools }: Need, { needDetailId }: NeedLine) =>
  tools.filter(tool => tool.needDetailId === needDetailId)
/**
 * Status 2 is still between two reviews; 3 and 4, which reviewPass sets at the end, are the first
 * that count as passed.
 */
const isPassed = ({ needStatus }: Need) => needStatus > 2
const applicantOf = ({ world }: Call, { applicant }: Need) =>
  world.people.find(({ account }) => account === applicant)!
const teamOf = (call: Call, need: Need) => homeOf(call.world, applicantOf(call, need))

function needRecord(call: Call, need: Need): Json {
  // The applicant's account is taken out and only the name sent. Lines of 2 and 3 give needNum 5,
  // while reviewNum is 0 at status 1 and 5 at status 3.
  const { lines, tools, applicant: _, ...order } = need
  const unit = unitOfNeed(call, need)
  return {
    ...order,
    needNum: sum(lines),
    reviewNum: isPassed(need) ? sum(lines) : 0,
    allocateNum: tools.length,
    toAllocateNum: tools.length,
    allocateStationNum: stored(tools),
    stationName: stationOf(call.world, need.stationId)?.name,
    expCenterName: testCentres.find(({ expCenterId }) => expCenterId === need.expCenterId)?.expCenterName,
    orgName: unit.name,
    orgPath: unitPath(unit),
    applyByName: applicantOf(call, need).name,
  }
}
function lineRecord(call: Call, need: Need, line: NeedLine): Json {
  const type = toolTypes.find(({ id }) => id === line.categoryId)
  const station = storeOfLine(call.world, need, line)
  const owner = unitOf(call.world, station?.orgId)
  const tools = toolsFor(need, line)
  // needOrder is the id for mainNeedType 0 and the order number otherwise, the same key by which
  // need/detail/saveOrUpdate finds the order. inStore also asks for at least one tool, as 0 stored
  // of 0 would otherwise count as complete.
  return {
    ...line,
    needOrder: need.mainNeedType === 0 ? need.id : need.needOrder,
    categoryName: type?.name,
    specName: type?.specs.find(({ id }) => id === line.specId)?.spec,
    manufacturerName: makers.find(({ id }) => id === line.manufacturerId)?.name,
    stationName: station?.name,
    orgName: owner?.name,
    orgPath: owner && unitPath(owner),
    reviewNum: isPassed(need) ? line.needNum : 0,
    allocateNum: tools.length,
    toAllocateNum: tools.length,
    allocateStationNum: stored(tools),
    inStore: need.mainNeedType === 0 && tools.length > 0 && stored(tools) === tools.length,
    backupNum: need.expCenterId && sparesOf(call.world, need.expCenterId, line).length,
  }
}
const unitOfNeed = (call: Call, need: Need) => unitOf(call.world, need.orgId) ?? teamOf(call, need)
/**
 * The slash at the end keeps 'A/B' from taking in orders of 'A/BC'. orgPath goes before orgId, and
 * if neither gives a path the empty prefix fits every order.
 */
const needsIn = (call: Call, { orgId, orgPath }: Json): Need[] => {
  const unit = unitOf(call.world, orgId)
  const above = String(orgPath || (unit ? unitPath(unit) : ''))
  return needsOf(call.world).filter(need =>
    `${unitPath(unitOfNeed(call, need))}/`.startsWith(above && `${above}/`),
  )
}
const needsPage = (call: Call, isMeant: (need: Need) => unknown) =>
  paged(
    needsIn(call, ownUnit(call, call.query))
      .filter(isMeant)
      .map(need => needRecord(call, need)),
    call.query,
  )
const linesPage = (call: Call, need: Need) =>
  paged(
    need.lines.map(line => lineRecord(call, need, line)),
    call.query,
  )
/**
 * Later parts win: the order's own entry covers fields of the same name in the stock record, and
 * more covers both. That is how viewList sends the id of the stock record and applianceList sends
 * none.
 */
const toolsPage = (call: Call, { tools }: Need, more: (tool: Json) => Json = () => ({})) =>
  paged(
    tools.map(tool => {
      const record = toolRecord(call.world, toolOf(call, tool.applianceId), call.now)
      return { ...record, ...tool, receiveTime: tool.createTime, ...more(record) }
    }),
    call.query,
  )

/** Only those who ask write on their order. */
function writing(call: Call, need: Need, ...states: number[]): void {
  // Teams are compared as objects, so homeOf must return the same object each time for one team.
  if (homeOf(call.world, call.person) !== teamOf(call, need)) no('只能操作本班组的需求单')
  if (!states.includes(need.needStatus)) no('需求单状态已变化，请刷新')
}

// --- the team ----------------------------------------------------------------------------------------------------

wmq('GET', 'need/bzPage', call => {
  const { needOrder = '', needStatus = '', mainNeedType = '' } = call.query
  return needsPage(
    call,
    need =>
      need.needOrder.includes(needOrder) &&
      ['', String(need.needStatus)].includes(needStatus) &&
      ['', String(need.mainNeedType)].includes(mainNeedType),
  )
})
wmq('GET', 'need/statForDw', call =>
  unitRows(call.world, call.person, call.query.orgId, unit => ({ count: needsIn(call, unit).length })),
)
wmq('POST', 'need/saveOrUpdate', call => {
  const { stationId, expCenterId, needNote, mainNeedType, orgId } = call.body as unknown as Need
  const needs = needsOf(call.world)
  // New orders go to the front of the list. Only mainNeedType 0 keeps a station and a test centre
  // on the order; otherwise the lines name the station.
  needs.unshift({
    id: String(7701 + needs.length),
    needOrder: numbered(call.now, 'XQ', needs.length),
    mainNeedType: Number(mainNeedType),
    needStatus: 0,
    applyDate: moment(call.now),
    needNote,
    ...(Number(mainNeedType) === 0 && { stationId, expCenterId }),
    orgId: orgId || unitId(homeOf(call.world, call.person)),
    applicant: call.person.account,
    lines: [],
    tools: [],
  })
})
wmq('POST', 'need/remove', call => {
  const needs = needsOf(call.world)
  for (const number of call.body.needOrderList as string[]) {
    const need = byNumber(call, number)
    writing(call, need, 0)
    needs.splice(needs.indexOf(need), 1)
  }
})
wmq('GET', 'need/detail', call => needRecord(call, byNumber(call, call.query.needOrder)))
wmq('GET', 'need/detail/page', call => linesPage(call, byNumber(call, call.query.needOrder)))
wmq('POST', 'need/detail/saveOrUpdate', call => {
  const { needOrder, needDetailId, categoryId, specId, voltage, stationId, needNum } = call.body
  const need = needsOf(call.world).find(each =>
    each.mainNeedType === 0 ? each.id === String(needOrder) : each.needOrder === needOrder,
  )
  if (!need) return no(gone)
  writing(call, need, 0)
  const type = toolTypes.find(({ id }) => id === categoryId) ?? no('请选择器具类型')
  const count = Number(needNum)
  // Written as a negation so that NaN is refused too: 'abc' or a missing number is not greater
  // than 0, but a test for count <= 0 would let it through.
  if (!(count > 0)) no('需求数量应大于0')
  const isSpare = need.mainNeedType === 0
  if (isSpare && !type.specs.some(({ id }) => id === specId)) no('请选择规格')
  const kind = { categoryId: type.id, specId: specId as string }
  if (isSpare && count > sparesOf(call.world, need.expCenterId, kind).length) no('需求数量大于库存')
  if (!isSpare && !stationOf(call.world, stationId)) no('请选择库房')
  // With mainNeedType 0 the specification is fixed now, as the centre must hold it; otherwise the
  // line takes a voltage and a station, and buildAppliance fills in the specification on arrival.
  const changes = isSpare
    ? { ...kind, needNum: count }
    : {
        categoryId: type.id,
        voltage: voltage as string,
        stationId: stationId as string,
        needNum: count,
      }
  // No needDetailId means a new line, a known one an update, and an unknown one is refused. A new
  // id joins order id, time and place, so a third line of order 7701 ends in 3; the time keeps it
  // apart from a line removed earlier that had the same place.
  const known = need.lines.find(line => line.needDetailId === needDetailId)
  if (needDetailId && !known) no('需求明细不存在')
  if (known) Object.assign(known, changes)
  else need.lines.push({ needDetailId: `${need.id}-${call.now}-${need.lines.length + 1}`, ...changes })
})
wmq('POST', 'need/detail/remove', call => {
  const need = byNumber(call, call.body.needOrder)
  writing(call, need, 0)
  const ids = call.body.needDetailIdList as string[]
  if (!need.lines.some(({ needDetailId }) => ids.includes(needDetailId))) no('需求明细不存在')
  need.lines = need.lines.filter(({ needDetailId }) => !ids.includes(needDetailId))
})
wmq('POST', 'need/submitReview', call => {
  const need = byNumber(call, call.body.needOrder)
  writing(call, need, 0)
  if (!need.lines.length) no('请添加器具类型')
  need.needStatus = 1
})
wmq('POST', 'need/finishConfirm', call => {
  const need = byNumber(call, call.body.needOrder)
  // Orders with mainNeedType 0 are closed from 6, the others from 3, where review leaves them.
  writing(call, need, need.mainNeedType === 0 ? 6 : 3)
  need.needStatus = 7
})
wmq('POST', 'need/detail/receiveConfirm', call => {
  const [need, line] = byLine(call, call.body.needDetailId)
  writing(call, need, 6)
  const tools = toolsFor(need, line)
  if (!tools.length) no('该明细没有配发器具')
  // Tools taken in one by one through allocateEnd are left out, so a line that is partly stored
  // can be finished here.
  const coming = tools.filter(({ allocateStatus }) => allocateStatus !== 2)
  if (!coming.length) no('该明细已入库')
  for (const tool of coming) takeIn(call.world, need, tool, call.now)
})
wmq('POST', 'need/detail/buildAppliance', call => {
  const { needDetailId, specId, manufacturerId, receiveNum, produceDate, pairCount } = call.body
  const [need, line] = byLine(call, needDetailId)
  writing(call, need, 3)
  if (need.mainNeedType !== 1) no('备品需求单不能收货建档')
  const type = toolTypes.find(({ id }) => id === line.categoryId)!
  if (!type.specs.some(({ id }) => id === specId)) no('请选择器具规格')
  if (!makers.some(({ id }) => id === manufacturerId)) no('请选择供应商名称')
  // Compared as text, which works only while produceDate and moment write year, month and day in
  // the same order and width.
  if (String(produceDate) > moment(call.now)) no('生产日期不能晚于今天')
  const count = Number(receiveNum)
  if (!(count > 0)) no('收货数量应大于0')
  // Of 5 needed with 2 already built, 3 are left, so 4 is refused. Only tools of this line count.
  if (count > line.needNum - toolsFor(need, line).length) no('收货数量超过未收货数量')
  // The line takes the specification of this delivery; one added by the team has none before.
  line.specId = specId as string
  for (let at = 0; at < count; at++)
    receive(
      call.world,
      need,
      line,
      { specId, manufacturerId, produceDate: String(produceDate), pairCount },
      call.now,
    )
})
wmq('GET', 'need/allocate/viewList', call =>
  toolsPage(call, byId(call, call.query.needOrder), ({ id }) => ({ id })),
)
wmq('GET', 'need/applianceList', call =>
  toolsPage(call, byId(call, call.query.needOrder), () => ({ id: undefined, allocateStatus: undefined })),
)

/**
 * Keeps the types of which the centre has spares, and under each the specifications that are held,
 * so a choice from the tree has at least one tool behind it at that moment.
 */
const heldTypes = (call: Call) => {
  const spares = sparesOf(call.world, call.query.expCenterId)
  return toolTypes
    .filter(({ id }) => spares.some(({ categoryId }) => categoryId === id))
    .map(({ id, name, specs }) => ({
      id,
      name,
      children: specs
        .filter(spec => spares.some(({ specId }) => specId === spec.id))
        .map(spec => ({ id: spec.id, name: spec.spec })),
    }))
}
wmq('GET', 'need/getHaveCategoryDataList', heldTypes)
wmq(
  'GET',
  'need/detail/preNum',
  ({ world, query }) => sparesOf(world, query.expCenterId, query).length || undefined,
)
wmq('GET', 'applianceSpec/listByCategoryId', ({ query }) =>
  paged(toolTypes.find(({ id }) => id === query.categoryId)?.specs ?? [], query),
)
wmq('GET', 'applianceSpec/voltage', ({ query }) =>
  // One for each of the specifications.
  toolTypes.find(({ id }) => id === query.id)?.voltage ? ['10kV', '0.4kV', '10kV'] : [],
)

// --- the buyers --------------------------------------------------------------------------------------------------

wmq('GET', 'buyer/intoBuyerNeed/viewList', call => {
  const { id, needStatuss, stationIds, startTime, endTime } = call.query
  const places = stationIds && stationsIn(call.world, { stationIds }).map(station => station.id)
  // The ' 24' closes the last day: '2023-05-10 23:59' sorts before '2023-05-10 24', so orders from
  // that evening stay in.
  return needsPage(
    call,
    need =>
      (!id || need.id === id) &&
      (!needStatuss || needStatuss.split(',').includes(String(need.needStatus))) &&
      (!places || places.includes(need.stationId ?? '')) &&
      (!startTime || need.applyDate >= startTime) &&
      (!endTime || need.applyDate <= `${endTime} 24`),
  )
})
wmq('GET', 'buyer/intoBuyerNeed/getById', call => needRecord(call, byId(call, call.query.id)))
wmq('GET', 'buyer/intoBuyerNeedDetail/viewList', call => {
  const need = byId(call, call.query.needOrder)
  const page = linesPage(call, need)
  // lineRecord gives some lines the order number, but the buyers' routes look orders up by id, so
  // the id is put over it.
  return { ...page, records: page.records.map(line => ({ ...line, needOrder: need.id })) }
})
wmq('GET', 'buyer/intoBuyerNeedAllocate/viewList', call => toolsPage(call, byId(call, call.query.needOrder)))

/** The department of those who ask, or the safety department of their company; nobody passes an order of his own. */
function reviewing(call: Call, need: Need, step: number): void {
  const [home, team] = [homeOf(call.world, call.person), teamOf(call, need)]
  const isSafety = home.name === '安全监察部'
  // Cuts the last part off the path, so 'A/B/C' becomes 'A/B'; the safety department thus reaches
  // the teams under its own parent.
  const company = unitPath(home).replace(/\/[^/]+$/, '')
  const isMeant =
    step === 2
      ? isSafety && unitPath(team).startsWith(`${company}/`)
      : home.classification === 'DEPT' && `${unitPath(team)}/`.startsWith(`${unitPath(home)}/`)
  if (need.applicant === call.person.account) no('不能审核本人提交的需求单')
  if (!isMeant) no('您没有审核该需求单的权限')
  // step is also the status the order must have, so one waiting at 1 can't be passed as step 2,
  // and a second pass of the same step is refused.
  if (need.needStatus !== step) no('该需求单已审核，请刷新')
}
wmq('POST', 'buyer/intoBuyerNeed/reviewPass', call => {
  const need = byId(call, call.body.needOrders)
  const step = Number(call.body.buyerPersonType)
  reviewing(call, need, step)
  need[step === 2 ? 'review2ByName' : 'reviewByName'] = call.person.name
  // An order with mainNeedType 1 goes to 3 from either step; with 0 the first step gives 2 and the
  // second 4.
  need.needStatus = need.mainNeedType === 1 ? 3 : step === 2 ? 4 : 2
})
wmq('POST', 'buyer/intoBuyerNeed/toSafetyReview', call => {
  const need = byId(call, call.body.needOrders)
  reviewing(call, need, 1)
  if (need.mainNeedType !== 1) no('备品需求单不能转安监')
  Object.assign(need, { needStatus: 2, reviewByName: call.person.name })
})
wmq('POST', 'buyer/intoBuyerNeed/saveOrUpdate', call => {
  const need = byId(call, call.body.id)
  if (Number(call.body.needStatus) !== 7) no('需求单状态有误')
  writing(call, need, 6)
  if (stored(need.tools) !== sum(need.lines)) no('请扫码入库全部器具')
  need.needStatus = 7
})
wmq('POST', 'buyer/intoBuyerNeedAllocate/allocateEnd', call => {
  const need = byId(call, call.body.needOrder)
  writing(call, need, 6)
  const id = toolOf(call, call.body.applianceId).id
  const tool = need.tools.find(({ applianceId }) => applianceId === id) ?? no('该器具不属于此需求单')
  if (tool.allocateStatus === 2) no('该器具已入库')
  takeIn(call.world, need, tool, call.now)
})
wmq('POST', 'buyer/intoBuyerNeedDetail/saveOrUpdate', call => {
  const { needOrder, needDetailId, categoryId, specId, manufacturerId, needNum, applianceUser } = call.body
  // With a needDetailId this only names the user of an existing line; without one it adds a line
  // during review.
  if (needDetailId) {
    const [, line] = byLine(call, needDetailId)
    if (!call.world.people.some(({ account }) => account === applianceUser)) no('用户账号不存在')
    line.applianceUser = applianceUser as string
    return
  }
  const need = byId(call, needOrder)
  // Any status but 2 is checked as step 1, and reviewing then refuses it unless it is 1.
  reviewing(call, need, need.needStatus === 2 ? 2 : 1)
  const count = Number(needNum)
  if (!(count > 0)) no('添加数量应大于0')
  const line = { categoryId, specId, manufacturerId } as NeedLine
  if (need.mainNeedType === 0 && count > sparesOf(call.world, need.expCenterId, line).length)
    no('大于库存数量')
  need.lines.push({
    ...line,
    needDetailId: `${need.id}-${call.now}-${need.lines.length + 1}`,
    needNum: count,
    // New tools go where the others do.
    stationId: need.lines[0]?.stationId,
  })
})

wmq('GET', 'buyer/intoBuyerNeed/getHaveCategoryDataList', call =>
  heldTypes(call).map(({ id, name }) => ({ categoryId: id, categoryName: name })),
)
wmq('GET', 'buyer/intoBuyerNeed/expcenterApplianceList', call => {
  const { expCenterId, categoryId } = call.query
  const type = toolTypes.find(({ id }) => id === categoryId)
  // An unknown category leaves no specs, so type! below is read only when the type exists. The
  // first spare's maker stands for the whole row, and rows with num 0 are dropped before paging.
  const rows = (type?.specs ?? []).map(({ id: specId, spec }) => {
    const spares = sparesOf(call.world, expCenterId, { categoryId, specId })
    const manufacturerId = spares[0]?.manufacturerId
    return {
      ...{ categoryId, categoryName: type!.name, specId, specName: spec, num: spares.length, manufacturerId },
      manufacturerName: makers.find(({ id }) => id === manufacturerId)?.name,
    }
  })
  return paged(
    rows.filter(({ num }) => num),
    call.query,
  )
})

/** What the mall sells: each maker has its own price for a specification. */
const goods = toolTypes.flatMap(({ id: categoryId, name, specs }, at) =>
  specs.slice(0, 2).flatMap(({ id: specId, spec }, index) =>
    makers.slice(0, 2).map((maker, place) => ({
      categoryId,
      categoryName: name,
      goodsName: `${name}${spec}`,
      goodsCode: `SP${specId}${place}`,
      materialCode: `5000${specId}${place}`,
      manufacturerId: maker.id,
      manufacturerName: maker.name,
      specId,
      specName: spec,
      stationCount: 10 + at * 3 + index,
      price: 45 + at * 20 + place * 6,
    })),
  ),
)
const goodsLike = ({ query }: Call) =>
  goods.filter(
    each => each.categoryId === query.categoryId && (!query.goodsName || each.goodsName === query.goodsName),
  )
wmq('GET', 'buyer/intoBuyerGoods/viewList', call => paged(goodsLike(call), call.query))
// Goods of different makers share a goodsName, so four goods of a type with two specifications and
// two makers give two names.
wmq('GET', 'buyer/intoBuyerGoods/viewListGroupName', call =>
  paged(
    [...new Set(goodsLike(call).map(({ goodsName }) => goodsName))].map(goodsName => ({ goodsName })),
    call.query,
  ),
)
/** What several orders need, bought together. */
wmq('GET', 'buyer/intoBuyerOrderDetail/viewList', ({ query }) =>
  paged(
    toolTypes.slice(0, query.buyerOrder === 'HZ0001' ? 3 : 0).map(({ name, specs }, at) => ({
      categoryName: name,
      specName: specs[0]!.spec,
      manufacturerName: makers[at]!.name,
      buyNum: 4 + at,
    })),
    query,
  ),
)

/** The centre's work, for which the app has no page: it hands out what was approved, but for so many that it lacks. */
openRoute('POST', '/sandbox/needs', ({ world, body, now }) => {
  const need = needsOf(world).find(({ needOrder }) => needOrder === body.needOrder)
  if (need?.needStatus !== 4) return { handedOut: 0 }
  // Leaving out lacks means 1, while a 0 that was sent stays 0. The tools are counted only after
  // this call, so the answer includes what it adds to the order.
  handOut(world, need, Number(body.lacks ?? 1), now)
  return { handedOut: need.tools.length }
})
