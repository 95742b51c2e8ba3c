import { expect, it, vi } from 'vitest'
import type { MediaItem } from '@/common/media'

/** What waits to be decided about. */
const open = { name: '长风电力', ownerOrganizationId: 'U1', credentials: [{ attachmentId: 'F1' }] }
vi.mock('@/common/workflowTasks', () => ({
  isApplied: async (_: string, isIt: (record: object) => boolean) => isIt(open),
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => undefined }))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [], getDictText: () => '' }))
const { hasAppliedWith, noMaterials } = await import('./materials')

it.each<[string, Partial<MediaItem>[], boolean]>([
  ['a paper that is in it', [{ fileId: 'F1' }], true],
  ['a paper that is not', [{ fileId: 'F2' }], false],
  ['a paper that could not be uploaded', [{ filePath: '1.jpg' }], false],
  ['no paper', [], true],
])('knows an application of the same company again by %s', async (_, photos, isThere) => {
  const materials = noMaterials()
  if (photos.length) materials.credentials.push({ photos } as never)
  const written = { name: '长风电力', ownerOrganizationId: 'U1' }
  expect(await hasAppliedWith('COMPANY_ALTER', materials, written)).toBe(isThere)
})
