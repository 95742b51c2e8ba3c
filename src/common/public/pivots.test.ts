import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { sortCompanyClass, sortDataClass, sortNewClass, type StatisticsRow } from './pivots'

const row = (name: string, id: string, more: object): StatisticsRow => ({
  ROOT_GROUP_ID: name,
  '@keys': { ROOT_GROUP_ID: asCode(id) },
  '@hasChildren': id === 'a1',
  ...more,
})
const plans = [
  row('甲', 'a1', { SPECIALITY: '输电', RISK_LEVEL: '三级', COUNT: 4 }),
  row('甲', 'a1', { SPECIALITY: '变电', RISK_LEVEL: '三级', COUNT: '2.7' }),
  row('乙', 'b1', { SPECIALITY: '输电', RISK_LEVEL: '一级', COUNT: 1 }),
  row('甲', 'a1', { SPECIALITY: '输电', RISK_LEVEL: '五级', COUNT: 3 }),
  row('乙', 'b1', { SPECIALITY: '试验', RISK_LEVEL: '四级', COUNT: 2 }),
]
const sizes = [
  row('甲', 'a1', { WORKER_COUNT_TYPE: '10人及以上', WORKER_COUNT: 25 }),
  row('甲', 'a1', { WORKER_COUNT_TYPE: '3-9人', WORKER_COUNT: 12 }),
  row('甲', 'a1', { WORKER_COUNT_TYPE: '1-2人', WORKER_COUNT: 3 }),
]

it.each([
  ['SPECIALITY', plans, ['甲输电 004030000', '甲变电 002000000', '乙输电 100000000', '乙试验 000200000']],
  [
    'SPECIALITY_TOTAL',
    plans,
    ['甲输电 700000000', '甲变电 020000000', '乙输电 100000000', '乙试验 000000002'],
  ],
  ['ROOT_GROUP_ID', plans, ['甲输电 006030000', '乙试验 100200000']],
  ['WORKER_TOTAL', sizes, ['甲 40 25 12 3 0 0 0 0 0']],
  ['anything', sizes, ['甲 25 12 3 0 0 0 0 0 0']],
  ['SPECIALITY', [], []],
])('counts by %s', (kind, rows, lines) => {
  const counted = sortCompanyClass(rows, 'ROOT_GROUP_ID').flatMap(group => sortDataClass(group, kind))
  const separator = rows === sizes ? ' ' : ''
  expect(
    counted.map(line => {
      const counts = Array.from({ length: 9 }, (_, at) => line[`count_${(at + 1) as 1}`])
      return `${line.ROOT_GROUP_ID}${line.SPECIALITY} ${counts.join(separator)}`
    }),
  ).toEqual(lines)
})

it('keeps organisations of the same name apart, with their ids', () => {
  const rows = [
    row('一班', 'a1', { COUNT: 1 }),
    row('一班', 'b1', { COUNT: 2 }),
    row('一班', 'a1', { COUNT: 3 }),
  ]
  const groups = sortCompanyClass(rows, 'ROOT_GROUP_ID')
  expect(groups.map(group => group.map(({ key, COUNT }) => [key, COUNT]))).toEqual([
    [
      ['a1', 1],
      ['a1', 3],
    ],
    [['b1', 2]],
  ])
  expect(sortDataClass(groups.flat(), 'ROOT_GROUP_ID').map(line => line.key)).toEqual(['a1', 'b1'])
})

it('groups any records, those without the value together', () => {
  const [x, y, z] = [{ company: '甲' }, { company: undefined }, { company: undefined }]
  expect(sortNewClass([x, y, z], 'company')).toEqual([[x], [y, z]])
})
