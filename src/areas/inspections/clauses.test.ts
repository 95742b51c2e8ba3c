import { expect, it } from 'vitest'
import { fitsFilter, type Clause } from './clauses'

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
