/*
 * Answers the tool-management service under /wmq/api: who is calling, what pickers offer, and the
 * tools, stations, patrols and test reports. wmq wraps the handlers, checks that a header names
 * the caller, and turns what no throws into a reply with success false. The handlers work on the
 * shared lists that stockOf gives for the world; paged cuts long answers and the record functions
 * shape their rows. Patrols tie the parts together: findings set given on tools, toExperiment adds
 * a test order, and report reads such orders.
 */
import { formatDate } from '../../src/common/public/dates'
import { Refusal, route, type Call, type Json } from '../server/routes'
import {
  homeOf,
  makers,
  stationOf,
  stationsIn,
  stockOf,
  testCentres,
  toolRecord,
  toolsIn,
  toolTypes,
  toolUserId,
  unitId,
  unitOf,
  unitPath,
  unitRows,
  type Patrol,
  type Station,
  type TestOrder,
  type Tool,
} from '../world/toolStock'

// The tool-management service. It refuses inside a reply of status 200.

class Refused extends Error {}
/**
 * The return type lets this stand after ?? and tells the compiler that code behind a failed check
 * is not reached. Call it from within a handler, as wmq is what catches Refused.
 */
function no(message: string): never {
  throw new Refused(message)
}

/** Whoever calls names the person by six headers, which have to fit the token. */
function wmq(method: string, path: string, answer: (call: Call) => unknown): void {
  // The answer is not awaited, so a handler has to be synchronous: a rejected promise would slip
  // past the catch and be reported as success.
  route(method, `/wmq/api/${path}`, call => {
    try {
      // Login is let through because its reply is what gives the caller currentUserId, the very
      // value that this header must repeat afterwards.
      const isMeant = call.headers.currentuserid === toolUserId(call.person)
      if (!isMeant && path !== 'login/getUserInfo') no('用户身份已失效，请刷新')
      return { success: true, message: '操作成功', result: answer(call) }
    } catch (error) {
      // A Refusal goes on to route, and so does an unexpected error, so a mistake in a handler
      // does not pass for an ordinary refusal.
      if (error instanceof Refusal || !(error instanceof Refused)) throw error
      return { success: false, message: error.message }
    }
  })
}

/**
 * Pages count from 1: page 2 of size 10 takes the indexes 10 to 19, and 23 rows make 3 pages. A
 * page past the end has no records but still tells the total; no rows make 0 pages.
 */
const paged = <T>(rows: T[], { page = '1', pageSize = '10' }: Record<string, string>) => {
  const [at, size] = [Number(page), Number(pageSize)]
  return {
    records: rows.slice((at - 1) * size, at * size),
    total: rows.length,
    pages: Math.ceil(rows.length / size),
  }
}
/**
 * The width is fixed and runs from year to second, so comparing two of these texts compares their
 * times. The date filters below rest on that.
 */
const moment = (now: number) => formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
/**
 * A count of 4 on 1 May 2024 with the sign XS gives XS20240501005. Callers pass the length of the
 * whole list, so the tail does not start again each day, and from 1000 on it is longer than three
 * digits.
 */
const numbered = (now: number, sign: string, count: number) =>
  `${sign}${formatDate(new Date(now), 'yyyyMMdd')}${String(count + 1).padStart(3, '0')}`

wmq('GET', 'login/getUserInfo', ({ person, query, world }) => {
  // Callers can ask about nobody but themselves.
  if (query.zqUserId !== person.userId) no('用户不存在')
  const home = homeOf(world, person)
  return {
    currentUserId: toolUserId(person),
    currentAccount: person.account,
    currentRealName: person.name,
    currentOrgId: unitId(home),
    currentOrgPath: unitPath(home),
    currentOrgBmxz: { UNIT: 'dw', DEPT: 'bm', TEAM: 'bz' }[home.classification],
  }
})

// --- what pickers offer --------------------------------------------------------------------------------------------

