import { BleClient, ScanMode, type ScanResult } from '@capacitor-community/bluetooth-le'
import { Device } from '@capacitor/device'
import { pause } from '../patience'
import type { Advertisement, Bluetooth } from './bluetooth'

const bytesOf = (view: DataView) => new Uint8Array(view.buffer, view.byteOffset, view.byteLength)

/** The maker's number, which the plug-in takes off the data, stood before them with its low byte first. */
const advertisementOf = ({ device, localName, manufacturerData = {} }: ScanResult): Advertisement => ({
  deviceId: device.deviceId,
  name: localName ?? device.name,
  data: Uint8Array.from(
    Object.entries(manufacturerData).flatMap(([maker, view]) => [
      Number(maker) & 0xff,
      Number(maker) >> 8,
      ...bytesOf(view),
    ]),
  ),
})

export const phoneBluetooth: Bluetooth = {
  tellsData: true,
  start: async () => {
    await BleClient.initialize()
    if (await BleClient.isEnabled()) return
    // Newer phones don't let an app switch it on: there the user is asked.
    await BleClient.enable().catch(() => BleClient.requestEnable())
    // It takes a moment to come on.
    for (let tries = 0; !(await BleClient.isEnabled()); tries++) {
      if (tries === 10) throw new Error('Bluetooth is off')
      await pause(300)
    }
  },
  refused: async error => {
    if ((error as Error).message !== 'Permission denied.') return undefined
    const { androidSDKVersion = 0 } = await Device.getInfo()
    // Before Android 12 there is no permission for devices nearby.
    return androidSDKVersion < 31 ? '精确位置' : '附近设备和精确位置'
  },
  scan: found =>
    BleClient.requestLEScan(
      // Otherwise a phone listens a quarter of the time, and hears of a padlock by chance.
      { allowDuplicates: true, scanMode: ScanMode.SCAN_MODE_LOW_LATENCY },
      result => found(advertisementOf(result)),
    ),
  stopScan: () => BleClient.stopLEScan(),
  blocked: async () => ((await BleClient.isLocationEnabled()) ? undefined : '请打开手机的定位服务后再试'),
  connect: (deviceId, lost) => BleClient.connect(deviceId, lost),
  characteristics: async (deviceId, service) => {
    const services = await BleClient.getServices(deviceId)
    const found = services.find(({ uuid }) => uuid.toLowerCase() === service)
    return (found?.characteristics ?? []).map(({ uuid, properties }) => ({
      ...properties,
      id: uuid.toLowerCase(),
      notify: properties.notify || properties.indicate,
    }))
  },
  listen: (deviceId, service, characteristic, tell) =>
    BleClient.startNotifications(deviceId, service, characteristic, value => tell(bytesOf(value))),
  read: async (deviceId, service, characteristic) =>
    bytesOf(await BleClient.read(deviceId, service, characteristic)),
  write: (deviceId, service, { id, write }, value) =>
    BleClient[write ? 'write' : 'writeWithoutResponse'](
      deviceId,
      service,
      id,
      new DataView(value.slice().buffer),
    ),
  disconnect: deviceId => BleClient.disconnect(deviceId),
}
