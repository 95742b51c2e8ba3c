/*
 * Turns the statistics of the home page into named counters and lays out the cells that show them.
 * questions makes its requests together and pairs each with a function that reads counters from
 * the answer. The keys in workPanels and perceptionCells are names of these counters, so both
 * sides must change together. Inspections go another way: arrangedOf and violationsOf each look up
 * rows by kind and level. A missing table, row or number counts as 0.
 */
import { getHomeGroupModelData, getHomeWholeWorkData, type GroupModel } from './statistics'
import { same } from '@/common/code'
import type { Result } from '@/common/result'

/**
 * Counters summed from tables are numbers; those from a summary row stay as the service gives
 * them.
 */
export type Counts = Record<string, number | string>

/**
 * PAUSED and REVOKED are not among these states, as each has a question of its own.
 */
const active = 'SUSPEND~NOT_STARTED~WORKING~FINISHED~COMPLETED'

const counter =
  (rows: Record<string, unknown>[] = []) =>
  (...keys: string[]): number =>
    rows
      .filter(row => keys.some(key => same(row['@key'] as string, key)))
      .reduce((sum, row) => sum + (parseInt(String(row.COUNT)) || 0), 0)

const tables = (model: GroupModel) => (model.eachTables ?? []).map(table => counter(table.rows))
/**
 * Stands in for a table that the answer lacks, and gives 0 for every key.
 */
const none = counter()

/**
 * names leads from the counter's name to the member of the summary row that feeds it.
 */
const summary = ({ summaryRow = {} }: GroupModel, names: Record<string, string>): Counts =>
  Object.fromEntries(Object.entries(names).map(([name, source]) => [name, summaryRow[source] ?? 0]))

/** Each question with the counters that its answer gives. */
export const questions = (
  org: string,
  date: string,
  word: string,
): [Promise<Result<GroupModel>>, (m: GroupModel) => Counts][] => [
  [
    getHomeGroupModelData(org, date, 'STATE,RISK_LEVEL,ELECTRIC_MODE', 'PAUSED'),
    answer => ({ total_pause: (tables(answer)[0] ?? none)('PAUSED') }),
  ],
  [getHomeWholeWorkData(org, word, 'REVOKED'), answer => summary(answer, { total_cancel: 'COUNT' })],
  [
    getHomeGroupModelData(org, date, 'STATE,RISK_LEVEL,ELECTRIC_MODE', active),
    answer => {
      // Tables are taken by position, in the order in which the question lists its fields: STATE,
      // RISK_LEVEL, ELECTRIC_MODE. Changing that order means changing this one.
      const [state = none, risk = none, power = none] = tables(answer)
      return {
        ...summary(answer, { count: 'COUNT', workerCount: 'WORKER_COUNT' }),
        total_nostart: state('NOT_STARTED'),
        total_start: state('WORKING'),
        total_wait: state('FINISHED'),
        total_end: state('COMPLETED'),
        total_suspend: state('SUSPEND'),
        task_normal_12: risk('1', '2'),
        task_normal_3: risk('3'),
        task_normal_45: risk('4', '5'),
        power_cut: power('POWER_CUT_WORKING'),
        power_notcut: power('NON_ELECTRICITY_RELATED', 'NO_POWER_CUT_WORKING', 'LIVE_WORKING'),
      }
    },
  ],
  [
    getHomeGroupModelData(org, date, '', active),
    answer =>
      summary(answer, {
        COUNT_OF_CAMERA: 'COUNT_OF_CAMERA',
        RATE_OF_CAMERA: 'RATE_OF_CAMERA',
        CAMERA_TYPE_55: 'COUNT_OF_FC',
        CAMERA_TYPE_25: 'COUNT_OF_HELMET',
        CAMERA_TYPE_21: 'COUNT_OF_BALL',
        CAMERA_TYPE_28: 'COUNT_OF_DT',
      }),
  ],
  [
    getHomeGroupModelData(org, date, 'SPECIALITY,VOLTAGE,WORKER_COUNT_TYPE', active),
    answer => {
      const [speciality = none, voltage = none, team = none] = tables(answer)
      // A counter may gather several codes, as total_qt does with six. A code that no counter
      // lists is left out of this panel without notice.
      return {
        total_sd: speciality('02'),
        total_bd: speciality('01'),
        total_pf: speciality('03'),
        total_yx: speciality('04'),
        total_jj: speciality('08'),
        total_tx: speciality('18'),
        total_xx: speciality('06'),
        total_hq: speciality('05'),
        total_qt: speciality('07', '15', '16', '17', '19', '20'),
        voltage_t1: voltage('34', '35', '36', '37'),
        voltage_3: voltage('33'),
        voltage_4: voltage('32'),
        voltage_5: voltage('25'),
        voltage_6: voltage('22'),
        voltage_t7: voltage('06', '07', '08', '99', '其他'),
        WorkerCount_0: team('WCT10'),
        WorkerCount_1: team('WCT3'),
        WorkerCount_2: team('WCT1'),
      }
    },
  ],
]

