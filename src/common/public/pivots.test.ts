/*
 * Runs `sortDataClass` over small tables of rows for five kinds of pivot, then checks that the two
 * grouping functions keep the right rows together.
 */
import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { sortCompanyClass, sortDataClass, sortNewClass, type Pivot, type StatisticsRow } from './pivots'

// In the first case '2.7' is cut to 2, 3 and 4 meet in the last column as 7, and the word that no
// column lists adds nothing. A state outside the list drops out of the helmets too, and '-' or an
// absent measure counts as 0.
it.each<[Pivot, StatisticsRow[], number[]]>([
  [
    'SPECIALITY_TOTAL',
    [
      { SPECIALITY: '变电', COUNT: '2.7' },
      { SPECIALITY: '调度', COUNT: 3 },
      { SPECIALITY: '试验', COUNT: 4 },
      { SPECIALITY: '未知', COUNT: 5 },
    ],
    [0, 2, 0, 0, 0, 0, 0, 0, 7],
  ],
  [
    'WORKER_TOTAL',
    [
      { WORKER_COUNT_TYPE: '10人及以上', WORKER_COUNT: 25 },
      { WORKER_COUNT_TYPE: '1-2人', WORKER_COUNT: 3 },
    ],
    [28, 25, 0, 3],
  ],
  [
    'PLA_TICKET_STATUS',
    [
      { STATUS: '待许可', COUNT: 2 },
      { STATUS: '归档', COUNT: 3 },
      { STATUS: '作废', COUNT: 4 },
    ],
    [2, 0, 3, 5],
  ],
  [
    'COUNT_OF_HELMET',
    [
      { STATE: '已开工', COUNT: 4, COUNT_OF_HELMET: 1 },
      { STATE: '间断中', COUNT: 2, COUNT_OF_HELMET: 2 },
    ],
    [4, 1, 0, 1, 0, 0, 0],
  ],
  ['COUNT_OF_NEEDCAMERA', [{ COUNT_OF_NEEDCAMERA: 3, COUNT_OF_HAVECAMERA: '-' }], [3, 0, 0]],
])('counts by %s', (kind, rows, figures) => {
  expect(sortDataClass(rows, kind)).toEqual(figures)
})

it('keeps organisations of the same name apart', () => {
  const row = (id: string, COUNT: number) => ({
    ROOT_GROUP_ID: '一班',
    '@keys': { ROOT_GROUP_ID: asCode(id) },
    COUNT,
  })
  const groups = sortCompanyClass([row('a1', 1), row('b1', 2), row('a1', 3)], 'ROOT_GROUP_ID')
  expect(groups.map(group => group.map(({ COUNT }) => COUNT))).toEqual([[1, 3], [2]])
})

it('groups any records, those without the value together', () => {
  const [x, y, z] = [{ company: '甲' }, { company: undefined }, { company: undefined }]
  // `undefined` is a group value like others.
  expect(sortNewClass([x, y, z], 'company')).toEqual([[x], [y, z]])
})
