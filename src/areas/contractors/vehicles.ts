import { same, type CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { mediaTypes, type MediaItem } from '@/common/media'
import { listed, valued, type Operation } from '@/common/operation'
import { formatDate } from '@/common/public/dates'
import { done, failed, foundOf, together, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { getRows } from '@/composables/getRows'
import { now } from '@/platform/clock'
import { ask } from '@/platform/ui'

export interface Car {
  id: string
  plateCode?: string
  ownerId?: string
  ownerName?: string
  /** With one sign around it. */
  gpsImei?: string
  [photos: string]: unknown
}

/** The photos of a vehicle. Where there is room for one, the record holds its id, otherwise a list. */
export const photoKinds = [
  { key: 'plateAttachmentId', title: '车牌号照片', most: 1, upload: 'CONTRATOR_CAR' },
  { key: 'frontAttachmentId', title: '车牌正面照', most: 1, upload: 'CONTRATOR_CAR' },
  { key: 'sideAttachmentId', title: '车辆侧面照', most: 1, upload: 'CONTRATOR_CAR' },
  { key: 'backAttachmentId', title: '车辆背面照', most: 1, upload: 'CONTRATOR_CAR' },
  { key: 'licenseAttachmentId', title: '车牌行驶证', most: 9, upload: 'CONTRATOR_CAR_DRIVING' },
  { key: 'certificateAttachmentId', title: '车辆合格证', most: 9, upload: 'CONTRATOR_CAR_QUALIFIED' },
  { key: 'insuranceAttachmentId', title: '保险单照片', most: 9, upload: 'CONTRATOR_CAR_INSURANCE' },
] as const

export interface Vehicle {
  gpsImei: string
  plateCode: string
  ownerId: string
  ownerName: string
  photos: Record<string, MediaItem[]>
}
export const newVehicle = (): Vehicle => ({
  gpsImei: '',
  plateCode: '',
  ownerId: '',
  ownerName: '',
  photos: Object.fromEntries(photoKinds.map(({ key }) => [key, []])),
})
export const vehicleOf = (car: Car): Vehicle => ({
  gpsImei: car.gpsImei?.slice(1, -1) ?? '',
  plateCode: car.plateCode ?? '',
  ownerId: car.ownerId ?? '',
  ownerName: car.ownerName ?? '',
  photos: Object.fromEntries(
    photoKinds.map(({ key }) => [
      key,
      ([car[key] ?? []].flat() as string[]).map(fileId => ({ fileId, type: mediaTypes.photo })),
    ]),
  ),
})

const getCars = (plateCode?: string) =>
  getRows<Car>('/quv-car/cars/_filter', { page: 1, size: 50, offset: 0 }, { plateCode })
export const getCar = async (carId: string): Promise<Result<Car>> =>
  foundOf(await get<Car | undefined>(withQuery('/quv-car/cars/carId', { carId })))

/** As it goes out, with the ids of its photos. */
type Sent = Omit<Vehicle, 'photos'> & { [photos: string]: string | string[] }
export async function sentVehicle({ photos, ...vehicle }: Vehicle): Promise<Result<Sent>> {
  const files: Record<string, string | string[]> = {}
  const among = Object.values(photos).flat()
  for (const { key, most, upload } of photoKinds) {
    const ids = await uploadNew(photos[key] ?? [], upload, { plain: true, among })
    if (!ids.success) return ids
    files[key] = most === 1 ? ids.data.join() : ids.data
  }
  return done({ ...vehicle, ...files })
}
/** Its photos tell it from another one of this plate. */
export const registering: Operation<Sent> = {
  send(vehicle) {
    const createTIme = formatDate(new Date(now()), 'yyyy-MM-dd HH:mm:ss')
    return post('/quv-car/cars', { ...vehicle, createTIme, ownerDiscriminator: 'OUT_TEAM' })
  },
  before: () => [],
  async traces({ plateCode, plateAttachmentId }) {
    const found = await getCars(plateCode)
    if (!found.success) return found
    const cars = await together(...found.data.rows.map(({ id }) => getCar(id)))
    return listed(
      cars,
      car => car.id,
      car => same(car.plateAttachmentId as CodeLike, plateAttachmentId as string),
    )
  },
  makes: true,
  another({ plateCode }, { plateCode: former }) {
    if (plateCode === former) return undefined
    const content = `车辆“${former}”此前已登记成功，将保留。是否将“${plateCode}”登记为另一辆车？`
    return { content, confirmText: '登记' }
  },
}

/** A vehicle is followed by one device: who binds another is asked first. */
export async function chosenDevice(car: Car, gpsImei: string): Promise<Result<Device>> {
  const now = await getCar(car.id)
  if (!now.success) return now
  const bound = vehicleOf(now.data).gpsImei
  const isFree = !bound || bound === gpsImei
  const content = `该车辆已绑定设备${bound}，是否更换为${gpsImei}？`
  return isFree || (await ask({ title: car.plateCode, content }))
    ? done({ carId: car.id, gpsImei })
    : failed('unsent', '')
}
interface Device {
  carId: string
  gpsImei: string
}
export const binding: Operation<Device> = {
  send: device => post('/quv-car/cars/gps/_bind', { ...device }),
  before: () => [],
  traces: async ({ carId, gpsImei }) =>
    valued(await getCar(carId), car => vehicleOf(car).gpsImei === gpsImei),
}
