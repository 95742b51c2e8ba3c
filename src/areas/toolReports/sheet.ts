import { heading, type PrintedCell, type PrintedLine, type PrintedRow } from '@/components/printed/printed'
import { baseUrl, toolServer } from '@/common/into/api'
import { timeText, type TimeValue } from '@/common/public/dates'
import { done, type Result } from '@/common/result'

// The sheet that a test centre writes for one tool. All kinds share a frame; `sheets.ts` tells what each has of its own.

export type TaskReport = Record<string, TimeValue>

/** The ids travel as they came. */
function ask({ fcId: facilityId = '', facilityTypeId = '', reportId = '' }: Record<string, string>) {
  const query = { facilityId, facilityTypeId, reportId }
  return toolServer.get<{ msg?: string; data?: TaskReport | null } | null>(
    '/into/api/mobile/report/query',
    query,
  )
}
/** Nothing where the centre has written no report. */
export async function getTaskReport(query: Record<string, string>): Promise<Result<TaskReport | undefined>> {
  const reply = await ask(query)
  return reply.success ? done(reply.data?.data ?? undefined) : reply
}
export async function hasTaskReport(query: Record<string, string>): Promise<Result<boolean>> {
  const reply = await ask(query)
  return reply.success ? done(reply.data?.msg === 'successful') : reply
}

// --- rows of one label and 60 columns, which one to six cells share ------------------------------------------------

const all = 60
const shared = (cells: readonly (string | PrintedCell)[]): PrintedRow =>
  cells.map(cell => ({ ...(typeof cell === 'string' ? { text: cell } : cell), columns: all / cells.length }))

export const line = (label: string, ...cells: (string | PrintedCell)[]): PrintedRow => [
  heading(label),
  ...shared(cells),
]
/** A line that ends with a day, which stands in one piece. */
const datedLine = (label: string, ...cells: (string | PrintedCell)[]): PrintedRow => {
  const [heading, ...others] = line(label, ...cells)
  const widths = [12, 10, 10, 10, 18]
  return [heading!, ...others.map((cell, at) => ({ ...(cell as PrintedCell), columns: widths[at] }))]
}
/** A heading across the sheet. */
const part = (text: string): PrintedRow => [{ ...heading(text, all + 1), left: true }]
/** What the test asks for: labels above their values. */
export const grid = (values: Record<string, string>): PrintedRow[] => [
  [{ ...heading('试验要求'), rows: 2 }, ...shared(Object.keys(values).map(label => heading(label)))],
  shared(Object.values(values).map(name => `{${name}}`)),
]
/** What was measured between two points each, two pairs to a row. */
export const pairs = (...rows: [string, string][]): PrintedRow[] =>
  rows.map((ends, at) => [
    ...(at ? [] : [{ ...heading('检测数据(mΩ)'), rows: rows.length }]),
    ...shared(
      ends.flatMap(each => [
        heading(each === 'A-D' ? each : `${each}(选填)`),
        `{${each
          .toLowerCase()
          .replace('-', '2')
          .replace(/.$/, end => end.toUpperCase())}}`,
      ]),
    ),
  ])
export const verdict = (result: string, key: string, conclusion: string, other: string): PrintedRow =>
  line(result, `{${key}}`, heading(conclusion), `{${other}}`)
export const oneTest = verdict('试验结果', 'expResult', '试验结论', 'expConclusion')

/** One of several tests: its name, its equipment where it has any, what it asks for, what came out. */
export const test = (number: '' | 2 | 3 | 4, rows: PrintedRow[], hasEquipment = true): PrintedRow[] => [
  line('试验项目', `{expItem${number}}`),
  ...(hasEquipment ? [line('检测设备', `{detectEquipment${number}}`)] : []),
  ...rows,
  verdict('单项结果', `expItem${number}Result`, '单项结论', `expItem${number}Conclusion`),
]

// --- the frame -----------------------------------------------------------------------------------------------------

