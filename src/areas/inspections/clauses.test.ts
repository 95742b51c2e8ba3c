/*
 * Tries the search for clauses with 25 of them in the phone's storage and a getRows that answers
 * as each case needs. The filter is tried alone, the loader over two pages, since its choice of
 * source has to last from one to the next.
 */
import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const copy = Array.from({ length: 25 }, (_, at) => ({ id: `copy ${at}`, description: '' }))
vi.mock('@/common/storage', async original => ({ ...(await original<object>()), read: () => copy }))
const getRows = vi.fn()
vi.mock('@/composables/getRows', () => ({ getRows }))
/**
 * Imported only now because the mock of getRows reads a constant that must exist by then.
 */
const { clauseLoader, fitsFilter } = await import('./clauses')
type Clause = import('./clauses').Clause

const clause = { id: '1', description: '漏挂接地线', type: 'SERIOUS1', major: '01|03' } as unknown as Clause

it.each([
  [{}, true],
  [{ description: '接地' }, true],
  [{ description: '安全帽' }, false],
  [{ type: 'SERIOUS1', major: '03' }, true],
  [{ major: '02' }, false],
  [{ accordingTerm: '规程' }, false],
])('finds a clause without a network: %o', (filter, found) => {
  expect(fitsFilter(clause, filter as Record<string, string>)).toBe(found)
})

const page = (number: number) => ({ page: number, size: 20, offset: (number - 1) * 20 })

it('takes the whole list from the phone when its first page gets no answer', async () => {
  const load = clauseLoader()
  getRows.mockResolvedValueOnce(failed('unanswered', ''))
  expect(await load(page(1), {})).toEqual(done({ rows: copy.slice(0, 20), total: 25 }))
  // The server would answer again, with a total of 30. Getting 25 proves that the loader stays
  // with the copy.
  getRows.mockResolvedValue(done({ rows: [], total: 30 }))
  expect(await load(page(2), {})).toEqual(done({ rows: copy.slice(20), total: 25 }))
})

it('never lets rows of the phone follow those of the server', async () => {
  const load = clauseLoader()
  getRows.mockResolvedValueOnce(done({ rows: [{ id: '1' }], total: 30 }))
  await load(page(1), {})
  getRows.mockResolvedValueOnce(failed('unanswered', ''))
  // The copy has rows for this page, yet the failure must come through.
  expect(await load(page(2), {})).toMatchObject({ success: false })
})
