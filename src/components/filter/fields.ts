import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { getDateArr, getIntervalDay, type DateRange } from '@/common/public/dates'
import type { Choice } from '@/components/form/ChoiceGroup.vue'
import { keysOfPicked, type PickedField, type Texts } from '@/components/pickers/picked'
import { scopeFields } from './scope'

/** Texts by key; several choices are joined by ",". */
export type FilterValues = Texts

interface Base {
  /** The page itself shows what is chosen: it isn't told above the list again. */
  isShown?: true
  label: string
  /** Shown only while this holds. */
  when?: (values: FilterValues) => boolean
  /** Other conditions that change with this one. The notes last as long as the drawer. */
  linked?: { keys: string[]; change: (values: FilterValues, notes: FilterValues) => FilterValues }
}

export type FilterField = Base &
  (
    | { kind: 'text'; key: string }
    | PickedField
    /** Buttons that set a first and a last day, or one day. */
    | { kind: 'range'; keys: [begin: string, end?: string]; ranges: Record<string, () => [string, string]> }
    | {
        kind: 'choice'
        key: string
        choices: (values: FilterValues) => readonly Choice[]
        several?: boolean
        /** One of them stays chosen. */
        always?: boolean
        /** What a reset chooses again. Without it that is the first one where one stays chosen, else none. */
        preset?: () => string
      }
    /** "true" or empty. */
    | { kind: 'check'; key: string }
    /** Conditions that are folded away at first. */
    | { kind: 'more'; fields: FilterField[] }
  )

/** A day that would put the two the wrong way round takes the other one with it. */
const taking = (other: string, chosen: string) => ({
  keys: [],
  change: (values: FilterValues): FilterValues =>
    values.endDate && values.endDate < (values.beginDate ?? '') ? { [other]: values[chosen]! } : {},
})
const oneDay = (days: number) => (): DateRange => [getIntervalDay(days), getIntervalDay(days)]
const until = (days: number) => (): DateRange => [getIntervalDay(-days), getIntervalDay(0)]
const range = (kind: string) => () => getDateArr(kind)

/** The entries of a dictionary as choices. */
export const codes = (label: string, key: string, name: string, several = true): FilterField => ({
  kind: 'choice',
  label,
  key,
  several,
  choices: () => dictionary(name),
})
/** Choices that never change: `pairs('是=1 否=0')`. */
export const fixed = (label: string, key: string, choices: Choice[], preset = ''): FilterField => ({
  kind: 'choice',
  label,
  key,
  preset: () => preset,
  choices: () => choices,
})
export const pairs = (text: string): Choice[] =>
  text.split(' ').map(pair => {
    const [name = '', value = ''] = pair.split('=')
    return { name, value }
  })

/** The conditions that the app's lists have in common. A page takes those it needs, in its own order. */
export const filterFields = {
  day: {
    kind: 'range',
    label: '时间',
    keys: ['beginDate', 'endDate'],
    ranges: { 今日: oneDay(0), 明日: oneDay(1), 昨日: oneDay(-1) },
  },
  singleDay: {
    kind: 'range',
    label: '时间',
    keys: ['beginDate'],
    ranges: { 今日: oneDay(0), 明日: oneDay(1), 昨日: oneDay(-1) },
  },
  recent: {
    kind: 'range',
    label: '时间',
    keys: ['beginDate', 'endDate'],
    ranges: {
      全部: () => ['', ''],
      一天内: until(0),
      三天内: until(2),
      一周内: until(6),
      一个月内: until(30),
    },
  },
  period: {
    kind: 'range',
    label: '时间',
    keys: ['beginDate', 'endDate'],
    ranges: {
      本月: range('curMonth'),
      上月: range('lastMonth'),
      本周: range('curWeek'),
      上周: range('lastWeek'),
      本季: range('curQuarter'),
      上季: range('lastQuarter'),
      本年: range('curYear'),
      去年: range('lastYear'),
    },
  },
  beginDate: { kind: 'date', label: '开始时间', key: 'beginDate', linked: taking('endDate', 'beginDate') },
  endDate: { kind: 'date', label: '结束时间', key: 'endDate', linked: taking('beginDate', 'endDate') },
  specialities: codes('专业', 'specialities', 'Speciality'),
  riskLevels: codes('风险等级', 'riskLevels', 'RiskLevel'),
  states: codes('执行状态', 'states', 'WholePlanState'),
  planState: codes('开工状态', 'planState', 'DailyAllPlanState'),
  workType: codes('作业类型', 'work_type', 'WorkType'),
  workCharacter: codes('工作性质', 'work_character', 'WorkCharacter', false),
  powerCut: codes('停电类型', 'power_Cut', 'WorkElectricMode'),
  voltage: codes('电压等级', 'voltage_Level', 'Voltage'),
  teamCount: codes('人员规模', 'teamCount', 'PlanWorkerCountType'),
  dataSources: codes('数据来源', 'dataSources', 'PlanDataSource'),
  camera: {
    ...fixed('便携终端', 'cameraMode', pairs('全部= 已绑定=1 未绑定=2')),
    linked: { keys: ['cameraType'], change: ({ cameraMode }) => ({ cameraType: cameraMode ? '25' : '' }) },
  },
  groundwire: fixed(
    '接地线情况',
    'groundwireMode',
    pairs(
      '全部=0 需要装设=17 应领用=1 未领用=2 部分领用=3 全部领用=4 应装设=5 未装设=6 部分装设=7 全部装设=8 应拆除=9 未拆除=10 部分拆除=11 全部拆除=12 应归还=13 未归还=14 部分归还=15 全部归还=16',
    ),
    '0',
  ),
  produceDevice: fixed('生产设备信息定位', 'produceDeviceMode', pairs('全部=0 有=1 无=2'), '0'),
  highRisk: fixed('高风险工序', 'hightRiskMode', pairs('全部=0 是=1 否=2'), '0'),
  deviceSet: fixed(
    '终端配置',
    'deviceSetMode',
    pairs('应配置=COUNT_OF_NEEDCAMERA 已配置=COUNT_OF_HAVECAMERA 未配置=COUNT_OF_NOTCAMERA'),
  ),
  ...scopeFields,
  keyword: { kind: 'text', label: '关键字', key: 'keyword' },
  location: { kind: 'text', label: '工作地点', key: 'location' },
  content: { kind: 'text', label: '工作内容', key: 'content' },
} satisfies Record<string, FilterField>