wmq('GET', 'organization/getListOrganization', ({ world, query, person }) => {
  // Without a parentId one unit is offered: the second on the caller's path, or the first if the
  // caller sits right there. For a path r/c/d that is c.
  const own = homeOf(world, person).path.split('/')
  const above = unitOf(world, query.parentId)
  // With a parentId the direct children are listed. subNum counts the children of each unit in
  // turn, so a picker can tell whether it unfolds.
  return world.organisations
    .filter(({ id, parentId }) =>
      query.parentId ? parentId === above?.id : id === own[1] || (id === own[0] && !own[1]),
    )
    .map(unit => ({
      objId: unitId(unit),
      name: unit.name,
      path: unitPath(unit),
      subNum: world.organisations.filter(({ parentId }) => parentId === unit.id).length,
    }))
})
wmq('GET', 'applianceCategory/allTwoTree', () => toolTypes.map(({ id, name }) => ({ id, name })))
// An unknown category gives an empty page, not a refusal.
wmq('GET', 'applianceSpec/page', ({ query }) =>
  paged(toolTypes.find(({ id }) => id === query.categoryId)?.specs ?? [], query),
)
wmq('GET', 'manufacturer/page', ({ query }) => paged(makers, query))
/**
 * The paged list carries the centre's id under a second key; listByOrgId hands out the plain
 * centres.
 */
const centres = testCentres.map(centre => ({ id: centre.expCenterId, ...centre }))
wmq('GET', 'expCenter/page', ({ query }) => paged(centres, query))
wmq('GET', 'expCenterToCompany/listByOrgId', () => testCentres)

// --- tools ---------------------------------------------------------------------------------------------------------

const toolOf = ({ world }: Call, id: unknown): Tool =>
  stockOf(world).tools.find(tool => tool.id === id) ?? no('器具不存在')