export interface Sheet {
  /** Kinds of tools whose reports look so. */
  kinds?: string[]
  /** What was tested, and how. */
  test: PrintedRow[]
  /** Two cells between the period and the day of the test. */
  beside?: [string | PrintedCell, string | PrintedCell]
  /** In place of the line of the equipment. */
  equipment?: PrintedRow[]
  /** What the tool's number is called. */
  serial?: string
  /** No check came before the test. */
  unchecked?: true
  tester?: string
  /** Until when the test holds: the label and the member. */
  valid?: [string, string]
  /** Times that are shown as days; the others stay as they came. */
  dates?: string[]
  /** Without a report the page closes by itself. */
  leaves?: true
  /** The check of a new tool, which ends with who made it. */
  isNew?: true
}
export const until: [string, string] = ['下次试验时间', 'nextExpTime']
const standing: [string, string] = ['有效期限', 'expiryDate']

const head = ({ beside = ['', ''], equipment, serial = '编号' }: Sheet): PrintedRow[] => [
  [{ text: '**{title}**\n{reportName}', columns: all + 1 }],
  [
    heading('类型'),
    { text: '{category}', columns: 9 },
    heading('电压等级', 8),
    { text: '{voltageLevel}', columns: 9 },
    heading('器具ID', 8),
    // In one piece.
    { text: '{applianceId}', columns: 26 },
  ],
  line('部门', '{department}', heading('班组'), '{workGroup}', heading(serial), '{serialNumber}'),
  line(
    '环境温度',
    '{temperature} ℃',
    heading('环境湿度'),
    '{humidity} %RH',
    heading('环境气压'),
    '{airPressure} kPa',
  ),
  datedLine('试验周期', '{period}', ...beside, heading('检测日期'), '{detectDate}'),
  ...(equipment ?? [line('检测设备', '{detectEquipment}')]),
  line('检测依据', '{detectBasis}'),
]
const check = (title: string): PrintedRow[] => [
  part(title),
  line('检查要求', { text: '{checkRequire}', left: true }),
  verdict('检查结果', 'checkResult', '检查结论', 'checkConclusion'),
]

function sheetRows(sheet: Sheet): PrintedRow[] {
  const { tester = '试验人', valid = standing } = sheet
  const signed = (who: string, key: string) => line(who, `{${key}}`, heading(valid[0]), `{${valid[1]}}`)
  if (sheet.isNew) return [...head(sheet), ...check('使用前检查'), signed('检验人', 'checkOutBy')]
  return [
    ...head(sheet),
    ...(sheet.unchecked ? [] : [...check('一.试验前检查'), part('二.试验内容')]),
    ...sheet.test,
    line('检测结论', '{detectConclusion}'),
    signed(tester, 'expBy'),
    datedLine(
      '审核结果',
      '{auditResult}',
      heading('审核人'),
      '{auditBy}',
      heading('审核时间'),
      '{auditDate}',
    ),
  ]
}

const times = ['detectDate', 'auditDate', 'nextExpTime', 'nextExptTime', 'expiryDate']
/** Nobody can read a time in milliseconds. */
const isCounted = (value: TimeValue) => /^\d{11,}$/.test(String(value))

/** The record as the sheet shows it. */
export function prepared(report: TaskReport, { dates = ['detectDate', 'auditDate'] }: Sheet): TaskReport {
  const days = times
    .filter(name => report[name] && (dates.includes(name) || isCounted(report[name])))
    .map(name => [name, timeText(report[name])])
  const asked = report.checkRequire
  return {
    ...report,
    ...Object.fromEntries(days),
    ...(asked && { checkRequire: String(asked).split('.,').join(';\n') }),
  }
}

export function sheetLines(report: TaskReport, sheet: Sheet): PrintedLine[] {
  const { signatures } = report
  const widths = [14, ...Array<number>(all).fill(1.4)]
  const folder = `${baseUrl}/static/into/image/signatures/`
  return [
    { widths, wide: 400, table: sheetRows(sheet) },
    ...(signatures && !sheet.isNew
      ? [{ picture: folder + encodeURIComponent(String(signatures)), name: '签名' }]
      : []),
  ]
}