export const moreConditions = (...fields: FilterField[]): FilterField => ({
  kind: 'more',
  label: '更多查询条件',
  fields,
})

/** Whether a choice is among the chosen codes. It may stand for several of them. */
export const isAmong = (chosen: string, { value }: Choice): boolean => {
  const codes = chosen.split(',')
  return value.split(',').every(code => codes.includes(code))
}

/** The keys that a field writes. */
export function keysOf(field: FilterField): string[] {
  if (field.kind === 'more') return field.fields.flatMap(keysOf)
  const own = field.kind === 'range' ? field.keys.filter(key => key !== undefined) : keysOfPicked(field)
  return [...own, ...(field.linked?.keys ?? [])]
}

/** What the page has changed since the last search was handed over by it, too. */
export const handedOver = (start: FilterValues, searched: FilterValues, now: FilterValues): FilterValues => ({
  ...start,
  ...Object.fromEntries(Object.entries(now).filter(([key, value]) => value !== searched[key])),
})

/** Where somebody looks does not change with what they look for. */
const lasting = ['groupId', 'groupName', 'ROOT_GROUP_ID', 'ROOT_GROUP_NAME']

/** What a field stands to after a reset. Pages that begin with a day need one. */
function afterReset(field: FilterField, values: FilterValues, start: FilterValues): FilterValues {
  const isDay = field.kind === 'range' || field.kind === 'date'
  const empty = Object.fromEntries(
    keysOf(field)
      .filter(key => !lasting.includes(key))
      .map(key => [key, isDay ? getIntervalDay(0).slice(0, start[key]?.length ?? 0) : '']),
  )
  if (field.kind !== 'choice') return empty
  const preset = field.preset?.() ?? (field.always ? (field.choices(values)[0]?.value ?? '') : '')
  const chosen = { ...empty, [field.key]: preset }
  return preset ? { ...chosen, ...field.linked?.change({ ...values, ...chosen }, {}) } : chosen
}

/**
 * Empties the drawer's own conditions, also those that the page was opened with; days become today's, and what always
 * has a choice gets its first one back. The organisation stays the chosen one.
 */
export const resetFields = (fields: FilterField[], values: FilterValues, start: FilterValues): FilterValues =>
  fields
    .flatMap(field => (field.kind === 'more' ? field.fields : [field]))
    .reduce((reset, field) => ({ ...reset, ...afterReset(field, reset, start) }), values)

/** How a condition travels: under another name, or as something computed; false leaves it out. */
export type QueryRule = string | false | ((value: string, values: FilterValues) => unknown)

/** The members of a request. What is empty is left out; ends of days get their time with `endOfDay`. */
export function toQuery(
  values: FilterValues,
  rules: Record<string, QueryRule> = {},
): Record<string, unknown> {
  const query: Record<string, unknown> = {}
  for (const [key, value] of Object.entries(values)) {
    const rule = rules[key] ?? key
    if (!value || rule === false) continue
    if (typeof rule === 'string') query[rule] = value
    else Object.assign(query, rule(value, values))
  }
  return query
}

export const startOfDay = (name: string) => (day: string) => ({ [name]: `${day} 00:00:00` })
export const endOfDay = (name: string) => (day: string) => ({ [name]: `${day} 23:59:59` })
