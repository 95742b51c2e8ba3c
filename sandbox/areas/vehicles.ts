import { refuse, route } from '../server/routes'
import type { World } from '../world'
import { outsideTeamsOf } from '../world/teams'
import { newId, type Row } from '../world/workflow'
import { checkFiles } from './files'
import { fits } from './library'
import { pageOf } from './people'

export const carsOf = (world: World): Row[] =>
  world.part('cars', () =>
    ['云A10001', '云A10002'].map((plateCode, at) => ({
      id: `C${at + 1}`,
      plateCode,
      ownerId: outsideTeamsOf(world)[at]!.id,
      ownerName: outsideTeamsOf(world)[at]!.name,
      ownerDiscriminator: 'OUT_TEAM',
      plateAttachmentId: `a8${String(at).padStart(30, '0')}`,
    })),
  )
const carOf = (world: World, id: unknown): Row =>
  carsOf(world).find(car => car.id === id) ?? refuse(404, '车辆不存在')
/** Devices are told with a sign at each end. */
const marked = (imei: unknown) => (imei ? `"${String(imei)}"` : undefined)

route('GET', '/quv-car/cars/_filter', ({ world, query }) =>
  pageOf(
    carsOf(world).filter(car => fits(car, query, ['plateCode', 'ownerName'])),
    query,
  ),
)
route('GET', '/quv-car/cars/ownerId/_owner/discriminator', ({ world, query }) =>
  carsOf(world).filter(car => car.ownerId === query.ownerId),
)
route('GET', '/quv-car/cars/carId', ({ world, query }) => {
  const car = carOf(world, query.carId)
  return { ...car, gpsImei: marked(car.gpsImei) }
})
route('POST', '/quv-car/cars', call => {
  const photos = Object.entries(call.body).filter(([key]) => key.endsWith('AttachmentId'))
  checkFiles(call, ...photos.map(([, ids]) => ids))
  carsOf(call.world).unshift({ ...call.body, id: newId('C') })
  return { success: true, message: '保存成功' }
})
route('POST', '/quv-car/cars/gps/_bind', ({ world, body }) => {
  carOf(world, body.carId).gpsImei = body.gpsImei
  return { success: true, message: '绑定成功' }
})
