/*
 * Checks the logic behind the filter conditions without mounting a drawer: resets, buttons for
 * days, the mapping to a request, the handover between page and search, and conditions that change
 * each other. Clock, session and dictionary are mocked before the fields are imported, so expected
 * days and ids are fixed. Linked conditions are replayed by tap on the real filterFields; the
 * other cases call the functions with plain values.
 */
import { expect, it, vi } from 'vitest'
import type { FilterField, FilterValues } from './fields'

vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [] }))
// Months count from 0, so this is 2 March 2026, a Monday. The expected days below are all reckoned
// from it.
vi.mock('@/platform/clock', () => ({ today: () => new Date(2026, 2, 2, 9) }))
// The person's own ids show up in the results: 'me' as director or participant, 'u' as the unit to
// fall back to.
vi.mock('@/common/session', () => ({
  personInfo: () => ({ id: 'me', name: '我', teamId: 't', teamName: '一班', unitId: 'u', unitName: '公司' }),
}))
/**
 * Imported after the mocks, as the fields reach for the clock, the session and the dictionary
 * through their imports.
 */
const { endOfDay, filterFields, handedOver, resetFields, toQuery } = await import('./fields')

it('resets its own keys, days to today, but for the organisation, and leaves the page its own', () => {
  const start = {
    beginDate: '2026-12-01',
    endDate: '2026-12-31',
    keyword: 'given',
    pool: 'WORKING',
    groupId: 'g',
    groupName: '甲',
  }
  // The state after some use of the drawer. beginDate is empty here, yet it returns to today,
  // because the length of the day in start decides whether a day is needed.
  const now = { ...start, beginDate: '', groupId: 'x', groupName: '乙', keyword: 'k' }
  // The organisation stays at the chosen 'x', not the 'g' of start. keyword is emptied although
  // the page was opened with 'given', and pool stays because none of the three fields writes it.
  expect(
    resetFields([filterFields.period, filterFields.organisation, filterFields.keyword], now, start),
  ).toEqual({
    beginDate: '2026-03-02',
    endDate: '2026-03-02',
    pool: 'WORKING',
    groupId: 'x',
    groupName: '乙',
    keyword: '',
  })
})

// The '0' to go back to is a text and so not empty, which lets the linked change run as well. That
// is why personIdApp appears in the result though start lacks it.
it('chooses everything again where a choice always stands, though the page began with less', () => {
  const start = { directorQueryIndex: '1', directorId: 'me', directorName: '甲', produceDeviceMode: '2' }
  expect(resetFields([filterFields.mine, filterFields.produceDevice], start, start)).toEqual({
    directorQueryIndex: '0',
    directorId: '',
    directorName: '',
    personIdApp: '',
    produceDeviceMode: '0',
  })
})

// These two keys are among the lasting ones, so a reset writes nothing for them.
it('keeps the organisation of a figure', () => {
  const start = { ROOT_GROUP_ID: 'g', ROOT_GROUP_NAME: '甲' }
  const unit = { kind: 'organisation', label: '', key: 'ROOT_GROUP_ID', nameKey: 'ROOT_GROUP_NAME' } as const
  expect(resetFields([unit], start, start)).toEqual(start)
})

// The spans count today: 三天内 goes back two days to 28 February, 一个月内 thirty days to 31 January. 上季
// crosses into the year before, and 本周 runs from Monday to Sunday.
it.each([
  ['day', '今日', '2026-03-02', '2026-03-02'],
  ['day', '昨日', '2026-03-01', '2026-03-01'],
  ['singleDay', '明日', '2026-03-03', '2026-03-03'],
  ['recent', '全部', '', ''],
  ['recent', '一天内', '2026-03-02', '2026-03-02'],
  ['recent', '三天内', '2026-02-28', '2026-03-02'],
  ['recent', '一周内', '2026-02-24', '2026-03-02'],
  ['recent', '一个月内', '2026-01-31', '2026-03-02'],
  ['period', '上月', '2026-02-01', '2026-02-28'],
  ['period', '本周', '2026-03-02', '2026-03-08'],
  ['period', '上季', '2025-10-01', '2025-12-31'],
] as const)('a button for days, %s %s, means %s to %s', (name, word, first, last) => {
  // The fields have different words for their ranges; the wider type lets one test look up any of
  // them.
  const ranges: Record<string, () => [string, string]> = filterFields[name].ranges
  expect(ranges[word]!()).toEqual([first, last])
})

