/*
 * Prints the work card, with its title and risks chosen by the code of the kind of work. The
 * ticket's values are names in braces, filled at printing. In the risk table `{number}`, `{risk}`
 * and `{measures}` are taken from the entries of `all` instead. The table has eleven columns, and
 * the spans of a row have to add up to that.
 */
import { dateLine, heading, type PrintedLine } from '@/components/printed/printed'
import { riskGroupOf } from '../safetyTexts'

const signature = (text: string) => [
  { text, columns: 3 },
  { text: '', columns: 8 },
]

/** Its risks are those of the kind of work. */
export function jobCard(_: object, workCharacter: string): PrintedLine[] | undefined {
  // A code that no group holds gives no card, which the caller has to expect.
  const group = riskGroupOf(workCharacter)
  if (!group) return undefined
  // Numbers are put on copies, because several groups share the same risk objects.
  const risks = group.risks.map((risk, at) => ({ ...risk, number: at + 1 }))
  // An open group gets one row more, with these words in place of a number. `040104` has seven
  // risks and so prints eight rows, the last with its other cells empty for handwriting.
  const all = group.open ? [...risks, { number: '其他补充' }] : risks
  return [
    group.title,
    { title: '现场作业工作卡' },
    '**单位：**{workUnitName:4}',
    '**编号：**{ticketNo:4}',
    {
      widths: [13, 6, 6, 6, 6, 5, 5, 5, 24, 10, 14],
      wide: 445,
      table: [
        [
          { text: '**工作负责人：**{directorName:4}\u00a0', columns: 3, left: true },
          { text: '**班组：**{teamName:4}', columns: 8, left: true },
        ],
        [{ text: '**工作班成员：{members:4}**', columns: 11, left: true }],
        [{ text: '**共 {memberCount:2} 人**', columns: 11, left: true }],
        [
          { text: '计划工作时间', columns: 3 },
          { text: '自 {beginTime:4}\n至 {endTime:4}', columns: 8 },
        ],
        [
          heading('客户名称'),
          heading('工作地点', 4),
          heading('工作指派人', 3),
          heading('派工时间'),
          heading('现场作业类型', 2),
        ],
        [
          '{customerName:4}',
          { text: '{location:4}', columns: 4 },
          { text: '{signerName:4}', columns: 3 },
          '{signTime:4}',
          { text: '{content:4}', columns: 2 },
        ],
        [
          heading('序号'),
          heading('工作现场风险点分析', 5),
          heading('注意事项及安全措施', 4),
          heading('逐项落实并打“√”'),
        ],
        {
          of: all,
          rows: [
            [
              '**{number}**',
              { text: '{risk}', columns: 5, left: true },
              { text: '{measures}', columns: 4, left: true },
              '',
            ],
          ],
        },
        signature('工作负责人签名'),
        signature('工作许可人签名（供电公司）'),
        signature('工作许可人签名（客户）'),
        signature('工作任务和现场安全措施已确认，工作班成员签名'),
        [{ text: `开工时间：${dateLine}`, columns: 11, left: true }],
        [
          { text: '工作终结', columns: 2 },
          { text: '工作负责人签名：', columns: 5, left: true },
          { text: '工作许可人签名：', columns: 4, left: true },
        ],
        [{ text: `收工时间：${dateLine}`, columns: 11, left: true }],
      ],
    },
  ]
}
