/*
 * Fetches the test report of a tool and lays it out as printed lines. The tested tools arrive in
 * numbered lists, which `itemsIn` reads; the builders for electrical tests, mechanical tests and
 * grounding wires turn them into rows whose cells hold placeholders in braces, with the records
 * they belong to in `of`. A builder whose lists are all empty adds no table. `testInfoLines` joins
 * the head, these tables and the signatures, and its order is the order in print.
 */
import { toolServer } from '@/common/into/api'
import { done, type Result } from '@/common/result'
import {
  heading,
  type PrintedCell,
  type PrintedLine,
  type PrintedRow,
  type PrintedTable,
} from '@/components/printed/printed'
import { toneOf } from './verdict'

// The report of one tool with all that was tested: a list for each kind of tool, a table for each family of kinds.

export interface TestItem {
  categoryName?: string
  applianceId?: string
  resultStr?: string
  nextTimeStr?: string
  /** Leaves out the line of the next test. */
  nextTimeSt?: unknown
}
interface ExpReportSheet {
  companyName?: string
  applianceList?: object[]
  /**
   * The numbered lists are found here under computed names such as `list12`, hence `unknown` and
   * the cast in `itemsIn`.
   */
  [member: string]: unknown
}

/** Nothing for a tool without a report. */
export async function getExpReport(applianceId: string): Promise<Result<ExpReportSheet | undefined>> {
  const path = '/into/api/experiment/exp/report/expReport'
  const reply = await toolServer.post<ExpReportSheet | null>(path, { applianceId })
  // A successful reply without a company name counts as no report, even if it has other data. A
  // failed reply is passed on, so callers can tell a failure from a missing report.
  return reply.success ? done(reply.data?.companyName ? reply.data : undefined) : reply
}

/**
 * A list that is missing or null reads as empty, so the builders need no check of their own.
 */
const itemsIn = (report: ExpReportSheet, list: number) => (report[`list${list}`] ?? []) as TestItem[]
/**
 * Covers `list1` to `list30` in the order of their numbers, which isn't the order in print. A list
 * with a higher number would need a greater length here.
 */
export const testedItems = (report: ExpReportSheet): TestItem[] =>
  Array.from({ length: 30 }, (_, at) => itemsIn(report, at + 1)).flat()

const titles = (...texts: (string | PrintedCell)[]): PrintedRow =>
  texts.map(text => (typeof text === 'string' ? heading(text) : text))
const tool = (rows?: number): PrintedCell[] =>
  ['{categoryName}', '{applianceId}'].map(text => ({ text, rows }))
/**
 * The texts are placeholders, but the tone is worked out here from the item itself. Both cells get
 * it: good for 合格, bad for another verdict, none for an empty one.
 */
const outcome = ({ resultStr }: TestItem, rows?: number): PrintedCell[] =>
  ['{reason}', '{resultStr}'].map(text => ({ text, rows, tone: toneOf(resultStr) }))

type Rows = PrintedTable['table']
/**
 * One line for a whole kind, with the date of its first tool. `columns` has to equal the column
 * count of the table, since this single cell spans it.
 */
const nextTest = (kind: string, [first]: TestItem[], columns: number): Rows =>
  first
    ? [{ of: [first], rows: [[{ ...heading(`${kind}下次试验日期:{nextTimeStr}`, columns), left: true }]] }]
    : []
/** Nothing where no tool of these kinds was tested. */
const table = (head: PrintedRow, rows: Rows): PrintedLine[] =>
  rows.length ? [{ whole: true, table: [head, ...rows] }] : []

// --- electrical tests ----------------------------------------------------------------------------------------------

type Kinds = [list: number, kind: string][]
const volts = { '电压等级(kV)': 'voltage', '工频耐压(kV)': 'withstand' }
const length = { '试验长度(m)': 'length' }
const time = { '时间(min)': 'time' }
/**
 * One entry makes one table, so its kinds share the columns in `middle`: the keys are the titles,
 * the values the members shown below them.
 */