it('maps the conditions to a request', () => {
  const values = { riskLevels: '1,2', endDate: '2026-12-31', groupId: 'g', groupName: '甲', keyword: '' }
  // Shows each kind of rule: riskLevels gets another name, endDate is computed with its time, and
  // false drops groupName. groupId has no rule and keeps its name, and the empty keyword is left
  // out.
  expect(toQuery(values, { riskLevels: 'levels', endDate: endOfDay('endTime'), groupName: false })).toEqual({
    levels: '1,2',
    endTime: '2026-12-31 23:59:59',
    groupId: 'g',
  })
})

it('takes what the page changed after a search as its own, but not what was searched', () => {
  const start = { groupId: 'g', pool: '' }
  const searched = { groupId: 'x', pool: '', keyword: 'k' }
  // Only pool differs from what was searched, so it alone is laid over start. groupId 'x' was
  // searched for, so the 'g' of start stays, and keyword does not get in.
  expect(handedOver(start, searched, { ...searched, pool: 'WORKING' })).toEqual({
    groupId: 'g',
    pool: 'WORKING',
  })
})

/** Changes conditions one after another, as taps in the drawer do. */
function tap(values: FilterValues, ...steps: [keyof typeof filterFields, FilterValues][]): FilterValues {
  // One object for all steps, so that a later change can read what an earlier one noted, as while
  // a drawer is open.
  const notes = {}
  // Each step starts from the result of the one before, linked changes included.
  return steps.reduce((before, [name, changes]) => {
    const field: FilterField = filterFields[name]
    const next = { ...before, ...changes }
    // The linked change sees the values with the tap already in them, and what it returns wins
    // over them. A field without a link adds nothing.
    return { ...next, ...field.linked?.change(next, notes) }
  }, values)
}

// Each row has a name, the values before, the steps and what must hold after them. Days compare as
// text: with a first day of 2026-03-05, the last day 2026-03-02 is smaller and moves to the 5th. A
// last day before the first takes the first one back in the same way.
it.each<[string, FilterValues, Parameters<typeof tap>[1][], FilterValues]>([
  [
    'the own team and back to the organisation before',
    { groupId: 'a', groupName: '甲' },
    [
      ['ownTeam', { isOrgTeam: 'true' }],
      ['ownTeam', { isOrgTeam: '' }],
    ],
    { groupId: 'a', groupName: '甲' },
  ],
  [
    'the own team and back from nothing to the own unit',
    {},
    [
      ['ownTeam', { isOrgTeam: 'true' }],
      ['ownTeam', { isOrgTeam: '' }],
    ],
    { groupId: 'u' },
  ],
  [
    'a first day after the last one',
    { beginDate: '2026-03-02', endDate: '2026-03-02' },
    [['beginDate', { beginDate: '2026-03-05' }]],
    { beginDate: '2026-03-05', endDate: '2026-03-05' },
  ],
  [
    'a last day before the first one',
    { beginDate: '2026-03-02', endDate: '2026-03-02' },
    [['endDate', { endDate: '2026-03-01' }]],
    { beginDate: '2026-03-01', endDate: '2026-03-01' },
  ],
  [
    'an organisation in place of a scope',
    {},
    [
      ['scope', { orangizeMode: '4' }],
      ['organisation', { groupId: 'b', groupName: '乙' }],
    ],
    { orangizeMode: '', groupId: 'b', groupName: '乙' },
  ],
  [
    'oneself as director',
    { directorQueryIndex: '2', personIdApp: 'me' },
    [['director', { directorId: 'me', directorName: '我' }]],
    { directorQueryIndex: '1', personIdApp: '', directorId: 'me' },
  ],
  [
    'another director than oneself',
    {},
    [
      ['mine', { directorQueryIndex: '1' }],
      ['director', { directorId: 'p', directorName: '周' }],
    ],
    { directorQueryIndex: '0', directorId: 'p' },
  ],
  [
    'plans that one takes part in',
    { directorId: 'p', directorName: '周' },
    [['mine', { directorQueryIndex: '2' }]],
    { directorId: '', directorName: '', personIdApp: 'me' },
  ],
])('keeps conditions in step: %s', (_, before, steps, after) => {
  // Compares only the keys that a row lists; a linked change may have written others too.
  expect(tap(before, ...steps)).toMatchObject(after)
})
