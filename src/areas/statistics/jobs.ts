import type { Pivot } from '@/common/public/pivots'
import type { FilterValues } from '@/components/filter/fields'
import type { ModelColumn } from './ModelCounts.vue'
import { riskColumns, specialityColumns } from './tabs'

// The day's work by organisation: one kind for each figure of the home tab.

interface Table {
  groups: string
  pivot: Pivot
  /** The condition that a column stands for in a list of plans. */
  condition: string
  columns: ModelColumn[]
}
const risks: Table = {
  groups: 'SPECIALITY,RISK_LEVEL',
  pivot: 'RISK_LEVEL',
  condition: 'riskLevels',
  columns: riskColumns,
}
const voltages: Table = {
  groups: 'VOLTAGE,SPECIALITY',
  pivot: 'VOLTAGE',
  condition: 'voltage_Level',
  columns: [
    ['330kV以上', '34,35,36,37'],
    ['220kV', '33'],
    ['110kV', '32'],
    ['35kV', '25'],
    ['10kV', '22'],
    ['380V及以下', '08,07,06,99,其他'],
  ],
}
const sizes: Table = {
  groups: 'WORKER_COUNT_TYPE,SPECIALITY',
  pivot: 'WORKER_COUNT_TYPE',
  condition: 'teamCount',
  columns: [
    ['10人及以上', 'WCT10'],
    ['3-9人', 'WCT3'],
    ['1-2人', 'WCT1'],
  ],
}

interface JobKind {
  title: string
  help: string
  table: Table
  /** The columns that are shown, where not all are. */
  shown?: number[]
  /** What the figures are limited to. */
  query?: Record<string, string>
  /** What else a list of the counted plans is limited to, and what the filter begins with. */
  filter?: FilterValues
  /** It counts no single day. */
  dayless?: true
}

const inState = (title: string, STATE: string, help: string): JobKind => ({
  title,
  help: `SUB_ZYJH_${help}_STAT`,
  table: risks,
  query: { STATE },
  filter: { planState: STATE },
})
const ofRisk = (title: string, help: string, ...shown: number[]): JobKind => ({
  title,
  help: `SUB_ZYJH_${help}_STAT`,
  table: risks,
  shown,
  filter: { riskLevels: shown.map(at => at + 1).join() },
})
const powerCut = (title: string, help: string, ...modes: string[]): JobKind => ({
  title,
  help: `SUB_ZYJH_${help}_STAT`,
  table: { ...risks, groups: `${risks.groups},ELECTRIC_MODE` },
  query: { ELECTRIC_MODE: modes.join('~') },
  filter: { power_Cut: modes.join() },
})
const byColumn = (table: Table, help: string, titles: string[], more = {}): JobKind[] =>
  titles.map((title, at) => ({
    title,
    help: `SUB_ZYJH_${help}_STAT`,
    table,
    filter: { [table.condition]: table.columns[at]![1] },
    ...more,
  }))

/** By the number that the home tab gives them. 7 has a page of its own. */
export const jobKinds: (JobKind | undefined)[] = [
  undefined,
  inState('未开工', 'NOT_STARTED', 'WKG'),
  inState('已开工', 'WORKING', 'YKG'),
  inState('已作业', 'FINISHED', 'YZY'),
  inState('已暂停', 'SUSPEND', 'YZT'),
  inState('已收工', 'COMPLETED', 'YSG'),
  inState('间断中', 'PAUSED', 'JDZ'),
  undefined,
  ofRisk('一二级风险', 'GFX', 0, 1),
  ofRisk('三级风险', 'GFX', 2),
  ofRisk('四五级风险', 'DFX', 3, 4),
  powerCut('停电', 'TD', 'POWER_CUT_WORKING'),
  powerCut('不停电', 'BTD', 'NON_ELECTRICITY_RELATED', 'NO_POWER_CUT_WORKING', 'LIVE_WORKING'),
  ...specialityColumns.map(([, value]): JobKind => ({
    title: '',
    help: 'SUB_ZYJH_ZY_STAT',
    table: risks,
    filter: { specialities: value },
  })),
  ...byColumn(voltages, 'DY', ['330kV及以上', '220kV', '110kV', '35kV', '10kV', '380V及以下']),
  ...byColumn(sizes, 'RS', ['10人及以上', '3-9人', '1-2人'], { dayless: true }),
]

export const jobColumns = ({ table, shown }: JobKind): ModelColumn[] =>
  table.columns
    .map(([title, code], at): ModelColumn => [title, code, counts => counts[at]])
    .filter((_, at) => shown?.includes(at) ?? true)
