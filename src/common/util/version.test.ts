import { expect, it, vi } from 'vitest'

vi.mock('@/common/httpServiceZQ', () => ({ get: vi.fn() }))
vi.mock('@/platform/packages', () => ({}))
const { updateOf } = await import('./version')
const { isTrustedPackage } = await import('./packages')

const offer = (versionCode: string, more = {}) => ({ versionCode, versionUrl: '/app.apk', ...more })
it.each([
  ['2.3.5', offer('2.3.6'), false],
  ['2.3.5', offer('2.3.6', { forceUpdate: 1 }), true],
  ['2.3.5', offer('2.3.6', { forceUpdate: '0' }), false],
  ['2.3.5', offer('2.3.6', { forceUpdate: 'true' }), true],
  ['2.3.5', offer('2.3.9'), true],
  ['2.3.5', offer('2.3.5'), undefined],
  ['1.3.0', offer('1.2.99'), undefined],
  ['1.0.9', offer('1.1.2'), false],
  ['1.0.0', offer('2'), undefined],
  ['1.0.0', undefined, undefined],
])('from %s offers %j, forced: %s', (installed, record, forced) => {
  expect(updateOf(record, installed)?.is_force).toBe(forced)
})

it.each([
  ['https://update.example/a.apk', true],
  ['http://update.example/a.apk', false],
  ['https://elsewhere.example/a.apk', false],
  ['https://update.example.evil.example/a.apk', false],
  ['/a.apk', false],
])('takes a package from %s: %s', (url, trusted) => {
  expect(isTrustedPackage(url, ['update.example'])).toBe(trusted)
})
