import { codeText, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import type { PlainOptions } from '@/common/plainHttp'
import { foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { getToolRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'
import { experimentStatus, stateField, stateOf, toolState } from './wmqDicts'

/** A safety tool, as the tool-management service has it. What a tool's code says is its id. */
export interface Appliance {
  id: string
  /** The id of an earlier ledger. */
  code?: string
  virtualId?: string
  /** The codes of the chip tags on it, joined by ",". */
  ulvoGroup?: string
  categoryId?: Code
  categoryName?: string
  specId?: Code
  specName?: string
  stationId?: Code
  stationName?: string
  orgName?: string
  orgPath?: string
  /** Where it hangs, with a leading "#". */
  serialNum?: string
  pairCount?: Code | ''
  voltage?: string
  newStatus?: Code
  chaoQiDays?: number
  /** 0 when it has to be tested again and again. */
  isPeriod?: Code
  lastExpTime?: string
  expPeriod?: number
  nextExpTime?: string
  produceDate?: string
  shelfLife?: number
  expiryTime?: string
  manufacturerId?: Code
  manufacturerName?: string
  archivesTime?: string
  /** Whose it is; helmets only. */
  userAccount?: string
  operating?: string
  descStand?: string
  /** For whose work it is out. */
  workTicket?: string
}

/** A tool inside a send-for-test order that is late. */
export interface ExperimentToAppliance extends Appliance {
  expStatus?: Code
  createTime?: string
  expOrder?: string
  nextExpTime1?: string
  testReceiveTime?: string
}

export const getTool = (applianceId: string, options?: PlainOptions): Promise<Result<Appliance>> =>
  wmqRequest
    .get<Appliance | undefined>('/wmq/api/appliance/getAppliance', { applianceId }, options)
    .then(foundOf)

export const toolsPath = '/wmq/api/applianceView/listAppliance'
export const getTools = (next: Next, conditions: object) =>
  getToolRows<Appliance>(toolsPath, next, conditions)

export const isTested = ({ isPeriod }: Appliance): boolean => String(isPeriod) === '0'
export const isHelmet = ({ categoryName = '' }: Appliance): boolean =>
  ['安全帽', '智能安全帽'].includes(categoryName)

/** Every line about a tool. Cards and pages take those that they need. */
const lines = {
  id: { label: '器具ID', key: 'id', copies: true },
  category: { label: '类型', key: 'categoryName' },
  spec: { label: '规格', key: 'specName' },
  team: { label: '班组名称', key: 'orgName' },
  station: { label: '库房', key: 'stationName' },
  serial: { label: '定制编号', key: 'serialNum' },
  pairs: { label: '组件数', key: 'pairCount' },
  voltage: { label: '电压等级', key: 'voltage', when: tool => tool.voltage },
  state: stateField('器具状态', 'newStatus', toolState),
  tested: { label: '上次试验日期', key: 'lastExpTime', when: isTested },
  period: { label: '试验周期', key: 'expPeriod', unit: '月', when: isTested },
  test: { label: '下次试验日期', key: 'nextExpTime', when: isTested },
  produced: { label: '生产日期', key: 'produceDate' },
  life: { label: '质保期', key: 'shelfLife', unit: '月' },
  expiry: { label: '有效期', key: 'expiryTime' },
  maker: { label: '厂家名称', key: 'manufacturerName' },
  archived: { label: '建档日期', key: 'archivesTime' },
  path: { label: '机构路径', key: 'orgPath' },
  ticket: { label: '关联票号', key: 'workTicket' },
  code: { label: '旧ID', key: 'code', when: tool => tool.code },
  virtual: { label: '虚拟ID', key: 'virtualId', when: tool => tool.virtualId },
  tags: { label: 'PellarID', key: 'ulvoGroup', when: tool => tool.ulvoGroup },
} satisfies Record<string, Field<Appliance>>
type ToolLine = keyof typeof lines
/** Some pages have words of their own for a line. */
export const toolFields = (
  names: ToolLine[],
  words: Partial<Record<ToolLine, string>> = {},
): Field<Appliance>[] => names.map(name => ({ ...lines[name], label: words[name] ?? lines[name].label }))

/** What a list of tools can be opened with. */
const conditions = ['stationIds', 'orgId', 'statuss', 'voltages', 'categoryIds', 'stationTypes', 'isComplete']
export const conditionsOf = (query: Record<string, string>, ...more: string[]): Record<string, string> =>
  Object.fromEntries(Object.entries(query).filter(([key]) => [...conditions, ...more].includes(key)))

/** 巡视异常, 超期未送检, 过期未报废, 已报废 and 报废中: nobody should work with such a tool. */
const unfit = ['5', '6', '8', '9', '10']
/** Those of these tools that are unfit by now, as far as the service tells it. */
export async function unfitAmong(ids: string[]): Promise<[Appliance, string][]> {
  const replies = await Promise.all(ids.map(id => getTool(id, { quiet: true })))
  return replies.flatMap(reply =>
    reply.success && unfit.includes(codeText(reply.data.newStatus))
      ? [[reply.data, stateOf(toolState, reply.data.newStatus)!.text]]
      : [],
  )
}

/** States in which the days count by which a tool is late. */
const late = ['6', '8', '10']
export const toolHead: CardHead<Appliance> = {
  title: tool => tool.categoryName,
  where: tool => [tool.specName, tool.stationName],
  state: ({ newStatus, chaoQiDays }) => {
    const state = stateOf(toolState, newStatus)
    return state && late.includes(String(newStatus)) && chaoQiDays
      ? { text: `${state.text}(${chaoQiDays}天)`, tone: 'bad' }
      : state
  },
}
const dates: ToolLine[] = ['tested', 'period', 'test', 'produced', 'life', 'expiry', 'maker']
export const ledgerFields = toolFields([
  'id',
  'serial',
  'pairs',
  'voltage',
  ...dates,
  'archived',
  'code',
  'virtual',
  'tags',
])
export const detailFields = toolFields(['id', 'team', 'serial', 'pairs', 'archived', ...dates, 'path'], {
  archived: '建档时间',
  tested: '上次试验',
  test: '下次试验',
})

/** A tool that is late for a test, seen from the order by which it was sent. */
export const lateHead: CardHead<ExperimentToAppliance> = {
  title: tool => tool.categoryName,
  where: tool => [tool.specName, tool.stationName],
  state: tool => stateOf(experimentStatus, tool.expStatus),
}
export const lateFields: Field<ExperimentToAppliance>[] = [
  ...toolFields(['id', 'serial', 'pairs', 'voltage']),
  { label: '上次试验日期', key: 'lastExpTime' },
  { label: '试验周期', key: 'expPeriod', unit: '月' },
  { label: '本次送检日期', key: 'createTime' },
  { label: '本次送检单号', key: 'expOrder' },
  { label: '应试验日期', key: 'nextExpTime1' },
  { label: '试验接收日期', key: 'testReceiveTime' },
  { label: '本次超期天数', key: 'chaoQiDays', unit: '天', color: () => 'var(--bad)' },
]
