import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

vi.mock('@/common/httpServiceZQ', () => ({
  get: async () => done(undefined),
  withQuery: (path: string) => path,
}))
const { getUserInfo } = await import('./account')
const { getPlanData, getPlanInfo } = await import('./queries')

it.each([getUserInfo, getPlanInfo, getPlanData])(
  'takes an empty answer for a record that is not there: %o',
  async ask => expect(await ask('1')).toMatchObject({ success: false, why: 'refused' }),
)
