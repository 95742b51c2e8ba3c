/*
 * Lets the app under test run as a page inside the messaging platform. `playPlatform` goes in as
 * an init script and puts `platform` and `jovnet` on the window before the app's own scripts run.
 * A call enters `invoke`, which logs it, looks up its entry in `answers` and calls back with the
 * result as JSON text. Map calls go on to `maps`, most padlock calls to the sandbox server over
 * HTTP. Events run the other way: the app registers a listener, and `tell` hands it content later.
 * `asked` reads the log back for the tests.
 */
import type { BrowserContext } from 'playwright-core'
import { Phone } from './harness'

type Tell = (answer: object) => void
interface Played {
  /** What the app has asked for, as "call: JSON of its data". */
  calls: string[]
  /** What its scanner reads next. */
  code: string
}
declare global {
  interface Window {
    platform: Played
  }
}

/**
 * Plays what the enterprise messaging platform gives the pages inside it, in the forms of an Android phone: results are
 * JSON text, events hand over their content itself. Its map service stands where the sandbox says, its padlocks are those
 * of the sandbox.
 */
function playPlatform(): void {
  // Playwright passes this function to the page as source text, so its body can use nothing from
  // the module but types. The same object hangs on the window, so a test that sets `code` there
  // changes the next scan.
  const platform: Played = { calls: [], code: '' }
  const listeners: Record<string, Tell> = {}
  // An event nobody listens for is dropped. A later registration under the same name replaces the
  // earlier one.
  const tell = (event: string, content: object) => listeners[`ext_BLE_On${event}`]?.(content)

  async function padlock<T>(what: string, told: object): Promise<T> {
    const reply = await fetch(`/sandbox/bluetooth/${what}`, { method: 'POST', body: JSON.stringify(told) })
    if (!reply.ok) throw new Error(what)
    return (await reply.json()) as T
  }
  interface Told {
    deviceId: string
    serviceId: string
    value: string
    function: string
    data: { lng: number; lat: number; fromCoordinate: object }
  }
  interface Sent {
    after: number
    value?: string
  }
  const here = () => {
    // Read afresh on each call, so a position changed in between counts at once.
    const { position } = JSON.parse(localStorage.getItem('sandbox') ?? '{}') as { position: [number, number] }
    return { longitude: position[0], latitude: position[1] }
  }
  const maps: Record<string, (data: Told['data']) => unknown> = {
    onceLocation: here,
    checkLocationPermission: () => ({ hasLocationPermission: '1' }),
    coordinateConvert: ({ fromCoordinate }) => fromCoordinate,
    wgs84ToVQLocation: ({ lng, lat }) => ({ lng, lat }),
    reGeocodeSearch: () => ({ regeocodeAddress: { formatAddress: '示例省示例市云溪镇', adCode: '990101' } }),
  }
  const onMap = (told: Told) => maps[told.function]?.(told.data)
  const answers: Record<string, (told: Told) => unknown> = {
    ext_VQMap_init: () => ({}),
    ext_VQMap_Location: onMap,
    ext_VQMap_Search: onMap,
    request3rdApp: () => ({}),
    openUrl: () => ({}),
    ext_screenControl_direction: () => ({}),
    ext_BLE_OpenAdapter: () => ({}),
    ext_BLE_GetAdapterState: () => ({ available: true }),
    ext_BLE_StartDiscovery: async () => {
      const near = await padlock<{ deviceId: string; name: string }[]>('scan', {})
      // The call is answered first. The devices follow as separate events 200 ms later.
      setTimeout(() => near.forEach(({ deviceId, name }) => tell('DeviceFound', [{ deviceId, name }])), 200)
    },
    ext_BLE_StopDiscovery: () => ({}),
    ext_BLE_Connect: told => padlock('connect', told),
    ext_BLE_Disconnect: told => padlock('disconnect', told),
    ext_BLE_GetServices: () => [{ uuid: '6E400001-B5A3-F393-E0A9-E50E24DCCA9E' }],
    ext_BLE_GetCharacteristics: async ({ deviceId, serviceId: service }) => {
      const all = await padlock<{ id: string }[]>('characteristics', {
        deviceId,
        service: service.toLowerCase(),
      })
      return all.map(({ id, ...properties }) => ({ uuid: id.toUpperCase(), properties }))
    },
    ext_BLE_Read: async told => ({ value: await padlock('read', told) }),
    ext_BLE_Notify: () => ({}),
    ext_BLE_Write: async ({ deviceId, value }) => {
      // Each reply is an event after its own delay, and the write itself doesn't wait for them. A
      // reply without a value stands for a lost connection.
      for (const { after, value: sent } of await padlock<Sent[]>('write', { deviceId, value }))
        setTimeout(() => {
          if (sent) tell('ValueChange', { deviceId, characteristicId: '', value: sent })
          else tell('ConnectionStateChange', { deviceId, connected: false })
        }, after)
    },
  }

  async function invoke(call: string, { data, ...told }: { data?: Told }, answer: Tell): Promise<void> {
    // Registering a listener is neither logged nor answered.
    if (call.startsWith('ext_BLE_On')) return void (listeners[call] = answer)
    platform.calls.push(`${call}: ${JSON.stringify(data ?? told)}`)
    try {
      // A call with no entry in `answers` throws here and so ends as `:fail`, as does a refusal by
      // the sandbox.
      const found = await answers[call]!(data!)
      answer({ err_msg: `${call}:ok`, data: JSON.stringify(found ?? {}) })
    } catch {
      answer({ err_msg: `${call}:fail` })
    }
  }
  Object.assign(window, {
    platform,
    jovnet: {
      invoke: (...given: Parameters<typeof invoke>) => void invoke(...given),
      scanQRCode: ({ success }: { success: Tell }) =>
        success({ errMsg: 'scanQRCode:ok', resultStr: platform.code }),
      Location: {
        config: () => undefined,
        start: () => undefined,
        stop: () => undefined,
        on: () => undefined,
      },
    },
  })
}

/** A phone on which the app runs inside the enterprise platform. */
export class PlatformPhone extends Phone {
  protected override async newContext(): Promise<BrowserContext> {
    const context = await super.newContext()
    // The script runs again in each new document, so a reload starts with an empty log.
    await context.addInitScript(playPlatform)
    return context
  }

  asked(): Promise<string> {
    return this.page.evaluate(() => window.platform.calls.join('\n'))
  }
}
