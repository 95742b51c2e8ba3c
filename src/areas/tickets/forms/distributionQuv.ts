/*
 * Lays out one paper form as a list of lines: plain text, tables and room for handwriting. A name
 * in braces stands for a member of the ticket and is filled when the form is printed, which is why
 * the function takes no ticket. The two tables for signatures, at the permission and at the end of
 * the work, come from one helper and differ in their six headings alone.
 */
import {
  blank,
  dateLine,
  heading,
  longBlank,
  type PrintedLine,
  type PrintedTable,
} from '@/components/printed/printed'

/**
 * Non-breaking spaces, because ordinary ones in a row collapse to a single one in HTML and would
 * leave no room to write.
 */
const time = '年\u00a0\u00a0月\u00a0\u00a0日\u00a0\u00a0时\u00a0\u00a0分'
/** Signed by the power company and by the customer. */
const signatures = (...heads: string[]): PrintedTable => ({
  widths: [3, 4, 3, 4, 4, 5],
  table: [
    heads.map(head => heading(head)),
    ...['供电公司', '客\u00a0\u00a0户'].map(party => [party, '', '', '', '', time]),
  ],
})

/** The second kind; most of it is filled in by hand. */
export const distributionQuv = (): PrintedLine[] => [
  { title: '配电第二种工作票' },
  '单位<{workUnitName:4}>',
  '编号<{ticketNo:4}>',
  '1. 工作负责人<{directorName:4}>',
  '班组<{teamName:4}>',
  '2. 工作班成员(不包括工作负责人)<{members:4}>共<{memberCount:4}>人。',
  '3. 工作任务',
  {
    widths: [1, 1],
    table: [
      [heading('工作地点或设备双重名称'), heading('工作内容')],
      ...Array.from({ length: 4 }, () => ['\u00a0', '']),
    ],
  },
  '4. 计划工作时间：',
  '自<{beginTime:4}>至<{endTime:4}>',
  '5. 工作条件和安全措施（必要时可附页绘图说明）',
  longBlank,
  '工作票签发人签名<{signerName:4}>',
  '<{signTime}>',
  `工作负责人签名${blank}`,
  dateLine,
  '6. 现场补充的安全措施',
  longBlank,
  '7. 工作许可',
  signatures(
    '许可单位',
    '许可的线路、设备',
    '许可方式',
    '工作许可人\n签名',
    '工作负责人签名',
    '许可工作（或开工）时间',
  ),
  `8. 现场交底，工作班成员确认工作负责人布置的工作任务、人员分工、安全措施和注意事项并签名：${blank}`,
  `工作开始时间${dateLine}`,
  `工作负责人签名${blank}`,
  '9. 工作票延期：有效期延长到',
  `${dateLine}。`,
  `工作负责人签名${blank}`,
  dateLine,
  `工作许可人签名${blank}`,
  dateLine,
  `工作许可人（客户）签名${blank}`,
  dateLine,
  '10. 工作完工时间',
  dateLine,
  `工作负责人签名${blank}`,
  '11. 工作终结',
  '11.1 工作班人员已全部撤离现场，材料工具已清理完毕，杆塔、设备上已无遗留物。',
  '11.2 工作终结报告',
  signatures(
    '许可单位',
    '终结的线路或设备',
    '报告方式',
    '工作负责人\n签名',
    '工作许可人签名',
    '终结报告（或结束）时间',
  ),
  '12. 备注',
  `12.1 指定专责监护人${blank}负责监护${longBlank}（地点及具体工作）`,
  '12.2 其他事项',
  longBlank,
]
