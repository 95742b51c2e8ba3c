import { codeText } from '@/common/code'
import { toolServer } from '@/common/into/api'
import { getIntervalDay, type DateRange } from '@/common/public/dates'
import { done } from '@/common/result'
import type { FilterField, FilterValues } from '@/components/filter/fields'
import { tableOf } from './table'

interface Offer {
  label: string
  key: string
  /** The list that it is chosen from. */
  path: string
  /** Members of that question, by the conditions that fill them. It is asked once they are chosen. */
  asks?: Record<string, string>
  /** Conditions that a choice empties. */
  below?: string[]
  /** The server knows these by their words, which stand in this member. */
  word?: string
}

const offered = ({ label, key, path, asks = {}, below, word }: Offer): FilterField => ({
  kind: 'offered',
  label,
  key,
  nameKey: `${key}Name`,
  when: values => Object.keys(asks).every(above => values[above]),
  async offers(values) {
    const query = Object.entries(asks).map(([above, member]) => [member, values[above]])
    const reply = await toolServer.get<Record<string, string>[]>(
      `/into/api/mobile/${path}`,
      Object.fromEntries(query) as object,
    )
    if (!reply.success) return reply
    const options = tableOf(reply.data).rows.map(row => ({
      value: codeText(row[word ?? 'id']),
      name: codeText(row[word ?? 'text']),
    }))
    // Somebody may have scrapped a tool without a reason.
    return done(options.filter(({ name }) => name))
  },
  linked: below && {
    keys: [],
    change: (): FilterValues => Object.fromEntries(below.flatMap(each => [[each, ''], [`${each}Name`, '']])), // prettier-ignore
  },
})

/** What narrows the tables of the province. Their keys are the members of the requests. */
export const watchConditions = {
  city: offered({
    label: '地市公司',
    key: 'cityOrgId',
    path: 'select/common/listCity',
    below: ['countyOrgId', 'countyDeptId', 'groupInId'],
  }),
  county: offered({
    label: '县公司',
    key: 'countyOrgId',
    path: 'select/countyList',
    asks: { cityOrgId: 'cityOrgId' },
    below: ['countyDeptId', 'groupInId'],
  }),
  department: offered({
    label: '部门',
    key: 'countyDeptId',
    path: 'select/departList',
    asks: { cityOrgId: 'cityOrgId', countyOrgId: 'countyCompanyId' },
    below: ['groupInId'],
  }),
  group: offered({
    label: '班组',
    key: 'groupInId',
    path: 'select/groupList',
    asks: { countyDeptId: 'departmentId' },
  }),
  type: offered({
    label: '器具类型',
    key: 'facilityTypeId',
    path: 'select/category/list',
    below: ['facilitySpecId'],
  }),
  spec: offered({
    label: '器具规格',
    key: 'facilitySpecId',
    path: 'select/spec/list',
    asks: { facilityTypeId: 'categoryId' },
  }),
  maker: offered({ label: '厂家', key: 'supplierId', path: 'select/manufacturer/list' }),
  reason: offered({ label: '原因', key: 'scrapReason', path: 'select/listReason', word: 'scrapReason' }),
  state: offered({
    label: '器具状态',
    key: 'FCSTATUS',
    path: 'experiment/facility/status',
    word: 'FCSTATUS',
  }),
  fault: offered({
    label: '异常类型',
    key: 'TYPENAME',
    path: 'facility/abnormal/monitor/infoList',
    word: 'TYPENAME',
  }),
}

const until = (days: number) => (): DateRange => [getIntervalDay(-days), getIntervalDay(0)]
/** Two days, each of which limits the other. */
export const watchPeriod: FilterField[] = [
  {
    kind: 'date',
    label: '开始时间',
    key: 'startTime',
    before: '从',
    always: true,
    limits: ({ endTime }) => ({ until: endTime || getIntervalDay(0) }),
  },
  {
    kind: 'date',
    label: '结束时间',
    key: 'endTime',
    before: '到',
    always: true,
    limits: ({ startTime }) => ({ from: startTime }),
  },
  {
    kind: 'range',
    label: '日期范围',
    keys: ['startTime', 'endTime'],
    ranges: { 自定义: until(0), '7天': until(7), '10天': until(10), '15天': until(15) },
  },
]
/** The tables begin with today. */
export const startsToday = (): FilterValues => ({ startTime: getIntervalDay(0), endTime: getIntervalDay(0) })
