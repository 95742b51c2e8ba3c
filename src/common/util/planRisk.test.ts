import { expect, it } from 'vitest'
import { getRiskColor } from './planRisk'

const days = [
  { riskLevel: 3, isHighRisk: true },
  { riskLevel: 4, isHighRisk: false },
]
it.each([
  [{ speciality: '19', dailyRisks: days }, 0, 'risk-1'],
  [{ speciality: '19', dailyRisks: days }, 1, 'risk-5'],
  [{ speciality: '04', dailyRisks: days }, 1, 'risk-4'],
  [{ speciality: '01', riskLevel: '2' }, 0, 'risk-2'],
  [{ speciality: '01', riskLevel: 2, dailyRisks: [] }, 0, 'risk-2'],
])('colours %j, day %d', (plan, index, colour) => expect(getRiskColor(plan, index)).toBe(colour))
