import { expect, it, vi } from 'vitest'
import type { PersonInfo } from './personInfo'

const stored = vi.hoisted(() => ({ personInfo: {} as Record<string, unknown> }))
vi.mock('@/common/storage', () => ({
  read: () => stored.personInfo,
  write: async (_: string, value: Record<string, unknown>) => void (stored.personInfo = value),
}))
vi.mock('@/common/events', () => ({ emit: vi.fn() }))
const { restorePlace, switchPlace } = await import('./place')

it('comes home after two switches', async () => {
  const home = { organizationPath: '/a/b', unitId: 'own', unitName: '本单位', teamId: 't' }
  stored.personInfo = { id: 'me', ...home } as unknown as PersonInfo & Record<string, unknown>
  await switchPlace({ unitId: 'first', unitName: '一' })
  await switchPlace({ unitId: 'second', unitName: '二' })
  expect(stored.personInfo).toMatchObject({ changeOrg: true, currentOrgId: 'second', initUnitId: 'own' })
  await restorePlace()
  expect(stored.personInfo).toMatchObject({
    ...home,
    changeOrg: false,
    currentOrgId: 'own',
    currentOrgName: '本单位',
  })
})
