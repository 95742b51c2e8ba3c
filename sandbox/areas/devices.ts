/*
 * Imitates the service behind helmets, vests, control balls and fixed cameras. The wearable
 * devices are built from sketches on first use and kept in the world, so binding and recording
 * change objects that later requests see. The fixed cameras are a constant list shared by all
 * worlds. Handlers whose path ends in a star read their ids from the path with last and look the
 * device up with byId. Many failures are reported as success: false in the body instead of through
 * refuse.
 */
import { refuse, route, type Call, type Json } from '../server/routes'
import type { World } from '../world'
import { parseDate } from '../../src/common/public/dates'
import { settings } from '../../src/settings'
import { lockOrDoor } from '../world/locks'
import { timeOf } from '../world/workflow'
import { pageOf } from './people'

interface Device {
  deviceId: string
  deviceName: string
  /** "25" a camera on a helmet, "26" a terminal in a red vest, "21" a control ball */
  deviceType: string
  code: string
  /** Who has it. */
  receiver?: string
  isOnline: boolean
  /**
   * Milliseconds of the last report; the track below ends here at the latest.
   */
  updateTimestamp: number
  electricity: number
  dbm: number
  sipCode: string
  imei: string
  versionCode: number
  /**
   * Position of the person who has the device, absent when nobody does.
   */
  latitude?: number
  longitude?: number
  /** 2 in use, 1 free */
  deviceState: number
  videoRecordState?: number
}

const minute = 60_000
/** Who has what, and how long ago it reported. The battery goes down from one to the next. */
const sketches: { type: string; name: string; with?: string; silent?: number }[] = [
  { type: '25', name: '安全帽终端 1 号', with: 'director' },
  { type: '26', name: '红马甲终端 2 号', with: 'worker3' },
  { type: '25', name: '安全帽终端 3 号' },
  { type: '26', name: '红马甲终端 4 号', silent: 3 * 24 * 60 * minute },
  { type: '25', name: '安全帽终端 5 号', with: 'worker3', silent: 20 * minute },
  { type: '21', name: '布控球 6 号' },
]

/**
 * A device is online when its sketch has no silent time; otherwise its last report lies that long
 * before the world's start. Battery and signal fall with the position: the first has 86 and -80,
 * the sixth 26 and -110.
 */
const devicesOf = (world: World) =>
  world.part('devices', () =>
    sketches.map(({ type, name, with: account, silent = 0 }, at): Device => {
      // Without an account nobody is found, which leaves receiver and position undefined and the
      // state at 1.
      const person = world.people.find(each => each.account === account)
      return {
        deviceId: `X${at + 1}`,
        deviceName: name,
        deviceType: type,
        code: `AQM000${at + 1}`,
        receiver: person?.id,
        isOnline: !silent,
        updateTimestamp: world.since - silent,
        electricity: 86 - at * 12,
        dbm: -80 - at * 6,
        sipCode: `34020000001320${String(at + 1).padStart(6, '0')}`,
        imei: `86000000000000${at + 1}`,
        versionCode: 31,
        longitude: person?.position[0],
        latitude: person?.position[1],
        deviceState: person ? 2 : 1,
      }
    }),
  )
/**
 * Counts path segments from the end: for bindDevice/X2/P7, from 1 gives P7 and from 2 gives X2.
 * Escaped characters are decoded after the split, so an encoded slash does not shift the count.
 */
const last = (path: string, from = 1) => decodeURIComponent(path.split('/').at(-from) ?? '')
/**
 * Accepts the id or the printed code, so X2 and AQM0002 find the same device.
 */
export const byId = ({ world }: Call, id: string) =>
  devicesOf(world).find(device => device.deviceId === id || device.code === id)

