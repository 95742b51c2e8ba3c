/*
 * Lists the test orders a tool took part in and builds the full report of one order.
 * getNewExperimentReport finds the order by expOrder and hands it to report, which looks up the
 * station's owner and the tools, then groups the tools by the report letter of their type.
 * Measured values come from a fixed table by that letter, while the verdict on a tool comes from
 * markOf through verdictOf.
 */
import type { Call, Json } from '../server/routes'
import { no, paged, toolOf, wmq } from '../server/toolService'
import {
  stationOf,
  stockOf,
  toolRecord,
  toolTypes,
  unitOf,
  unitPath,
  type TestOrder,
  type Tool,
} from '../world/toolStock'
import { markOf } from '../world/toolTests'

// filter gives a new array, so sorting it leaves the stored orders in place. The newest
// application comes first, and rows go out without their tools and marks.
wmq('GET', 'experimentmain/pageApplianceExp', ({ world, query }) =>
  paged(
    stockOf(world)
      .orders.filter(({ toolIds }) => toolIds.includes(query.applianceId ?? ''))
      .sort((a, b) => String(b.applyDate).localeCompare(String(a.applyDate)))
      .map(({ toolIds: _, marks: __, ...order }) => order),
    query,
  ),
)
wmq('GET', 'experimentmain/getNewExperimentReport', call => {
  const order =
    stockOf(call.world).orders.find(({ expOrder }) => expOrder === call.query.expOrder) ?? no('试验单不存在')
  return report(call, order)
})

/**
 * The colours contain #, which would begin a fragment in the data address if it were not encoded.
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
// Added afterwards because the table cannot refer to itself while it is being built. The 11 keys
// of D and the 5 of B do not overlap, so G has 16.
measured.G = { ...measured.D, ...measured.B }

/** Nothing before the test. */
function verdictOf(order: TestOrder, id: string): Json {
  // A result of 0 is a verdict too, hence the test against undefined. A reason without a result is
  // held back.
  const { result, reason = '无异常' } = markOf(order, id)
  return result === undefined ? {} : { result, reason }
}

function report(call: Call, order: TestOrder): Json {
  const { world, now } = call
  const owner = unitOf(world, stationOf(world, order.stationId)?.orgId)!
  // The first two pieces are skipped: a path '/A/B/C' gives B as company and C as department.
  const [, , company, department] = unitPath(owner).split('/')
  const tested = order.toolIds.map(id => toolOf(call, id))
  const letterOf = ({ categoryId }: Tool) => toolTypes.find(({ id }) => id === categoryId)!.report
  // Later keys win over those of the order, and keys set to undefined drop out of the JSON. Tools
  // with the letters B, A, B make two groups: A with one tool, then B with two.
  return {
    ...order,
    ...{ toolIds: undefined, marks: undefined },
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
          return {
            ...{ id: `${order.id}-${tool.id}`, applianceId: tool.id, expStatus: order.expStatus },
            ...{ categoryName, serialNum, stationName, nextExpTime, planNextExpTime: nextExpTime },
            ...verdictOf(order, tool.id),
            reportVo: { [`resultJson${letter}`]: { ...measured[letter], name: '郑试验' } },
          }
        }),
    })),
  }
}