const groups: { kinds: Kinds; middle: Record<string, string> }[] = [
  { kinds: [[3, '核相器']], middle: { ...volts, ...length, ...time, 明显指示: 'indicate' } },
  {
    kinds: [
      [1, '绝缘手套'],
      [2, '绝缘靴'],
    ],
    middle: { ...volts, ...time, '泄漏电流-左(mA)': 'reveal', '泄漏电流-右(mA)': 'reveal1' },
  },
  {
    kinds: [
      [4, '操作杆'],
      [5, '接地棒'],
      [6, '绝缘测高杆'],
      [7, '绝缘夹钳'],
    ],
    middle: { ...volts, ...length, ...time },
  },
  {
    kinds: [
      [8, '绝缘绳'],
      [9, '绝缘罩'],
      [10, '绝缘隔板'],
      [11, '绝缘垫'],
    ],
    middle: { ...volts, ...length, ...time },
  },
  { kinds: [[12, '验电器']], middle: { ...volts, ...length, ...time, '验电器起动电压(kV)': 'startVoltage' } },
]
/**
 * Has the columns of the group with lists 4 to 7, but stands apart because its table comes after
 * the mechanical tests.
 */
const rods: (typeof groups)[number] = {
  kinds: [[26, '接地线操作杆']],
  middle: { ...volts, ...length, ...time },
}
/** Covers and mats have no length. */
const flat = [9, 10, 11]

const electrical = (report: ExpReportSheet, { kinds, middle }: (typeof groups)[number]): PrintedLine[] =>
  table(
    titles('类型', '器具ID', ...Object.keys(middle), '现象', '结论'),
    kinds.flatMap(([list, kind]) => {
      const items = itemsIn(report, list)
      // Turns `withstand` into `{withstand}`. In lists 9 to 11 the length becomes a slash, while
      // list 8, in the same table, keeps its figure.
      const values = Object.values(middle).map(name =>
        name === 'length' && flat.includes(list) ? '/' : `{${name}}`,
      )
      // Concerns lists 1 and 2 alone, and the first item decides for the whole list.
      const isHidden = list < 3 && items[0]?.nextTimeSt
      // The 4 stands for the two cells of `tool` and the two of `outcome`. The table for 核相器 has
      // five values between them, so its date line spans 9 columns.
      return [
        ...items.map(item => ({ of: [item], rows: [[...tool(), ...values, ...outcome(item)]] })),
        ...(isHidden ? [] : nextTest(kind, items, values.length + 4)),
      ]
    }),
  )

// --- mechanical tests ----------------------------------------------------------------------------------------------

/** A kind, and the names of its one or two tests. */
const mechanical: [list: number, kind: string, first: string, second?: string][] = [
  [13, '安全带', '坠落悬挂安全带', '坠落悬挂安全绳'],
  [14, '脚扣', '整体静负荷', '扣带强力'],
  [15, '升降板', '升降板/登高板'],
  [27, '速差自控器', '空载动作试验'],
  [28, '缓冲器', '静负荷试验'],
  [29, '脚踏绳', '静负荷试验'],
  [16, '绝缘硬梯', '踏档静负荷', '水平强度'],
  [17, '绝缘软梯', '踏档静负荷', '边绳静负荷'],
  [18, '普通梯子', '踏档静负荷', '水平强度'],
  [19, '硬梯', '平台/悬挂装置强度', '踏档强度'],
  [20, '硬梯', '平台强度', '踏档强度'],
  [21, '导轨自锁器', '静负荷试验'],
]
const mechanicalTable = (report: ExpReportSheet): PrintedLine[] =>
  table(
    titles('类型', '器具ID', '组合类型', '静拉力(N)', '时间(min)', '现象', '结论'),
    mechanical.flatMap(([list, kind, first, second]) => {
      const items = itemsIn(report, list)
      // With two tests a tool takes two rows. Its own cells and the outcome span both, so the
      // second row holds just the three cells between them. The span and the second row hang on
      // the same condition and must change together.
      const tall = second ? 2 : undefined
      // One that is tried without a load.
      const pull = list === 27 ? ['/', '/'] : ['{pull}', '{time1}']
      return [
        ...items.map(item => ({
          of: [item],
          rows: [
            [...tool(tall), first, ...pull, ...outcome(item, tall)],
            ...(second ? [[second, '{pull1}', '{time2}']] : []),
          ],
        })),
        ...nextTest(kind, items, 7),
      ]
    }),
  )