wmq('GET', 'applianceView/listAppliance', ({ world, query, now }) => {
  // The page is cut first, so toolRecord runs just for the rows that are shown.
  const page = paged(toolsIn(world, query, now), query)
  return { ...page, records: page.records.map(tool => toolRecord(world, tool, now)) }
})
wmq('GET', 'experimentToAppliance/getListMyWait', ({ world, query, now }) => {
  // statuss stands after the query, so 6 replaces whatever state the caller asked for.
  const page = paged(toolsIn(world, { ...query, statuss: '6' }, now), query)
  return {
    ...page,
    records: page.records.map((tool, at) => {
      const record = toolRecord(world, tool, now)
      // Takes the first order that holds the tool and has not reached expStatus 9.
      const order = stockOf(world).orders.find(
        ({ expStatus, toolIds }) => expStatus < 9 && toolIds.includes(tool.id),
      )
      // Without such an order expStatus depends on the place within the page: places 0, 3, 6 and 9
      // have none, the others have 1.
      return {
        ...record,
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

/**
 * The fields that a body may set when a tool is added or updated. id and given are not among them,
 * so the body cannot reach those.
 */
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
 * Checks the station, the type and that the spec belongs to the type before anything is copied. A
 * field absent from the body comes out as undefined and overwrites the old value in an update, so
 * the caller has to send all eight.
 */
const changesOf = ({ world, body }: Call): Partial<Tool> => {
  if (!stationOf(world, body.stationId)) no('请选择库房')
  const type = toolTypes.find(({ id }) => id === body.categoryId) ?? no('请选择类型')
  if (!type.specs.some(({ id }) => id === body.specId)) no('规格与类型不符')
  return Object.fromEntries(kept.map(key => [key, body[key]]))
}
wmq('POST', 'appliance/addAppliance', call => {
  const { tools } = stockOf(call.world)
  const type = toolTypes.find(({ id }) => id === call.body.categoryId)
  // This refuses before the list is touched. Once it has passed, the type looked up above is sure
  // to exist.
  const changes = changesOf(call)
  // The id is 013 and a count padded to twelve digits: after 41 tools it is 013000000000042. Keys
  // after the spread win over it, and an empty produceDate becomes today. isPeriod is 0 for a type
  // with a period and 1 for one without.
  tools.push({
    ...(changes as Tool),
    id: `013${String(tools.length + 1).padStart(12, '0')}`,
    given: 13,
    isPeriod: type?.period ? 0 : 1,
    expPeriod: type?.period,
    shelfLife: type?.life ?? 0,
    produceDate: changes.produceDate || formatDate(new Date(call.now)),
    archivesTime: formatDate(new Date(call.now)),
  })
})
// void keeps the changed tool out of the reply. toolOf runs first, so an unknown tool is reported
// before any wrong field.
wmq(
  'POST',
  'appliance/updateAppliance',
  call => void Object.assign(toolOf(call, call.body.id), changesOf(call)),
)

wmq('POST', 'appliance/userUlvoGroupBinding', call => {
  const tags = String(call.body.ulvoGroup ?? '')
  const tool = toolOf(call, call.body.applianceId)
  // With T1,T2 asked for and another tool holding T2,T9 the call is refused. Empty pieces are
  // skipped, so a trailing comma or an empty list clashes with nothing. The tool itself is left
  // out, so it can be given its own tags again.
  const taken = stockOf(call.world).tools.some(
    other =>
      other !== tool && tags.split(',').some(tag => tag && String(other.ulvoGroup).split(',').includes(tag)),
  )
  if (taken) no('该标签已绑定其他器具')
  // The new list replaces the old one, which frees the tags that it does not repeat.
  tool.ulvoGroup = tags
})
wmq('POST', 'appliance/userAccountBinding', call => {
  const { applianceId, type, userAccount } = call.body
  const tool = toolOf(call, applianceId)
  // Type 2 releases the tool, and this comes before the account is checked because none is needed
  // for it.
  if (Number(type) === 2) return void (tool.userAccount = '')
  if (!call.world.people.some(({ account }) => account === userAccount)) no('用户账号不存在')
  tool.userAccount = userAccount
})
// Part of an account is enough to match, and without userAccount everybody is listed.
wmq('GET', 'quvnew/otpUser/list', ({ world, query }) =>
  paged(
    world.people
      .filter(({ account }) => account.includes(query.userAccount ?? ''))
      .map(({ id, account, name }) => ({ id, userAccount: account, name })),
    query,
  ),
)

// --- counts --------------------------------------------------------------------------------------------------------

wmq('GET', 'app/applianceStat/statAppliHomeExpCenterAndStationCountData', ({ world, person }) => ({
  stationNum: stationsIn(world, { orgId: unitId(homeOf(world, person)) }).length,
  expCenterNum: testCentres.length,
}))
wmq('GET', 'app/applianceStat/statStationCountSubDataForDw', ({ world, person, query }) =>
  unitRows(world, person, query.orgId, unit => {
    // Called without a type it counts all stations of the unit. A station of a type outside the
    // three groups appears in the total alone, so the parts need not add up to it.
    const count = (anqijuType?: string) => stationsIn(world, { ...unit, anqijuType }).length
    return {
      stationTotalNum: count(),
      stationMainNum: count('1'),
      stationSubcontractNum: count('11'),
      stationApprovalNum: count('12,13,14'),
    }
  }),
)
/** Tools of contractors' teams by state; those without a code are still looked at. */
const outside = { yesUse: '1', baoshen: '13', toExp: '4', unExp: '6', toOverdue: '7', overdue: '8' }
// Makes one search per state for each unit, and the names in outside become the keys of the row.
// The first row alone is renamed.
wmq('GET', 'stat/wfb/applianceStatus', ({ world, person, query, now }) =>
  unitRows(world, person, query.orgId, unit =>
    Object.fromEntries(
      Object.entries(outside).map(([name, statuss]) => [
        name,
        toolsIn(world, { ...unit, statuss, anqijuType: '12,13,14' }, now).length,
      ]),
    ),
  ).map((row, at) => (at ? row : { ...row, orgName: '全部' })),
)

// --- stores --------------------------------------------------------------------------------------------------------

const stationRecord = ({ world }: Call, station: Station): Json => {
  // ownership is set to undefined to drop it from the JSON. A station whose unit is not found goes
  // out without an orgPath.
  const owner = unitOf(world, station.orgId)
  return { ...station, ownership: undefined, orgPath: owner && unitPath(owner) }
}
const stationPage = (call: Call, query: Record<string, string>) => {
  const page = paged(stationsIn(call.world, query), query)
  return { ...page, records: page.records.map(station => stationRecord(call, station)) }
}
wmq('GET', 'station/getPageStation', call => stationPage(call, call.query))
wmq('GET', 'station/getPageMyStation', call => {
  const { orgId, orgPath, ...query } = call.query
  const own = unitPath(homeOf(call.world, call.person))
  // orgPath goes before orgId, and with neither the text is empty.
  const asked = orgPath || (orgId && unitPath(unitOf(call.world, orgId)!)) || ''
  // A wish outside the caller's own unit is not refused but replaced: with own at /A/B, /A/B/C is
  // kept and /A/D becomes /A/B. An empty wish becomes own as well. orgId was taken out of the
  // query, so the path alone decides.
  return stationPage(call, { ...query, orgPath: asked.startsWith(own) ? asked : own })
})
wmq('GET', 'station/getPageStationByXunshi', call => {
  const { yesXun, ...query } = call.query
  const monthAgo = moment(call.now - 30 * 86_400_000)
  // The comparison with < is made first, then its outcome is matched with yesXun. If monthAgo is 1
  // May, a station last visited on 20 April is kept for '0' and dropped for '1'. Without yesXun
  // all stations stay.
  const found = stationsIn(call.world, query).filter(
    ({ inspectionTime }) => !yesXun || String(inspectionTime) < monthAgo === (yesXun === '0'),
  )
  return {
    ...paged(found, query),
    records: paged(found, query).records.map(each => stationRecord(call, each)),
  }
})
wmq('POST', 'station/updateStation', call => {
  const { id, longitude, latitude, location } = call.body
  const station = stationOf(call.world, id) ?? no('库房不存在')
  // The three fields are taken as sent, so one absent from the body becomes undefined. The next
  // line records who placed the station and when.
  Object.assign(station, { longitude, latitude, location })
  Object.assign(station, { locationByName: call.person.name, locationTime: moment(call.now) })
})

// --- patrols -------------------------------------------------------------------------------------------------------

const patrolOf = ({ world }: Call, { inspectNum, id }: Json): Patrol =>
  stockOf(world).patrols.find(each => each.inspectNum === inspectNum || each.id === id) ?? no('巡视单不存在')
const bad = ({ rows }: Patrol) => rows.filter(({ status }) => status === 1)
/**
 * The rows themselves stay out of the record; inspection/pageToAppliance gives them page by page.
 */
const patrolRecord = ({ world }: Call, { rows, ...patrol }: Patrol): Json => ({
  ...patrol,
  stationName: stationOf(world, patrol.stationId)?.name,
  applianceNum: rows.length,
  badNum: bad({ ...patrol, rows } as Patrol).length,
})

wmq('GET', 'inspection/page', call => {
  const { statuss = '', startTime, endTime, orgId, orgPath, stationIds, ...query } = call.query
  const places = stationsIn(call.world, { orgId, orgPath, stationIds }).map(({ id }) => id)
  // A bare end date would lose its own day, since "2024-05-01 08:00:00" sorts after "2024-05-01".
  // With 24 added the day is kept to its last second.
  const found = stockOf(call.world).patrols.filter(
    ({ inspectStatus, stationId, applyDate }) =>
      (!statuss || statuss.split(',').includes(String(inspectStatus))) &&
      places.includes(stationId) &&
      (!startTime || String(applyDate) >= startTime) &&
      (!endTime || String(applyDate) <= `${endTime} 24`),
  )
  return paged(
    found.map(patrol => patrolRecord(call, patrol)),
    query,
  )
})
wmq('POST', 'inspection/createStationInspection', call => {
  const { patrols, tools } = stockOf(call.world)
  const station = stationOf(call.world, call.body.stationId) ?? no('库房不存在')
  const inspectNum = numbered(call.now, 'XS', patrols.length)
  // The row id joins the patrol number and the tool id, so one tool has a different row id in
  // every patrol.
  const rows = tools
    .filter(({ stationId }) => stationId === station.id)
    .map(({ id }) => ({ id: `${inspectNum}-${id}`, applianceId: id }))
  if (!rows.length) no('该库房没有器具')
  // Number and id both come from the length before this insertion, so neither may be worked out
  // after it.
  patrols.unshift({
    id: String(7001 + patrols.length),
    inspectNum,
    inspectStatus: 0,
    stationId: station.id,
    applyDate: moment(call.now),
    inspectByName: call.person.name,
    rows,
  })
  return patrolRecord(call, patrols[0]!)
})
wmq('GET', 'inspection/getInspection', call => patrolRecord(call, patrolOf(call, call.query)))
wmq('GET', 'inspection/pageToAppliance', call => {
  const { applianceId, status, ...query } = call.query
  const patrol = patrolOf(call, query)
  const found = patrol.rows.filter(
    row => (!applianceId || row.applianceId === applianceId) && (!status || row.status === Number(status)),
  )
  return paged(
    found.map(row => {
      // toolOf refuses the whole request if the tool of one matching row is gone from the stock.
      const tool = toolRecord(call.world, toolOf(call, row.applianceId), call.now)
      const { categoryName, serialNum, specName, descStand, newStatus } = tool
      return {
        ...row,
        ...{ inspectNum: patrol.inspectNum, categoryName, serialNum, specName, descStand },
        applianceNewStatus: newStatus,
      }
    }),
    query,
  )
})
wmq('POST', 'inspection/updateToAppliance', call => {
  const { id, status, reason } = call.body
  const patrol = patrolOf(call, call.body)
  if (patrol.inspectStatus === 2) no('该巡视单已完成')
  // The row is sought within this patrol, so a tool outside its snapshot is refused even if it is
  // in stock.
  const row = patrol.rows.find(each => each.id === id) ?? no('此器具不在当前巡检范围内')
  const tool = toolOf(call, row.applianceId)
  Object.assign(row, { status: Number(status), reason })
  // A good finding undoes the mark 5 and no other: a tool already sent for testing stays at 3.
  if (row.status === 1) tool.given = 5
  else if (tool.given === 5) tool.given = undefined
  patrol.inspectStatus = 1
})
wmq('POST', 'inspection/toExperiment', call => {
  const patrol = patrolOf(call, call.body)
  const centre =
    testCentres.find(({ expCenterId }) => expCenterId === call.body.expCenterId) ?? no('试验中心不存在')
  const toolIds = bad(patrol).map(({ applianceId }) => applianceId)
  if (!toolIds.length) no('没有异常器具')
  if (patrol.expOrder) no('异常器具已送检')
  const { orders } = stockOf(call.world)
  // Taken before the push, so number and id rest on the same count: with two orders present they
  // end in 003 and 9003.
  patrol.expOrder = numbered(call.now, 'SJ', orders.length)
  orders.push({
    ...centre,
    id: String(9001 + orders.length),
    expOrder: patrol.expOrder,
    expStatus: 1,
    applyDate: moment(call.now),
    stationId: patrol.stationId,
    toolIds,
  })
  // Replaces the 5 left by the finding, so a good finding made later no longer clears the tool.
  for (const id of toolIds) toolOf(call, id).given = 3
})
wmq('POST', 'inspection/confirm', call => {
  const patrol = patrolOf(call, call.body)
  // Closing twice would move the dates of the patrol and of its station.
  if (patrol.inspectStatus === 2) no('该巡视单已完成')
  if (patrol.rows.some(({ status }) => status === undefined) && !bad(patrol).length) no('还没有巡视任何器具')
  Object.assign(patrol, { inspectStatus: 2, inspectDate: moment(call.now) })
  // This is the time that getPageStationByXunshi compares with thirty days ago.
  Object.assign(stationOf(call.world, patrol.stationId) ?? {}, { inspectionTime: moment(call.now) })
})

// --- test reports --------------------------------------------------------------------------------------------------

wmq('GET', 'experimentmain/pageApplianceExp', ({ world, query }) =>
  paged(
    stockOf(world)
      .orders.filter(({ toolIds }) => toolIds.includes(query.applianceId ?? ''))
      .sort((a, b) => String(b.applyDate).localeCompare(String(a.applyDate)))
      .map(({ toolIds: _, ...order }) => order),
    query,
  ),
)
// The order is sought by its number, the same value that toExperiment leaves on the patrol.
wmq('GET', 'experimentmain/getNewExperimentReport', call => {
  const order =
    stockOf(call.world).orders.find(({ expOrder }) => expOrder === call.query.expOrder) ?? no('试验单不存在')
  return report(call, order)
})

/**
 * Encoding keeps the # of the colours from ending the data address early.
 */
const seal = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" fill="none" stroke="#c81035" stroke-width="5"><circle cx="60" cy="60" r="54"/><path d="M60 36l7 16 17 1-13 11 4 17-15-9-15 9 4-17-13-11 17-1z" fill="#c81035" stroke="none"/></svg>')}`

/** What was measured, by the letter of the report. */
const measured: Record<string, Json> = {
  A: { voltage: '10kV', voltageStandard: 30, length: 0.5, time: 1 },
  B: { voltage: '10kV', voltageStandard: 45, barTypeVoltage: 2, length: 0.7, time: 1 },
  C: {
    expContent: '冲击吸收',
    staticTension: 4900,
    time1: 5,
    expContent2: '耐穿刺',
    staticTension2: 980,
    time2: 1,
  },
  D: {
    area: '25mm²',
    combinationType: '三相式',
    lengthG: 1.5,
    lengthX: 1.2,
    resistance: 0.79,
    an: 1.12,
    bn: 1.15,
    cn: 1.21,
    ab: 0.9,
    bc: 0.93,
    ca: '0.91',
  },
  E: { voltage: '10kV', voltageStandard: 45, barTypeVoltage: 1, length: 0.7, time: 1, startVoltage: 2.5 },
  F: { voltage: '', voltageStandard: 8, time: 1, reveal: 6.2, reveal1: 6.4 },
}
// G is a merged copy made once, so a later change to D or B would not reach it.
measured.G = { ...measured.D, ...measured.B }

/**
 * Turns one order into its report. The tools are grouped by the letter of their type, with
 * repeated letters removed and the rest sorted. The station's unit and the type of every tool have
 * to exist, as both are used without a fallback.
 */
function report(call: Call, order: TestOrder): Json {
  const { world, now } = call
  const owner = unitOf(world, stationOf(world, order.stationId)?.orgId)!
  // Skips two pieces of the path; a path with fewer than four leaves the department undefined.
  const [, , company, department] = unitPath(owner).split('/')
  const tested = order.toolIds.map(id => toolOf(call, id))
  const letterOf = ({ categoryId }: Tool) => toolTypes.find(({ id }) => id === categoryId)!.report
  // The order is spread first, so the keys below win over its own, and toolIds drops out of the
  // JSON.
  return {
    ...order,
    toolIds: undefined,
    orgName: owner.name,
    orgDwName: company,
    orgBmName: department,
    orgPath: unitPath(owner),
    applyByName: '周明远',
    applianceNum: tested.length,
    temperature: 21,
    humidity: 48,
    testTime: order.finishDate,
    seal,
    calibrationByName: '程审之',
    agreeByName: '顾长河',
    reportToApplianceList: [...new Set(tested.map(letterOf))].sort().map(letter => ({
      expReportType: letter,
      toApplianceViewList: tested
        .filter(tool => letterOf(tool) === letter)
        .map(tool => {
          const { categoryName, serialNum, stationName, nextExpTime } = toolRecord(world, tool, now)
          // The key carries the letter, so a tool in group B has its values under resultJsonB.
          // Tools of one letter share the same measured values, and result and reason are the same
          // for all.
          return {
            ...{ id: `${order.id}-${tool.id}`, applianceId: tool.id, expStatus: order.expStatus },
            ...{ categoryName, serialNum, stationName, nextExpTime, planNextExpTime: nextExpTime },
            reason: '无异常',
            result: 0,
            reportVo: { [`resultJson${letter}`]: { ...measured[letter], name: '郑试验' } },
          }
        }),
    })),
  }
}
