import { refuse, route, type Call } from '../server/routes'
import type { World } from '../world'
import { settings } from '../../src/settings'
import { pageOf } from './people'

interface Device {
  deviceId: string
  deviceName: string
  /** "25" helmet terminal, "21" control ball */
  deviceType: string
  code: string
  /** Who has it. */
  receiver?: string
  isOnline: boolean
  electricity: number
}

const devicesOf = (world: World) =>
  world.part('devices', () =>
    ['director', 'worker3', '', ''].map((account, at): Device => ({
      deviceId: `X${at + 1}`,
      deviceName: at % 2 ? `布控球 ${at + 1} 号` : `安全帽终端 ${at + 1} 号`,
      deviceType: at % 2 ? '21' : '25',
      code: `AQM000${at + 1}`,
      receiver: world.people.find(person => person.account === account)?.id,
      isOnline: at !== 3,
      electricity: 86 - at * 12,
    })),
  )
const last = (path: string, from = 1) => decodeURIComponent(path.split('/').at(-from) ?? '')
export const byId = ({ world }: Call, id: string) =>
  devicesOf(world).find(device => device.deviceId === id || device.code === id)

route('PUT', '/smartDevice/services/device/list/person', ({ world, body }) => ({
  success: true,
  result: (Object.values(body) as string[]).map(personId => ({
    personId,
    devices: devicesOf(world).filter(device => device.receiver === personId),
  })),
}))
route('GET', '/smartDevice/cap/safeDevice/queryByCode/*', call => {
  const device = byId(call, last(call.path))
  return device ? { success: true, result: device } : { success: false, message: '设备不存在' }
})
route('POST', '/smartDevice/services/device/bindDevice/*', call => {
  const device = byId(call, last(call.path, 2)) ?? refuse(404, '设备不存在')
  const personId = last(call.path)
  const frees = device.receiver === personId
  device.receiver = frees ? undefined : personId
  return { success: true, message: frees ? '解绑成功' : '绑定成功' }
})
route('GET', '/smartDevice/services/device/info/*', call => {
  const device = byId(call, last(call.path))
  return device
    ? { success: true, result: { id: device.deviceId, type: 'DEVICE', data: device } }
    : { success: true, result: {} }
})
route('GET', '/smartDevice/services/device/person/info/*', call => {
  const receiver = byId(call, last(call.path))?.receiver
  const person = call.world.people.find(each => each.id === receiver)
  return { success: true, result: person ? { id: person.id, name: person.name } : {} }
})
for (const order of ['playMessages', 'startRecording', 'stopRecording'])
  route('POST', `/smartDevice/services/test/${order}`, ({ body }) => ({ success: true, result: body.uuid }))

const sites = ['云溪变', '河口变', '青岚变']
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
  const found = fixedCameras.filter(
    camera =>
      camera.deviceType === query.deviceType &&
      (!departId || camera.departId === departId) &&
      camera.deviceName.includes(query.deviceName ?? '') &&
      camera.stationName.includes(query.stationName ?? '') &&
      camera.videoDeviceCode.includes(query.videoDeviceCode ?? ''),
  )
  const { items: records, total } = pageOf(found, { page: pageNo, size: pageSize })
  return { success: true, result: { records, total } }
})
