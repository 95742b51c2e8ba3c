import { expect, it, vi } from 'vitest'
import { done, type Result } from '@/common/result'
import { formatDate } from '@/common/public/dates'
import { today } from '@/platform/clock'
import type { Day } from './useDay'

const answers: ((reply: Result<{ context: string }[]>) => void)[] = []
vi.mock('@/common/businessServiceZQ/procedures', () => ({
  getProcedures: () => new Promise(resolve => answers.push(resolve)),
}))
const { useProcedures } = await import('./useProcedures')

it('warns of the steps of the chosen job, not of those of the former one that a slow server tells later', async () => {
  const risks = done([{ effectiveTime: formatDate(today()), proceduresIds: ['1'] }])
  const day = { state: { day: {} }, getRisks: async () => risks } as unknown as Day
  const shown: unknown[] = []
  const procedures = useProcedures(day, steps => shown.push(steps))
  const warnings = [procedures.warn()]
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  procedures.forget()
  answers[0]!(done([{ context: 'former' }]))
  await warnings[0]
  warnings.push(procedures.warn())
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!(done([{ context: 'chosen' }]))
  await warnings[1]
  expect(shown).toEqual([[{ context: 'chosen' }]])
})
