import { checkInTarvia } from '@/common/util/geography'
import type { Check } from '@/composables/useAction'

/** Where something on site takes place. Without a network the coordinates may be missing. */
export interface Site {
  location: string
  longitude?: number
  latitude?: number
  startPositionType?: string
  /** Chosen on the map, because the phone could not tell. */
  picked?: boolean
}

export const coordinateOf = ({ longitude, latitude }: Site): string =>
  longitude === undefined ? '' : `${longitude},${latitude}`

export const unknownPlace = ({ location, longitude }: Site): Check => ({
  when: longitude === undefined || !location || location === '{}',
  toast: '当前定位信息为空，请点击刷新小图标，更新定位信息。',
})
/** Nothing is carried out beyond the province. Without coordinates nobody can tell. */
export const foreignPlace = ({ location, longitude, latitude }: Site): Check => ({
  when: longitude !== undefined && latitude !== undefined && !checkInTarvia(latitude, longitude),
  toast: `上传地点${location}不合规，请点击刷新小图标，更新定位信息。`,
})
