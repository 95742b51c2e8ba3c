import { checkInTarvia } from '@/common/util/geography'
import type { Position } from '@/common/util/positions'
import type { Check } from '@/composables/useAction'
import type { Question } from '@/platform/ui'

/** Where something on site takes place. Without a network the coordinates may be missing. */
export interface Site extends Partial<Position> {
  location: string
  startPositionType?: string
  /** Chosen on the map, because the phone could not tell. */
  picked?: boolean
  /**
   * The phone is looking for it anew, or could not find it again: it may be the place of before. Where there was none, nobody
   * waits for another search.
   */
  state?: 'sought' | 'sought again' | 'outdated'
}

export const coordinateOf = ({ longitude, latitude }: Site): string =>
  longitude === undefined ? '' : `${longitude},${latitude}`

/** Without the map service there are coordinates only. */
export const unknownPlace = ({ location, longitude }: Site, needsAddress = true): Check => ({
  when: longitude === undefined || (needsAddress && (!location || location === '{}')),
  toast: '当前定位信息为空，请点击刷新小图标，更新定位信息。',
})
/** Nothing is carried out beyond the province. Without coordinates nobody can tell. */
export const foreignPlace = ({ location, longitude, latitude }: Site): Check => ({
  when: longitude !== undefined && latitude !== undefined && !checkInTarvia(latitude, longitude),
  toast: `上传地点${location}不合规，请点击刷新小图标，更新定位信息。`,
})
export const soughtPlace = ({ state }: Site): Check => ({
  when: state === 'sought',
  toast: '定位获取中，请稍候',
})

/** Nobody submits the place of before without knowing it. */
export const outdatedPlace = ({ state, location, time = '' }: Site): Question | undefined =>
  state === 'outdated'
    ? {
        title: '定位未能刷新',
        content: `将以 ${time.slice(11, 16)} 的位置提交：${location || '无位置信息'}`,
        confirmText: '仍提交',
      }
    : undefined
