import { codeText, type CodeLike } from '@/common/code'
import type { Field, Tone } from '@/components/card/fields'
import type { Choice } from '@/components/form/ChoiceGroup.vue'

// The codes of the tool servers, and what they are called.

interface State {
  text: string
  tone?: Tone
}
export type StateTable = Readonly<Record<string, State>>
type WordTable = Readonly<Record<string, string>>

const entries = (table: string) => table.split(';').map(entry => entry.trim().split(' '))
const states = (table: string): StateTable =>
  Object.fromEntries(entries(table).map(([code, text = '', tone]) => [code, { text, tone: tone as Tone }]))
const words = (table: string): WordTable =>
  Object.fromEntries(entries(table).map(([code, text = '']) => [code, text]))

/** `newStatus` of a tool. */
export const toolState = states(
  '1 可使用 good;2 作业中 busy;3 试验中 warn;4 即将到期送检 bad;5 巡视异常 bad;6 超期未送检 bad;7 即将过期报废 bad;8 过期未报废 bad;9 已报废;10 报废中 warn;11 返厂;13 新品 good;500 未知状态',
)
/** `expStatus` of a send-for-test order. */
export const experimentStatus = states(
  '1 班组待出库 warn;2 试验中心待入库 warn;3 试验中 busy;4 待校准 busy;5 待批准 busy;6 待分配 busy;7 待配发 busy;8 班组待入库 good;9 已完成 good',
)
export const collectStatus = states('0 领用中 warn;1 已领用 busy;2 已归还 good')
export const inspectStatus = states('0 待巡检;1 巡检中 busy;2 已完成 good')
/** `allocateStatus` of an allocation's line. */
export const distributionStatus = states('0 待领取;1 已领取 busy;2 已入库 good')
/** The same field where tools are sent out. */
export const sendStatusArr = states('0 待领取 busy;1 已配发 warn;2 已完结 good')
/** `needStatus` of an order for needed tools, on the pages of reviews and claims. */
export const needStatus = states(
  '0 待提交;1 部门待审核 busy;2 安监待审核 good;3 审核通过 good;4 试验中心待配发 good;5 采购中 good;6 配发中 good;7 已完结 good',
)
/** The same on the pages of the team that asks. */
export const newNeedStatus = states(
  '0 待提交;1 部门待审核 busy;2 安监待审核 busy;3 待建档 good;4 试验中心待配发 good;5 试验中心待出库 good;6 班组待入库 good;7 已完结 good',
)

/** States of tools that a filter offers. */
export const toolStateLook = words(
  '1 可使用;2 作业中;3 试验中;4 即将到期送检;5 巡视异常;6 超期未送检;7 即将过期报废;8 过期未报废;10 报废中;13 新品待试验',
)
export const experimentType = words('0 临时试验;1 周期试验;2 新品试验')
export const workMemberType = words('0 作业人;1 监护人;2 负责人')
export const stationType = words('0 A类智能库房;1 试验;2 B类智能库房;3 C类智能库房;4 普通库房')
export const stationProfessionalType = words('1 输电;2 变电;3 配电;4 营销;5 供电所;6 其他')
export const volateLevel = words(
  '0 0.4kV;1 1kV;2 3kV;3 6kV;4 10kV;5 20kV;6 25kV;7 30kV;8 35kV;9 66kV;10 110kV;11 220kV;12 330kV;13 500kV;14 750kV;15 1000kV;16 高压;17 低压',
)

/** Steps in their order, of which one is the current one. */
export const experimentStatusStep = '待出库 待接收 试验中 待校准 待批准 待分配 待配发 待入库 已完成'.split(
  ' ',
)
export const needStatusStep = '待提交 专业部门 安监审核 审核通过 待采购 采购中 配发中 已完结'.split(' ')
export const workTicketStatusStep = ['已拟票', '已签发', '已许可', '已终结']
export const workStatusStep = ['预领用', '已领用', '已装设', '已拆除', '已完结']

/** What is wrong with a tool. */
const qualityReason = ['外观破损', '涮电', '变质']
/** What a patrol finds; the first is no fault. */
export const inspectReason = ['正常', ...qualityReason]

/** A code that its table does not know has no state. */
export const stateOf = (table: StateTable, code: CodeLike): State | undefined => table[codeText(code)]

export const choicesOf = (table: WordTable): Choice[] =>
  Object.entries(table).map(([value, name]) => ({ value, name }))

const colors: Record<Tone, string> = {
  good: 'var(--good)',
  busy: 'var(--brand-deep)',
  warn: 'var(--warn)',
  bad: 'var(--bad)',
}
/** A line that shows a state in its colour. */
export const stateField = <R extends object>(
  label: string,
  key: Extract<keyof R, string>,
  table: StateTable,
): Field<R> => {
  const found = (record: R) => stateOf(table, record[key] as CodeLike)
  return {
    label,
    value: record => found(record)?.text,
    color: record => {
      const tone = found(record)?.tone
      return tone && colors[tone]
    },
  }
}
