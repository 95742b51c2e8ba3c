/*
 * Builds the test sheets for one tool: a flat report for the phone, the signature picture such a
 * report names, and a fuller report with numbered lists. Both report routes start at toolIn, which
 * finds the tool by id and gathers its owner and its record. What belongs to the tool comes from
 * there, while the measured values are fixed figures that are the same for each tool. The handlers
 * only put answers together and assign nothing to the world.
 */
import { Answer } from '../server/http'
import { openRoute, type Call, type Json } from '../server/routes'
import { stationOf, stockOf, toolRecord, unitOf } from '../world/toolStock'

// What the tool server prints for one tool.

function toolIn({ world, now }: Call, id: unknown) {
  const tool = stockOf(world).tools.find(each => each.id === id)
  if (!tool) return undefined
  // The tool's station has to lead to a unit, because the next line reads pathName without a
  // check.
  const owner = unitOf(world, stationOf(world, tool.stationId)?.orgId)!
  // The piece before the first slash is dropped: "/A/B/C" gives company "A" and department "B". A
  // shorter path leaves the rest as empty strings.
  const [, company = '', department = ''] = owner.pathName.split('/')
  const { categoryName, serialNum, nextExpTime } = toolRecord(world, tool, now)
  return { tool, owner, company, department, name: String(categoryName), serialNum, nextExpTime }
}

/** Every sheet finds its members in it. */
const measured: Json = {
  expItem: '工频耐压试验',
  expItem2: '起动电压试验',
  expItem3: '泄漏电流试验',
  expItem4: '绝缘电阻试验',
  detectEquipment: '工频耐压试验装置 YD-100',
  detectEquipment2: '升压装置 SY-50',
  detectEquipment3: '泄漏电流测试仪 XL-2',
  expRequire: '各段电阻不大于规定值',
  sectionalArea: '25mm²',
  assembly: 3,
  ratedVoltage: 10,
  pfVoltage: 45,
  pFVoltage2: 30,
  pFVoltage3: 20,
  power: 20,
  time: 1,
  expTime: 1,
  expTime2: 1,
  expTime3: 5,
  expLength: 0.7,
  expLength2: 0.4,
  electrodeGap: 300,
  leakageCurrent: 9,
  leakageCurrentLeft: 6.25,
  leakageCurrentRight: 6.4,
  testProject3TestData: 0.35,
  classify: '围杆带',
  staticTension: 2205,
  loadTime: 5,
  attributes: '长度',
  attrContent: '410mm',
  ...Object.fromEntries(
    'a2B a2D b2C b2D c2A c2D a2N b2N c2N n2D a2E a2F'
      .split(' ')
      .map((pair, at) => [pair, Number((12.35 + at / 10).toFixed(2))]),
  ),
  ...Object.fromEntries(
    ['exp', 'expItem', 'expItem2', 'expItem3', 'expItem4'].flatMap(test => [
      [`${test}Result`, '无击穿、无发热'],
      [`${test}Conclusion`, '合格'],
    ]),
  ),
}

