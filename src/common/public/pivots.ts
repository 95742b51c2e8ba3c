import { codeText, type Code } from '@/common/code'
import { groupBy } from './lists'

/** A row of the statistics service: group fields as display texts, measures as numbers or decimal texts. */
export interface StatisticsRow {
  /** The ids or codes behind the group fields. */
  '@keys'?: Record<string, Code | undefined>
  '@hasChildren'?: boolean
  [member: string]: unknown
}

/** The rows of each organisation. Two organisations of the same name stay two. */
export const sortCompanyClass = (rows: readonly StatisticsRow[], field: string): StatisticsRow[][] =>
  groupBy(rows, row => codeText(row['@keys']?.[field]) || row[field])

export const sortNewClass = <T extends object>(rows: readonly T[], field: keyof T): T[][] =>
  groupBy(rows, row => row[field])

/** What one figure sums up: a measure of the rows, or of those with one of these words in a field. */
interface Figure {
  measure: string
  field?: string
  words?: string[]
}
const measures = (names: string): Figure[] => names.split(' ').map(measure => ({ measure }))
const counted = (field: string, words: string[][], measure = 'COUNT'): Figure[] =>
  words.map(found => ({ measure, field, words: found }))
const each = (texts: string) => texts.split(' ').map(text => [text])

const risks = counted('RISK_LEVEL', each('一级 二级 三级 四级 五级'))
const sizes = each('10人及以上 3-9人 1-2人')
const specialities = each('输电 变电 配电 营销 基建 通信 信息 后勤')
const tickets = each('待许可 待终结 归档')
const classes = each('电力 土建 通信施工 其他 监理 厂家')
const states = each('未开工 已开工 已作业 已暂停 已收工')
/** All work, the work with a device of this kind, and how far that has come. */
const seenBy = (measure: string): Figure[] => [
  ...counted('STATE', [states.flat()]),
  ...counted('STATE', [states.flat(), ...states], measure),
]

const kinds = {
  VOLTAGE: counted('VOLTAGE', [
    ['330kV', '500kV', '750kV', '1000kV'],
    ...each('220kV 110kV 35kV 10kV'),
    ['380V', '220V', '110V', '其他'],
  ]),
  RISK_LEVEL: risks,
  STATE: counted('STATE', states),
  WORKER_COUNT_TYPE: counted('WORKER_COUNT_TYPE', sizes),
  WORKER_TOTAL: counted('WORKER_COUNT_TYPE', [sizes.flat(), ...sizes], 'WORKER_COUNT'),
  SPECIALITY_TOTAL: counted('SPECIALITY', [
    ...specialities,
    ['调度', '发电', '制造', '设计', '直流', '试验'],
  ]),
  SPECIALITY_SITE_ALL: counted('SPECIALITY', [...specialities, ['调度', '发电', '制造', '设计', '直流']]),
  ROOT_GROUP_ID_CHECK: measures('COUNT COUNT_OF_PLANNED_INSPECTION'),
  ROOT_GROUP_ID_ILLEGAL: measures('COUNT COUNT_ON_VIOLATION VIOLATOR_COUNT'),
  /** Teams, then their people. */
  ROOT_GROUP_ID_CLASSIFICATION: [
    ...counted('COMPANY_CLASSIFICATION', classes),
    ...counted('COMPANY_CLASSIFICATION', classes, 'WORKER_COUNT'),
  ],
  ROOT_GROUP_ID_CHARACTER: counted(
    'CHARACTER',
    [['外包(承包商)', '外包(产业/直属)'], ...each('专业分包 劳务分包')],
    'CAR_COUNT',
  ),
  PLA_TICKET_STATUS: counted('STATUS', [...tickets, tickets.flat()]),
  COUNT_OF_CAMERA: seenBy('COUNT_OF_CAMERA'),
  COUNT_OF_HELMET: seenBy('COUNT_OF_HELMET'),
  COUNT_OF_BALL: seenBy('COUNT_OF_BALL'),
  COUNT_OF_FC: seenBy('COUNT_OF_FC'),
  COUNT_OF_DT: seenBy('COUNT_OF_DT'),
  COUNT_OF_NEEDCAMERA: measures('COUNT_OF_NEEDCAMERA COUNT_OF_HAVECAMERA COUNT_OF_NOTCAMERA'),
  GROUND_WIRE_0: measures('WKG QBZS YKG DSG QBCC YSG'),
  GROUND_WIRE_1: measures('ylq wlq bflq qblq'),
  GROUND_WIRE_2: measures('YZS WZS BFZS QBZS'),
  GROUND_WIRE_3: measures('YCC WCC BFCC QBCC'),
  GROUND_WIRE_4: measures('YGH WGH BFGH QBGH'),
} satisfies Record<string, Figure[]>
export type Pivot = keyof typeof kinds

/** The figures of some rows, column by column. */
export const sortDataClass = (rows: readonly StatisticsRow[], kind: Pivot): number[] =>
  (kinds[kind] as Figure[]).map(({ measure, field, words }) =>
    rows
      .filter(row => !field || words!.includes(String(row[field])))
      .reduce((sum, row) => sum + (Math.trunc(Number(row[measure])) || 0), 0),
  )
