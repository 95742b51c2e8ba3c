import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

const paper = { attachmentId: 'F1', validityDate: '2027-01-01', qualificationCertificateNo: 'NO1' }
/** What the user has applied for. */
const data: Record<string, unknown> = {
  name: '长风电力',
  ownerOrganizationId: 'U1',
  credentials: [paper],
}
const kept = vi.hoisted(() => ({ data: {} }))
vi.mock('@/common/workflowTasks', () => ({
  getApplications: async () => done({ items: [{ id: 'A1', data: kept.data }] }),
}))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [], getDictText: () => '' }))
const { applicationsWith, inForce, lacking, newCredential, newInsurance, noMaterials } =
  await import('./materials')

it.each([
  ['the same papers', {}, true],
  ['the same papers, where it names no unit', {}, true, { ownerOrganizationId: undefined } as object],
  ['another file', { credentials: [{ ...paper, attachmentId: 'F2' }] }, false],
  ['another day', { credentials: [{ ...paper, validityDate: '2028-01-01' }] }, false],
  ['another unit', { ownerOrganizationId: 'U2' }, false],
  ['what else was written', { legalPerson: '罗志' }, false, { legalPerson: '方谨' }],
  ['what the server masks', { legalPersonPhone: '13800000009' }, true, { legalPersonPhone: '138****0009' }],
  ['another company', { name: '正和监理' }, false],
])('finds an application by %s: %o', async (_, changes, isThere, known = {}) => {
  kept.data = { ...data, ...known }
  expect(await applicationsWith('COMPANY_ALTER', { ...data, ...changes })).toEqual(
    done(isThere ? ['A1'] : []),
  )
})

it('leaves out a new paper that has ended while its form lay on the phone', () => {
  const paper = { ...newInsurance(), validityDate: '2020-01-01' }
  const insurances = [paper, { ...paper, validityDate: '2999-12-31' }, { ...paper, companyId: undefined }]
  expect(inForce({ ...noMaterials(), insurances }).insurances).toEqual(insurances.slice(1))

  const licences = ['BUSINESS_LICENSE', 'LEGAL_REPRESENTATIVE_LICENSE'].map(type => newCredential('', type))
  licences[0]!.validityDate = '2999-12-31'
  licences[1]!.validityDate = '2020-01-01'
  const missing = lacking({ ...noMaterials(), credentials: licences }, 'OTHER')
  expect(missing.map(({ must }) => must)).toEqual(['法人代表资格证书'])
})
