import { post } from '@/common/httpServiceZQ'
import { mediaTypes, type MediaItem } from '@/common/media'
import { formatDate } from '@/common/public/dates'
import { says, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { getRows } from '@/composables/getRows'
import { now } from '@/platform/clock'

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

export async function registerVehicle({ photos, ...vehicle }: Vehicle): Promise<Result<unknown>> {
  const files: Record<string, string | string[]> = {}
  for (const { key, most, upload } of photoKinds) {
    const ids = await uploadNew(photos[key] ?? [], upload, { plain: true })
    if (!ids.success) return ids
    files[key] = most === 1 ? ids.data.join() : ids.data
  }
  const createTIme = formatDate(new Date(now()), 'yyyy-MM-dd HH:mm:ss')
  return post('/quv-car/cars', { ...vehicle, ...files, createTIme, ownerDiscriminator: 'OUT_TEAM' })
}

const getCars = (plateCode?: string) =>
  getRows<Car>('/quv-car/cars/_filter', { page: 1, size: 50, offset: 0 }, { plateCode })

/** Whether the vehicle is followed by this device. */
export const hasDevice = async ({ id, plateCode }: Car, gpsImei: string): Promise<boolean | undefined> =>
  says(await getCars(plateCode), ({ rows }) =>
    rows.some(car => car.id === id && car.gpsImei?.includes(gpsImei)),
  )

/** Its photos tell whether a vehicle of this plate is the one that was sent. */
export async function isRegistered({
  plateCode,
  photos,
}: Pick<Vehicle, 'plateCode' | 'photos'>): Promise<boolean | undefined> {
  const files = Object.values(photos).flatMap(items => items.flatMap(({ fileId }) => fileId ?? []))
  return says(await getCars(plateCode), ({ rows }) =>
    rows.some(car => [car.plateAttachmentId].flat().some(id => files.includes(String(id)))),
  )
}
