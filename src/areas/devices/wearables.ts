import { isWearable, type PlanCamera } from '@/common/businessServiceZQ/equipment'
import { asCode, codeText, same, type Code, type CodeLike } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import type { Options } from '@/common/httpServiceZQ'
import type { DailyPlan, Plan } from '@/common/records'
import { done, foundOf, type Result } from '@/common/result'
import { toGcj02, wgs84 } from '@/common/util/geography'
import { now } from '@/platform/clock'

/** A camera on a helmet ("25") or a terminal in a red vest ("26"), as the device server knows it. */
export interface SafeDevice {
  deviceId: string
  deviceName?: string
  deviceType?: Code
  /** Who has it. */
  receiver?: string
  isOnline?: boolean
  /** When it last reported. */
  updateTimestamp?: number
  /** In percent. */
  electricity?: number
  /** How strong its signal is; negative. */
  dbm?: number
  imei?: string
  versionCode?: number
  /** Its code on the video platform. */
  sipCode?: string
  /** Where it last reported from, in WGS-84. */
  latitude?: number
  longitude?: number
  address?: string
  deviceState?: Code
  videoRecordState?: Code
}

/** Who has which devices. */
export interface PersonDevices {
  personId: string
  username?: string
  devices?: SafeDevice[]
}

/** A wearable among a plan's cameras, with what the device server knows of it. */
export type SmartCamera = PlanCamera & Partial<SafeDevice> & { hasBind?: boolean }

/** A plan in a list. `dealWithItemList` writes into it what is known of its devices. */
export interface DeviceRow {
  plan: Plan & {
    /** One of its wearables is with its director. */
    hasBindDevice?: boolean
    /** The first of these whose picture can be expected. */
    onLineDevice?: SmartCamera
  }
  day?: DailyPlan
  cameras?: PlanCamera[]
  smartDeviceCameras?: SmartCamera[]
  fixedCameras?: PlanCamera[]
}

/** A device that reported so recently is only badly connected. */
const weakSignal = 7_200_000

export function reachOf(device: Partial<SafeDevice> | undefined): 'online' | 'weak' | 'offline' {
  if (device?.isOnline) return 'online'
  return now() - (device?.updateTimestamp ?? -Infinity) < weakSignal ? 'weak' : 'offline'
}

/** By its id, or by the code on its label. */
export async function getDevice(
  code: string,
  loading = false,
  options?: Options,
): Promise<Result<SafeDevice>> {
  const path = `/cap/safeDevice/queryByCode/${encodeURIComponent(code)}`
  const reply = await askDeviceServer<SafeDevice>(loading, path, {}, 'GET', options)
  return reply.success ? foundOf(done(reply.data.result)) : reply
}

async function askFor<T>(path: string, ids: CodeLike[], options?: Options): Promise<Result<T[]>> {
  const wanted = [...new Set(ids.filter(Boolean))]
  if (!wanted.length) return done([])
  const reply = await askDeviceServer<T[]>(false, path, wanted, 'PUT', options)
  return reply.success ? done(reply.data.result ?? []) : reply
}

/** What each person had when the server last answered. */
const lastDevices = new Map<string, SafeDevice[]>()
export const hadDevices = (personId: CodeLike): boolean => !!lastDevices.get(codeText(personId))?.length

export async function getSmartDeviceList(
  personIds: CodeLike[],
  options?: Options,
): Promise<Result<PersonDevices[]>> {
  const reply = await askFor<PersonDevices>('/services/device/list/person', personIds, options)
  if (reply.success) for (const id of personIds) lastDevices.set(codeText(id), devicesOf(reply.data, id))
  return reply
}

const getSmartDeviceListByDeviceIds = (
  deviceIds: CodeLike[],
  options?: Options,
): Promise<Result<SafeDevice[]>> => askFor('/services/device/list', deviceIds, options)

/** What of a list belongs to one person. */
export const devicesOf = (found: PersonDevices[], personId: CodeLike): SafeDevice[] =>
  found.find(each => same(each.personId, personId))?.devices ?? []

/** A director's device shows where the work is. */
function takePlace(day: DailyPlan | undefined, devices: SmartCamera[]): void {
  const { longitude, latitude } = devices.find(each => each.longitude && each.latitude) ?? {}
  if (!day || !longitude || !latitude) return
  const [x, y] = toGcj02(wgs84(longitude, latitude))
  // The servers' own places are in another system.
  Object.assign(day, { startingCoordinateX: asCode(x), startingCoordinateY: asCode(y), system: 'GCJ-02' })
}

const wearablesOf = ({ cameras = [] }: DeviceRow) => cameras.filter(camera => isWearable(camera.cameraType))

function joinDevices(row: DeviceRow, own: SafeDevice[], known: SafeDevice[]): void {
  const cameras = wearablesOf(row).map((camera): SmartCamera => {
    const isThis = ({ deviceId }: SafeDevice) => same(deviceId, camera.cameraId)
    const bound = own.find(isThis)
    return { ...camera, ...(bound ?? known.find(isThis)), hasBind: !!bound }
  })
  const bound = cameras.filter(camera => camera.hasBind)
  row.smartDeviceCameras = cameras
  row.fixedCameras = row.cameras?.filter(camera => !isWearable(camera.cameraType)) ?? []
  row.plan.hasBindDevice = bound.length > 0
  row.plan.onLineDevice = bound.find(camera => reachOf(camera) !== 'offline')
  takePlace(row.day, bound)
}

/**
 * Finds the devices of plans and writes them into the rows. They come from a server of their own, so a list doesn't
 * wait for it: rows that are shown already have to be reactive. Without an answer they stay as they are.
 */
export async function dealWithItemList(rows: DeviceRow[]): Promise<void> {
  const quiet = { quiet: true }
  const directors = rows.filter(row => wearablesOf(row).length).map(row => row.plan.directorId)
  const cameras = rows.flatMap(wearablesOf).map(camera => camera.cameraId)
  const [people, devices] = await Promise.all([
    getSmartDeviceList(directors, quiet),
    getSmartDeviceListByDeviceIds(cameras, quiet),
  ])
  if (!people.success) return
  const known = devices.success ? devices.data : []
  for (const row of rows) joinDevices(row, devicesOf(people.data, row.plan.directorId), known)
}
