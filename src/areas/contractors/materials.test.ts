import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

/** What the user has applied for. */
const data = {
  ownerOrganizationId: 'U1',
  credentials: [{ attachmentId: 'F1', validityDate: '2027-01-01', qualificationCertificateNo: 'NO1' }],
}
vi.mock('@/common/workflowTasks', () => ({
  getApplications: async () => done({ items: [{ id: 'A1', data }] }),
}))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [], getDictText: () => '' }))
const { applicationsWith } = await import('./materials')

it.each([
  ['the same papers', {}, true],
  ['another file', { credentials: [{ ...data.credentials[0], attachmentId: 'F2' }] }, false],
  ['another day', { credentials: [{ ...data.credentials[0], validityDate: '2028-01-01' }] }, false],
  ['another unit', { ownerOrganizationId: 'U2' }, false],
])('finds an application by %s: %o', async (_, changes, isThere) => {
  expect(await applicationsWith('COMPANY_ALTER', { ...data, ...changes })).toEqual(
    done(isThere ? ['A1'] : []),
  )
})
