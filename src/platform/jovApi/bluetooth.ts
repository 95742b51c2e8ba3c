import { bytesToHex, hexToBytes } from '@noble/ciphers/utils.js'
import type { Bluetooth, Characteristic } from '../bluetooth/bluetooth'
import { contentOf, invoke, jovnet, succeeded, type Answer } from './bridge'

/** What the platform calls its Bluetooth functions and events. All that is known of these names stands here. */
const names = {
  open: 'ext_BLE_OpenAdapter',
  state: 'ext_BLE_GetAdapterState',
  scan: 'ext_BLE_StartDiscovery',
  stopScan: 'ext_BLE_StopDiscovery',
  connect: 'ext_BLE_Connect',
  disconnect: 'ext_BLE_Disconnect',
  services: 'ext_BLE_GetServices',
  characteristics: 'ext_BLE_GetCharacteristics',
  read: 'ext_BLE_Read',
  notify: 'ext_BLE_Notify',
  write: 'ext_BLE_Write',
  onFound: 'ext_BLE_OnDeviceFound',
  onValue: 'ext_BLE_OnValueChange',
  onState: 'ext_BLE_OnConnectionStateChange',
} as const

async function call(name: keyof typeof names, data: object = {}): Promise<Answer> {
  const answer = await invoke(names[name], { data })
  if (!succeeded(answer)) throw new Error(answer.msg ?? names[name])
  return answer
}

/** Events keep coming to who has asked for them last. They hand over their content itself, or inside an answer. */
const on = <T>(name: keyof typeof names, tell: (event: T) => void): void =>
  jovnet().invoke(names[name], {}, told => {
    const event = contentOf<T>(told.err_msg === undefined ? { err_msg: ':ok', data: told } : told)
    if (event) tell(event)
  })

interface ValueChange {
  deviceId: string
  characteristicId: string
  /** In hex. */
  value: string
}
/** Values that were asked for come the same way as those that the device sends by itself. */
const listeners = new Map<string, (value: Uint8Array) => void>()

export const platformBluetooth: Bluetooth = {
  tellsData: false,
  start: async () => {
    await call('open')
    await call('state')
  },
  scan: found => {
    on<{ deviceId: string; name?: string }[]>('onFound', devices => devices.forEach(found))
    return call('scan', { allowDuplicatesKey: false })
  },
  stopScan: () => call('stopScan'),
  connect: async (deviceId, lost) => {
    on<{ deviceId: string; connected: boolean }>('onState', state => {
      if (state.deviceId === deviceId && !state.connected) lost()
    })
    on<ValueChange>('onValue', change => listeners.get(change.deviceId)?.(hexToBytes(change.value)))
    await call('connect', { deviceId })
  },
  characteristics: async (deviceId, serviceId) => {
    const services = contentOf<{ uuid: string }[]>(await call('services', { deviceId })) ?? []
    const own = services.find(({ uuid }) => uuid.toLowerCase() === serviceId)
    if (!own) return []
    const found = await call('characteristics', { deviceId, serviceId: own.uuid })
    return (contentOf<{ uuid: string; properties: Omit<Characteristic, 'id'> }[]>(found) ?? []).map(
      ({ uuid, properties }) => ({ ...properties, id: uuid.toLowerCase() }),
    )
  },
  listen: (deviceId, serviceId, characteristicId, tell) => {
    listeners.set(deviceId, tell)
    return call('notify', { deviceId, serviceId, characteristicId, state: true })
  },
  read: async (deviceId, serviceId, characteristicId) => {
    const answer = await call('read', { deviceId, serviceId, characteristicId })
    return hexToBytes(contentOf<ValueChange>(answer)?.value ?? '')
  },
  write: (deviceId, serviceId, { id: characteristicId }, value) =>
    call('write', { deviceId, serviceId, characteristicId, value: bytesToHex(value) }),
  disconnect: deviceId => {
    listeners.delete(deviceId)
    return call('disconnect', { deviceId })
  },
}
