import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import type { FilterValues } from '@/components/filter/fields'
import { jobColumns, jobKinds, jobRows } from './jobs'

const row = (SPECIALITY: string, RISK_LEVEL: string, COUNT: number) => ({
  '@keys': { ROOT_GROUP_ID: asCode('d1') },
  ROOT_GROUP_ID: '运检部',
  SPECIALITY,
  RISK_LEVEL,
  COUNT,
})

it('sums up the specialities of an organisation, and those without a tab of their own', () => {
  const rows = [
    row('输电', '一级', 1),
    row('调度', '一级', 2),
    row('直流', '三级', 4),
    row('试验', '三级', 8),
  ]
  const found = jobRows(rows, jobKinds[1]!.table)
  const figures = (name: string) =>
    found.filter(line => line.SPECIALITY === name).map(({ id, count_1, count_3 }) => [id, count_1, count_3])
  expect(figures('全部')).toEqual([['d1', 3, 12]])
  expect(figures('其他')).toEqual([['d1', 2, 4]])
})

it.each<[type: number, tab: string, column: string, filter: FilterValues]>([
  [2, '全部', '三级', { planState: 'WORKING', riskLevels: '3' }],
  [10, '全部', '五级', { planState: 'SUSPEND,NOT_STARTED,WORKING,FINISHED,COMPLETED', riskLevels: '5' }],
  [12, '全部', '一级', { power_Cut: 'NON_ELECTRICITY_RELATED,NO_POWER_CUT_WORKING,LIVE_WORKING' }],
  [16, '营销', '二级', { riskLevels: '2', specialities: '04' }],
  [23, '全部', '220kV', { voltage_Level: '33' }],
  [28, '全部', '1-2人', { teamCount: 'WCT1' }],
])('kind %i opens in "%s" the plans that "%s" counts', (type, tab, column, filter) => {
  const kind = jobKinds[type]!
  expect(kind.tab ?? '全部').toBe(tab)
  const opened: FilterValues[] = []
  const found = jobColumns(kind, tab, given => opened.push(given)).find(({ title }) => title === column)!
  found.open!({ id: 'd1', name: '运检部' } as Parameters<NonNullable<typeof found.open>>[0])
  expect(opened).toEqual([expect.objectContaining({ groupId: 'd1', groupName: '运检部', ...filter })])
})
