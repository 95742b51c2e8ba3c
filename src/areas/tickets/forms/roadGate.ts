/*
 * Lists the lines of an operation ticket with a table of one step, whose values are filled in by
 * name at printing.
 */
import { heading, type PrintedLine } from '@/components/printed/printed'

/**
 * Empty brackets to mark by hand; ordinary spaces would shrink to one.
 */
const box = '(\u00a0\u00a0\u00a0)'

/** Its values are named by the initials of their Chinese names. */
export const roadGate = (): PrintedLine[] => [
  { title: '{mc}' },
  '单位<{ssdsmc:8}>',
  '编号<{ph:8}>',
  '发令人:{flrmc:8}',
  '接令人:{slrmc:8}',
  '发令时间:<{flsj:8}>',
  '开始时间:<{czkgsj:8}>',
  '结束时间:<{czjssj:8}>',
  `${box}监护下操作 ${box}单人操作 ${box}检修人员操作`,
  {
    widths: [3, 5, 3, 6],
    wide: 300,
    table: [
      [heading('顺序'), heading('操作项目'), heading(''), heading('完成时间')],
      ['1', '{aijxgznr:8}', '', '{content:8}'],
    ],
  },
  '备注：{bz:2}',
  '操作人：<{czrmc:8}>',
  '监护人：<{jhrmc:8}>',
  '值班负责人（值长）：<{zbfzrmc:8}>',
  '评价情况：',
  '经检查本票为：<{dd:8}>票，存在问题________已向________指出',
  '检查人：<{sprmc:8}>______年____月____日',
]
