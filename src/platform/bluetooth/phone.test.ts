/*
 * Checks how the phone's Bluetooth translates between the app and the plug-in, which is replaced
 * by one that advertises a single device and records what is written. The system's version is a
 * shared object too, so that a case can change it before asking which permissions were refused.
 */
import { expect, it, vi } from 'vitest'
import type { Advertisement } from './bluetooth'

const asked = vi.hoisted(() => [] as unknown[])
const view = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer)
vi.mock('@capacitor-community/bluetooth-le', () => ({
  ScanMode: {},
  BleClient: {
    // As an object key, 0x1234 becomes the text "4660", which the code under test has to turn back
    // into a number.
    requestLEScan: async (_: unknown, tell: (found: object) => void) =>
      tell({ device: { deviceId: 'a', name: 'x' }, manufacturerData: { [0x1234]: view(5, 6) } }),
    write: async (...given: unknown[]) => asked.push(['write', ...given]),
    writeWithoutResponse: async (...given: unknown[]) => asked.push(['writeWithoutResponse', ...given]),
  },
}))
const system = vi.hoisted(() => ({ androidSDKVersion: 36 }))
vi.mock('@capacitor/device', () => ({ Device: { getInfo: async () => system } }))
const { phoneBluetooth } = await import('./phone')

it('puts back together what a device advertises', async () => {
  const found: Advertisement[] = []
  await phoneBluetooth.scan(each => found.push(each))
  // 0x1234 comes back as its low byte 0x34, then 0x12, in front of the data 5 and 6.
  expect(found).toEqual([{ deviceId: 'a', name: 'x', data: Uint8Array.of(0x34, 0x12, 5, 6) }])
})

it('writes the way a characteristic takes values, and no byte beside them', async () => {
  const can = { id: 'c', read: false, notify: false, writeWithoutResponse: true }
  // A view of 2 and 3 within a buffer of four bytes: handing over its whole buffer would send 1
  // and 4 as well.
  const value = Uint8Array.of(1, 2, 3, 4).subarray(1, 3)
  await phoneBluetooth.write('a', 's', { ...can, write: true }, value)
  await phoneBluetooth.write('a', 's', { ...can, write: false }, value)
  expect(asked).toEqual(['write', 'writeWithoutResponse'].map(way => [way, 'a', 's', 'c', view(2, 3)]))
})

// The versions lie on both sides of 31, where the permission for nearby devices begins. The last
// message is no refusal, so nothing is named.
it.each([
  [36, 'Permission denied.', '附近设备和精确位置'],
  [30, 'Permission denied.', '精确位置'],
  [36, 'BLE is not available.', undefined],
])('on Android %i, "%s" is about %s', async (androidSDKVersion, message, what) => {
  Object.assign(system, { androidSDKVersion })
  expect(await phoneBluetooth.refused!(new Error(message))).toBe(what)
})
