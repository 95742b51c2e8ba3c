/*
 * Tries how the codes and figures of an inspection come out as words and sums. A small list stands
 * in for the dictionary, so the names expected here don't hang on what it really holds.
 */
import { expect, it, vi } from 'vitest'
import { fieldText } from '@/components/card/fields'
import { problemKinds, violationFields } from './checkRecord'
import { checkRecordRow } from './checkRecords'

const kinds = ['01 未戴安全帽', '03 未设围栏', '06 其他'].map(entry => {
  const [value, name] = entry.split(' ')
  return { value, name }
})
vi.mock('@/common/businessServiceZQ/dictionary', async original => ({
  ...(await original<object>()),
  // vi.mock is hoisted above `kinds`, so the list may be read only once the function is called.
  dictionary: () => kinds,
}))

it('names the kinds of a problem in order, but for those that say nothing', () => {
  // Sorted by number, 01 comes before 03; 06 is left out on purpose and 77 has no name in the
  // list.
  expect(problemKinds({ id: 'q', problemType: '03|01|06|77' })).toBe('未戴安全帽、未设围栏')
  expect(problemKinds({ id: 'q' })).toBe('')
})

it('tells the points of each violator', () => {
  const points = violationFields.find(({ label }) => label === '违章记分')!
  const of = (...violators: { personName: string; deducted: number }[]) =>
    fieldText(points, { id: 'v', violators })
  const [first, second] = [
    { personName: '陈立', deducted: 2 },
    { personName: '何平', deducted: 4 },
  ]
  expect([of(first), of(first, second)]).toEqual(['2', '陈立 2、何平 4'])
})

it('sums up what an inspection cost all violators, whatever the server left out', () => {
  const inspection = { id: 'i' }
  // A string and a number must add up to 6, not to "24", and the missing fine counts as 0.
  const violators = [{ deducted: '2', fines: 200 }, { deducted: 4 }]
  expect(checkRecordRow({ inspection, violators })).toMatchObject({ violators: 2, deducted: 6, fines: 200 })
  expect(checkRecordRow({ inspection })).toMatchObject({ violations: 0, deducted: 0, inspectors: [] })
})