/** A test whose number ends in 0 has no report. */
openRoute('GET', '/into/api/mobile/report/query', call => {
  // The default lets a query without a reportId through: an empty string does not end in 0, so the
  // tool still gets its report.
  const { facilityId, reportId = '' } = call.query
  const found = toolIn(call, facilityId)
  if (!found || reportId.endsWith('0')) return { msg: 'empty', data: null }
  const { tool, owner, department, name, serialNum, nextExpTime } = found
  // A tool without a last test counts from its production date. Both must be bare dates, since a
  // time is appended, and without a zone that time is read as local to the server.
  const tested = new Date(`${tool.lastExpTime ?? tool.produceDate}T10:00:00`).getTime()
  // The measured figures are spread first, so a field named below wins over one of the same name.
  // The next test date goes out under three names, and the audit falls exactly 24 hours after the
  // test.
  return {
    msg: 'successful',
    data: {
      ...measured,
      title: '云溪试验中心',
      reportName: `${name}试验报告`,
      category: name,
      voltageLevel: tool.voltage,
      applianceId: tool.id,
      department,
      workGroup: owner.name,
      serialNumber: serialNum,
      temperature: 21,
      humidity: 48,
      airPressure: 100.9,
      period: tool.expPeriod && `${tool.expPeriod}个月`,
      detectDate: tested,
      detectBasis: 'DL/T 1476-2015',
      checkRequire: '外观完好.,标识清晰.,在有效期内',
      checkResult: '符合要求',
      checkConclusion: '合格',
      detectConclusion: '合格',
      expBy: '郑试验',
      checkOutBy: '郑试验',
      nextExpTime,
      nextExptTime: nextExpTime,
      expiryDate: nextExpTime,
      auditResult: '通过',
      auditBy: '程审之',
      auditDate: tested + 86_400_000,
      signatures: '程审之.svg',
    },
  }
})
// The last part of the path, less its ending, becomes the drawn text, so the file a report names
// under signatures needs no stored image.
openRoute('GET', '/static/into/image/signatures/*', ({ path }) => {
  const name = path.split('/').pop()!.replace('.svg', '')
  return new Answer(
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" width="160" height="60"><text x="80" y="42" font-size="34" font-style="italic" font-family="cursive" text-anchor="middle">${name}</text></svg>`,
  )
})

/** Which list of the sheet holds a kind of tool. */
const lists: Record<string, number> = {
  绝缘手套: 1,
  绝缘靴: 2,
  核相器: 3,
  绝缘棒: 4,
  放电棒: 5,
  绝缘绳: 8,
  绝缘罩: 9,
  绝缘隔板: 10,
  验电器: 12,
  安全带: 13,
  脚扣: 14,
  携带型短路接地线: 23,
  保安线: 22,
  接地线操作棒: 26,
}
openRoute('POST', '/into/api/experiment/exp/report/expReport', call => {
  const found = toolIn(call, call.body.applianceId)
  // The second tool of the stock stands in every list.
  const all = found?.tool.id.endsWith('0002')
  // No kind maps to 0, so a falsy list means either an unknown tool or a kind that has no list.
  const list = found && lists[found.name]
  if (!found || (!list && !all)) return {}
  const { tool, owner, company, department, name, nextExpTime } = found
  // Each pair gets a reading one higher than the pair before, and a second key with a 1 behind it:
  // an is 12.35 and an1 is 0.71, bn is 13.35 and bn1 is 0.71.
  const wires = 'an bn cn dn en ab bc ca ad bd cd ae be ce de'.split(' ')
  const item = {
    categoryName: name,
    applianceId: tool.id,
    reason: '无异常',
    resultStr: '合格',
    nextTimeStr: nextExpTime,
    ...{ voltage: 10, withstand: 45, length: 0.7, time: 1, reveal: 6.25, reveal1: 6.4 },
    ...{ indicate: '声光明显', startVoltage: 2.5 },
    ...{ pull: 2205, time1: 5, pull1: 1470, time2: 5 },
    ...{ sectional: 25, combination: '三相式', lengthG: 1.5, lengthX: 1.2 },
    ...Object.fromEntries(
      wires.flatMap((pair, at) => [
        [pair, 12.35 + at],
        [`${pair}1`, 0.71],
      ]),
    ),
  }
  // One item fills one list, so 绝缘手套 appears in list1 alone. The tool for every list repeats the
  // same item in list1 to list30, which covers the highest number in the table, 26.
  const numbers = all ? Array.from({ length: 30 }, (_, at) => at + 1) : [list]
  return {
    expCenter: '云溪试验中心安全工器具检验报告',
    companyName: company,
    departmentName: department,
    groupName: owner.name,
    temperature: 21,
    humidity: 48,
    testTime: tool.lastExpTime,
    applianceList: [
      { category: '耐压装置', serialNumber: 'YD-100', measureRange: '0~100kV', measureAccuracy: '1.5级' },
    ],
    experimentBy: '郑试验',
    agreeBy: '顾长河',
    checkBy: '程审之',
    ...Object.fromEntries(numbers.map(number => [`list${number}`, [item]])),
  }
})
