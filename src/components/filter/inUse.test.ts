import { beforeEach, expect, it, vi } from 'vitest'
import { filterFields, pairs, type FilterField, type FilterValues } from './fields'
import { conditionsInUse } from './inUse'

vi.mock('@/common/session', () => ({
  personInfo: () => ({ teamId: 'T1', teamName: '配电一班', unitId: 'U1' }),
}))

beforeEach(() => {
  vi.useFakeTimers()
  vi.setSystemTime(new Date(2026, 11, 23, 9))
})

const today = { beginDate: '2026-12-23', endDate: '2026-12-23' }
const days: FilterField[] = [filterFields.day, filterFields.beginDate, filterFields.endDate]
const ends: FilterField[] = [
  { ...filterFields.beginDate, before: '从' },
  { ...filterFields.endDate, before: '到' },
]
const choice = (key: string, names: string): FilterField => ({
  kind: 'choice',
  label: '',
  key,
  choices: () => pairs(names),
})

it.each<[string, FilterField[], FilterValues, FilterValues, string[]]>([
  ['days once, by their name', days, {}, today, ['今日']],
  ['other days by their dates', days, {}, { beginDate: '2026-12-01' }, ['开始时间 2026-12-01']],
  ['a period by its ends', ends, {}, { ...today, beginDate: '2026-12-01' }, ['从2026-12-01', '到2026-12-23']],
  ['one day once', ends, {}, today, ['2026-12-23']],
  ['what is answered by a yes', [filterFields.highRisk], {}, { hightRiskMode: '1' }, ['高风险工序 是']],
  ['nothing that stands for all', [filterFields.unit, filterFields.highRisk], {}, { groupModeApp: '0' }, []],
  [
    'a unit once, though a tick chose it',
    [filterFields.organisation, filterFields.ownTeam],
    {},
    { groupId: 'T1', groupName: '配电一班', isOrgTeam: 'true' },
    ['配电一班'],
  ],
  [
    'a kind beside its class',
    [
      {
        ...choice('class', '绝缘类=1'),
        linked: { keys: ['kind'], change: () => ({ kind: '' }) },
      },
      choice('kind', '绝缘手套=11'),
    ],
    {},
    { class: '1', kind: '11' },
    ['绝缘类', '绝缘手套'],
  ],
])('names %s', (_, fields, begun, values, texts) => {
  expect(conditionsInUse(fields, values, begun).map(({ text }) => text)).toEqual(texts)
})

it('takes a condition away with what it changed, and leaves those that the page began with', () => {
  const fields = [...days, filterFields.camera]
  const values = { ...today, cameraMode: '1', cameraType: '25' }
  const [own, camera] = conditionsInUse(fields, values, today)
  expect(own).toEqual({ text: '今日' })
  expect(camera!.without).toEqual({ ...today, cameraMode: '', cameraType: '' })
})
