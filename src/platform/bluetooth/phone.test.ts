import { expect, it, vi } from 'vitest'
import type { Advertisement } from './bluetooth'

const asked = vi.hoisted(() => [] as unknown[])
const view = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer)
vi.mock('@capacitor-community/bluetooth-le', () => ({
  ScanMode: {},
  BleClient: {
    requestLEScan: async (_: unknown, tell: (found: object) => void) =>
      tell({ device: { deviceId: 'a', name: 'x' }, manufacturerData: { [0x1234]: view(5, 6) } }),
    write: async (...given: unknown[]) => asked.push(['write', ...given]),
    writeWithoutResponse: async (...given: unknown[]) => asked.push(['writeWithoutResponse', ...given]),
  },
}))
const { phoneBluetooth } = await import('./phone')

it('puts back together what a device advertises', async () => {
  const found: Advertisement[] = []
  await phoneBluetooth.scan(each => found.push(each))
  expect(found).toEqual([{ deviceId: 'a', name: 'x', data: Uint8Array.of(0x34, 0x12, 5, 6) }])
})

it('writes the way a characteristic takes values, and no byte beside them', async () => {
  const can = { id: 'c', read: false, notify: false, writeWithoutResponse: true }
  const value = Uint8Array.of(1, 2, 3, 4).subarray(1, 3)
  await phoneBluetooth.write('a', 's', { ...can, write: true }, value)
  await phoneBluetooth.write('a', 's', { ...can, write: false }, value)
  expect(asked).toEqual(['write', 'writeWithoutResponse'].map(way => [way, 'a', 's', 'c', view(2, 3)]))
})
