/*
 * Lays out the ticket for low-voltage work as plain lines. The code of the kind of work picks a
 * check list, which brings the title and two series of boxes, the general and the special ones;
 * the other lines are the same for all kinds. A code without a check list gives no form.
 */
import { blank, dateLine, longBlank, type PrintedLine } from '@/components/printed/printed'
import { checkListOf } from '../safetyTexts'

/**
 * Counts anew in each call, so the general and the special items both start at `□（1）`.
 */
const boxes = (items: string[]) => items.map((item, at) => `□（${at + 1}）${item}`)

/** What is checked before the work depends on its kind. */
export function lowPressure(_: object, workCharacter: string): PrintedLine[] | undefined {
  const list = checkListOf(workCharacter)
  if (!list) return undefined
  return [
    list.title,
    { title: '低压工作票' },
    '单位<{workUnitName:4}>',
    '编号<{ticketNo:4}>',
    '1．工作负责人<{directorName:4}> 班组<{teamName:4}>',
    '2．工作班成员（不包括工作负责人）',
    '<{members:4}>共<{memberCount:4}>人。',
    '3．工作的线路名称或设备双重名称（多回路应注明双重称号及方位）、工作任务',
    '<{location:4}{content:4}>',
    '4．计划工作时间：自<{beginTime:4}>至<{endTime:4}>',
    '5．安全措施（必要时可附页绘图说明）',
    '5.1 工作的条件和应采取的安全措施（停电、接地、隔离和装设的安全遮栏、围栏、标示牌等）',
    '通用部分：',
    ...boxes(list.general),
    '专用部分：',
    ...boxes(list.special),
    '5.2 保留的带电部位',
    '<{retainedLiveParts:19}>',
    '5.3 其他安全措施和注意事项',
    '<{otherSmap:19}>',
    '工作票签发人签名',
    '<{signerName:4}> <{openTime:4}>',
    `工作负责人签名${blank} ${dateLine}`,
    '6．工作许可',
    '6.1 现场补充的安全措施',
    longBlank,
    longBlank,
    '6.2 确认本工作票安全措施正确完备，许可工作开始',
    `许可方式${blank}`,
    `许可工作时间${dateLine}`,
    `工作许可人签名${blank}`,
    `工作负责人签名${blank}`,
    '7．现场交底，工作班成员确认工作负责人布置的工作任务、人员分工、安全措施和注意事项并签名：',
    longBlank,
    longBlank,
    '8．工作票终结',
    `工作班现场所装设接地线共${blank}组、个人保安线共${blank}组已全部拆除，工作班人员已全部撤离现场，工具、材料已清理完毕，杆塔、设备上已无遗留物。`,
    `工作负责人签名${blank}`,
    `工作许可人签名${blank}`,
    `工作终结时间${dateLine}`,
    '9．备注：',
    longBlank,
    longBlank,
  ]
}
