import { codeText, type Code, type CodeLike } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { foundOf, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'
import { heading, type PrintedLine, type PrintedRow } from '@/components/printed/printed'
import { numberOf, resistanceTable } from './resistance'
import { toneOf } from './verdict'

// A test report of the tool-management service: its head, and the tools that were tested, by the kind of test.

/** An order by which tools were sent for a test. */
export interface TestOrderRow {
  expOrder?: string
  finishDate?: string
  expStatus?: Code
}

interface ReportToolRow {
  id?: Code
  applianceId?: string
  /** 1 failed. */
  result?: unknown
  nextExpTime?: string
  /** What was measured, under the letter of the test. */
  reportVo?: Record<string, Record<string, unknown> | undefined>
  [member: string]: unknown
}
interface ReportTypeEntry {
  /** "A" to "G" */
  expReportType?: string
  toApplianceViewList?: ReportToolRow[]
}
interface ExperimentReport extends TestOrderRow {
  expCenterName?: string
  seal?: string
  reportToApplianceList?: ReportTypeEntry[]
  [member: string]: unknown
}

export const getReport = (expOrder: string, applianceId: string): Promise<Result<ExperimentReport>> =>
  wmqRequest
    .get<ExperimentReport | undefined>('/wmq/api/experimentmain/getNewExperimentReport', {
      page: 1,
      pageSize: 100,
      applianceId,
      expOrder,
    })
    .then(foundOf)

export const orderFields: Field<ExperimentReport>[] = [
  { label: '申请班组', key: 'orgName' },
  { label: '试验申请人', key: 'applyByName' },
  { label: '器具数量', key: 'applianceNum' },
  { label: '申请时间', key: 'applyDate' },
  { label: '完结时间', key: 'finishDate' },
  { label: '试验中心', key: 'expCenterName' },
  { label: '班组路径', key: 'orgPath' },
]

// --- the tested tools ----------------------------------------------------------------------------------------------

const rows = (labels: Record<string, string>): PrintedRow[] =>
  Object.entries(labels).map(([label, member]) => [heading(label), `{${member}}`])
const volts = { 电压等级: 'voltageText', '工频耐压(kV)': 'voltageStandard' }
const rod = { ...volts, 杆类耐压分段数: 'barTypeVoltage', '试验长度(m)': 'length', '时间(min)': 'time' }
/** What each kind of test measures, besides the tables of the kinds C, D and G. */
const measured: Record<string, PrintedRow[]> = {
  A: rows({ ...volts, '试验长度(m)': 'length', '时间(min)': 'time' }),
  B: rows(rod),
  C: [],
  D: [],
  E: rows({
    ...volts,
    分段数: 'barTypeVoltage',
    '每段长度(m)': 'length',
    '时间(min)': 'time',
    '启动电压(kV)': 'startVoltage',
  }),
  F: rows({ ...volts, '时间(min)': 'time', '泄漏电流(左)': 'reveal', '泄漏电流(右)': 'reveal1' }),
  G: rows(rod),
}

/** One record with all that the card of a tool shows. */
function tested(tool: ReportToolRow, letter: string) {
  const result = tool.reportVo?.[`resultJson${letter}`] ?? {}
  const { applianceId, stationName, categoryName, serialNum, reason, nextExpTime } = tool
  return {
    ...result,
    ...{ applianceId, stationName, categoryName, serialNum, reason, nextExpTime },
    // Only the number 0 says that there is none.
    voltageText: result.voltage || '/',
    // Without a result nobody has tested it.
    verdict: codeText(tool.result as CodeLike).trim() && (numberOf(tool.result) === 1 ? '不合格' : '合格'),
    operator: result.name,
  }
}

function toolLines(tool: ReportToolRow, letter: string): PrintedLine[] {
  const record = tested(tool, letter)
  const card: PrintedRow[] = [
    [heading('器具ID:{applianceId}', 2)],
    ...(letter === 'G' ? [[heading('(棒)', 2)]] : []),
    ...rows({ 库房名称: 'stationName', 器具类型: 'categoryName', 定置编号: 'serialNum' }),
    ...measured[letter]!,
    [heading('现象'), '{reason}'],
    [heading('试验结果'), { text: '{verdict}', tone: toneOf(record.verdict) }],
    ...rows({ 下次试验时间: 'nextExpTime', 操作人: 'operator' }),
    ...(letter === 'G' ? [[heading('(线)', 2)]] : []),
  ]
  const wires = ['D', 'G'].includes(letter) ? resistanceTable(record, letter === 'G') : undefined
  return [{ widths: [2, 3], table: [{ of: [record], rows: card }] }, ...(wires ? [wires] : [])]
}

/** The pull that the tools of kind C withstood, in one table below their cards. */
const tensionTable = (tools: ReportToolRow[]): PrintedLine => ({
  widths: [1, 1, 1],
  table: [
    [heading('试验类型'), heading('静拉力(N)'), heading('时间(min)')],
    ...tools.map(tool => {
      const result = tested(tool, 'C') as Record<string, unknown>
      const rows: PrintedRow[] = result.expContent2
        ? [
            ['{expContent}', '{staticTension}', '{time1}'],
            ['{expContent2}', '{staticTension2}', '{time2}'],
          ]
        : [['{expContent}', '{staticTension}', '{time1}']]
      return { of: [result], rows }
    }),
  ],
})

function entryLines({
  expReportType: letter = '',
  toApplianceViewList: tools = [],
}: ReportTypeEntry): PrintedLine[] {
  if (!measured[letter]) return []
  const cards = tools.flatMap(tool => toolLines(tool, letter))
  return letter === 'C' ? [...cards, tensionTable(tools)] : cards
}

/** The paper. Its seal and names come with the states of the order. */
export function reportLines(report: ExperimentReport): PrintedLine[] {
  const state = Number(report.expStatus)
  return [
    ...(state > 5 && report.seal ? [{ picture: report.seal, name: '试验中心印章' }] : []),
    { title: '{expCenterName}安全工器具检验报告' },
    {
      widths: [2, 3],
      table: [
        ...rows({ 公司: 'orgDwName', 部门: 'orgBmName', 班组: 'orgName' }),
        [heading('温度'), '{temperature}℃'],
        [heading('湿度'), '{humidity}%'],
        [heading('气压'), '100.27kPa'],
        ...rows({ 检验日期: 'testTime' }),
        [heading('检验依据'), 'DL/T 1476-2015《电力安全工器具预防性试验规程》'],
      ],
    },
    ...(report.reportToApplianceList ?? []).flatMap(entryLines),
    ...(state > 4 ? ['校核：{calibrationByName}'] : []),
    ...(state > 5 ? ['批准：{agreeByName}'] : []),
  ]
}
