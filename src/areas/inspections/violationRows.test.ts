/*
 * Pins down how rows of people get their figures, which people and amounts are turned down, and
 * what is left of the rows for sending. Rows come from the module's own `newRow`, whose keys run
 * on from test to test, so nothing here relies on the key of a certain row.
 */
import { expect, it } from 'vitest'
import {
  newRow,
  refusedPerson,
  shareRow,
  sharersOf,
  takeYear,
  violationChecks,
  violatorsOf,
  type PersonRow,
} from './violationRows'

const row = (id: string, more: Partial<PersonRow> = {}) => newRow({ id, personName: `人${id}`, ...more })

it('proposes points and fines by the clause, none where an inspection carries none', () => {
  const amount = (kind: 'RELATED' | 'SHARED', clause: string, inspection = 'BY_SAFETY') => {
    const { deducted, fines, origFines } = shareRow(kind, clause, inspection)
    return [deducted, fines, origFines]
  }
  expect(amount('RELATED', 'SERIOUS2')).toEqual(['2', '3000', 3000])
  expect(amount('SHARED', 'SERIOUS2')).toEqual(['0', '1500', 1500])
  expect(amount('RELATED', 'SERIOUS2', 'BY_SELF')).toEqual(['0', '0', 0])
  expect(amount('RELATED', '')).toEqual(['0', '0', 0])
})

it('takes what the server knows of the violators, and adds whom it suggests once', () => {
  const rows = [row('a'), row('b', { type: 'RELATED' })]
  const suggestion = { personName: '丙', type: 'SHARED' as const, fines: 100 }
  const answer = {
    views: [{ personId: 'a', repeatNum: '2', deducted: 4, fines: 500 }],
    implicators: ['b', 'c', 'c'].map(personId => ({ ...suggestion, personId })),
  }
  const taken = takeYear(rows, answer, 'BY_SAFETY')
  // `b` has a `type`, so it takes no figures, and being in a row already it isn't added again. `c`
  // is suggested twice and comes in once.
  expect(taken.map(({ id, fines, repeatNum }) => [id, fines, repeatNum])).toEqual([
    ['a', '500', 2],
    ['b', '', 0],
    ['c', '100', 0],
  ])
  // Keys count up from 1, so -1 fits no row and `a` keeps its empty fine although the server has a
  // view of it.
  expect(takeYear(rows, answer, 'BY_SAFETY', -1)[0]).toMatchObject({ fines: '' })
  expect(takeYear(rows, answer, 'BY_PANGTSA')[0]).toMatchObject({ fines: '0', deducted: '0', origFines: 0 })
})

it('keeps a person in one role', () => {
  const [violator, related, empty] = [row('a'), row('b', { type: 'RELATED' }), row('', { type: 'SHARED' })]
  const rows = [violator, related, empty]
  expect(refusedPerson(rows, newRow(), 'a')).toBe('人员已在列表中')
  expect(refusedPerson(rows, related, 'a')).toBe('连带人员不能为违章人员')
  expect(refusedPerson(rows, empty, 'a')).toBe('共担人员不能为违章人员')
  // Picking the same person again in their own row is no conflict.
  expect(refusedPerson(rows, related, 'b')).toBeUndefined()
})

it.each([
  ['no clause', { clause: undefined }, '违章表现不能为空'],
  ['no details', { remark: ' ' }, '违章具体情况不能为空'],
  ['no photo', { photos: 0 }, '请上传现场采集图片'],
  [
    'the same again',
    { recorded: [{ regulationId: 'w', violators: [{ personId: 'a' }] }] },
    '违章人及违章表现重复',
  ],
  ['another clause', { recorded: [{ regulationId: 'x', violators: [{ personId: 'a' }] }] }, ''],
  ['too low a fine', { rows: [row('a', { fines: '2999', origFines: 3000 })] }, '人a的考核金额不能少于3000'],
  ['letters in an amount', { rows: [row('a', { fines: '1,000' })] }, '人a的扣分和考核金额只能填写数字'],
  ['a row without a person', { rows: [row('', { origFines: 3000 })] }, ''],
])('checks %s', (_, more, told) => {
  const form = {
    clause: { id: 'w' },
    remark: '未戴安全帽',
    accordingTerm: '第 1 条',
    photos: 1,
    rows: [row('a')],
    inspectionType: 'BY_SAFETY',
    recorded: [],
    ...more,
  }
  // The first check that applies gives the message, so each case must pass the checks listed
  // before its own. An empty string stands for no objection.
  expect(violationChecks(form).find(check => check.when)?.toast ?? '').toBe(told)
})

it('sends rows with a person only', () => {
  const rows = [row('a', { fines: '500' }), row(''), row('b', { type: 'SHARED', role: '1', fines: '100' })]
  // The empty `deducted` of `a` goes out as the number 0.
  expect(violatorsOf(rows)).toEqual([
    { personId: 'a', userName: '人a', personName: '人a', deducted: 0, fines: 500 },
  ])
  expect(sharersOf(rows)).toMatchObject([{ id: 'b', type: 'SHARED', role: '1', fines: 100 }])
})
