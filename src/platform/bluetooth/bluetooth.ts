export interface Advertisement {
  deviceId: string
  name?: string
  /** What the maker put into it, behind the maker's number. */
  data?: Uint8Array
}

export interface Characteristic {
  id: string
  read: boolean
  notify: boolean
  write: boolean
  /** Takes values without confirming them. */
  writeWithoutResponse: boolean
}

/** Bluetooth LE, whoever provides it. Ids are in small letters. Each call rejects when it fails. */
export interface Bluetooth {
  /** Whether devices tell more than their names when they advertise. */
  readonly tellsData: boolean
  /** Switches it on, or asks the user to. */
  start: () => Promise<unknown>
  /** What its user doesn't let the app use, when that was why it didn't start. */
  refused?: (error: unknown) => Promise<string | undefined>
  scan: (found: (advertisement: Advertisement) => void) => Promise<unknown>
  stopScan: () => Promise<unknown>
  /** Why a scan can't find anything, when there is a reason. */
  blocked?: () => Promise<string | undefined>
  connect: (deviceId: string, lost: () => void) => Promise<unknown>
  characteristics: (deviceId: string, service: string) => Promise<Characteristic[]>
  listen: (
    deviceId: string,
    service: string,
    characteristic: string,
    tell: (value: Uint8Array) => void,
  ) => Promise<unknown>
  read: (deviceId: string, service: string, characteristic: string) => Promise<Uint8Array>
  write: (
    deviceId: string,
    service: string,
    characteristic: Characteristic,
    value: Uint8Array,
  ) => Promise<unknown>
  disconnect: (deviceId: string) => Promise<unknown>
}
