/*
 * Checks the printed reports of tools without a server or a page. Sheets are turned into lines and
 * flattened into rows, from which the tests read the members named in braces and add up the
 * columns. The same helpers serve the lines of testInfoLines, whose tables differ in width from
 * each other but not within themselves. The remaining tests cover how a record is prepared and
 * which page a kind of tool opens.
 */
import { expect, it, vi } from 'vitest'
import type { PrintedCell, PrintedLine, PrintedRow } from '@/components/printed/printed'

vi.mock('@/common/into/api', () => ({ baseUrl: 'https://tools', toolServer: {} }))
const { prepared, sheetLines } = await import('./sheet')
const { sheetPageOf, sheets } = await import('./sheets')
const { testInfoLines } = await import('./testInfo')

const rowsOf = (line: PrintedLine): PrintedRow[] =>
  typeof line === 'object' && 'table' in line
    ? line.table.flatMap(row => (Array.isArray(row) ? [row] : row.of.flatMap(() => row.rows)))
    : []
/** Cells that reach down from above count in the rows below, too. */
function widthsOf(rows: PrintedRow[]): number[] {
  // The spare places catch a cell that reaches below the last row: it leaves an extra, narrower
  // width there, which fails the comparison. Places nobody touched stay 0 and are dropped.
  const taken: number[] = Array(rows.length + 9).fill(0)
  for (const [at, row] of rows.entries())
    for (const cell of row) {
      const { columns = 1, rows: tall = 1 } = cell as PrintedCell
      for (let below = 0; below < tall; below++) taken[at + below]! += columns
    }
  return taken.filter(Boolean)
}
const membersIn = (lines: PrintedLine[]) => {
  const texts = lines
    .flatMap(rowsOf)
    .flatMap(row => row.map(cell => (typeof cell === 'string' ? cell : cell.text)))
  // Without any member match gives null, from which Set makes an empty set.
  return new Set(texts.join().match(/(?<=\{)\w+/g))
}

const top =
  'title reportName category voltageLevel applianceId department workGroup serialNumber temperature humidity airPressure period detectDate detectBasis'
const check = 'checkRequire checkResult checkConclusion'
const end = 'detectConclusion expBy auditResult auditBy auditDate'
const one = `${top} ${check} ${end} detectEquipment expItem expResult expConclusion`
const several = `${top} ${check} ${end} detectEquipment expItem expItemResult expItemConclusion expItem2 expItem2Result expItem2Conclusion ratedVoltage pfVoltage expTime expiryDate`
const rod = 'ratedVoltage expLength pfVoltage expTime expiryDate'
/**
 * Pairs of ends as members: "A-B" is printed as {a2B}, with only the last letter large.
 */
const wires = 'a2B a2D b2C b2D c2A c2D a2N b2N c2N n2D sectionalArea expRequire'
/**
 * Keyed by the sheets themselves, so the type check asks for an entry when a sheet is added.
 * Spelling counts to the letter: pfVoltage and pFVoltage2 are different members.
 */
const expected: Record<keyof typeof sheets, string> = {
  helmetTestReport: `${one} power time nextExpTime`,
  InsulatingRope: `${one} power expLength expiryDate`,
  tightenerInsulationTakeUpTemplate: `${one} power time nextExpTime`.replace(check, ''),
  newApplianceTestReport: `${top} ${check} checkOutBy nextExptTime`,
  insulatingRodTestReport: `${one} ${rod}`,
  safetyBeltTestReport: `${one} ${rod}`,
  Dischargerodtestreport: `${one} ${rod}`,
  insulatingBootsGlovesShoes: `${one} ratedVoltage pfVoltage expTime leakageCurrent leakageCurrentLeft leakageCurrentRight attributes attrContent expiryDate`,
  insulatingRubberPadInsulatingCover: `${one} ratedVoltage pfVoltage expTime attributes attrContent expiryDate`,
  ElectroscopeReport: `${several} expRequire expLength`,
  nuclearPhasorTestReport: `${several} detectEquipment2 expLength2 pFVoltage2 expTime2 expItem3 detectEquipment3 pFVoltage3 expTime3 leakageCurrent testProject3TestData expItem3Result expItem3Conclusion expItem4 expRequire expItem4Result expItem4Conclusion`,
  insulationPartitionTestReport: `${several} electrodeGap pFVoltage2 expTime2`,
  groundWireTestReport: `${several} ${wires} a2E a2F assembly detectEquipment2 expLength`,
  Groundwireoperatingrod: `${several} ${wires} detectEquipment2 expLength`,
  securityLineTestReport: `${one} ${wires} nextExpTime`,
  seatbeltTemplate: `${one} classify staticTension loadTime nextExpTime`,
  Footfastenerliftingplate: `${one} staticTension loadTime nextExpTime`,
}
it.each(Object.entries(expected))('%s prints all that was tested, in rows of one width', (name, members) => {
  const lines = sheetLines({ signatures: '甲 乙.png' }, sheets[name as keyof typeof sheets])
  // Sorted, so the order on paper is free, but a missing or additional member fails. Taking the
  // check out of a list leaves double blanks, whose empty parts are filtered away.
  expect([...membersIn(lines)].sort()).toEqual([...new Set(members.split(' ').filter(Boolean))].sort())
  // One column for the label and 60 shared by the cells: three cells take 20 each, 1 + 3 * 20 =
  // 61.
  expect(new Set(widthsOf(rowsOf(lines[0]!)))).toEqual(new Set([61]))
  const picture = 'https://tools/static/into/image/signatures/%E7%94%B2%20%E4%B9%99.png'
  expect(lines.slice(1)).toEqual(name === 'newApplianceTestReport' ? [] : [{ picture, name: '签名' }])
})

it('splits what was checked, and writes only the days of the sheet as days', () => {
  // One case of each sort: a count of 13 digits, which becomes a day on any sheet; a written time,
  // which is cut only where the sheet lists it; and 0, which counts as no time and stays.
  const report = {
    checkRequire: '甲.,乙',
    detectDate: 1_767_000_000_000,
    nextExpTime: '2027-01-02 10:00',
    auditDate: 0,
  }
  expect(prepared(report, sheets.insulatingRodTestReport)).toEqual({
    ...report,
    checkRequire: '甲;\n乙',
    detectDate: '2025-12-29',
  })
  // The same written time loses its hour here, since this sheet names nextExpTime among its dates.
  expect(prepared(report, sheets.seatbeltTemplate).nextExpTime).toBe('2027-01-02')
  expect(prepared(report, sheets.safetyBeltTestReport)).toMatchObject({
    detectDate: '2025-12-29',
    nextExpTime: report.nextExpTime,
  })
})

// The names of the sheets mislead: safetyBeltTestReport serves discharge rods, while safety belts
// get seatbeltTemplate.
it.each([
  ['放电棒', 'safetyBeltTestReport'],
  ['安全带', 'seatbeltTemplate'],
  ['绝缘鞋(带电)', 'insulatingBootsGlovesShoes'],
])('shows the report of %s on %s', (kind, name) =>
  expect(sheetPageOf(kind)).toBe(`pages/into/taskReport/${name}`),
)
it('has no sheet for a plain helmet', () => expect(sheetPageOf('安全帽')).toBeUndefined())

it('prints every kind of tool in tables whose rows are equally wide', () => {
  const item = { categoryName: '甲', resultStr: '合格', nextTimeStr: '2027-01-02' }
  // The second item of each list has a blank result, so that both the good tone and the missing
  // one turn up below.
  const lists = Array.from({ length: 30 }, (_, at) => [`list${at + 1}`, [item, { ...item, resultStr: '' }]])
  const lines = testInfoLines({ companyName: '乙', applianceList: [{}], ...Object.fromEntries(lists) })
  const tables = lines.map(rowsOf).filter(rows => rows.length)
  // The distinct widths of each table; a single uneven row would add a second number to its list.
  const widths = tables.map(rows => [...new Set(widthsOf(rows))])
  // Head, five electrical tables, the mechanical one, the rods, five of wires, who tested.
  expect(widths).toEqual([6, 9, 9, 8, 8, 9, 7, 8, 12, 12, 15, 19, 24, 1].map(width => [width]))
  const cells = tables.flat(2).filter((cell): cell is PrintedCell => typeof cell === 'object')
  const tones = cells.filter(({ text }) => text === '{resultStr}').map(({ tone }) => tone)
  expect(new Set(tones)).toEqual(new Set(['good', undefined]))
  const dates = cells.filter(({ text }) => text.includes('下次试验日期'))
  expect(dates).toHaveLength(26)
})

it('leaves out what nobody tested, and the next test of gloves that are told apart', () => {
  // The next date is filled in, so its label cannot be missing below merely for want of a value.
  const gloves = { resultStr: '不合格', nextTimeStr: '2027-01-02', nextTimeSt: '1' }
  const lines = testInfoLines({ companyName: '乙', list1: [gloves] })
  const texts = lines
    .flatMap(rowsOf)
    .flatMap(row => row.map(cell => (typeof cell === 'string' ? cell : cell.text)))
  // Three tables are left of the fourteen that full lists give.
  expect(lines.map(rowsOf).filter(rows => rows.length)).toHaveLength(3)
  expect(texts.join()).not.toContain('下次试验日期')
})
