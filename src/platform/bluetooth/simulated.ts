/*
 * Stands in for real devices by asking the sandbox over HTTP. Scanning polls it, and a write
 * returns a timetable of answers, which timers then pass to the callbacks kept by `connect` and
 * `listen`. These callbacks are kept per device, so a device has to be connected and listened to
 * before a write for its answers to be heard.
 */
import { bytesToHex, hexToBytes } from '@noble/ciphers/utils.js'
import { send } from '../http'
import type { Bluetooth, Characteristic } from './bluetooth'

// The sandbox plays the devices: what they would send comes back with the call that makes them send it.

interface Sent {
  /** In milliseconds from now. */
  after: number
  /** In hex; nothing when the device goes out of reach. */
  value?: string
}

/**
 * Anything but an answer with status 200 is thrown, which gives the rejection that callers of
 * `Bluetooth` expect.
 */
async function tellDevices<T>(what: string, told: object = {}): Promise<T> {
  const reply = await send({ method: 'POST', url: `/sandbox/bluetooth/${what}`, body: JSON.stringify(told) })
  if (!reply.answered || reply.status !== 200) throw new Error(`no device for ${what}`)
  return reply.body as T
}

let scanning: ReturnType<typeof setInterval> | undefined
const lost = new Map<string, () => void>()
/**
 * One listener for each device, whatever the characteristic: a second `listen` replaces the first.
 */
const listeners = new Map<string, (value: Uint8Array) => void>()

export const simulatedBluetooth: Bluetooth = {
  tellsData: true,
  start: async () => undefined,
  scan: async found => {
    const look = async () => {
      const near = await tellDevices<{ deviceId: string; name: string; data: string }[]>('scan')
      // The scan may have been stopped while the request was under way; its finds are then
      // dropped.
      if (scanning) for (const device of near) found({ ...device, data: hexToBytes(device.data) })
    }
    // A failed look is passed over, and the next one follows 400 ms later.
    scanning = setInterval(() => void look().catch(() => undefined), 400)
  },
  stopScan: async () => {
    clearInterval(scanning)
    scanning = undefined
  },
  connect: async (deviceId, tell) => {
    await tellDevices('connect', { deviceId })
    lost.set(deviceId, tell)
  },
  characteristics: (deviceId, service) =>
    tellDevices<Characteristic[]>('characteristics', { deviceId, service }),
  listen: async (deviceId, _, __, tell) => void listeners.set(deviceId, tell),
  read: async deviceId => hexToBytes(await tellDevices<string>('read', { deviceId })),
  write: async (deviceId, _, __, value) => {
    const answers = await tellDevices<Sent[]>('write', { deviceId, value: bytesToHex(value) })
    for (const { after, value: sent } of answers)
      setTimeout(() => {
        // Looked up when the timer fires, not when it is set, so answers still due after
        // `disconnect` reach nobody.
        if (sent === undefined) lost.get(deviceId)?.()
        else listeners.get(deviceId)?.(hexToBytes(sent))
      }, after)
  },
  disconnect: async deviceId => {
    // Both are forgotten before the sandbox is told, so the device falls silent even if that call
    // fails.
    lost.delete(deviceId)
    listeners.delete(deviceId)
    await tellDevices('disconnect', { deviceId })
  },
}
