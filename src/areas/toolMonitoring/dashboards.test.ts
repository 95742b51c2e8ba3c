/*
 * Checks which dashboards each kind of person is offered.
 */
import { expect, it, vi } from 'vitest'

const person = { discriminator: '' }
vi.mock('@/common/session', () => ({ personInfo: () => person }))
const { dashboards } = await import('./dashboards')

it('leads contractors to no figures of the whole province', () => {
  const shown = (discriminator: string) => {
    // Changes the one object that the mocked `personInfo` returns, so the next `dashboards()` sees
    // the new kind.
    Object.assign(person, { discriminator })
    return dashboards().map(({ text }) => text)
  }
  expect(shown('OUT_PERSON')).toEqual(['首页'])
  expect(shown('MAIN_PERSON')).toContain('安器具监控')
})