/**
 * The kind that arrangedOf and violationsOf take is an index here, 0 or 1. The texts are compared
 * exactly with those in the rows, so they can't be reworded for display.
 */
const kinds = ['到岗到位安全检查', '现场安全督察(三级安全督察)']
export const levels = ['一级', '二级', '三级', '四级']

/**
 * Takes the first row in which every wanted member is strictly equal. Further matches are not
 * added, and no match gives 0.
 */
const countOf = ({ rows }: GroupModel, wanted: Record<string, string>) => {
  const row = rows?.find(each => Object.entries(wanted).every(([name, value]) => each[name] === value))
  return parseInt(String(row?.COUNT)) || 0
}

/** Inspections that were arranged, and those of them not carried out. */
export function arrangedOf(model: GroupModel, kind: number, level: string): { all: number; open: number } {
  const ofState = (STATE: string) => countOf(model, { TYPE: kinds[kind]!, RISK_LEVEL: level, STATE })
  const open = ofState('未开始')
  // With 5 carried out and 2 not, this gives 7 for all and 2 for open.
  return { all: ofState('已执行') + open, open }
}
/**
 * These rows name the kind INSPECTION_TYPE, where the arranged ones have TYPE.
 */
export const violationsOf = (model: GroupModel, kind: number, level: string): number =>
  countOf(model, { INSPECTION_TYPE: kinds[kind]!, RISK_LEVEL: level })

interface Cell {
  label: string
  key: string
  /** What a tap on it opens. */
  type: number
}

/**
 * Cells are parted by blanks and label from key by a colon, so neither may contain these. Types
 * count on from first: with 8, the third cell gets 10. The work panels follow each other without a
 * gap, from 1 to 30, so an added cell means raising first in every later panel.
 */
const cells = (first: number, text: string): Cell[] =>
  text.split(' ').map((cell, at) => {
    const [label = '', key = ''] = cell.split(':')
    return { label, key, type: first + at }
  })

/** The day's work, panel by panel. */
export const workPanels: { title: string; cells: Cell[] }[] = [
  {
    title: '开工状态',
    cells: cells(
      1,
      '未开工:total_nostart 已开工:total_start 已作业:total_wait 已暂停:total_suspend 已收工:total_end 间断中:total_pause 已取消:total_cancel',
    ),
  },
  {
    title: '风险与停电',
    cells: cells(
      8,
      '一二级:task_normal_12 三级:task_normal_3 四五级:task_normal_45 停电:power_cut 不停电:power_notcut',
    ),
  },
  {
    title: '专业',
    cells: cells(
      13,
      '输电:total_sd 变电:total_bd 配电:total_pf 营销:total_yx 基建:total_jj 通信:total_tx 信息:total_xx 后勤:total_hq 其他:total_qt',
    ),
  },
  {
    title: '电压等级',
    cells: cells(
      22,
      '330kV以上:voltage_t1 220kV:voltage_3 110kV:voltage_4 35kV:voltage_5 10kV:voltage_6 380V及以下:voltage_t7',
    ),
  },
  { title: '人员规模', cells: cells(28, '10人及以上:WorkerCount_0 3~9人:WorkerCount_1 1~2人:WorkerCount_2') },
]

/**
 * Types here overlap with those of the work panels, and two cells share 0, so a type means
 * something only together with its list.
 */
export const perceptionCells: Cell[] = [
  { label: '可视现场数', key: 'COUNT_OF_CAMERA', type: 0 },
  { label: '感知率', key: 'RATE_OF_CAMERA', type: 0 },
  { label: '便携终端', key: 'CAMERA_TYPE_25', type: 1 },
  { label: '布控球', key: 'CAMERA_TYPE_21', type: 2 },
  { label: '固定摄像头', key: 'CAMERA_TYPE_55', type: 3 },
  { label: '数字终端', key: 'CAMERA_TYPE_28', type: 4 },
]