// --- grounding wires -----------------------------------------------------------------------------------------------

const three = 'A-N B-N C-N'
/**
 * Each pair of ends becomes a column, so each list here gets a table of its own instead of sharing
 * one.
 */
const wires: [list: number, pairs: string][] = [
  [30, three],
  [22, three],
  [23, `${three} A-B B-C C-A`],
  [24, `${three} D-N A-B B-C C-A A-D B-D C-D`],
  [25, `${three} D-N E-N A-B B-C C-A A-D B-D C-D A-E B-E C-E D-E`],
]
function wireTable(report: ExpReportSheet, [list, text]: (typeof wires)[number]): PrintedLine[] {
  const ends = text.split(' ')
  // For A-N this gives `{an}` in the first row and, with `more` as 1, `{an1}` in the second.
  const values = (more: string) => ends.map(each => `{${each.toLowerCase().replace('-', '')}${more}}`)
  const items = itemsIn(report, list)
  const tall = (cell: string): PrintedCell => ({ text: cell, rows: 2 })
  // Around the ends lie nine more columns: four on the left, two for the length, one for what is
  // measured and two for the outcome. List 25 has 15 ends, so its date line, the only one among
  // the wires, spans 24.
  return table(
    titles(
      ...['类型', '器具ID', '截面积(m㎡)', '组合类型'],
      heading('长度', 2),
      '测量端',
      ...ends,
      '现象',
      '结论',
    ),
    [
      ...items.map(item => ({
        of: [item],
        rows: [
          [
            ...[...tool(2), tall('{sectional}'), tall('{combination}')],
            ...['相地长(m)', '{lengthG}', 'R总(mΩ)', ...values('')],
            ...outcome(item, 2),
          ],
          ['线线长(m)', '{lengthX}', 'R每米(mΩ/m)', ...values('1')],
        ],
      })),
      ...(list === 25 ? nextTest('接地线', items, ends.length + 9) : []),
    ],
  )
}

// --- the sheet -----------------------------------------------------------------------------------------------------

const standards =
  'DL/T 1476-2015《电力安全工器具预防性试验规程》\n国电发[2002]777《电力安全工器具预防性试验规程（试行）》（分段依据）'
function head({ applianceList: devices = [] }: ExpReportSheet): PrintedTable {
  // The heading at the side spans the row of titles and one row for each device, 4 rows for 3
  // devices. The single row in `of` serves all devices.
  const instruments: Rows = [
    [
      { ...heading('主要试验仪器设备'), rows: devices.length + 1 },
      ...titles('类别', '设备编号', '测量范围', heading('测量精度', 2)),
    ],
    {
      of: devices,
      rows: [['{category}', '{serialNumber}', '{measureRange}', { text: '{measureAccuracy}', columns: 2 }]],
    },
  ]
  // The cells of each row, spans counted, add up to the six columns in `widths`.
  return {
    widths: [3, 4, 3, 4, 3, 4],
    wide: 410,
    table: [
      [heading('{expCenter}', 6)],
      [heading('公司'), '{companyName}', heading('部门'), '{departmentName}', heading('班组'), '{groupName}'],
      [heading('温度'), '{temperature}℃', heading('湿度'), '{humidity}%', heading('气压'), '100.27kPa'],
      [heading('检验日期'), { text: '{testTime}', columns: 5 }],
      [heading('检验依据'), { text: standards, columns: 5, left: true }],
      ...(devices.length ? instruments : []),
    ],
  }
}

export const testInfoLines = (report: ExpReportSheet): PrintedLine[] => [
  head(report),
  ...groups.flatMap(group => electrical(report, group)),
  ...mechanicalTable(report),
  ...electrical(report, rods),
  ...wires.flatMap(each => wireTable(report, each)),
  { widths: [1], table: [[heading('试验人:{experimentBy}')]] },
  '批准人:{agreeBy}　　校核人:{checkBy}',
]