// The answer has one entry for each person asked about, in the order of the body, with an empty
// device list for someone who has none.
route('PUT', '/smartDevice/services/device/list/person', ({ world, body }) => ({
  success: true,
  result: (Object.values(body) as string[]).map(personId => ({
    personId,
    username: world.people.find(person => person.id === personId)?.name,
    devices: devicesOf(world).filter(device => device.receiver === personId),
  })),
}))
route('PUT', '/smartDevice/services/device/list', ({ world, body }) => ({
  success: true,
  result: devicesOf(world).filter(device => Object.values(body).includes(device.deviceId)),
}))
route('GET', '/smartDevice/cap/safeDevice/queryByCode/*', call => {
  const device = byId(call, last(call.path))
  return device ? { success: true, result: device } : { success: false, message: '设备不存在' }
})
route('POST', '/smartDevice/services/device/bindDevice/*', call => {
  const device = byId(call, last(call.path, 2)) ?? refuse(404, '设备不存在')
  const personId = last(call.path)
  // One request serves both ways: sent by the present holder it frees the device, and for anyone
  // else it hands the device over, even if another person has it.
  const frees = device.receiver === personId
  device.receiver = frees ? undefined : personId
  return { success: true, message: frees ? '解绑成功' : '绑定成功' }
})
route('GET', '/smartDevice/services/device/info/*', call => {
  const device = byId(call, last(call.path))
  // An id that is no device is tried as a lock or a door. If that fails too, the answer is still a
  // success, with an empty result.
  return device
    ? { success: true, result: { id: device.deviceId, type: 'DEVICE', data: device } }
    : { success: true, result: lockOrDoor(call.world, last(call.path)) ?? {} }
})
route('GET', '/smartDevice/services/device/person/info/*', call => {
  const receiver = byId(call, last(call.path))?.receiver
  // A free or unknown device has no receiver, so no person is found and the result is empty.
  const person = call.world.people.find(each => each.id === receiver)
  return { success: true, result: person ? { id: person.id, name: person.name } : {} }
})
/** It reports every ten minutes from 7:40 on, and its battery goes down to what it has now. */
route('GET', '/smartDevice/cap/safeCapTrajectory/list', call => {
  const { uuid = '', startTime = '', endTime = '', pageSize } = call.query
  const device = byId(call, uuid)
  if (!device) return { success: false, message: '设备不存在' }
  // The track stops at the end asked for or at the last report, whichever comes first.
  const end = Math.min(device.updateTimestamp, parseDate(endTime).getTime())
  const times: number[] = []
  // 460 minutes after a start at midnight is 7:40. If the device went silent before that, the list
  // stays empty.
  for (let time = parseDate(startTime).getTime() + 460 * minute; time <= end; time += 10 * minute)
    times.push(time)
  // Counts back from the last record, which shows the present charge; each earlier one is a
  // quarter point higher, up to 100. From 7:40 to 11:40 there are 25 records, so a device now at
  // 86 starts at 92.
  const records = times.map((time, at) => ({
    createTime: timeOf(time),
    electricity: Math.min(100, Math.round(device.electricity + (times.length - 1 - at) * 0.25)),
  }))
  // The total counts the whole track, not just the records that fit the page.
  return { success: true, result: { records: records.slice(0, Number(pageSize)), total: records.length } }
})
route('POST', '/smartDevice/cap/viewRecord/add', ({ world, body }) => {
  world.part<Json[]>('viewings', () => []).push(body)
  return { success: true }
})
route('POST', '/smartDevice/services/test/playMessages', () => ({ success: true }))
for (const [order, videoRecordState] of Object.entries({ startRecording: 1, stopRecording: 0 }))
  route('POST', `/smartDevice/services/test/${order}`, call => {
    // Unknown and offline devices are treated alike. The 404 is a field of the body, and the
    // handler itself returns normally.
    const device = byId(call, String(call.body.uuid))
    // It says no with a status of its own.
    if (!device?.isOnline) return { success: false, status: 404 }
    device.videoRecordState = videoRecordState
    return { success: true }
  })

const sites = ['云溪变', '河口变', '青岚变']
/**
 * Type 55 gets 24 cameras, more than the default page of 20, so its list has a second page; the
 * other two types get three each. Stations and departments repeat every three cameras.
 */
const fixedCameras = ['21', '55', '28'].flatMap(deviceType =>
  Array.from({ length: deviceType === '55' ? 24 : 3 }, (_, at) => ({
    id: `V${deviceType}${at + 1}`,
    deviceName: deviceType === '21' ? `布控球 ${at + 1} 号` : `${sites[at % 3]} ${at + 1} 号摄像机`,
    videoDeviceCode: `3402000000${deviceType}${String(at + 1).padStart(4, '0')}`,
    stationName: deviceType === '21' ? '' : sites[at % 3]!,
    deviceType,
    departId: settings.cityOrganizationIds[at % 3],
  })),
)
route('GET', '/smartDevice/cap/plaWorkVideo/list', ({ query }) => {
  const { departId, pageNo = '1', pageSize = '20' } = query
  // The type must match exactly, so a request without one finds nothing. The text filters match
  // parts and pass when left out. Type 21 has an empty station name and drops out when a station
  // is sought.
  const found = fixedCameras.filter(
    camera =>
      camera.deviceType === query.deviceType &&
      (!departId || camera.departId === departId) &&
      camera.deviceName.includes(query.deviceName ?? '') &&
      camera.stationName.includes(query.stationName ?? '') &&
      camera.videoDeviceCode.includes(query.videoDeviceCode ?? ''),
  )
  // This service has its own names for paging: pageNo and pageSize become page and size for
  // pageOf, and its items go out as records.
  const { items: records, total } = pageOf(found, { page: pageNo, size: pageSize })
  return { success: true, result: { records, total } }
})
