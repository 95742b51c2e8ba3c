import { computed, shallowRef } from 'vue'
import type { MapPoint } from '@/common/util/geography'
import { getAddress, getLocation, type Address } from '@/common/util/mapService'
import { toast } from '@/platform/ui'

export interface ChosenPlace {
  at: MapPoint
  /** Nothing as long as it is asked for, empty when nobody could tell it. */
  address?: string
  city?: string
}

const textOf = ({ addressComponent: { city, district, address } = {}, formattedAddress }: Address) =>
  [city, district, address].join('').trim() || formattedAddress?.trim() || ''

/** A place that somebody points at, or names, and its address. */
export function usePlaceChoice() {
  const place = shallowRef<ChosenPlace>()

  async function choose(at: MapPoint): Promise<void> {
    const own = { at }
    place.value = own
    const found = await getAddress(at)
    // Another place was chosen in the meantime.
    if (place.value !== own) return
    place.value = { at, address: found ? textOf(found) : '', city: found?.addressComponent?.city }
  }

  /** Where it is; the map goes there. */
  async function search(name: string): Promise<MapPoint | undefined> {
    const at = name.trim() ? await getLocation(name.trim()) : null
    if (!at) return void toast(at === null ? '未找到该地点' : '地图服务请求失败，请稍后再试')
    await choose(at)
    return at
  }
  const isSought = computed(() => !!place.value && place.value.address === undefined)
  return { place, isSought, choose, search }
}
