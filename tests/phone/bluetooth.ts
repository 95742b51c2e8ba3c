/*
 * Answers the app's Bluetooth calls as a phone would, while the sandbox decides how the padlocks
 * behave. A call passes the checks for a started plug-in and, where needed, a connected device
 * before it reaches the sandbox; whatever comes back later is told to the app as an event. The app
 * has to initialize first, then connect, and then listen or write. The maps of connections and
 * listeners are keyed by the device's address, whereas the sandbox is asked by name.
 */
import { Refused, type Native } from './native'

interface Service {
  uuid: string
  characteristics: { uuid: string; properties: Record<string, boolean> }[]
}
/**
 * One answer of a padlock, due after so many milliseconds. With a value it is a notification;
 * without one the padlock ends the connection.
 */
interface Sent {
  after: number
  value?: string
}

/** Android knows devices by an address, which says nothing about them. */
const addressOf = (name: string) => `C0:DE:${name.match(/../g)!.join(':')}`
/**
 * Undoes the address: C0:DE:04:D3:F6:B9 loses its colons and then its first four digits, which
 * leaves 04D3F6B9.
 */
const nameOf = (address: string) => address.replaceAll(':', '').slice(4)

/** The phone's Bluetooth. The sandbox plays the padlocks around it. */
export class Bluetooth {
  private isReady = false
  private scanning?: ReturnType<typeof setInterval>
  /**
   * A device counts as connected for as long as it has an entry here.
   */
  private readonly connected = new Map<string, Service[]>()
  /** What is listened to, by its device. */
  private readonly listening = new Map<string, string>()

  constructor(
    private readonly sandbox: string,
    private readonly tell: (event: string, data?: object) => void,
    private readonly isLocated: () => boolean,
    private readonly isAllowed: () => boolean,
  ) {}

  /** The app is dead, and its connections with it. */
  drop(): void {
    // Nobody is told of these lost connections, since the app that would listen is gone. The next
    // run has to initialize again.
    clearInterval(this.scanning)
    this.isReady = false
    this.connected.clear()
    this.listening.clear()
  }

  private async ask<T>(what: string, told: object = {}): Promise<T> {
    const reply = await fetch(`${this.sandbox}/sandbox/bluetooth/${what}`, {
      method: 'POST',
      body: JSON.stringify(told),
    })
    // Whatever the reason for the sandbox's refusal, the app sees a timeout.
    if (!reply.ok) throw new Refused('Connection timeout.')
    return (await reply.json()) as T
  }

  private async advertise(): Promise<void> {
    const near = await this.ask<{ name: string; data: string }[]>('scan')
    // With data D2040aff the maker is read from 04D2, which is 1234, and the remaining data is
    // 0AFF.
    for (const { name, data } of near) {
      // The maker's number stands before its data, with its low byte first.
      const maker = parseInt(data.slice(2, 4) + data.slice(0, 2), 16)
      this.tell('onScanResult', {
        device: { deviceId: addressOf(name), name },
        localName: name,
        rssi: -61,
        txPower: 127,
        manufacturerData: { [maker]: data.slice(4).toUpperCase() },
        serviceData: {},
        uuids: [],
      })
    }
  }

  /**
   * Throws at once instead of returning a rejected promise. The container awaits the call inside
   * its try block, so both ways end as a refusal.
   */
  private readonly checked = (native: Native[string]): Native[string] => {
    return options => {
      if (!this.isReady) throw new Refused('Bluetooth LE not initialized.')
      return native(options)
    }
  }

  /**
   * Asks for initialization first, so an app that skipped it gets that refusal and not the one
   * about the device.
   */
  private readonly withDevice = (native: Native[string]): Native[string] =>
    this.checked(options => {
      if (!this.connected.has(options.deviceId as string)) throw new Refused('Not connected to device.')
      return native(options)
    })

  /**
   * The characteristic must offer the very kind of writing that was asked for, with or without
   * response; having the other kind is not enough.
   */
  private readonly write = (ability: string) =>
    this.withDevice(async ({ deviceId, service, characteristic, value }) => {
      const found = this.connected
        .get(deviceId)!
        .find(({ uuid }) => uuid === service)
        ?.characteristics.find(({ uuid }) => uuid === characteristic)
      if (!found) throw new Refused('Characteristic not found.')
      if (!found.properties[ability]) throw new Refused('Writing characteristic failed.')
      const answers = await this.ask<Sent[]>('write', { deviceId: nameOf(deviceId), value })
      // The write itself succeeds without waiting for these timers. Who listens is looked up when
      // a timer fires, so it may change until then.
      for (const { after, value: sent } of answers)
        setTimeout(() => {
          if (sent !== undefined)
            return this.tell(`notification|${this.listening.get(deviceId)}`, { value: sent.toUpperCase() })
          // The entry goes before the event is told, so a call made in reply to the event is
          // already refused.
          this.connected.delete(deviceId)
          this.tell(`disconnected|${deviceId}`)
        }, after)
    })

  readonly plugin: Native = {
    initialize: () => {
      if (!this.isAllowed()) throw new Refused('Permission denied.')
      this.isReady = true
    },
    isEnabled: this.checked(() => ({ value: true })),
    // Stands outside the check, so the app may ask this before it initializes.
    isLocationEnabled: () => ({ value: this.isLocated() }),
    requestLEScan: this.checked(() => {
      // A new scan replaces the running one, so that devices are not reported by two timers. The
      // first results come after 300 milliseconds at the earliest.
      clearInterval(this.scanning)
      // Android finds nothing at all while its location service is off.
      this.scanning = setInterval(() => this.isLocated() && void this.advertise().catch(() => undefined), 300)
    }),
    stopLEScan: this.checked(() => clearInterval(this.scanning)),
    connect: this.checked(async ({ deviceId }) => {
      if (!/^([0-9A-F]{2}:){5}[0-9A-F]{2}$/.test(deviceId as string)) throw new Refused('Invalid deviceId')
      await this.ask('connect', { deviceId: nameOf(deviceId) })
      // The entry is made once the services have arrived: if either request fails, the device does
      // not count as connected.
      this.connected.set(deviceId, await this.ask('services', { deviceId: nameOf(deviceId) }))
    }),
    disconnect: this.checked(async ({ deviceId }) => {
      await this.ask('disconnect', { deviceId: nameOf(deviceId) })
      // The event is told if there was a connection; disconnecting a device twice brings no second
      // event.
      if (this.connected.delete(deviceId)) this.tell(`disconnected|${deviceId}`)
    }),
    getServices: this.withDevice(({ deviceId }) => ({ services: this.connected.get(deviceId) })),
    startNotifications: this.withDevice(({ deviceId, service, characteristic }) => {
      // A device has one place here, so listening to another characteristic replaces the former
      // one.
      this.listening.set(deviceId, `${deviceId}|${service}|${characteristic}`)
    }),
    stopNotifications: this.withDevice(({ deviceId }) => void this.listening.delete(deviceId)),
    read: this.withDevice(async ({ deviceId }) => ({
      value: (await this.ask<string>('read', { deviceId: nameOf(deviceId) })).toUpperCase(),
    })),
    write: this.write('write'),
    writeWithoutResponse: this.write('writeWithoutResponse'),
  }
}
